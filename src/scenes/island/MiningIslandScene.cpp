/*
 * Runs the island's screen: it fetches lessons and facilities, builds the island with its buttons,
 * and then either teaches or shows waiting gifts. Taps open popups whose buttons close them and
 * lead on to the next one, to a collection or to raising a facility; most carry a "back" function
 * that reopens where the player came from. Lessons use the same popups and requests, steered by
 * two pieces of state: m_afterRise, which is set while a raise belongs to the lesson, and
 * m_isCollectingInLesson. Both have to be cleared when their step ends, or later ordinary actions
 * would count as part of the lesson.
 */
#include "scenes/island/MiningIslandScene.h"

#include <algorithm>
#include <cstdlib>

#include "data/arena/ArenaLessons.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/user/HeldTickets.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "scenes/island/FacilityPopups.h"
#include "scenes/island/IslandGround.h"
#include "sound/SoundManager.h"
#include "text/mining_island.h"
#include "text/zurovez_eraro_tutorial_3.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/island/FacilityFilm.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mining_island.h"
#include "ui/layout/tutorial.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/FailedStep.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using Aim = IslandCollector::Aim;
namespace text = rzresource::mining_island;
namespace layout = rzlayout::mining_island;

namespace {

constexpr const char* kMusic = "bgm_gatheringIsland_top.awb";
// The lessons all work with this one facility.
constexpr int64_t kFirstFacility = 1;

MiningIslandDataManager& island() {
    return MiningIslandDataManager::getInstance();
}

// A step that points at a button. What the button would do follows after the lesson.
LessonStep pointAt(const rzresource::TutorialPopupResource& words,
                   const rzresource::TutorialArrowResource& arrow, std::function<Node*()> button) {
    LessonStep step{
        .words = {words}, .arrow = arrow, .button = std::move(button), .act = LessonStep::goOn};
    step.arrow->place.reset();
    return step;
}

}  // namespace

void MiningIslandScene::initAppearance() {
    LastPlace::set([] { return WaysOut::entry(WayOut::MiningIsland).create(); });
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    // The title's band is short: the help button stands beside it.
    setSceneTitle(text::SCENE_TITLE, false, {.band = rzlayout::common::TITLE_SHORT_LABEL});
    startFade();
    SoundManager::playBGM(kMusic);
    // When all lessons are done no request is made and success is reported at once, so that both
    // cases go on in the same callback.
    const auto fetchLessons = [](RZHttpAgent& agent, AsyncCallback done) {
        ArenaLessons::areAllDone() ? done(agent, ASYNC_RESULT_SUCCESS)
                                   : ArenaLessons::getInstance().fetch(agent, std::move(done));
    };
    // The facilities are fetched only after the lessons, since welcome() has to know whether a
    // lesson waits. Until arrive() runs, m_ground is null.
    askServer(this, fetchLessons, [this](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? fetch([this] { arrive(); }) : goHome();
    });
}

void MiningIslandScene::arrive() {
    showIsland();
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // The starting point for celebrate(): only what is gained from here on counts as new.
    m_shown = {user.getMagicStone(), user.getMaxStamina()};
    getCommonMenu()->setDayChangeChecked(true);
    m_isBackKeyEnabled = true;
    welcome();
}

void MiningIslandScene::welcome() {
    // A lesson goes before the gifts. They stay with the data manager until showGifts() takes
    // them, at the latest after the lesson's raise if the player gets that far in this visit.
    ArenaLessons::getInstance().waitsOnIsland() ? teach() : showGifts();
}

void MiningIslandScene::callbackFromPopScene() {
    // A raise of the lesson that was begun before the player left is dropped. If it stayed,
    // askToRaise() would offer the next raise as possible whatever it costs. welcome() then starts
    // the lesson again from its recorded step.
    m_afterRise = {};
    if (m_ground) {  // else he goes home from here
        welcome();
    }
}

// Fetches the facilities. Without an answer there is nothing to do here.
void MiningIslandScene::fetch(std::function<void()> then) {
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            island().syncUserFacilities(agent, false, std::move(done));
        },
        [this, then = std::move(then)](ASYNC_RESULT result) {
            // "then" runs only when the facilities have arrived, so callers may rely on fresh data
            // in it.
            result == ASYNC_RESULT_SUCCESS ? then() : goHomeAfter(*this, result);
        });
}

void MiningIslandScene::backButtonPressed() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        goHome();
    }
}

