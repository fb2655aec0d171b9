/*
 * Runs the home screen of the arena event, from loading to the start of a fight. initAppearance()
 * leads through fetchAll(), the making of first crews where some are missing, and loadPictures()
 * to show(), which builds everything under m_content. The state of the event, its standing and the
 * challenges left are read from the shared RumbleEvent each time, so the parts drawn depend on
 * what was fetched last. Later changes of the challenges redraw only the marks on the battle
 * button.
 */
#include "scenes/arena/ArenaEventScene.h"

#include "data/arena/AutomaticCrews.h"
#include "data/arena/RumbleEvent.h"
#include "data/arena/Settlement.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/Login.h"
#include "db/models/StoredValue.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ArenaEventRules.h"
#include "scenes/arena/ChallengeOffer.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/ranking/Rankings.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/paar_home.h"
#include "text/zurovez_eraro_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/arena/SeasonLook.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using State = RumbleEvent::State;

namespace text = rzresource::paar_home;

namespace {

constexpr Point kMiddle{0.5f, 0.5f};
constexpr Point kLeft{0, 0.5f};

RumbleEvent& event() {
    return RumbleEvent::getInstance();
}

bool isOpen() {
    return event().getState() == State::Open;
}

// Names are given without the common prefix and ending: "logo" loads assault_rumble_top_logo.png.
// The anchor is the middle unless told otherwise.
Sprite* add(Node* parent, const std::string& name, const Point& place,
            const Point& anchor = kMiddle, int depth = 0) {
    Sprite* const sprite =
        UtilityForLayout::safeCreateForCCSprite("assault_rumble_top_" + name + ".png");
    sprite->setAnchorPoint(anchor);
    sprite->setPosition(place);
    parent->addChild(sprite, depth);
    return sprite;
}

constexpr StoredValue<bool> kHasSeenHelp("firstHelpTutorial");

// One crew without a main member is enough to have the first crews made before the screen is
// shown.
bool hasAllCrews() {
    const ArenaDecks& decks = ArenaDecks::getInstance();
    for (size_t crew = 0; crew < decks.getCount(ArenaKind::AssaultRumble); ++crew) {
        if (!decks.get(ArenaKind::AssaultRumble, crew).hasMainMember()) {
            return false;
        }
    }
    return true;
}

// Nothing when the master data say nothing about it.
void showHelp(RZNormalScene& screen) {
    constexpr int kCategory = 8;
    constexpr engine::Size kSize{320, 450};
    if (UtilityForHelp::HelpPopupLayer* const help = UtilityForHelp::HelpPopupLayer::create(
            kCategory, ScreenPopups::BUTTON_PRIORITY, {}, {.size = kSize, .isDecorated = false})) {
        screen.popups().add(help);
    }
}

// The running event, or the first one, to have something to show.
std::optional<MstAssaultRumbleEventModel> findLook() {
    // Used for music and background alone. The result can still be empty, so callers check it.
    constexpr int64_t kFirst = 1;
    const auto row = event().getEvent();
    return row ? row : MstAssaultRumbleEventModel::loadAssaultRumbleEvent(kFirst);
}

Opponent findBoss() {
    // The opponent is worked out from the standing on each call and not kept, so it follows the
    // current boss and level. If there is none, an empty Opponent comes back, and callers test its
    // members or npcId.
    const RumbleEvent::Standing& own = event().get();
    return Opponent::ofEvent(own.eventId, own.bossId, own.level).value_or(Opponent());
}

}  // namespace

void ArenaEventScene::initAppearance() {
    open(FOOTER_MENU_ARENA);
    // Only a stored fight of the event type is dealt with first; with another type or none,
    // fetching starts at once.
    const auto fight = ArenaFightRecord::load();
    // Fights of other kinds are left to their own homes.
    fight && fight->getType() == FightType::Event ? whenNoFightWaits(*this, [this] { fetchAll(); })
                                                  : fetchAll();
}

