/*
 * Runs the entrance screen of the trail event. initAppearance() fetches the event's state and
 * loads the characters, then show() builds the screen and starts the greetings; without an event
 * giveUp() leads to the store instead. The builders read TrailTop and TrailGuides, and while the
 * player is at the lesson's top they leave out or lock much of the screen. The start button goes
 * through start(), which checks stamina and box, to enterMap(), which replaces this screen with
 * the map.
 */
#include "scenes/trail/TrailTopScene.h"

#include "data/trail/TrailAdventurer.h"
#include "data/trail/TrailGuides.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "data/user/HeldTickets.h"
#include "db/models/StoredValue.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "engine/Actions.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "scenes/trail/TrailHelp.h"
#include "scenes/trail/TrailMapScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/trail_top.h"
#include "text/trail_tutorial.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/header.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace text = rzresource::trail_top;

namespace {

// The id of the event announced last, 0 before the first. It is compared for equality, so a
// different event is announced whatever its number.
constexpr StoredValue<int> kStartedEvent{"trail_showed_event_start_popup_id", 0, Store::Main};

// Drawn from the back to the front: a later name lies above an earlier one on the same parent.
enum Depth { GROUND, LOGO, CHARACTER, BUTTONS, STAMINA, LEVEL, PERIOD, FILM };

std::string countToNextDay() {
    return UtilityForDateTime::getTimeLabelNextDayChange(Clock::wallSeconds());
}

}  // namespace

void TrailTopScene::initAppearance() {
    TrailRun::getInstance().forget();
    QuestResultParameter::getInstance().settle();
    open(FOOTER_MENU_ADVENTURE);
    // What is kept is a way to make this screen anew, not the screen itself, so the lambda
    // captures nothing.
    LastPlace::set([]() -> RZSceneBase* { return new TrailTopScene; });
    fetch({&TrailTop::fetch}, [this] {
        const auto event = TrailTop::getInstance().findEvent();
        // Even after the fetch there may be no event. show() and several builders use it without
        // asking again, so it has to be settled here.
        if (!event) {
            giveUp();
            return;
        }
        // Chosen before the load, since his resources are loaded along with the character's.
        // addStart() uses the same number for his figure.
        m_adventurer = getTrailAdventurer();
        loadResources(this, m_resources, RESOURCE_CHARACTERS,
                      {event->topScreenDisplayCharacterId, m_adventurer},
                      {this, &TrailTopScene::show});
    });
}

// What was won can still be exchanged.
void TrailTopScene::giveUp() {
    replaceScene(new ExchangeStoreScene(StoreLook::TRAIL));
}

// ---- what there is to see ----

void TrailTopScene::show() {
    const auto event = TrailTop::getInstance().findEvent();
    SoundManager::fadeOutAndPlayBGM("bgm_trail_top_001.awb");
    addPicture(*getBaseLayer(), event->topBgImageFileName, {160, 240}, GROUND);
    engine::Sprite* const logo = addPicture(*getBaseLayer(), "trail_title.png", {0, 398}, LOGO);
    // A logo 200 wide is put at x = 106, which leaves its left edge 6 from the border as long as
    // it is anchored in its middle.
    logo->setPositionX(logo->getContentSize().width / 2 + 6);
    addCharacter();
    addButtons(*logo);
    addStart();
    // updateStamina() copes with the parts left out here: the list of pieces is then empty and
    // m_recovery null.
    if (!TrailGuides::getInstance().isAtLessonsTop()) {
        addStamina();
        addPeriod();
        addCampaign();
    } else {
        addPicture(*logo, "trail_logo_label_tutorial.png", {logo->getContentSize().width / 2, 0},
                   LOGO);
        addPicture(*getBaseLayer(), "trail_balloon_tutorial.png", {320, 430}, {1, 1}, PERIOD);
    }
    // Comes last because the lesson in explainStart() points at m_start, which addStart() sets.
    // Each greeting has to call its then, even if it shows nothing, or what waits behind it does
    // not go on.
    greet({[this](const Then& then) { welcome(then); },
           [this](const Then& then) { announceEvent(then); }});
}