void MiningIslandScene::showGifts() {
    // Needs m_ground when the gifts are done; welcome() is reached only after showIsland() has
    // made it.
    GiftsLayer::show(*this, island().takeGifts(), [this] { m_ground->refresh(); });
}

// ---- the island ---------------------------------------------------------------------------------

void MiningIslandScene::showIsland() {
    m_ground = IslandGround::create([this](int64_t facilityId) {
        if (!isBusy()) {
            SoundManager::playTapSE();
            open(facilityId);
        }
    });
    getBaseLayer()->addChild(m_ground, 1);
    m_takeAll = addButton(layout::GET_ALL_BUTTON, [this] { m_harvest.collect(Aim::All, 0); });
    addButton(layout::FACILITY_LIST_BUTTON, [this] { showList(); });
    m_toArena =
        addButton(layout::ARENA_TOP_BUTTON, [this] { WaysOut::leave(*this, WayOut::Arena); });
    addButton(layout::HELP_BUTTON, [this] { showHelp(); });
    // Comes after the buttons are made, because update() needs m_takeAll from its first call.
    scheduleUpdate();
    Sprite* const plate = safeCreateForCCSprite(layout::PIRATE_TICKET_BG.getFilename());
    UtilityForKorvel::addChildAt(getBaseLayer(), plate, layout::PIRATE_TICKET_BG.getPoint());
    plate->setZOrder(2);
    UtilityForKorvel::addChildAt(plate, safeCreateForCCSprite(layout::MEDAL_ICON.getFilename()),
                                 layout::MEDAL_ICON.getPoint());
    m_tickets = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
    // Anchored at its right edge, the number grows to the left: 9 and 10 end at the same point.
    m_tickets->setAnchorPoint({1, 0.5F});
    m_tickets->setPosition(layout::TICKET_COUNT_LABEL.getPoint());
    plate->addChild(m_tickets);
    LiveText::keep(m_tickets, [] { return std::to_string(HeldTickets::arenaTickets().count()); });
}

RZMenuItemSprite* MiningIslandScene::addButton(const rzlayout::Layout& look,
                                               std::function<void()> action) {
    RZMenuItemSprite* const button =
        RZMenuItemSprite::create(safeCreateForCCSprite(look.getFilename()));
    button->enableTapAnimation();
    button->setPosition(look.getPoint());
    button->setCallback([this, action = std::move(action)] {
        // The one check for all buttons made here, so their actions needn't ask whether the scene
        // is busy. It is made at the time of the tap, not when the button is created.
        if (!isBusy()) {
            SoundManager::playTapSE();
            action();
        }
    });
    RZMenu* const menu = RZMenu::createWithItem(button);
    // The button itself has the layout's point, so its menu has to sit at the origin; otherwise
    // the two positions would add up.
    menu->setPosition({0, 0});
    // The island's scroll view uses TouchPriority::LIST. The buttons lie over it and take a value
    // one lower, so as not to share its rank.
    menu->setTouchPriority(TouchPriority::LIST - 1);
    addLayerAboveSceneTitle(menu);
    return button;
}

// Something may become ripe at any moment.
void MiningIslandScene::update(float) {
    constexpr engine::Color3 kBright{255, 255, 255};
    constexpr engine::Color3 kGrey{120, 120, 120};
    const bool isReady = island().isAcceptableFacilityItem();
    // Runs on every frame, but recolours the button with all its children only when the state
    // changes.
    if (isReady != m_takeAll->isEnabled()) {
        m_takeAll->setEnabled(isReady);
        UtilityForKorvel::setColorRecursive(m_takeAll, isReady ? kBright : kGrey);
    }
}

// Has the header celebrate jewels and stamina, unless popups are still to tell of them.
void MiningIslandScene::celebrate() {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const Figures now{user.getMagicStone(), user.getMaxStamina()};
    HeaderMenu& header = getCommonMenu()->getHeader();
    // An example: with 50 jewels shown and 60 now, the animation plays once, and the next call
    // compares 60 with 60. While gifts wait it doesn't play.
    if (!island().hasGifts() && now.jewels > m_shown.jewels) {
        header.playMagicStoneAnimation();
    }
    if (!island().hasGifts() && now.stamina > m_shown.stamina) {
        header.playStaminaLimitUpAnimation();
    }
    // Taken over even when no animation was played, so a gain that the gifts' popups tell of isn't
    // celebrated again later.
    m_shown = now;
}