void ArenaEventScene::fetchAll() {
    // Fights are settled along with fetching the standing and the decks, so the screen is built on
    // results that already include them.
    fetch({[](RZHttpAgent& agent, AsyncCallback done) {
               Settlement::settle(ArenaHome::Event, agent, std::move(done));
           },
           &RumbleEvent::fetch, &ArenaDecks::fetchIfUnknown},
          [this] {
              // Making crews may take a while, so it runs under a wait layer. Without missing
              // crews the pictures are loaded directly.
              hasAllCrews() ? loadPictures()
                            : CharacterWaitLayer::cover(*this, [this] { makeFirstCrews(false); });
          });
}

// Puts the player's first crews together; the least ones once the server has refused others.
void ArenaEventScene::makeFirstCrews(bool isLeast) {
    using Wish = AutomaticCrews::Wish;
    ArenaDecks::getInstance().load();
    AutomaticCrews::fillEmptyDecks(ArenaKind::AssaultRumble,
                                   isLeast ? Wish{.mode = Wish::Mode::Least}
                                           : Wish{.mode = Wish::Mode::Powerful, .attribute = 1});
    // There are at most two tries. A refusal of the proper crews calls this method again with
    // isLeast set, and a refusal of those leads home, so the recursion ends.
    askServer(
        this,
        [isLeast](RZHttpAgent& agent, AsyncCallback done) {
            using Crews = ArenaDecks::FirstCrews;
            ArenaDecks::getInstance().saveFirstCrews(isLeast ? Crews::Least : Crews::Proper, agent,
                                                     std::move(done));
        },
        [this, isLeast](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                loadPictures();
            } else if (isLeast) {
                goHome();
            } else {
                makeFirstCrews(true);
            }
        });
}

void ArenaEventScene::loadPictures() {
    std::vector<int64_t> ids;
    // Empty places of the crew are null and have no picture to load.
    for (const DeckCharacter& member : findBoss().members) {
        if (member) {
            ids.push_back(member->characterId);
        }
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids, {this, &ArenaEventScene::show});
}

// ---- the screen ----

void ArenaEventScene::show() {
    constexpr Point kLogo{60, 417};
    constexpr Point kBoard{160, 70};
    if (const auto row = findLook()) {
        SoundManager::fadeOutAndPlayBGM(row->bgmFileName);
    }
    // Everything on the screen hangs on this one node. The depths keep the order: board 1, bases
    // 2, logo and level 3, buttons 4.
    m_content = engine::make<Node>();
    getBaseLayer()->addChild(m_content);
    addBackground();
    addBoss();
    add(m_content, "bottom_bg", kBoard, kMiddle, 1);
    add(m_content, "logo", kLogo, kMiddle, 3);
    addLevel();
    addScores();
    addButtons();
    // tellInvalidFight() is handed to greet() as a step, and the greeting goes on when it calls
    // its argument.
    greet({[this](const Then& then) { tellInvalidFight(then); }});
}

void ArenaEventScene::tellInvalidFight(const Then& then) {
    if (Settlement& settlement = Settlement::get(ArenaHome::Event); settlement.isInvalid) {
        // Cleared through the reference before the popup opens, so that the same invalid fight
        // isn't told again on the next visit.
        settlement = {};
        const auto close = popups().closing(then);
        popups().show(UtilityForPopup::createDetailPopup(
                          rzresource::zurovez_eraro_top::AR_MAINTE_BATTLE_INVALID_POP_TITLE,
                          rzresource::zurovez_eraro_top::AR_MAINTE_BATTLE_INVALID_POP_BODY, close,
                          ScreenPopups::BUTTON_PRIORITY),
                      close);
    } else {
        // With nothing to tell, the next step must still be called here, or the greeting would
        // stop.
        then();
    }
}

void ArenaEventScene::letGo() {
    EventHome::letGo();
    if (!kHasSeenHelp()) {
        // Marked as seen before the help is opened, so it comes up by itself only once, even when
        // there is no help to show. The button on the screen opens it at any time.
        kHasSeenHelp.set(true);
        showHelp(*this);
    }
}

