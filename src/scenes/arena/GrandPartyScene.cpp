/*
 * Runs the home screen of the grand party: it fetches the standing and the crews, loads the
 * leader's picture and then builds the screen in timed steps. The state shared by all is the
 * GrandParty singleton, which is read anew wherever it is needed, while the scene itself keeps
 * just the loaded pictures, the jewels not yet shown and the leader's figure. When the entrance is
 * over, a first visit makes and saves crews, and any other goes straight to the news. Buttons made
 * by createItem pass through press(), which checks first whether the event has ended.
 */
#include "scenes/arena/GrandPartyScene.h"

#include <algorithm>

#include "data/arena/AutomaticCrews.h"
#include "data/arena/CrewPower.h"
#include "data/arena/GrandParty.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/VersusForms.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ArenaRewards.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/ranking/RewardPages.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/arena/SeasonLook.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_gp_top.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/ResultFilm.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/LastPlace.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::zurovez_eraro_gp_top;
using engine::Node;
using engine::Sprite;

namespace text = rzresource::zurovez_eraro_top;

namespace {

// Drawing order of the base layer's children, from back to front. The overlay lies over the
// leader, and the board over both, so moving an entry changes what covers what.
enum Depth { BACKGROUND, LEADER, OVERLAY, BOARD, BUTTONS, STANDING, PERIOD, HEADER };

GrandParty& party() {
    return GrandParty::getInstance();
}

// Both are needed: an event known from the standing, and a period that is running now. The answer
// can change while the screen is open, so callers ask again instead of keeping it for long.
bool isHeld() {
    return party().get().eventId != 0 && isRunning(ArenaPeriod::GrandParty);
}

RewardContent contentOf(const MstZurovezEraroGpWinBonusModel& bonus) {
    return {.type = bonus.contentType,
            .id = bonus.contentId,
            .quantity = static_cast<int>(bonus.quantity),
            .title = bonus.description,
            .image = bonus.rewardImageFileName};
}

// The leader, of several characters the whole of them; 0 without one.
int findLeader() {
    // The leader comes from the active grand party deck, not from any other arena deck. The result
    // is used both to load the pictures and to create the figure, so the two agree.
    const ArenaDecks& decks = ArenaDecks::getInstance();
    const DeckCharacter& leader = decks.getLeader(decks.getActive(ArenaKind::GrandParty));
    return leader ? VersusForms::getWholeId(leader->characterId) : 0;
}

// The film is always full; the background covers what is still missing.
void fillGauge(Sprite& background, float ratio) {
    const engine::Size size = background.getContentSize();
    const engine::Point middle = engine::Rect({}, size).center();
    RZSSPlayer* const film =
        UtilityForLayout::safeCreateForSSPlayer("zurovez_eraro_top_gp_gauge.ssd");
    film->setPosition(middle);
    background.addChild(film);
    Sprite* const cover = addPicture(background, WIN_COUNT_GAUGE_BG.getFilename(), {}, 1);
    // The cover keeps the upper part of its picture and hangs from the top edge. With a ratio of
    // 0.25 and a height of 100 it is 75 high, and the lowest 25 of the film stay visible.
    cover->setTextureRect({0, 0, size.width, size.height * (1 - ratio)});
    cover->setAnchorPoint({0, 1});
    cover->setPosition({0, size.height});
    addPicture(background, "grand_party_top_gauge_foreground.png", middle, 2);
}

void addGauge(Node& standing) {
    const GrandParty::Standing& own = party().get();
    Sprite* const frame = UtilityForLayout::createSpriteFromRZLayout(WIN_COUNT_GAUGE_FRAME);
    standing.addChild(frame);
    const engine::Size size = frame->getContentSize();
    // 3 wins of 12 give 0.25. A total of 0 would divide by zero and so counts as an empty gauge,
    // and the clamp keeps the cover's height from going negative if there are more wins than the
    // total.
    const float ratio =
        own.totalWins > 0
            ? std::clamp(static_cast<float>(own.wins) / static_cast<float>(own.totalWins), 0.0f,
                         1.0f)
            : 0;
    fillGauge(*addPicture(*frame, WIN_COUNT_GAUGE_BG.getFilename(),
                          {size.width / 2 - 1.5f, size.height / 2 + 1}, 0),
              ratio);

    Sprite* const info = addPicture(*frame, WIN_COUNT_INFO_FRAME.getFilename(), {}, 0);
    const engine::Size room = info->getContentSize();
    info->setPosition({size.width + room.width / 2, size.height / 2 - 18});
    addPicture(*info, "grand_party_top_bubble_win_txt.png", {10, 12}, 0)->setAnchorPoint({0, 0.5f});
    // Anchor 0 lets a number grow to the right from its place, anchor 1 to the left. So the rate
    // stays 6 from the right edge of the frame however many digits it has.
    const auto add = [info](const std::string& number, int font, const engine::Point& place,
                            float anchor) {
        if (RZLabelAtlas* const label = addNumber(*info, font, place, 0)) {
            label->setAnchorPoint({anchor, 0.5f});
            label->setString(number);
        }
    };
    add(formatText("%d/%d", own.wins, own.totalWins), RZLabelAtlas::FONT_TYPE_ITEM_EXCHANGE_TIME,
        {12, 23}, 0);
    add(own.rankRate + "%", RZLabelAtlas::FONT_TYPE_NUMBER_14_3, {room.width - 6, 12}, 1);
}

void addNextRewards(Node& standing) {
    constexpr engine::Point kAbove{-22, 49};
    constexpr float kIcon = 34;
    constexpr int kMost = 3;
    Sprite* const frame = addPicture(standing, NEXT_WIN_REWARD_FRAME.getFilename(),
                                     REWARD_BUTTON.getCenterPoint() + kAbove, 0);
    int shown = 0;
    for (const auto& bonus : party().getNextBonuses(party().get().wins)) {
        // After three icons the remaining bonuses get no sprite and fall through the loop.
        Sprite* const icon =
            shown < kMost ? Sprite::create(contentOf(bonus).getIconFilename()) : nullptr;
        if (icon) {
            icon->setScale(kIcon / icon->getContentSize().width);
            // The counter goes up only for an icon that could be made, so a missing picture leaves
            // no hole. The places are 23, 59 and 95.
            icon->setPosition({23 + 36 * static_cast<float>(shown++), 34});
            frame->addChild(icon);
        }
    }
}

std::vector<HelpTopic> createHelp() {
    // Each title goes with the number of its pictures. The order matters, since the topic's place
    // in this table becomes part of the file names.
    const std::pair<const rzresource::StringResource&, int> topics[]{{text::GP_HELP_MESSAGE_1, 1},
                                                                     {text::GP_HELP_MESSAGE_2, 3},
                                                                     {text::GP_HELP_MESSAGE_3, 4},
                                                                     {text::GP_HELP_MESSAGE_4, 1}};
    std::vector<HelpTopic> help;
    for (const auto& [title, count] : topics) {
        HelpTopic topic{.title = title};
        for (int picture = 1; picture <= count; ++picture) {
            // The topic is added to help only after its pictures, so size() + 1 is its own number
            // counted from 1. The second topic gets grand_party_help_02_01.png to
            // grand_party_help_02_03.png.
            topic.pictures.push_back(formatText("grand_party_help_%02d_%02d.png",
                                                static_cast<int>(help.size()) + 1, picture));
        }
        help.push_back(topic);
    }
    return help;
}

}  // namespace

