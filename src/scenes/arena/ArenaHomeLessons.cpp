/*
 * Leads a new player through the arena's home. The current step in ArenaLessons decides what is
 * due; teach picks the matching lesson, which is a list of LessonStep given to Lesson::show with a
 * function for what follows. Some lessons hand over to another screen through m_ways, others end
 * in finish, which reports the step to the server. Where a request made here fails, goHomeAfter
 * takes over and the lesson doesn't go on.
 */
#include "scenes/arena/ArenaHomeLessons.h"

#include <utility>
#include <vector>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/arena/AutomaticCrews.h"
#include "data/deck/ArenaDecks.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/GradePopup.h"
#include "text/zurovez_eraro_tutorial_1.h"
#include "text/zurovez_eraro_tutorial_4.h"
#include "text/zurovez_eraro_tutorial_5.h"
#include "text/zurovez_eraro_tutorial_6.h"
#include "text/zurovez_eraro_tutorial_7.h"
#include "text/zurovez_eraro_tutorial_8.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"

using Button = ArenaHomeLayer::Button;
using Course = ArenaLessons::Course;
using Step = ArenaLessons::Step;

namespace {

ArenaLessons& lessons() {
    return ArenaLessons::getInstance();
}

// A lesson that led to a closed door would come back for ever.
bool isDue(Step step) {
    if (lessons().get(Course::Arena) != step) {
        return false;
    }
    const ArenaPlayer& player = ArenaPlayer::getInstance();
    // The step alone isn't enough where a lesson points at a fight. At RivalFight with 0 battles
    // left the answer is false, and teach then finds nothing to do.
    switch (step) {
    case Step::FirstFight:
    case Step::Four: return ArenaSeason::getInstance().isOpen();
    case Step::Five: return player.canFightRivals();
    case Step::RivalFight: return player.canFightRivals() && player.getBattlesLeft() > 0;
    default: return true;
    }
}

// Turns a list of texts into as many steps, one text in each. Callers then change single steps,
// often the last, to add an arrow or a button.
std::vector<LessonStep> say(std::vector<LessonWords> words) {
    std::vector<LessonStep> steps;
    for (LessonWords& each : words) {
        steps.push_back({.words = {std::move(each)}});
    }
    return steps;
}

}  // namespace

// Returns a function and not the button, so the lookup happens when the lesson asks. The layer
// builds itself up over time, and a button may not be there yet.
std::function<engine::Node*()> ArenaHomeLessons::find(Button button) const {
    return [layer = &m_layer, button] { return layer->findButton(button); };
}

void ArenaHomeLessons::welcome(std::function<void()> then) {
    using namespace rzresource::zurovez_eraro_tutorial_5;
    // Shows the first two texts of step Five and leaves the step unfinished, so teach can go on
    // with the rest in explainSeason. If nothing is due, then runs at once, so the caller
    // continues either way.
    if (isDue(Step::Five)) {
        Lesson::show(m_screen, say({TOP_01, TOP_02}), std::move(then));
    } else {
        then();
    }
}

// Returns true if a lesson or a request to the server was begun, and false if nothing is due.
bool ArenaHomeLessons::teach() {
    if (lessons().get(Course::Arena) == Step::RivalResult) {
        // The server goes on by itself once that match has ended.
        askServer(
            &m_screen,
            [](RZHttpAgent& agent, AsyncCallback done) { lessons().fetch(agent, std::move(done)); },
            [this](ASYNC_RESULT result) {
                if (result != ASYNC_RESULT_SUCCESS) {
                    goHomeAfter(m_screen, result);
                } else if (lessons().get(Course::Arena) != Step::RivalResult) {
                    // Called again only when the step has changed. Without that test, an unchanged
                    // step would send one request after another.
                    teach();
                }
            });
        // True already while the answer is pending, even if no lesson comes of it.
        return true;
    }
    // The order doesn't decide anything, since isDue compares with the one current step and so at
    // most one entry fits.
    const std::pair<Step, void (ArenaHomeLessons::*)()> all[]{
        {Step::FirstFight, &ArenaHomeLessons::leadToComputers},
        {Step::Four, &ArenaHomeLessons::leadToCrews},
        {Step::Five, &ArenaHomeLessons::explainSeason},
        {Step::RivalFight, &ArenaHomeLessons::leadToRivals},
        {Step::Defence, &ArenaHomeLessons::explainShopAndGrades},
    };
    for (const auto& [step, begin] : all) {
        if (isDue(step)) {
            (this->*begin)();
            return true;
        }
    }
    return false;
}

void ArenaHomeLessons::leadToComputers() {
    using namespace rzresource::zurovez_eraro_tutorial_1;
    std::vector<LessonStep> steps = say({TOP_1, TOP_2, TOP_3, TOP_4, TOP_5, TOP_6, TOP_7, TOP_8});
    // Just the last of the eight texts points at a button; what follows it is the way to the
    // computers' fights.
    steps.back().arrow = TOP_8_ARROW;
    steps.back().button = find(Button::Computers);
    steps.back().act = LessonStep::goOn;
    Lesson::show(m_screen, std::move(steps), m_ways.fightComputers);
}