void ArenaEventScene::backButtonPressed() {
    if (!isFree() || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // With another scene below, this one is popped to return to it; as the only scene it has
    // nothing to go back to and goes home.
    engine::Director::instance().getSceneCount() > 1 ? popScene() : goHome();
}

void ArenaEventScene::addBackground() {
    const auto row = findLook();
    const std::string file = row ? row->topScreenBackgroundSsdFileName.value() : "";
    // A missing or unnamed file falls back to the common background. The films below are still
    // looked up by the event's own name, and those that don't exist are skipped.
    setBackground(UtilityForFile::isExistFile(file) ? file : UtilityForScene::BACKGROUND);
    for (const char* const ending : {SeasonLook::FLAGS, SeasonLook::OVERLAY}) {
        if (RZSSPlayer* const film = SeasonLook::createFilm(file, ending)) {
            m_content->addChild(film);
        }
    }
}

void ArenaEventScene::addLevel() {
    constexpr Point kLevel{260, 387};
    constexpr Point kPeriod{245, 435};
    constexpr Point kTimeEnd{120, 10};
    const auto row = event().getEvent();
    const RumbleEvent::Standing& own = event().get();
    // Outside the open event only the greyed plate is drawn, without a number or the time left.
    Sprite* const level =
        add(m_content, isOpen() ? "assault_lv" : "assault_lv_off", kLevel, {0.5f, 0}, 3);
    if (isOpen()) {
        // At the highest level a picture takes the place of the number.
        if (event().isAtHighestLevel()) {
            add(level, "assault_lv_max", {90, 0}, {1, 0});
        } else {
            RZCompactLabelAtlas::add(level, own.level, RZCompactLabelAtlas::ASSAULT_RUMBLE_LEVEL,
                                     {90, 2}, {1, 0});
        }
    }
    if (!isOpen()) {
        return;
    }
    Sprite* const period = add(m_content, "base_period", kPeriod, kMiddle, 3);
    RZLabelTTF* const time = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_11);
    time->setAnchorPoint({1, 0.5f});
    time->setPosition(kTimeEnd);
    period->addChild(time);
    // The text is worked out anew by LiveText, so the time left keeps running. The row is copied
    // into the callback, which therefore doesn't need the event data to stay loaded.
    LiveText::keep(time, [row]() -> std::string {
        using namespace UtilityForDateTime;
        // An endless one has no time left to be told.
        return row && row->endAt != getUnsetTime()
                   ? limitTimeStr(Login::getServerTime(), row->startAt, row->endAt)
                   : "";
    });
}

void ArenaEventScene::addScores() {
    constexpr Point kTotal{0, 155};
    constexpr Point kSingle{0, 182};
    // Scores stay visible after the fights have ended, as long as the state isn't None; the greyed
    // boards carry no numbers.
    const bool hasScores = event().getState() != State::None;
    const std::string ending = hasScores ? "" : "_off";
    Sprite* const total = add(m_content, "score_base" + ending, kTotal, kLeft, 2);
    Sprite* const single = add(m_content, "single_score_base" + ending, kSingle, kLeft, 2);
    if (hasScores) {
        const RumbleEvent::Standing& own = event().get();
        // Negative scores are shown as 0, here and for the single score below.
        RZCompactLabelAtlas::add(total, std::max<int64_t>(0, own.bestScore),
                                 RZCompactLabelAtlas::ASSAULT_RUMBLE_SCORE, {290, 6}, {1, 0});
        RZCompactLabelAtlas::add(single, std::max<int64_t>(0, own.bossScore),
                                 RZCompactLabelAtlas::ASSAULT_RUMBLE_SINGLE_SCORE, {145, 3},
                                 {1, 0});
    }
}