void GrandPartyScene::initAppearance() {
    open(FOOTER_MENU_ARENA);
    whenNoMatchWaits(*this, [this] { fetchAll(); });
}

// The requests are nested because each step needs the one before: the jewels won are known only
// from the party's standing, and the leader only from the decks. Nothing is drawn until the last
// one is through.
void GrandPartyScene::fetchAll() {
    fetch({&GrandParty::fetch}, [this] {
        // Held before the screen is built; tellWins() hands the same m_unseen to the header when
        // it shows the jewels.
        m_unseen.hold({.jewels = party().get().jewelsWon});
        fetch({&ArenaDecks::fetchIfUnknown}, [this] {
            loadLeader({this, &GrandPartyScene::show});
        });
    });
}

// Loads what the leader's figure needs and then goes on with the given step. Without a leader the
// list of ids is empty, and the step is still handed over. Whoever may have changed the leader has
// to come through here before addLeader().
void GrandPartyScene::loadLeader(const FastDelegate0& then) {
    std::vector<int64_t> ids;
    if (const int leader = findLeader()) {
        ids.push_back(leader);
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids, then);
}

// ---- the first visit ----

// His crews make themselves up. With too few characters for three he comes back later.
void GrandPartyScene::makeFirstCrews() {
    ArenaDecks& decks = ArenaDecks::getInstance();
    AutomaticCrews::fillEmptyParties();
    for (size_t crew = 0; crew < ArenaDecks::DECKS_OF_PARTY; ++crew) {
        // A single crew without a main member is enough to stop. This path saves nothing and does
        // not finish the lesson; closing the message leads home.
        if (!decks.get(ArenaKind::GrandParty, crew).hasMainMember()) {
            decks.load();
            Lesson::show(
                *this, {{.words = {text::GP_TUTORIAL_PARTY}}}, [this] { goHome(); },
                Lesson::BackKey::Taps);
            return;
        }
    }
    std::vector<std::string> pictures;
    // The pictures of all topics are joined into one run, 1 + 3 + 4 + 1 = 9 of them, under the
    // first topic's title. Saving begins when he closes them.
    for (const HelpTopic& topic : createHelp()) {
        pictures.insert(pictures.end(), topic.pictures.begin(), topic.pictures.end());
    }
    showHelpPictures(
        *this, pictures, [this] { saveFirstCrews(); }, text::GP_HELP_MESSAGE_1);
}