void TrailTopScene::addButtons(engine::Node& logo) {
    constexpr engine::Color3 kGrey{128, 128, 128};
    engine::Node& base = *getBaseLayer();
    const bool isLesson = TrailGuides::getInstance().isAtLessonsTop();
    const auto openErrands = [this] {
        pushScene(ScreenEntries::errands.create(ErrandEntrance::Trail, false));
    };
    const auto showCharacter = [this] {
        // Looked up again at the tap rather than captured: the event may be gone since the screen
        // was built, and then the tap does nothing.
        if (const auto event = TrailTop::getInstance().findEvent()) {
            CharacterVisit::highest()
                .ofKind(static_cast<int>(event->topScreenDisplayCharacterId))
                .open(*this);
        }
    };
    const float width = logo.getContentSize().width;
    // These are the buttons that the lesson locks. The one for the character is added outside the
    // list and so stays usable in the lesson.
    const std::vector<RZMenu*> others{
        addPictureButton(logo, "common_btn_help_small.png", {10, 10}, LOGO,
                         whenFree([this] { showTrailHelp(*this); })),
        addPictureButton(logo, "common_btn_list_small.png", {width - 10, 10}, LOGO,
                         whenFree([this] { showTrailFriends(*this, false); })),
        addPictureButton(base, "trail_btn_mission.png", {174, 110}, BUTTONS, whenFree(openErrands)),
        addPictureButton(base, "trail_btn_reward.png", {268, 110}, BUTTONS, whenFree([this] {
                             showBossRewards(*this, TrailTop::getInstance().defeatLevel);
                         }))};
    for (RZMenu* const button : others) {
        if (button && isLesson) {
            button->setEnabled(false);
            UtilityForKorvel::setColorRecursive(button, kGrey);
        }
    }
    addPictureButton(base, "trail_btn_charainfo.png", {50, 292}, BUTTONS, whenFree(showCharacter));
    // The store and the defeated level are left out of the lesson altogether, not just greyed.
    if (isLesson) {
        return;
    }
    RZMenu* const store =
        addPictureButton(base, "trail_btn_exchanges.png", {242, 382}, BUTTONS,
                         whenFree([this] { pushScene(new ExchangeStoreScene(StoreLook::TRAIL)); }));
    // The number belongs on the menu's first child, the item, whose size and coordinates it uses.
    // front() relies on the menu having one.
    engine::Node* const face = store ? store->getChildren().front().get() : nullptr;
    if (RZLabelAtlas* const tickets = face
                                          ? addNumber(*face, RZLabelAtlas::FONT_TYPE_NUMBER_14_2,
                                                      {face->getContentSize().width - 18, 15.5f}, 1)
                                          : nullptr) {
        // Anchored at its right edge, so a longer number grows to the left and keeps its distance
        // of 18 from the border.
        tickets->setAnchorPoint({1, 0.5f});
        // Read again by LiveText, because the count can change while the store lies above this
        // screen. The defeated level below is written once.
        LiveText::keep(tickets, [] { return std::to_string(HeldTickets::trailTickets().count()); });
    }
    engine::Sprite* const label = addPicture(base, "trail_label_defeat_lv.png", {268, 170}, LEVEL);
    if (RZLabelAtlas* const level = addNumber(*label, RZLabelAtlas::FONT_TYPE_NUMBER_23_ORANGE_BIG,
                                              {label->getContentSize().width / 2, -18}, 0)) {
        level->setString(std::to_string(TrailTop::getInstance().defeatLevel));
    }
}

void TrailTopScene::addStamina() {
    engine::Sprite* const ground =
        addPicture(*getBaseLayer(), "trail_base_stamina.png", {160, 70}, STAMINA);
    // All pieces are made at once, 17.5 apart: the first at x = 136.5, the third at 171.5. Later
    // changes of stamina just show or hide them.
    for (int i = 0; i < TrailTop::MOST_STAMINA; ++i) {
        m_pieces.push_back(addPicture(*ground, "trail_gauge_stamina.png",
                                      {136.5f + 17.5f * static_cast<float>(i), 16}, 0));
    }
    // Holds the countdown, the plus button and its sign, so that one setVisible() in
    // updateStamina() hides them together when the stamina is full.
    m_recovery = engine::Node::create();
    ground->addChild(m_recovery, 1);
    addPicture(*m_recovery, rzlayout::header::STAMINA_TIME_REMAINING.getFilename(), {130, 30}, 0);
    if (RZLabelAtlas* const time =
            addNumber(*m_recovery, RZLabelAtlas::FONT_TYPE_NUMBER_14_2, {172, 30}, 0)) {
        LiveText::keep(time, countToNextDay);
    }
    addPictureButton(*m_recovery, "header_btn_plus_stamina.png", {295, 15}, 0,
                     whenFree([this] { offerStamina(); }));
    if (RZSSPlayer* const sign = RZSSPlayer::create("trail_attention_stamina_plus.ssd", 0)) {
        sign->setPosition({295, 15});
        m_recovery->addChild(sign);
    }
    // Needed at the end: until then every piece is visible, whatever the player has.
    updateStamina();
}