// In colour, or at least large, where he has such pictures.
void ArenaEventScene::addFigure(int characterId) {
    constexpr Point kBoss{160, 260};
    constexpr int kColoured = 2;
    // Tried in order: the coloured film, then the large picture if he has one, then the usual
    // picture. If none can be made, the place stays empty.
    Node* figure =
        UtilityForCharacter::createEffectedCharacterEntireSSPlayer(characterId, kColoured);
    if (!figure) {
        figure = UtilityForCharacter::isDekaCharacter(characterId)
                     ? UtilityForCharacter::createDekaCharacterEntireSprite(characterId)
                     : UtilityForCharacter::createCharacterEntireSprite(characterId);
    }
    if (figure) {
        figure->setPosition(kBoss);
        m_content->addChild(figure);
    }
}

// The boss stands before his crew.
void ArenaEventScene::addBoss() {
    constexpr Point kBase{265, 191};
    constexpr float kIcon = 32;
    constexpr float kRoom = 3 * kIcon;
    Sprite* const base = add(m_content, "enemy_base", kBase, kMiddle, 2);
    if (!isOpen()) {
        return;
    }
    const Opponent boss = findBoss();
    // A larger crew shares the room, or its last ones would stand beyond the screen.
    const auto crew = std::ssize(boss.members) - std::ranges::count(boss.members, nullptr) - 1;
    // Up to three icons keep their 32 points; four share the 96 points of room and get 96 / 4 = 24
    // each.
    const float width = std::min(kIcon, kRoom / std::max(static_cast<float>(crew), 1.0f));
    // Centre of the first icon, with the whole room centred on the base. For a base 120 wide and
    // icons of 32 this is (120 - 96 + 32) / 2 = 28: the room starts at 12, and half an icon is 16.
    float x = (base->getContentSize().width - kRoom + width) / 2;
    for (const DeckCharacter& member : boss.members) {
        // The first member is drawn as the large figure and gets no icon, in line with the one
        // taken off the count above.
        if (member && member == boss.getFirst()) {
            addFigure(member->characterId);
        } else if (member) {
            RZMenuItemSprite* const icon = RZMenuItemSprite::create(
                UtilityForCharacter::createNormalCharacterIconSprite(member->characterId));
            // Scaled by the icon's own width, so that pictures of another size fill the same
            // space.
            icon->setScale(width / icon->getContentSize().width);
            icon->setPosition({x, base->getContentSize().height / 2});
            // Details open on a long tap, and only while the screen is free. The member is copied
            // into the callback, since the local opponent is gone by then.
            icon->setLongTapTarget(whenFree(
                [this, member] { showOpponentsMember(*this, ArenaKind::AssaultRumble, member); }));
            base->addChild(UtilityForLayout::packageCommonButton(icon, TouchPriority::LIST));
            x += width;
        }
    }
}