// Saving the crews and finishing the lesson go into one fetch. The leader's pictures are loaded
// afterwards, because the crews just made may have given him a leader that was unknown when the
// screen was fetched.
void GrandPartyScene::saveFirstCrews() {
    fetch({[](RZHttpAgent& agent, AsyncCallback done) {
               ArenaDecks::getInstance().save(ArenaKind::GrandParty, agent, std::move(done));
           },
           &GrandParty::finishLesson},
          [this] {
              loadLeader({this, &GrandPartyScene::endFirstVisit});
          });
}

// Catches up on what endEntrance() left out for a first visit: the figure of the new leader, and
// then the news.
void GrandPartyScene::endFirstVisit() {
    addLeader();
    tellAll();
}

// ---- the screen ----

void GrandPartyScene::show() {
    constexpr float kSlide = 0.4f;
    // Leaves a way to make a fresh scene, not a pointer to this one, so the place can be opened
    // again after this scene is gone.
    LastPlace::set([]() -> RZSceneBase* { return new GrandPartyScene; });
    addBackground();
    Node* const board = UtilityForLayout::createSpriteFromRZLayout(BOTTOM_BOARD);
    UIAnimation::addEaseMoveFrom(board, {0, -480}, kSlide, 0.5f);
    getBaseLayer()->addChild(board, BOARD);
    // Each wait counts from the step before, as the actions run in one sequence: the header comes
    // at 0.4 seconds, the period at 0.8, the leader at 1.0, the buttons at 1.3, and the end at
    // 1.8. Changing one wait moves all steps after it.
    const std::pair<float, void (GrandPartyScene::*)()> steps[]{
        {0.4f, &GrandPartyScene::addHeader},     {0.4f, &GrandPartyScene::addPeriod},
        {0.2f, &GrandPartyScene::letLeaderFall}, {0.3f, &GrandPartyScene::addWays},
        {0.5f, &GrandPartyScene::endEntrance},
    };
    std::vector<engine::Ref<engine::IntervalAction>> entrance;
    for (const auto& [wait, step] : steps) {
        entrance.emplace_back(engine::Delay::create(wait));
        // The step is copied into the lambda by name, since the loop's variable is gone when the
        // action runs.
        entrance.emplace_back(engine::Call::create([this, step = step] { (this->*step)(); }));
    }
    runAction(engine::Sequence::create(entrance));
}

