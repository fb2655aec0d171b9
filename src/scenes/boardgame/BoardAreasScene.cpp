#include "scenes/boardgame/BoardAreasScene.h"

#include <algorithm>

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "scenes/boardgame/BoardAreaPopups.h"
#include "scenes/boardgame/BoardCarousel.h"
#include "scenes/boardgame/BoardExpeditionMenu.h"
#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardScene.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "sound/SoundManager.h"
#include "text/chara_box_max.h"
#include "text/mapgame_areaselect.h"
#include "ui/animation/TapTalk.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using rzresource::StringResource;
namespace place = rzlayout::mapgame_areaselect;
using namespace rzresource::mapgame_areaselect;

namespace {

constexpr int kFrame = 15;
constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

MapGameEventDataManager& event() {
    return MapGameEventDataManager::getInstance();
}

Sprite* add(Node* parent, const Layout& layout, int z = 0) {
    Sprite* const sprite = UtilityForLayout::createSpriteFromRZLayout(layout);
    parent->addChild(sprite, z);
    return sprite;
}

struct LeagueTexts {
    const StringResource& challenge;
    const StringResource& locked;
    const char* help;
};

const LeagueTexts& textsOf(int leagueNumber) {
    static const LeagueTexts kTexts[] = {
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_DAWN_MARCH, LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_DAWN_MARCH,
         "mapgame_help_04.png"},
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_TIDE_SPINE, LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_TIDE_SPINE,
         "mapgame_help_05.png"},
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_STORM_REACH,
         LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_STORM_REACH, "mapgame_help_06.png"},
    };
    return kTexts[std::clamp(leagueNumber, 1, 3) - 1];
}

int numberOf(int league) {
    const auto* const row = masterRow<MstMapGameLeagueModel>(league);
    return row ? row->leagueNumber.value() : 0;
}

}  // namespace

// ---- the way in ----

void BoardAreasScene::initAppearance() {
    MapGameSettings::setDoingAutoVoyageDoneAnim(false);
    BoardRecord& record = BoardRecord::getInstance();
    record.leaveBoard();
    m_playedArea = record.play().mapGameId;
    startFade();
    setBackground(event().getCurrentDepartureDisplayFilename());
    SoundManager::fadeOutAndPlayBGM("bgm_map_top.ogg");
    if (record.exists()) {
        replaceScene(new BoardScene);
    } else if (event().getEventId() == 0) {
        replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
    } else {
        load();
    }
}

void BoardAreasScene::load() {
    const auto fetch = [](RZHttpAgent& agent, AsyncCallback done) {
        event().fetch(agent, std::move(done));
    };
    askServer(this, fetch, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
            if (RZSceneBase* const news = ScreenEntries::importantNews.create({})) {
                pushScene(news);
                return;
            }
        }
        if (result != ASYNC_RESULT_SUCCESS) {
            replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
            return;
        }
        m_areas = BoardAreas::ofLeague(event().getMapGameEventUserLeagueId());
        std::vector<int64_t> characters;
        if (const auto row = event().displayableEvents.current()) {
            characters.push_back(row->rewardCharacterId);
        }
        for (const BoardArea& area : m_areas) {
            if (const BoardBoss* const boss = area.lastBoss()) {
                characters.push_back(boss->characterId);
            }
        }
        std::erase_if(characters, [](int64_t id) { return id < 1; });
        loadResources(this, m_resources, RESOURCE_CHARACTERS, characters,
                      {this, &BoardAreasScene::build});
    });
}

void BoardAreasScene::callbackFromPopScene() {
    if (!m_isBuilt) {
        load();
    }
}

void BoardAreasScene::renew() {
    if (!std::exchange(m_isLeaving, true)) {
        replaceScene(new BoardAreasScene);
    }
}

void BoardAreasScene::keyBackClickedForScene() {
    if (m_isBuilt && !std::exchange(m_isLeaving, true)) {
        SoundManager::playTapSE();
        replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
    }
}

// ---- the screen ----

void BoardAreasScene::build() {
    if (std::exchange(m_isBuilt, true)) {
        return;
    }
    const bool isActive = event().isEventActive();
    setCommonMenu(HEADER_MAP_GAME);
    getCommonMenu()->setDayChangeChecked(true);
    UserMapGameModel::setCurrentEvent(event().getEventId(), event().getMapGameEventUserLeagueId());
    addFrame(isActive);
    const auto& expedition = BoardExpedition::getInstance();
    if (!isActive) {
        addResult();
    } else if (expedition.isUnderWay() || expedition.isDone()) {
        Sprite* const label =
            UtilityForLayout::safeCreateForCCSprite(place::DOING_AUTO_VOYAGE_LABEL.getFilename());
        label->setPosition(place::DOING_AUTO_VOYAGE_LABEL.getPoint());
        getBaseLayer()->addChild(label, 1);
    } else if (!event().isLeagueChosen()) {
        addLeagues();
    } else {
        addAreas();
    }
}