void MiningIslandScene::collected(const Collection& collection) {
    celebrate();
    // The marks go before the refresh, which would otherwise draw them once more.
    for (const CollectedItem& item : collection.items) {
        IslandGround::forgetNew(item.facilityId);
    }
    m_ground->refresh();
    // Without anything collected the lesson can't go on.
    if (std::exchange(m_isCollectingInLesson, false) && !collection.hasAnything() &&
        collection.end != Collection::End::News) {
        // The exchange above clears the flag however the collection ended, so that a later
        // ordinary one that brings nothing doesn't send the player home. A collection that ended
        // with news is left out here.
        goHome();
    }
}

// ---- one facility -------------------------------------------------------------------------------

void MiningIslandScene::open(int64_t facilityId, bool isLesson) {
    // The pointer serves only to build the popup. The buttons keep the id and look the facility up
    // again, because it may have been collected from, raised or fetched anew by then.
    const FacilityData* const facility = island().getFacilityData(facilityId);
    if (!facility) {
        return;
    }
    if (UserConditionModel::isFacilityIdNewMark(facilityId)) {
        IslandGround::forgetNew(facilityId);
        m_ground->refresh();
    }
    const auto close = popups().closing();
    // Reopens the popup in its ordinary form, even if this one was opened for a lesson.
    const auto back = [this, facilityId] { open(facilityId); };
    const FacilityPopups::Facility popup = FacilityPopups::createFacility(
        *facility,
        {.close = close,
         .raise = popups().closing([this, facilityId, back] { askToRaise(facilityId, back); }),
         .take = popups().closing(
             [this, facilityId, back] { m_harvest.collect(Aim::One, facilityId, {}, back); }),
         .levels = popups().closing([this, facilityId, back] { showLevels(facilityId, back); })},
        isLesson);
    // Kept for the lesson's arrows, which ask for these buttons later. They are null where the
    // popup has no such button.
    m_raiseButton = popup.raise;
    m_takeButton = popup.take;
    popups().show(popup.window, close);
}

void MiningIslandScene::showLevels(int64_t facilityId, std::function<void()> back) {
    // With an unknown id nothing opens, and "back" isn't called either.
    if (const FacilityData* const facility = island().getFacilityData(facilityId)) {
        const auto close = popups().closing(std::move(back));
        popups().show(FacilityPopups::createLevels(*facility, close), close);
    }
}

void MiningIslandScene::showList() {
    const auto back = [this] { showList(); };
    const auto tell = [this, back](int64_t facilityId) {
        // closing() returns a function, which is called right here: the id is known only once the
        // player has chosen. "back" makes the list anew, so it shows the levels as they are by
        // then.
        popups().closing([this, facilityId, back] { showLevels(facilityId, back); })();
    };
    const auto raiseIt = [this, back](int64_t facilityId) {
        popups().closing([this, facilityId, back] { askToRaise(facilityId, back); })();
    };
    const auto close = popups().closing();
    popups().show(FacilityPopups::createList(tell, raiseIt, close), close);
}

// ---- the first visits ---------------------------------------------------------------------------

// The facility that the arena has opened explains how the island works.
void MiningIslandScene::teach() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    // With a wrong clock nothing could be collected.
    constexpr int64_t kMostGap = 300;
    // A clock that is ahead counts like one that is behind: 299 passes, 300 and -300 both end the
    // lesson here.
    if (std::abs(Login::getLoginTimeGap()) >= kMostGap) {
        popups().show({.rows = {8, text::TIME_CHANGE_ERROR_TUTORIAL},
                       .buttons = {Popup::ok([this] { goHome(); })}});
        return;
    }
    // Takes the lesson up where it stopped: ThreeFirst skips collecting and starts with the raise,
    // ThreeSecond has only the help left, and any other step begins at the top.
    switch (ArenaLessons::getInstance().get(ArenaLessons::Course::Island)) {
    case ArenaLessons::Step::ThreeFirst:
        // Has to be open before teachRaising(), whose arrow points at the raise button that open()
        // stores.
        open(kFirstFacility);
        teachRaising({{.words = {ISLAND_COMEBACK_REINFORCE_1}}});
        break;
    case ArenaLessons::Step::ThreeSecond:
        Lesson::show(*this, {{.words = {ISLAND_COMEBACK_HELP_1}}}, [this] {
            showHelp([this] {
                using namespace rzresource::zurovez_eraro_tutorial_3;
                tellOfHelp({{.words = {ISLAND_DONE_4}}, {.words = {ISLAND_DONE_5}}});
            });
        });
        break;
    default:
        // The icon is looked up when the step needs it, as a refresh() in between would replace
        // it. The tap only ends the step; teachCollecting() opens the popup itself.
        Lesson::show(*this,
                     {{.words = {ISLAND_TOP_1}},
                      pointAt(ISLAND_TOP_2, ISLAND_TOP_2_ARROW,
                              [this] { return m_ground->findFacility(kFirstFacility); })},
                     [this] { teachCollecting(); });
    }
}