void GrandPartyScene::addHeader() {
    SoundManager::playSE("se_sys_koukanjo.ogg");
    RZSSPlayer* const logo = UtilityForLayout::safeCreateForSSPlayer(HEADER_LOGO.getFilename());
    logo->setPosition(UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(logo, HEADER);
}

void GrandPartyScene::addPeriod() {
    constexpr engine::Point kTerm{274, 424};
    constexpr engine::Point kTime{50, 15};
    Node* const term = UtilityForLayout::safeCreateForCCSprite(EVENT_INFO_BASE.getFilename());
    term->setPosition(kTerm);
    UIAnimation::dropIn(term);
    getBaseLayer()->addChild(term, PERIOD);
    RZLabelTTF* const time = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_7);
    time->setPosition(kTime);
    term->addChild(time);
    // The event is taken once, but the time and isHeld() are read whenever the text is made, so
    // the countdown can give way to the words for no event. Between events the pointer is null and
    // is tested before its dates are used.
    LiveText::keep(time, [event = party().getEvent()] {
        const int64_t now = Login::getServerTime();
        return event && isHeld()
                   ? std::string(text::SEASON_INFO_REMAIN_TIME_DESCRIPTION) +
                         UtilityForDateTime::countdownStr(now, event->startAt->timeStamp(),
                                                          event->endAt->timeStamp())
                   : std::string(text::GP_EVENT_INFO_NOT_HELD);
    });
}

void GrandPartyScene::letLeaderFall() {
    addLeader();
    // Without a leader, or without a picture of him, there is nothing to let fall.
    if (m_leader) {
        SeasonLook::letFall(*m_leader);
    }
}

void GrandPartyScene::addWays() {
    addStanding();
    addMatchButton();
    RZMenuItemSprite* const crews = createItem(DECKEDIT_BUTTON, [this] {
        pushScene(new CrewEditor({.kind = &ArenaCrews::kind(ArenaKind::GrandParty)}));
    });
    getBaseLayer()->addChild(SeasonLook::createGrowing(*crews), BUTTONS);
    constexpr engine::Point kOutOfHeader{0, -4};
    // The topics are built at the tap, not kept with the button.
    RZMenuItemSprite* const help = createItem(
        HELP_BUTTON, [this] { showHelpTopics(*this, text::GP_HELP_TITLE, createHelp()); });
    help->setPosition(help->getPosition() + kOutOfHeader);
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(help, TouchPriority::LIST),
                             HEADER);
}

// On a first visit the news has to wait: the crews come first, and endFirstVisit() calls tellAll()
// when they are saved.
void GrandPartyScene::endEntrance() {
    party().get().isFirstVisit ? CharacterWaitLayer::cover(*this, [this] { makeFirstCrews(); })
                               : tellAll();
}

// Between two events it looks as in the first one.
void GrandPartyScene::addBackground() {
    constexpr int64_t kFirst = 1;
    auto event = party().getEvent();
    // The first event's look stands in only for the music and the background. It is not stored, so
    // the buttons still see that no event is held.
    if (!event) {
        event = MstZurovezEraroGpModel::createZurovezEraroGpModel(kFirst);
    }
    if (event) {
        SoundManager::fadeOutAndPlayBGM(event->bgmFileName);
    }
    const std::string file = event ? event->topScreenBackgroundSsdFileName.value() : "";
    // A file that is not there leaves the background as it is. The two films below are looked for
    // by the same name with different endings, and each may be absent on its own.
    if (UtilityForFile::isExistFile(file)) {
        setBackground(file);
    }
    for (const auto& [ending, depth] :
         {std::pair(SeasonLook::FLAGS, BACKGROUND), {SeasonLook::OVERLAY, OVERLAY}}) {
        if (RZSSPlayer* const film = SeasonLook::createFilm(file, ending)) {
            getBaseLayer()->addChild(film, depth);
        }
    }
}

void GrandPartyScene::addLeader() {
    // The old figure goes first, because this is called again after a first visit and after each
    // return from another scene. Otherwise two leaders would stand over one another.
    removePart(m_leader);
    const int leader = findLeader();
    if (Sprite* const figure =
            leader ? UtilityForCharacter::createCharacterEntireSprite(leader) : nullptr) {
        figure->setPosition(rzlayout::zurovez_eraro_top::REWARD_CHARACTER.getCenterPoint());
        getBaseLayer()->addChild(figure, LEADER);
        m_leader = figure;
    }
}

RZMenuItemSprite* GrandPartyScene::createItem(const rzlayout::Layout& picture,
                                              std::function<void()> tap) {
    RZMenuItemSprite* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(picture);
    item->enableTapAnimation();
    // The tap is wrapped here, so a button made this way cannot skip the checks in press().
    item->setCallback(press(std::move(tap)));
    return item;
}