void BoardAreasScene::addButton(const Layout& layout, const std::function<void()>& action,
                                bool isGrey) {
    RZMenuItemSprite* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
    if (!item) {
        return;
    }
    item->setEnabled(!isGrey);
    item->enableTapAnimation();
    item->setCallback([action] {
        SoundManager::playTapSE();
        action();
    });
    if (isGrey) {
        item->setColor({128, 128, 128});
    }
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE),
                             kFrame + 1);
}

void BoardAreasScene::addFrame(bool isActive) {
    const auto row = event().displayableEvents.current();
    const bool hasLeague = event().isLeagueChosen();
    Node* const base = getBaseLayer();
    add(base, place::TITLE, kFrame);
    add(base, place::REWARD_FRAME, 1);
    if (Sprite* const figure =
            UtilityForCharacter::createCharacterSpeechSprite(row->rewardCharacterId)) {
        figure->setScale(1.5f);
        figure->setPosition({116, 116});
        if (Node* const masked = CCMask::create(
                UtilityForLayout::safeCreateForCCSprite(place::REWARD_MAIN_IMAGE.getFilename()),
                figure)) {
            masked->setPosition(place::REWARD_MAIN_IMAGE.getCenterPoint());
            base->addChild(masked, 2);
        }
    }
    RZLabelTTF* const time =
        RZLabelTTF::createNormalFont(TIME_UP, place::TIME_LIMIT.getFontPattern());
    time->setPosition(place::TIME_LIMIT.getCenterPoint());
    base->addChild(time, kFrame + 1);
    if (isActive) {
        LiveText::keep(time, [end = row->endAt->timeStamp()] {
            return formatText(TIME_LIMIT.get(),
                              UtilityForDateTime::aboutLeftTimeStr(Clock::wallSeconds(), end));
        });
    }

    addButton(place::HELP_BUTTON, [this] {
        const auto close = popups().closing();
        popups().show(UtilityForPopup::createVirticalScrollHelpPopup(
                          {"mapgame_help_02.png", "mapgame_help_01.png", "mapgame_help_08.png"},
                          close, kPriority, 250),
                      close);
    });
    addButton(place::REWARD_RANKING_BUTTON, [this] { openRanking(); });
    addButton(place::REWARD_BONUS_BUTTON, [this] {
        pushScene(
            new RewardsScene(RewardPages::leaguePoints(event().getMapGameEventUserLeagueId())));
    });
    addButton(
        place::DECKEDIT_BUTTON,
        [this] {
            pushScene(new CrewEditor(
                {.kind = &QuestCrews::kind(DECK_TYPE_MAP_GAME), .header = HEADER_MAP_GAME}));
        },
        !hasLeague);
    if (MstPrizeExchangeModel::hasMapGameExchanges()) {
        addButton(place::ITEM_EXCHANGE,
                  [this] { pushScene(WaysOut::create(WayOut::TreasureStore, *this)); });
    }
    if (isActive) {
        addButton(place::REWARD_INFO_BUTTON, [this] { openReward(); });
        addExpedition();
    }
}

void BoardAreasScene::openRanking() {
    if (event().getCurrentTreasurePoint() < 1) {
        popups().showNotice(event().isEventActive() ? NO_POINT : NO_POINT_END);
    } else if (event().isBeingCounted()) {
        popups().showNotice(AGGREGATE_TITLE.get() + std::string("\n") + AGGREGATE.get());
    } else {
        pushScene(new RankingScene(Rankings::ownBoardGame()));
    }
}

void BoardAreasScene::openReward() {
    if (const auto row = event().displayableEvents.current()) {
        CharacterVisit visit = CharacterVisit::highest().ofKind(row->rewardCharacterId);
        visit.header = HEADER_MAP_GAME;
        visit.open(*this);
    }
}