void TrailTopScene::updateStamina() {
    const int stamina = TrailTop::getInstance().stamina;
    for (size_t i = 0; i < m_pieces.size(); ++i) {
        // With a stamina of 2 the pieces 0 and 1 are shown. More than there are pieces just shows
        // them all.
        m_pieces[i]->setVisible(static_cast<int>(i) < stamina);
    }
    if (m_recovery) {
        m_recovery->setVisible(stamina < TrailTop::MOST_STAMINA);
    }
}

void TrailTopScene::addPeriod() {
    const auto event = TrailTop::getInstance().findEvent();
    engine::Sprite* const ground =
        addPicture(*getBaseLayer(), "trail_base_period.png", {242, 442}, PERIOD);
    // Takes both times by value as plain numbers, since the event found here is gone when the
    // label is next refreshed.
    engine::Node* const left = LiveText::createSliding(
        80, FontCodes::FONT_PATTERN_10,
        [start = event->startAt->timeStamp(), end = event->endAt->timeStamp()] {
            return UtilityForDateTime::limitTimeStr(Clock::wallSeconds(), start, end);
        });
    left->setPosition({136, 13});
    ground->addChild(left);
}

void TrailTopScene::addCharacter() {
    const int id =
        static_cast<int>(TrailTop::getInstance().findEvent()->topScreenDisplayCharacterId);
    // An id of 0 or less means that no character is shown; the rest of the screen does not depend
    // on one.
    if (id <= 0) {
        return;
    }
    if (CCMask* const shown = CCMask::createFromCorner(
            "trail_mask_mainchara.png", UtilityForCharacter::getCharacterEntireFilename(id), {}, 1,
            {0, 0})) {
        shown->setScale(0.75f);
        shown->setPosition({180, 252});
        getBaseLayer()->addChild(shown, CHARACTER);
    }
}

void TrailTopScene::addStart() {
    const bool isNew = !TrailTop::getInstance().isOnTheWay;
    // A tap on the adventurer counts, too, who stands on the plate.
    engine::Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite("trail_btn_start_base.png");
    const engine::Size size = plate->getContentSize();
    // An empty sprite that serves as the area for taps. For a plate 40 high it is 80 high, and the
    // plate, anchored at its bottom, fills the lower half.
    engine::Sprite* const area = engine::Sprite::create();
    area->setContentSize({size.width, 2 * size.height});
    RZMenuItemSprite* const item = RZMenuItemSprite::create(area);
    item->setCallback(whenFree([this] { start(); }));
    item->enableTapAnimation();
    item->setPosition({70, 136});
    UtilityForKorvel::addChildAt(item, plate, {size.width / 2, 0}, {0.5f, 0});
    // Keeps the packaged button, not the item in it; explainStart() therefore takes the first
    // child to get at the item.
    m_start = UtilityForLayout::packageCommonButton(item, TouchPriority::LIST);
    getBaseLayer()->addChild(m_start, BUTTONS);
    // Adventurer 7 gives "motion_0007_wait.ssd". If there is no such file, the plate stands
    // without a figure and still works.
    const std::string figure = formatText("motion_%04d_wait.ssd", m_adventurer);
    if (RZSSPlayer* const player =
            UtilityForFile::isExistFile(figure) ? RZSSPlayer::create(figure, 0) : nullptr) {
        player->setNoCache(true);
        player->setPosition({size.width / 2, 28});
        plate->addChild(player);
    }
    engine::Sprite* const words = addPicture(
        *plate, isNew ? "trail_btn_start_text.png" : "trail_btn_resume_text.png", {0, 0}, 1);
    words->setAnchorPoint({0, 0});
    // A new run is paid for, a resumed one is not, so the stamina label goes with the first. The
    // lesson does without it, too.
    if (isNew && !TrailGuides::getInstance().isAtLessonsTop()) {
        addPicture(*words, "trail_btn_start_label_stamina.png",
                   {words->getContentSize().width / 2, 6}, 0);
    }
}