void ArenaEventScene::addButtons() {
    struct Button {
        const char* picture;
        Point place;
        Point anchor;
        // Buttons with this flag are shown greyed and can't be tapped unless the event is open.
        // Crews can be edited at any time, so their button doesn't have it.
        bool needsEvent;
        std::function<void()> tap;
        bool needsAlliance = false;
    };
    // The ranking can be opened for longer than the fights last, so it has its own condition and
    // isn't part of the table.
    const bool hasRanking = isOpen() || event().getState() == State::Ranking;
    const Button buttons[]{
        {"btn_formation",
         {280, 103},
         kMiddle,
         false,
         [this] {
             pushScene(new CrewEditor({.kind = &ArenaCrews::kind(ArenaKind::AssaultRumble)}));
         }},
        {"btn_alliance_info",
         {290, 235},
         kMiddle,
         true,
         [this] {
             pushScene(ScreenEntries::arenaEventMembers.create([] { return new ArenaEventScene; }));
         },
         true},
        {"btn_mission",
         {0, 115},
         kLeft,
         true,
         [this] { pushScene(ScreenEntries::errands.create(ErrandEntrance::ArenaEvent, false)); }},
        {"btn_rule", {0, 75}, kLeft, true, [this] { ArenaEventRules::show(*this); }},
    };
    // Returns the item and not its menu, so that something can be hung on the button, as is done
    // with the rank. The menu sits at the origin, which makes the places count from the corner of
    // m_content.
    const auto put = [this](const std::string& file, const Point& place, const Point& anchor,
                            std::function<void()> tap) -> Node* {
        RZMenuItemSprite* const item = RZMenuItemSprite::createWithFileName(file);
        item->setAnchorPoint(anchor);
        item->setPosition(place);
        item->enableTapAnimation();
        item->setCallback(whenFree(std::move(tap)));
        RZMenu* const menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        m_content->addChild(menu, 4);
        return item;
    };
    for (const Button& button : buttons) {
        // The event is checked before the alliance. While it is closed the alliance button is
        // therefore greyed, and the lock with its balloon appears only during the open event.
        if (button.needsEvent && !isOpen()) {
            add(m_content, std::string(button.picture) + "_off", button.place, button.anchor, 4);
        } else if (button.needsAlliance &&
                   UserAllianceDataManager::getInstance().getAllianceId() == 0) {
            add(m_content, std::string(button.picture) + "_lock", button.place, button.anchor, 4);
            addUnlockBalloon();
        } else {
            put(formatText("assault_rumble_top_%s.png", button.picture), button.place,
                button.anchor, button.tap);
        }
    }
    if (isOpen()) {
        put("assault_rumble_top_info_arrow.png", {30, 330}, kMiddle, [this] {
            // The boss is looked up at the tap and not when the button is made; without one
            // nothing opens.
            if (const DeckCharacter boss = findBoss().getFirst()) {
                showOpponentsMember(*this, ArenaKind::AssaultRumble, boss);
            }
        });
    }
    if (hasRanking) {
        if (Node* const button = put("assault_rumble_top_btn_ranking.png", {0, 214}, kLeft, [this] {
                Rankings::openEvent(*this, AllianceRank::Event::Arena, event().get().eventId);
            })) {
            addRank(button);
        }
    } else {
        add(m_content, "btn_ranking_off", {0, 214}, kLeft, 4);
    }
    put("common_btn_help_small.png", {126, 421}, kMiddle, [this] { showHelp(*this); });
    addBattleButton();
}

void ArenaEventScene::addUnlockBalloon() {
    constexpr Point kPlace{290, 260};
    RZSSPlayer* const balloon =
        UtilityForLayout::safeCreateForSSPlayer("assault_rumble_top_balloon_alliance_unlock.ssd");
    balloon->setLoop(1);
    balloon->setPosition(kPlace);
    m_content->addChild(balloon, 4);
}

void ArenaEventScene::addRank(Node* button) {
    constexpr Point kEnd{50, 9};
    constexpr float kOutside = 15;
    const int rank = event().get().rank;
    // A rank below 1 means that the player isn't placed, and a picture says so in place of a
    // number.
    if (rank < 1) {
        add(button, "btn_ranking_txt_outside", {button->getContentSize().width / 2, kOutside});
        return;
    }
    // The width is 50 - 4 = 46, and the text ends at kEnd by its right corner. A longer rank can
    // scroll within that.
    RZSlideText* const place =
        RZSlideText::create(std::to_string(rank), {.width = static_cast<int>(kEnd.x) - 4,
                                                   .height = 50,
                                                   .pattern = FontCodes::FONT_PATTERN_12});
    place->setAnchorPoint({1, 0});
    place->setPosition(kEnd);
    place->startInnerScheduler();
    button->addChild(place);
    // Only these languages name what is counted.
    const auto language = RZLanguage::getCurrentLanguage();
    if (language == RZLanguage::LANGUAGE_JAPANESE || language == RZLanguage::LANGUAGE_KOREAN) {
        add(button, "btn_ranking_txt", kEnd, {0, 0});
    }
}