void BoardAreasScene::addExpedition() {
    if (!BoardExpedition::isOffered()) {
        return;
    }
    const auto& expedition = BoardExpedition::getInstance();
    const auto open = [this] { BoardExpeditionMenu::open(*this, [this] { renew(); }); };
    if (expedition.isDone()) {
        for (const char* const film :
             {AUTO_VOYAGE_DONE_BTN_BACK_EFFECT.get(), AUTO_VOYAGE_DONE_BTN_FRONT_EFFECT.get()}) {
            if (RZSSPlayer* const effect = RZSSPlayer::create(film, 0)) {
                effect->setPosition(place::AUTO_BUTTON_DONE.getCenterPoint());
                getBaseLayer()->addChild(effect, kFrame);
            }
        }
        addButton(place::AUTO_BUTTON_DONE, open);
    } else if (expedition.isUnderWay()) {
        addButton(place::AUTO_BUTTON_DOING, open);
        add(getBaseLayer(), place::AUTO_REST_TIME_BALLOON, kFrame);
        add(getBaseLayer(), place::AUTO_REST_TIME_LABEL, kFrame + 1);
        RZLabelTTF* const left = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_13);
        left->setPosition(place::AUTO_REST_TIME.getPoint() + Point{45, 10});
        getBaseLayer()->addChild(left, kFrame + 2);
        LiveText::keep(left, [this] {
            const auto& now = BoardExpedition::getInstance();
            if (now.isDone()) {
                renew();
            }
            return now.getTimeLeft();
        });
    } else {
        addButton(place::AUTO_BUTTON_NORMAL, open, !event().isLeagueChosen());
    }
}

void BoardAreasScene::addCursor() {
    constexpr int kAboveList = 7;
    for (const Layout* const layout : {&place::CURSOR, &place::ARROW_L, &place::ARROW_R}) {
        Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(layout->getFilename());
        sprite->setPosition(layout->getPoint());
        getBaseLayer()->addChild(sprite, kAboveList);
    }
}

// The event is over: who was best.
void BoardAreasScene::addResult() {
    constexpr float kRow = 28;
    Node* const base = getBaseLayer();
    add(base, place::ENDED_INFO, kFrame);
    Node* const table = Node::create();
    table->setPosition(place::ENDED_RANKING_LAYER_BASE.getPoint());
    base->addChild(table, kFrame);
    const engine::Size size = place::ENDED_RANKING_LAYER_BASE.getRect().size();
    const auto put = [=](Node* node, const Layout& layout, float down) {
        node->setPosition(layout.getCenterPoint(size) - Point{0, down});
        table->addChild(node, 1);
    };
    const auto picture = [](const std::string& file) {
        return UtilityForLayout::safeCreateForCCSprite(file);
    };
    put(picture(place::ENDED_INFO_FRAME.getFilename()), place::ENDED_INFO_FRAME, 0);
    const auto& leaders = event().getLeaders();
    if (leaders.empty()) {
        put(picture(place::ENDED_INFO_TALLY.getFilename()), place::ENDED_INFO_TALLY, 0);
        return;
    }
    put(picture(formatText(place::ENDED_INFO_LEAGUE.getFilename(),
                           event().getMapGameEventUserLeagueNumber())),
        place::ENDED_INFO_LEAGUE, 0);
    float down = kRow;
    for (const auto& leader : leaders) {
        put(picture(formatText(place::ENDED_INFO_RANK.getFilename(), leader.rank)),
            place::ENDED_INFO_RANK, down);
        put(RZLabelTTF::createNormalFont(leader.title, RZLabelTTF::FONT_PATTERN_8),
            place::ENDED_INFO_ACHIEVEMENT, down);
        put(RZLabelTTF::createNormalFont(leader.name, RZLabelTTF::FONT_PATTERN_11),
            place::ENDED_INFO_NAME, down);
        down += kRow;
    }
}

// ---- leagues ----

void BoardAreasScene::addLeagues() {
    const auto& open = event().getSelectableLeagues();
    const int island = m_areas.empty() ? 1 : m_areas.front().row.islandId.value();
    std::vector<BoardCarousel::Entry> entries;
    size_t first = 0;
    for (const auto& league : findRows<MstMapGameLeagueModel>(
                                  MstMapGameLeagueModel::MapGameEventId == event().getEventId())
                                  .orderBy(MstMapGameLeagueModel::LeagueNumber)
                                  .all()) {
        const int number = league.leagueNumber;
        const bool isLocked = std::ranges::count(open, league.serverId.value()) == 0;
        if (!isLocked) {
            first = entries.size();
        }
        m_leagues.push_back(league.serverId);
        entries.push_back({.island = island,
                           .isLocked = isLocked,
                           .emblem = formatText(place::LEAGUE_EMBLEM.getFilename(), number),
                           .name = formatText(place::LEAGUE_NAME.getFilename(), number)});
    }
    Sprite* const background =
        UtilityForLayout::safeCreateForCCSprite(place::LEAGUE_SELECT_INFO_BG.getFilename());
    background->setPosition(place::LEAGUE_SELECT_INFO_BG.getPoint());
    getBaseLayer()->addChild(background, 3);
    m_carousel = BoardCarousel::create(
        entries, first,
        {.turned = [](size_t) {}, .tapped = [this](size_t index) { chooseLeague(index); }});
    getBaseLayer()->addChild(m_carousel, 6);
    addCursor();
    if (!open.empty() && event().getCurrentTreasurePoint() == 0 &&
        MapGameSettings::isTutorialFlag(MapGameSettings::TUTORIAL_FLAG_TOP)) {
        popups().add(TapTalk::create("mapgame_tutorial_0001_anim.ssd", [] {}));
    }
}

