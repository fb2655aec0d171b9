/*
 * Runs a lesson on the screen where arena crews are edited, and works on the real attack crews in
 * arenaDecks(). teach() explains the screen; if a crew is empty, teachBuilding() and chooseWish()
 * have one built automatically. Both ways end in leadBack(), whose last step calls save(). That
 * fills the empty crews, saves them all, finishes the lesson's step and only then opens the
 * arena's home. Each part starts from the closing callback of the one before.
 */
#include "scenes/arena/FirstArenaCrewsScene.h"

#include <utility>

#include "data/arena/ArenaLessons.h"
#include "data/arena/AutomaticCrews.h"
#include "data/deck/ArenaDecks.h"
#include "engine/MenuItem.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/CrewWishPopup.h"
#include "scenes/deck/CrewPager.h"
#include "text/zurovez_eraro_tutorial_4.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/layout/common.h"
#include "ui/layout/tutorial.h"
#include "ui/layout/zurovez_eraro_deck_edit_scene.h"
#include "ui/scene/AskServer.h"
#include "ui/tutorial/FailedStep.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzresource::zurovez_eraro_tutorial_4;

namespace {

// A crew without a main member counts as empty, even if it has sub members. Of three crews with
// just the second one filled, this gives 0 and 2.
std::vector<size_t> findEmptyCrews() {
    std::vector<size_t> empty;
    for (size_t number = 0; number < arenaDecks().getCount(ArenaKind::Attack); ++number) {
        if (!arenaDecks().get(ArenaKind::Attack, number).hasMainMember()) {
            empty.push_back(number);
        }
    }
    return empty;
}

// The first crew stands out, since the words are about it.
std::vector<LessonStep> overCrew(const CrewEditor& screen, std::vector<LessonWords> words) {
    std::vector<LessonStep> steps;
    // Each text becomes a step of its own. The pager is searched for by a function and not
    // beforehand, so the step isn't tied to a node that a refresh may replace. The screen is held
    // by reference and has to outlive the lesson.
    for (LessonWords& each : words) {
        steps.push_back(
            {.words = {std::move(each)},
             .lifted = {[&screen] { return LessonTargets::findBelow<CrewPager>(screen); }}});
    }
    return steps;
}

}  // namespace

// Opens at page 0, because the crew that chooseWish() builds is the one with number 0.
FirstArenaCrewsScene::FirstArenaCrewsScene()
    : CrewEditor({.kind = &ArenaCrews::kind(ArenaKind::Attack), .page = 0, .hasFooter = false}) {}

void FirstArenaCrewsScene::initAppearance() {
    CrewEditor::initAppearance();
    CharacterWaitLayer::cover(*this, [this] { teach(); });
}

void FirstArenaCrewsScene::teach() {
    // One empty crew is enough to teach the building. If there is none, leadBack() gets no further
    // words and shows its closing step alone.
    Lesson::show(
        *this,
        overCrew(*this, {DECKEDIT_1, DECKEDIT_2, DECKEDIT_3, DECKEDIT_4, DECKEDIT_5, DECKEDIT_6}),
        [this] { findEmptyCrews().empty() ? leadBack({}) : teachBuilding(); });
}

// The button is part of the page; a copy in its place takes the tap.
void FirstArenaCrewsScene::teachBuilding() {
    using namespace rzlayout::zurovez_eraro_deck_edit_scene;
    constexpr int kAbovePages = 1000;
    engine::Node* const button = UtilityForLayout::createSpriteFromRZLayout(P_AUTO_DECKEDIT_BUTTON);
    // The layout places the button within its page, so the pager's own point is added to get its
    // place on the base layer. A button at 100, 40 in a pager at 0, 300 goes to 100, 340.
    button->setPosition(button->getPosition() + N_DECK_PAGER.getPoint());
    getBaseLayer()->addChild(button, kAbovePages);
    Lesson::show(*this,
                 {{.words = {DECKEDIT_7}},
                  {.words = {DECKEDIT_8_1},
                   .arrow = DECKEDIT_8_1_ARROW,
                   .button = [button] { return button; },
                   .act = LessonStep::goOn}},
                 [this, button] {
                     // The copy lies above the pages and belongs to the base layer, so it has to
                     // be taken away before the popup opens; nothing else here would remove it.
                     button->removeFromParent();
                     chooseWish();
                 });
}