void ArenaHomeLessons::leadToCrews() {
    using namespace rzresource::zurovez_eraro_tutorial_4;
    // The opener has to come before the attack crews' button, which lies in the fan and stays
    // hidden until that is opened.
    Lesson::show(m_screen,
                 {{.words = {TOP_1}},
                  {.words = {TOP_2},
                   .arrow = TOP_2_ARROW,
                   .button = [layer = &m_layer] { return layer->findCrewsOpener(); }},
                  {.words = {TOP_3},
                   .arrow = TOP_3_ARROW,
                   .button = find(Button::AttackCrews),
                   .act = LessonStep::goOn}},
                 m_ways.editCrews);
}

// ---- rivals ----

void ArenaHomeLessons::explainSeason() {
    using namespace rzresource::zurovez_eraro_tutorial_5;
    // Continues after the two texts shown by welcome.
    std::vector<LessonStep> steps = say({TOP_03, TOP_04, TOP_05, TOP_06, TOP_07, TOP_08, TOP_09,
                                         TOP_10, TOP_11, TOP_12, TOP_13, TOP_14});
    Lesson::show(m_screen, std::move(steps), [this] {
        // The order is fill, save, finish. If the save fails, the step isn't finished and remains
        // current.
        AutomaticCrews::fillEmptyDefence();
        askServer(
            &m_screen,
            [](RZHttpAgent& agent, AsyncCallback done) {
                ArenaDecks::getInstance().save(ArenaKind::Defence, agent, std::move(done));
            },
            [this](ASYNC_RESULT result) {
                // Once the step is finished, teach looks at the new one and may go straight on to
                // the next lesson.
                result == ASYNC_RESULT_SUCCESS ? finish([this] { teach(); })
                                               : goHomeAfter(m_screen, result);
            });
    });
}

void ArenaHomeLessons::leadToRivals() {
    using namespace rzresource::zurovez_eraro_tutorial_6;
    Lesson::show(m_screen,
                 {{.words = {TOP_01}},
                  {.words = {TOP_02},
                   .arrow = TOP_02_ARROW,
                   .button = find(Button::Rivals),
                   .act = LessonStep::goOn}},
                 m_ways.fightRivals);
}

// A free function that takes the screen it is shown on, so it needs no home layer. It asks for the
// step itself and doesn't finish it; teach fetches the change later.
void explainLostFight(RZNormalScene& screen) {
    using namespace rzresource::zurovez_eraro_tutorial_7;
    if (lessons().get(Course::Arena) != Step::RivalResult) {
        return;
    }
    std::vector<LessonStep> steps = say({TOP_1, TOP_2, TOP_3, TOP_4, TOP_5});
    for (LessonStep& step : steps) {
        step.mask = nullptr;
    }
    // Has to follow the loop, which clears the mask of all five steps, this one included.
    steps.back().mask = LessonStep::WHOLE_SCREEN;
    steps.back().arrow = TOP_5_ARROW;
    Lesson::show(screen, std::move(steps));
}

// ---- what they win ----

void ArenaHomeLessons::explainShopAndGrades() {
    using namespace rzresource::zurovez_eraro_tutorial_8;
    std::vector<LessonStep> steps = say({TOP_1, TOP_2, TOP_3});
    for (LessonStep& step : steps) {
        // The shop stays lifted through all three texts. Where the layer has no shop, the finder
        // gives null.
        step.lifted = {find(Button::Shop)};
    }
    steps.push_back({.words = {TOP_4},
                     .arrow = TOP_4_ARROW,
                     .button = find(Button::Grades),
                     .act = LessonStep::goOn});
    // The step isn't finished here: explainGrades belongs to the same one and finishes it at its
    // very end, so a player who leaves in between begins again with the shop.
    Lesson::show(m_screen, std::move(steps), [this] { explainGrades(); });
}

void ArenaHomeLessons::explainGrades() {
    using namespace rzresource::zurovez_eraro_tutorial_8;
    // The popup comes first, because the texts that follow are about it.
    showGrades(m_screen);
    std::vector<LessonStep> steps = say({TOP_5, TOP_6, TOP_7, TOP_8});
    for (LessonStep& step : steps) {
        step.mask = nullptr;
    }
    // Written in reverse order of running: the texts on grades lead to the help, then to showClose
    // and at last to conclude. Each function is captured by copy, since these locals are gone when
    // the lessons call them.
    const auto conclude = [this] {
        // An empty lambda and not a null function, because finish calls what it was given without
        // a check.
        Lesson::show(m_screen, say({TOP_10, TOP_11, TOP_12}), [this] { finish([] {}); });
    };
    const auto showClose = [this, conclude] {
        Lesson::show(m_screen,
                     {{.words = {TOP_9},
                       .arrow = TOP_9_ARROW,
                       .button = LessonTargets::buttonAt(
                           m_screen, rzlayout::zurovez_eraro_top::ZUROVEZERARO_TOP_GRADE_BTN_CLOSE),
                       .act = LessonStep::goOn}},
                     m_screen.popups().closing(conclude));
    };
    Lesson::show(m_screen, std::move(steps),
                 [this, showClose] { showHelpOnGrades(m_screen, showClose); });
}

// Reports the current step as done and calls then only after the server has agreed, so what
// follows sees the new step.
void ArenaHomeLessons::finish(std::function<void()> then) {
    askServer(
        &m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            lessons().finishStep(Course::Arena, agent, std::move(done));
        },
        [this, then = std::move(then)](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? then() : goHomeAfter(m_screen, result);
        });
}