void BoardAreasScene::chooseLeague(size_t index) {
    const int league = m_leagues.at(index);
    const LeagueTexts& texts = textsOf(numberOf(league));
    SoundManager::playTapSE();
    const auto& open = event().getSelectableLeagues();
    if (std::ranges::count(open, league) == 0) {
        const auto close = popups().closing();
        popups().show(
            UtilityForPopup::createDetailPopup(
                "",
                texts.locked.get() + std::string("\n\n") + LOCKED_LEAGUE_SELECT_POPUP_TEXT_2.get(),
                close, kPriority),
            close);
        return;
    }
    std::string warnings;
    const auto warn = [&warnings](bool isDue, const StringResource& text) {
        if (isDue) {
            warnings += (warnings.empty() ? "" : "\n\n") + std::string(text.get());
        }
    };
    const int own = event().getMapGameEventUserLeagueNumber();
    const auto areas = BoardAreas::ofLeague(league);
    warn(numberOf(league) < own, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_A);
    warn(std::ranges::any_of(
             areas, [](const BoardArea& area) { return area.row.usedCharacterLimit.value(); }),
         FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_B);
    warn(open.size() > 1, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_C);
    warn(numberOf(league) != own, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_D);
    const auto choose = [this, league] { confirmLeague(league); };
    const auto no = popups().closing();
    const auto askAgain = [this, warnings, choose] {
        if (warnings.empty()) {
            choose();
            return;
        }
        const auto back = popups().closing();
        popups().show(
            UtilityForPopup::createColorLabelOnlyConfirmPopup(
                "", {FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TITLE.get() + ("\n\n<col=1>" + warnings)},
                popups().closing(choose), back, kPriority),
            back);
    };
    popups().show(UtilityForPopup::createTitleOnlyConfirmPopup(
                      texts.challenge, popups().closing(askAgain), no, kPriority),
                  no);
}

void BoardAreasScene::confirmLeague(int league) {
    const std::string path =
        "/map_game_events/" + std::to_string(event().getEventId()) + "/confirm_league";
    askServer(
        this,
        [path, league](RZHttpAgent& agent, AsyncCallback done) {
            callServer(
                agent,
                {.path = path,
                 .body = rizud::alt_json::jsonObject({{"map_game_league_id", league}})},
                [](const JsonTree& reply) { event().parseEventUserData(reply); }, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                MapGameSettings::setTutorialFlag(MapGameSettings::TUTORIAL_FLAG_TOP, false);
                renew();
            } else {
                replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
            }
        });
}

// ---- areas ----

// Which one stands in front, by what the player has just done.
size_t BoardAreasScene::findFirst(const BoardArea*& unlocked, int& oldLap) const {
    const BoardPlay& last = BoardRecord::getInstance().play();
    const auto indexOf = [this](int id) {
        const auto area = std::ranges::find(m_areas, id, &BoardArea::id);
        return area == m_areas.end() ? m_areas.size() : static_cast<size_t>(area - m_areas.begin());
    };
    if (m_entrance == Entrance::AfterClear) {
        for (const int id : last.lockedBefore) {
            if (const size_t index = indexOf(id);
                index < m_areas.size() && BoardAreas::isOpen(id)) {
                unlocked = &m_areas[index];
            }
        }
        if (unlocked) {
            return indexOf(unlocked->id());
        }
    }
    const size_t played = indexOf(m_playedArea);
    const bool isBack = m_entrance == Entrance::AfterClear || m_entrance == Entrance::AfterGivingUp;
    if (isBack && played < m_areas.size()) {
        const int lap = event().getLapLevel(m_playedArea);
        if (lap > 0 && last.lapLevel > 0 && lap != last.lapLevel) {
            oldLap = last.lapLevel;
            return played;
        }
        if (m_entrance == Entrance::AfterGivingUp || !BoardAreas::isCleared(m_playedArea)) {
            return played;
        }
    }
    size_t lastCleared = 0;
    for (size_t i = 0; i < m_areas.size(); ++i) {
        const int id = m_areas[i].id();
        if (BoardAreas::isOpen(id)) {
            if (!BoardAreas::isCleared(id)) {
                return i;
            }
            lastCleared = i;
        }
    }
    return isBack && played < m_areas.size() ? played : lastCleared;
}