// Called again after challenges are bought or counted. The button, its glow and its light are made
// once; m_marks being set tells later calls to redraw just the marks.
void ArenaEventScene::addBattleButton() {
    constexpr Point kPlace{160, 96};
    constexpr float kStep = 13.5f;
    if (!isOpen()) {
        add(m_content, "btn_battle_off", kPlace, kMiddle, 4);
        return;
    }
    if (!m_marks) {
        RZMenuItemSprite* const item =
            RZMenuItemSprite::createWithFileName("assault_rumble_top_btn_battle.png");
        item->setPosition(kPlace);
        item->enableTapAnimation();
        item->setCallback(whenFree([this] { goToBattle(); }));
        Sprite* const glow = SeasonLook::createGlow("assault_rumble_top_btn_battle_effect.png", 64);
        glow->setPosition(kPlace);
        m_content->addChild(glow, 3);
        Sprite* const light = SeasonLook::createGlow("assault_rumble_top_btn_battle_light.png", 0);
        light->setPosition(engine::Rect({}, item->getContentSize()).center());
        item->addChild(light);
        RZMenu* const menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        m_content->addChild(menu, 4);
        // Kept as a member since it is both the holder of the marks and the sign that the button
        // exists.
        m_marks = engine::make<Node>();
        item->addChild(m_marks);
        const engine::Size size = item->getContentSize();
        m_marks->setPosition({size.width / 2, 12});
    }
    // The old marks are removed first, or a second call would lay new ones over them.
    m_marks->removeAllChildren();
    for (int i = 0; i < event().getChallengesLeft(); ++i) {
        // Three marks stand at -13.5, 0 and 13.5 around the middle of the button. The offset of
        // one step is fixed, so fewer marks fill up from the left.
        add(m_marks, "btn_battle_times_on", {kStep * static_cast<float>(i - 1), 0});
    }
}

// ---- its buttons ----

void ArenaEventScene::goToBattle() {
    // The period is checked again at the tap, since the event may have ended while the screen was
    // open.
    if (!checkArenaPeriod(*this, ArenaPeriod::Event)) {
        return;
    }
    // Without challenges left the tap offers new ones; otherwise it leads to the confirmation with
    // the current boss. An opponent whose npcId is 0 opens nothing.
    if (event().getChallengesLeft() == 0) {
        offerChallenges();
    } else if (Opponent boss = findBoss(); boss.npcId != 0) {
        pushScene(new ArenaConfirmScene(std::move(boss)));
    }
}

void ArenaEventScene::offerChallenges() {
    // The condition is a callback, so it can be asked again when the offer is about to go on, and
    // not just when it is made. askAgain leads back to this same method.
    ChallengeOffer{
        .isNeeded = [] { return isOpen() && event().getChallengesLeft() == 0; },
        .question = {text::RECOVERY_CHALLENGE_COUNT_TEXT_1, text::RECOVERY_CHALLENGE_COUNT_TEXT_2,
                     "", text::RECOVERY_CHALLENGE_COUNT_TEXT_3,
                     text::RECOVERY_CHALLENGE_COUNT_TEXT_4},
        .withoutJewels = {text::RECOVERY_MOVE_SHOP_TEXT_1, text::RECOVERY_MOVE_SHOP_TEXT_2},
        .buy = [this] { buyChallenges(); },
        .askAgain = {this, &ArenaEventScene::offerChallenges}}
        .show(*this);
}

void ArenaEventScene::buyChallenges() {
    // Success redraws the marks and says so, and an ended event leads home. Other results go to
    // readNewsFirst(), and what it doesn't handle is cleared up by asking the server for the real
    // count.
    askServer(this, RumbleEvent::buyChallenges, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            addBattleButton();
            popups().showNotice(text::RECOVERY_COMPLETE_TEXT);
        } else if (result == ASYNC_RESULT_EVENT_ENDED) {
            goHome();
        } else if (!readNewsFirst(*this, result)) {
            countChallenges();
        }
    });
}

// New challenges may be there and paid for, though the answer said nothing of them.
void ArenaEventScene::countChallenges() {
    // Fetches the standing alone and trusts its count over the failed answer. If the event is no
    // longer open by then, there is no battle button to update and the screen is given up.
    fetch({&RumbleEvent::fetch}, [this] { isOpen() ? addBattleButton() : giveUp(); });
}