void MiningIslandScene::teachCollecting() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    open(kFirstFacility, true);
    const auto collect = popups().closing([this] {
        // Set before the collection starts, because collected() reads it to leave the scene when
        // nothing came in.
        m_isCollectingInLesson = true;
        m_harvest.collect(Aim::One, kFirstFacility, [this] {
            // The lesson goes on from here, so the flag must not last into another collection. The
            // popup is opened again because the collecting closed it.
            m_isCollectingInLesson = false;
            using namespace rzresource::zurovez_eraro_tutorial_3;
            open(kFirstFacility);
            teachRaising({{.words = {ISLAND_REINFORCE_1}},
                          {.words = {ISLAND_REINFORCE_2}},
                          {.words = {ISLAND_REINFORCE_3}}});
        });
    });
    // The tap on the take button only ends the step. What collects is the function passed last,
    // which closes the popup first.
    Lesson::show(*this,
                 {{.words = {ISLAND_RECIEVE_1}},
                  {.words = {ISLAND_RECIEVE_2},
                   .arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW,
                   .button = [this] { return m_takeButton.get(); },
                   .act = LessonStep::goOn}},
                 collect);
}

// The last of the steps points at the button.
void MiningIslandScene::teachRaising(std::vector<LessonStep> steps) {
    // The steps must not be empty, as back() needs an element. Of the three steps after
    // collecting, only the third gets arrow and button; the first two just talk.
    steps.back().arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW;
    steps.back().button = [this] { return m_raiseButton.get(); };
    steps.back().act = LessonStep::goOn;
    Lesson::show(*this, std::move(steps), popups().closing([this] { askToRaiseInLesson(); }));
}

void MiningIslandScene::askToRaiseInLesson() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    // Set before askToRaise(), which takes a filled m_afterRise as the sign that the raise is part
    // of the lesson. raise() calls it once the player has closed the popup that tells of the new
    // level.
    m_afterRise = [this] {
        using namespace rzresource::zurovez_eraro_tutorial_3;
        tellOfHelp({{.words = {ISLAND_DONE_1}},
                    {.words = {ISLAND_DONE_2}},
                    {.words = {ISLAND_DONE_3}},
                    {.words = {ISLAND_DONE_4}},
                    {.words = {ISLAND_DONE_5}}});
    };
    // There is no way back: "no" just closes the question and ends the lesson for this visit. The
    // last step below has no follow-up of its own, so the lesson goes on through the question's
    // "yes".
    askToRaise(kFirstFacility, {});
    Lesson::show(*this, {{.words = {ISLAND_REINFORCE_CONFIRM_1}},
                         {.words = {ISLAND_REINFORCE_CONFIRM_2},
                          .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                          .button = [this] { return findButton(FacilityPopups::RAISE_YES); }}});
}

// The button with that tag in the popup that is open.
Node* MiningIslandScene::findButton(int tag) const {
    const auto* const popup = LessonTargets::findBelow<RZPopupWindow>(*this);
    return popup ? popup->getButtonByTag(tag) : nullptr;
}

// What was explained can be read again; then the arena calls, and reports all this.
void MiningIslandScene::tellOfHelp(std::vector<LessonStep> steps) {
    // Each stage starts in the callback of the one before: the given steps, the help pictures, the
    // arrow at the arena button, and last the way to the arena.
    Lesson::show(*this, std::move(steps), [this] {
        showHelp([this] {
            using namespace rzresource::zurovez_eraro_tutorial_3;
            Lesson::show(
                *this,
                {{.words = {ISLAND_DONE_6}},
                 pointAt(ISLAND_DONE_7, ISLAND_DONE_7_ARROW, [this] { return m_toArena; })},
                [this] { WaysOut::leave(*this, WayOut::Arena); });
        });
    });
}

void MiningIslandScene::showHelp(std::function<void()> closed) {
    showHelpPictures(*this, {"miningIsland_help_01.png", "miningIsland_help_02.png"}, 300,
                     std::move(closed));
}

// ---- raising ------------------------------------------------------------------------------------