void BoardAreasScene::addAreas() {
    if (m_areas.empty()) {
        return;
    }
    add(getBaseLayer(), place::SELECTINFO_LAYER_FRAME, 3);
    Sprite* const league = UtilityForLayout::safeCreateForCCSprite(formatText(
        place::FIXED_LEAGUE_NAME.getFilename(), event().getMapGameEventUserLeagueNumber()));
    league->setAnchorPoint({0.5f, 1});
    league->setPosition(place::FIXED_LEAGUE_NAME.getPoint());
    getBaseLayer()->addChild(league, kFrame);

    const BoardArea* unlocked = nullptr;
    const size_t first = findFirst(unlocked, m_oldLap);
    std::vector<BoardCarousel::Entry> entries;
    for (const BoardArea& area : m_areas) {
        entries.push_back(
            {.island = area.row.islandId, .isLocked = !BoardAreas::isOpen(area.id())});
    }
    m_carousel = BoardCarousel::create(entries, first,
                                       {.turned = [this](size_t index) { showArea(index); },
                                        .tapped = [this](size_t index) { chooseArea(index); }});
    getBaseLayer()->addChild(m_carousel, 6);
    addCursor();
    showArea(first);
    if (unlocked) {
        BoardFilms::play(getBaseLayer(), "mapgame_restriction_cancell_anim.ssd",
                         place::LIST.getPoint(), [] {});
    }
    if (event().getCurrentTreasurePoint() == 0 &&
        MapGameSettings::isTutorialFlag(MapGameSettings::TUTORIAL_FLAG_MAP) &&
        m_entrance == Entrance::Plain && BoardAreas::isNew(m_areas.front().id())) {
        popups().add(TapTalk::create("mapgame_tutorial_0001_b_anim.ssd", [] {}));
    }
}

void BoardAreasScene::showArea(size_t index) {
    if (m_plate) {
        m_plate->removeFromParent();
    }
    const BoardArea& area = m_areas.at(index);
    const bool isPlayed = area.id() == m_playedArea;
    m_plate = BoardAreaPopups::createPlate(area, isPlayed ? std::exchange(m_oldLap, 0) : 0);
    getBaseLayer()->addChild(m_plate, 4);
}

void BoardAreasScene::chooseArea(size_t index) {
    const BoardArea& area = m_areas.at(index);
    SoundManager::playTapSE();
    if (!BoardAreas::isOpen(area.id())) {
        popups().showNotice(LOCK_ATTENTION);
    } else if (UserDataManager::getInstance().createUserData().getOverCapacity() > 0) {
        m_isLeaving = true;
        replaceScene(ScreenEntries::fullBox.create(
            {.blocked = rzresource::chara_box_max::LINE_4_QUEST,
             .comeBack = [] { return new BoardAreasScene(Entrance::AfterOpening); }}));
    } else {
        BoardAreaPopups::showWhatAwaits(*this, area, [this, area] { setSail(area); });
    }
}

void BoardAreasScene::setSail(const BoardArea& area) {
    if (std::exchange(m_isLeaving, true)) {
        return;
    }
    const auto bonus = event().getBonusVoyages(area.id());
    BoardPlay play{.lapLevel = event().getLapLevel(area.id()),
                   .pointFactor = static_cast<float>(area.row.treasurePointCoefficient.value()),
                   .attackFactor = static_cast<float>(area.row.enemyAttackCoefficient.value()),
                   .staminaFactor = area.row.enemyStaminaCoefficient,
                   .mapGameId = area.id(),
                   .bonusCount = bonus.count,
                   .isSuperBonus = bonus.isSuper};
    for (const BoardArea& other : m_areas) {
        if (!BoardAreas::isOpen(other.id())) {
            play.lockedBefore.push_back(other.id());
        }
    }
    BoardRecord::getInstance().play() = std::move(play);
    const auto row = event().displayableEvents.current();
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    constexpr int kAboveAll = 1000;
    Node* const films = Node::create();
    getBaseLayer()->addChild(films, kAboveAll);
    BoardFilms::play(films, row ? row->departureTransitionSsdFileName.value() : "", middle,
                     [this, films, middle, row] {
                         BoardFilms::play(films, row ? row->departureSsdFileName.value() : "",
                                          middle, [this] { replaceScene(new BoardScene); });
                     });
}