// Rules, rewards and how far he is come in together.
void GrandPartyScene::addStanding() {
    constexpr float kSlide = 0.2f;
    // Read once, so that the pictures, the enabled state and the gauge cannot disagree if the
    // period ends during the building.
    const bool held = isHeld();
    Node* const standing = engine::make<Node>();
    const auto add = [&](const rzlayout::Layout& frame, const rzlayout::Layout& picture,
                         std::function<void()> tap) {
        constexpr engine::Point kAside{0.5f, -1};
        addPicture(*standing, frame.getFilename(), picture.getCenterPoint() + kAside, 0);
        RZMenuItemSprite* const item = createItem(picture, std::move(tap));
        item->setEnabled(held);
        standing->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
    };
    add(RULE_BUTTON_FRAME, held ? RULE_BUTTON : RULE_BUTTON_OFF, [this] {
        const auto close = popups().closing();
        popups().show(UtilityForPopup::createDetailPopup(
                          "", getArenaRules(ArenaKind::GrandParty).getDescription(), close,
                          ScreenPopups::BUTTON_PRIORITY),
                      close);
    });
    add(REWARD_BUTTON_FRAME, held ? REWARD_BUTTON : REWARD_BUTTON_OFF, [this] {
        // The standing is read at the tap, so the reward pages get the current event and wins.
        const auto& own = party().get();
        pushScene(new RewardsScene(RewardPages::grandParty(own.eventId, own.wins)));
    });
    if (held) {
        addNextRewards(*standing);
        addGauge(*standing);
    }
    UIAnimation::slidIn(standing, UIAnimation::kLocationLeft, nullptr, kSlide);
    getBaseLayer()->addChild(standing, STANDING);
}

void GrandPartyScene::addMatchButton() {
    constexpr int kTwo = 2;
    const auto event = party().getEvent();
    // The button exists in two forms. An event with 2 challenges a day gets the first; any other
    // count, and no event at all, gets the one for 3.
    const bool isTwo = event && event->maxDailyChallengeCount == kTwo;
    const rzlayout::Layout& picture = isTwo ? GP_MATCH_BUTTON_2 : GP_MATCH_BUTTON_3;
    RZMenuItemSprite* const item = createItem(picture, [this] { goToMatch(); });
    item->setEnabled(isHeld());
    getBaseLayer()->addChild(
        SeasonLook::createMatchButton(*item, picture,
                                      isTwo ? GP_MATCH_BUTTON_2_LIGHT : GP_MATCH_BUTTON_3_LIGHT,
                                      GP_MATCH_BUTTON_EFFECT),
        BUTTONS);
    // Without a running event the button is covered by a mask and shows no challenges.
    if (!isHeld()) {
        item->addChild(UtilityForLayout::createSpriteFromRZLayout(GP_MATCH_BUTTON_MASK_NOT_HELD));
        return;
    }
    // One mark for each challenge left, 3.8 apart. With marks 20 wide, they start at 54.5 and 78.3
    // on the button for two, and at 48, 71.8 and 95.6 on the one for three.
    const float width = REMAIN_CHALLENGE_COUNT.getRect().width;
    for (int i = 0; i < party().getChallengesLeft(); ++i) {
        addPicture(*item, REMAIN_CHALLENGE_COUNT.getFilename(),
                   {(isTwo ? 54.5f : 48) + static_cast<float>(i) * (width + 3.8f), 11}, 0);
    }
}

void GrandPartyScene::callbackFromPopScene() {
    // He may come back from the crew editor with another leader, so the picture is loaded and the
    // figure replaced. If the event ended meanwhile, leaveIfOver() takes over and nothing is
    // reloaded.
    if (isFree() && !leaveIfOver()) {
        loadLeader({this, &GrandPartyScene::addLeader});
    }
}

// ---- what has happened meanwhile ----

void GrandPartyScene::tellAll() {
    greet({[this](const Then& then) { tellStart(then); },
           [this](const Then& then) { tellInvalidMatch(then); },
           [this](const Then& then) { tellRechallenge(then); },
           [this](const Then& then) { tellWins(then); }});
}