void MiningIslandScene::askToRaise(int64_t facilityId, const std::function<void()>& back) {
    const FacilityData* const facility = island().getFacilityData(facilityId);
    if (!facility) {
        return;
    }
    IslandGround::forgetNew(facilityId);
    // In the lesson it costs nothing.
    const bool isPossible = m_afterRise || IslandCollector::canLevelUp(*facility);
    // Refusing clears m_afterRise, so a later raise is an ordinary one again with its cost.
    // Outside a lesson "back" reopens the popup or list that led here.
    const auto no = popups().closing([this, back] {
        m_afterRise = {};
        if (back) {
            back();
        }
    });
    const auto yes =
        popups().closing([this, facilityId, back] { collectAndRaise(facilityId, back); });
    // Unlike "no", this leaves m_afterRise alone: the question that comes back after the levels
    // still belongs to the lesson if it did before.
    const auto levels = popups().closing([this, facilityId, back] {
        showLevels(facilityId, [this, facilityId, back] { askToRaise(facilityId, back); });
    });
    popups().show(FacilityPopups::createRaiseQuestion(*facility, isPossible, yes, no, levels), no);
}

// Collects first, as raising a facility would lose what is ripe. More may ripen meanwhile.
void MiningIslandScene::collectAndRaise(int64_t facilityId, const std::function<void()>& back) {
    // Calls itself after each collection until nothing is left to collect. If something ripens
    // during the first one, the second plan isn't empty and a second collection follows; only an
    // empty plan leads to raise().
    if (IslandCollector::plan(Aim::BeforeLevelUp, facilityId).isEmpty()) {
        raise(facilityId);
        return;
    }
    // Here m_afterRise is only read, not cleared, since raise() still needs it.
    const bool isLesson = static_cast<bool>(m_afterRise);
    m_isCollectingInLesson = isLesson;
    m_harvest.collect(
        Aim::BeforeLevelUp, facilityId,
        [this, facilityId, back] { collectAndRaise(facilityId, back); },
        [this, facilityId, back] { askToRaise(facilityId, back); });
    // collect() doesn't have to ask anything. The lesson adds its arrow only if a question with a
    // YES button is open now.
    if (isLesson && findButton(IslandHarvest::YES)) {
        using namespace rzresource::zurovez_eraro_tutorial_3;
        LessonArrow arrow(ISLAND_REINFORCE_ALERT_ARROW);
        arrow.place.reset();
        Lesson::show(*this, {{.mask = nullptr, .arrow = arrow, .button = [this] {
                                  return findButton(IslandHarvest::YES);
                              }}});
    }
}

void MiningIslandScene::raise(int64_t facilityId) {
    // A copy, not a pointer: the request changes the stored facility, while the old level is
    // needed afterwards for comparison and for the old picture. The id has to be a known one;
    // askToRaise() has looked it up.
    const FacilityData before = *island().getFacilityData(facilityId);
    const auto tell = [this, facilityId] {
        // The island is redrawn first, so that it shows the new level behind the popup.
        m_ground->refresh();
        const auto close = popups().closing([this] {
            // Comes before showGifts(), because celebrate() looks at whether gifts are still
            // waiting.
            celebrate();
            // Emptied before it is called, so that raises after the lesson are ordinary again.
            // Outside a lesson it is empty and the gifts follow.
            const auto next = std::exchange(m_afterRise, {});
            next ? next() : showGifts();
        });
        popups().show(FacilityPopups::createRisen(*island().getFacilityData(facilityId), close),
                      close);
    };
    const auto risen = [this, before, tell] {
        const FacilityData* const facility = island().getFacilityData(before.facilityId);
        // The level decides, not the answer to the request: from 3 to 4 the film plays and then
        // "tell" runs, while a level still at 3 counts as not raised.
        if (facility && facility->level > before.level) {
            FacilityFilm::showRise(*this, before.getPicture(before.level), tell);
        } else if (m_afterRise) {
            // Only the lesson offers the step again, since it can't go on without the raise. An
            // ordinary raise that failed leaves the player on the island.
            offerStepAgain(*this, ASYNC_RESULT_FAILURE, [this] { askToRaiseInLesson(); });
        }
    };
    askServer(
        this,
        [facilityId](RZHttpAgent& agent, AsyncCallback done) {
            IslandCollector::levelUp(agent, facilityId, std::move(done));
        },
        // Without an answer it may have risen all the same.
        [this, risen](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                risen();
            } else if (!readNewsFirst(*this, result)) {
                // Fetches the facilities again and lets "risen" compare the levels, so a raise
                // that did take place still gets its film and popup. If this fails too, fetch()
                // leads home.
                fetch(risen);
            }
        });
}