void FirstArenaCrewsScene::chooseWish() {
    const CrewWishPopup::Buttons buttons =
        CrewWishPopup::show(*this, [this](const AutomaticCrews::Wish& wish) {
            arenaDecks().set(ArenaKind::Attack, 0, AutomaticCrews::build(ArenaKind::Attack, wish));
            // The page has to show the new crew before the next words lift it out and talk about
            // it.
            refresh();
            leadBack(overCrew(*this, {DECKEDIT_9, DECKEDIT_10, DECKEDIT_11}));
        });
    // The lesson runs over the open popup and borrows its buttons. The last step merely ends the
    // lesson; its closing callback then activates the button itself, so that the popup goes on
    // when the lesson is out of the way.
    Lesson::show(*this,
                 {{.words = {DECKEDIT_8_2}},
                  {.words = {DECKEDIT_8_3},
                   .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                   .button = [buttons] { return buttons.power; }},
                  {.words = {DECKEDIT_8_4}},
                  {.words = {DECKEDIT_8_5}},
                  {.words = {DECKEDIT_8_6},
                   .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                   .button = [buttons] { return buttons.powerful; },
                   .act = LessonStep::goOn}},
                 [buttons] { buttons.powerful->activate(); });
}

void FirstArenaCrewsScene::leadBack(std::vector<LessonStep> steps) {
    // Appended to whatever words came before, so the way back is the last step in both cases. Its
    // tap doesn't end the step at once, but hands "done" to save().
    steps.push_back({.words = {DECKEDIT_12},
                     .arrow = DECKEDIT_12_ARROW,
                     .button = LessonTargets::buttonAt(*this, rzlayout::common::TITLE_BACK_BUTTON),
                     .act = [this](const std::function<void(bool)>& done) { save(done); }});
    Lesson::show(*this, std::move(steps));
}

// His other crews begin as copies of the first. What he has made himself stays.
void FirstArenaCrewsScene::save(const std::function<void(bool)>& done) {
    if (!checkArenaPeriod(*this, ArenaPeriod::Season)) {
        return;
    }
    // The first crew has to be filled by now, since it is the source of the copies. If only it is
    // filled, crews 1 and 2 become equal to it. When the step is tried again, no crew is empty any
    // more and nothing is copied.
    for (const size_t number : findEmptyCrews()) {
        arenaDecks().set(ArenaKind::Attack, number, arenaDecks().get(ArenaKind::Attack, 0));
    }
    // Shared by both requests. "done" is told false after a failure, so that the step can be
    // repeated; after a success it isn't called, as the scene is left.
    const auto failed = [this, done](ASYNC_RESULT result) {
        offerStepAgain(*this, result, [done] { done(false); });
    };
    const auto report = [this, failed](ASYNC_RESULT saved) {
        if (saved != ASYNC_RESULT_SUCCESS) {
            failed(saved);
            return;
        }
        // Asked only after the crews are saved. The other way round, a failed save could leave the
        // lesson's step finished without its crews.
        askServer(
            this,
            [](RZHttpAgent& agent, AsyncCallback answered) {
                ArenaLessons::getInstance().finishStep(ArenaLessons::Course::Arena, agent,
                                                       std::move(answered));
            },
            [this, failed](ASYNC_RESULT result) {
                result == ASYNC_RESULT_SUCCESS ? static_cast<void>(topScene(new ArenaHomeScene))
                                               : failed(result);
            });
    };
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback answered) {
            // Made the active crew before the save begins, so that the choice is already in place
            // when the crews are sent.
            arenaDecks().setActive(ArenaKind::Attack, 0);
            arenaDecks().save(ArenaKind::Attack, agent, std::move(answered));
        },
        report);
}