void GrandPartyScene::tellStart(const Then& then) {
    if (!party().needsGreeting() || !isHeld()) {
        then();
        return;
    }
    constexpr engine::Point kClose{160, 48};
    RZMenuItemSprite* const close =
        RZMenuItemSprite::createWithFileName("zurovez_eraro_season_btn_close.png");
    if (close) {
        close->setPosition(kClose);
    }
    // The greeting is noted only once the guide has been closed, and before the next step begins.
    const auto told = [then] {
        party().noteGreeting();
        then();
    };
    const auto guide = [this, told] {
        Lesson::show(*this, {{.words = {text::GP_EVENT_START_GUIDE}, .mask = nullptr}}, told,
                     Lesson::BackKey::Taps);
    };
    ResultFilm* const film =
        ResultFilm::create({.file = "zurovez_eraro_gp_season_start.ssd", .button = close}, guide);
    // The guide follows the film, or comes at once if the film cannot be made. Either way it ends
    // in told, so the chain goes on.
    film ? popups().add(film) : guide();
}

void GrandPartyScene::tellInvalidMatch(const Then& then) {
    if (party().get().isMatchInvalid) {
        popups().showNotice(std::string(text::GP_MATCH_INVALIDATED_POPUP_TITLE) + "\n\n" +
                                text::GP_MATCH_INVALIDATED_POPUP_BODY.get(),
                            then);
    } else {
        then();
    }
}

void GrandPartyScene::tellRechallenge(const Then& then) {
    const GrandParty::Standing& own = party().get();
    // A rechallenge is mentioned only if the condition for this event and this number of wins has
    // a limit other than 0.
    if (own.hasRechallenged &&
        MstZurovezEraroGpConditionModel::getRechallengeLimitCount(own.eventId, own.wins) != 0) {
        popups().showNotice(formatText(text::GP_EXISTS_RECHALLENGE_RIGHT_POPUP_BODY.get(),
                                       party().getRechallengesLeft()),
                            then);
    } else {
        then();
    }
}

void GrandPartyScene::tellWins(const Then& then) {
    GiftsLayer::tell(*this, ArenaRewards::partyWins(party().get().wonBonusIds), {}, [this, then] {
        // The jewels reach the header after the gifts have been told. With 0 won, the header is
        // left alone.
        if (const int jewels = party().get().jewelsWon) {
            getCommonMenu()->getHeader().showReward(m_unseen, {.jewels = jewels});
        }
        then();
    });
}

// ---- its buttons ----

std::function<void()> GrandPartyScene::press(std::function<void()> then) {
    return whenFree([this, then = std::move(then)] {
        if (!leaveIfOver()) {
            then();
        }
    });
}

bool GrandPartyScene::leaveIfOver() {
    const auto event = party().getEvent();
    // The period is checked only when a known event's end lies before the server's time, as &&
    // stops at the first false. At the very second of the end, and without any event, the answer
    // is still false.
    return event && event->endAt->timeStamp() < Login::getServerTime() &&
           !checkArenaPeriod(*this, ArenaPeriod::GrandParty);
}

void GrandPartyScene::goToMatch() {
    const ArenaDecks& decks = ArenaDecks::getInstance();
    // All crews of the party must have a main member, not just the active one. The first without
    // is enough for the notice, and nothing else is checked.
    for (size_t crew = 0; crew < decks.getCount(ArenaKind::GrandParty); ++crew) {
        if (!decks.get(ArenaKind::GrandParty, crew).hasMainMember()) {
            popups().showNotice(text::GP_REQUEST_EDIT_DECK_POPUP_BODY);
            return;
        }
    }
    // The room in his box is looked at before the challenges are counted. The function making a
    // new scene is the way back here.
    whenBoxAllows(
        *this,
        {text::GP_CHARACTER_MAX_TITLE, text::CHARACTER_MAX_LINE_1, text::GP_CHARACTER_MAX_LINE_2},
        {BoxRules::arena, [] { return new GrandPartyScene; }}, [this] { openMatch(); });
}

void GrandPartyScene::openMatch() {
    // Asked only now, after the other checks, so with none left he gets the notice instead of the
    // list of opponents.
    if (party().getChallengesLeft() > 0) {
        pushScene(new OpponentsScene(FightType::GrandParty));
    } else {
        popups().showNotice(std::string(text::RECOVER_STAMINA_LINE_1) + "\n" +
                            text::RECOVER_STAMINA_LINE_2.get());
    }
}