// Runs again each time a campaign ends, when the event itself may be over; hence the test for it
// here.
void TrailTopScene::addCampaign() {
    const auto event = TrailTop::getInstance().findEvent();
    const auto end = event
                         ? MstErrandGroupModel::getAvailableEarliestEndAtOf(
                               rizud::alt_json::readIds(event->campaignErrandGroupIdsJson.value()),
                               Clock::wallSeconds())
                         : std::nullopt;
    // An unset end counts as no campaign, as there would be nothing to count down to.
    if (!end || *end == UtilityForDateTime::getUnsetTime()) {
        return;
    }
    engine::Sprite* const balloon =
        addPicture(*getBaseLayer(), "trail_campaign_bubble.png", {175, 143}, BUTTONS);
    engine::Node* const left = LiveText::createSliding(
        static_cast<int>(balloon->getContentSize().width), FontCodes::FONT_PATTERN_10, [end] {
            return rzresource::common::REMAINING_FOR_HOUR_MINUTE.get() +
                   UtilityForDateTime::countdownStr(Clock::wallSeconds(), 0, *end);
        });
    left->setPosition({balloon->getContentSize().width / 2, 18});
    balloon->addChild(left);
    UIAnimation::keepBobbing(balloon);
    // At its end another campaign may be on.
    LiveText::keep(
        balloon, [end] { return std::string(Clock::wallSeconds() > *end ? "over" : ""); },
        [this, balloon](const std::string&) {
            // Not at once: the LiveText that calls this belongs to the balloon.
            balloon->runAction(engine::Call::create([this, balloon] {
                // With an end of 1000 the watched text is empty up to 1000 and becomes "over" at
                // 1001, which leads here. The old balloon goes before addCampaign() looks for the
                // next end, so two do not overlap; if none is found, the place stays empty.
                balloon->removeFromParent();
                addCampaign();
            }));
        });
}

// ---- before he may do anything ----

void TrailTopScene::welcome(const Then& then) {
    TrailGuides& guides = TrailGuides::getInstance();
    const bool isLesson = guides.isAtLessonsTop();
    // The lesson and the normal entrance have a mark each, so whoever was greeted in the lesson
    // still gets the introduction later.
    const TrailGuide greeting = isLesson ? TrailGuide::LessonWelcome : TrailGuide::Help;
    if (guides.wasShown(greeting)) {
        then();
        return;
    }
    // Marked before it is shown: a greeting that is cut short does not come again.
    guides.setShown(greeting);
    isLesson ? showFilmUntilTap(*this, "trail_tutorial_pop_01.ssd", then)
             : showTrailIntroduction(*this, then);
}

// Once for each event. Its button comes with the animation's mark, or when that is over.
void TrailTopScene::announceEvent(const Then& then) {
    const int event = static_cast<int>(TrailTop::getInstance().getEventId());
    if (kStartedEvent() == event) {
        then();
        return;
    }
    // With 12 stored and event 13 running, 13 is stored here and the film plays; on the next visit
    // the test above passes straight on. Like the greeting, it is stored ahead of the film.
    kStartedEvent.set(event);
    showFilmWithButton(*this, "trail_new_map_start.ssd", then);
}

void TrailTopScene::letGo() {
    EventHome::letGo();
    const TrailGuides& guides = TrailGuides::getInstance();
    // In the lesson the start is not explained here, and the mark stays unset, so the explanation
    // still comes at the first normal visit.
    if (!guides.isAtLessonsTop() && !guides.wasShown(TrailGuide::Top)) {
        explainStart();
    }
}

// Whoever is here for the first time can only begin.
void TrailTopScene::explainStart() {
    // Asked for when the lesson needs it, not worked out beforehand. It gives null if there is no
    // start button.
    const auto button = [this]() -> engine::Node* {
        return m_start ? m_start->getChildren().front().get() : nullptr;
    };
    // Unlike the greetings, this one is marked in the callback handed to the lesson, so showing it
    // does not by itself count as seen.
    Lesson::show(*this,
                 {LessonStep{.words = {rzresource::trail_tutorial::TOP},
                             .mask = "trail_start_tap_mask.png",
                             .darkness = 127,
                             .lifted = {button},
                             .button = button}},
                 [] { TrailGuides::getInstance().setShown(TrailGuide::Top); });
}

// ---- the way to the map ----

void TrailTopScene::start() {
    // Recovering stamina does not start the run: the popup just refreshes the gauge, and the
    // player has to tap start again.
    if (!TrailTop::getInstance().canStart()) {
        offerStamina();
        return;
    }
    // enterMap() is handed on instead of called, since a full box may hold the player up first.
    whenBoxAllows(
        *this, {text::CHARACTER_MAX_TITLE, text::CHARACTER_MAX_LINE_1, text::CHARACTER_MAX_LINE_2},
        {BoxRules::trail, [] { return new TrailTopScene; }}, [this] { enterMap(); });
}

void TrailTopScene::offerStamina() {
    popups().add(StaminaRecoveryPopupLayer::create(
        StaminaRecoveryPlan::forTrail(),
        {.recovered = [this] { updateStamina(); }, .cancelled = [] {}}));
}

void TrailTopScene::enterMap() {
    // Read before the film and captured by value, so that the map gets the state from the moment
    // of the tap. It decides whether the map scene pays for a new run or goes on with the old one.
    const bool isNew = !TrailTop::getInstance().isOnTheWay;
    leaveByFilm(*this, [this, isNew] { topScene(new TrailMapScene(isNew)); });
}
