/*
 * Leads the player through the lesson in three parts, chosen by the number that the server keeps:
 * picking a captain, setting up the crews, and departing. Each part shows its steps and then
 * reports a higher or equal number before the next screen opens, so a player who breaks off
 * resumes at the same part. The middle part goes on in the crew editor, where explainCrews()
 * speaks and save() stores the crews. If the server can't be reached, the player is sent home
 * instead of going on.
 */
#include "scenes/coop/CoopGuide.h"

#include "data/coop/CoopEvent.h"
#include "data/deck/DeckManager.h"
#include "scenes/coop/CoopRules.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewMember.h"
#include "scenes/deck/CrewPager.h"
#include "text/multi_quest_event_tutorial.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/coop/CoopWords.h"
#include "ui/layout/common.h"
#include "ui/layout/tutorial.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/tutorial/TutorialStation.h"

using namespace rzresource::multi_quest_event_tutorial;
using Speaker = rzresource::TutorialPopupResource;

namespace {

// What the player has done in the lesson, by the numbers that the server keeps.
enum Done { SAW_CAPTAINS = 1, HAS_CAPTAIN, SAW_CREWS, HAS_CREWS, ALL };

CoopEvent& event() {
    return CoopEvent::getInstance();
}

LessonArrow arrowAtButton() {
    return LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW);
}

// The next step waits in "then" until the server has taken the number. The screen is held by
// reference and has to outlive the answer.
void report(CoopScene& screen, Done done, std::function<void()> then) {
    askServer(
        &screen,
        [done](RZHttpAgent& agent, AsyncCallback answered) {
            event().reportLesson(done, 0, agent, std::move(answered));
        },
        [&screen, then = std::move(then)](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? then() : goHomeAfter(screen, result);
        });
}

// ---- crews --------------------------------------------------------------------------------------

using CrewStation = TutorialStation<CrewEditor>;

// Crews and progress go out as one request with one result. HAS_CREWS is reported only once the
// crews are saved; otherwise the lesson would count as done with crews that the server doesn't
// have.
void save(CrewEditor& screen) {
    const auto request = [](RZHttpAgent& agent, AsyncCallback answered) {
        DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT)
            .saveDecks(agent, [answered](RZHttpAgent& same, ASYNC_RESULT result) {
                if (result == ASYNC_RESULT_SUCCESS) {
                    event().reportLesson(HAS_CREWS, 0, same, answered);
                } else {
                    answered(same, result);
                }
            });
    };
    askServer(&screen, request, [&screen](ASYNC_RESULT result) {
        // The cast gives both branches of the conditional the type void.
        result == ASYNC_RESULT_SUCCESS ? static_cast<void>(screen.topScene(new CoopTopScene))
                                       : goHomeAfter(screen, result);
    });
}

void explainCrews(CrewEditor& screen) {
    constexpr engine::Point kPlace{120, 170};
    // The captain who leads both players, on the page in view.
    const auto captain = [&screen]() -> CrewMember* {
        const auto* const pager = LessonTargets::findBelow<CrewPager>(screen);
        const CrewPage* const page = pager ? pager->getPage() : nullptr;
        const auto isCaptain = [](const CrewMember& member) {
            return member.getSlot() == Deck::MULTI_BATTLE_LEADER;
        };
        return page ? LessonTargets::findBelow<CrewMember>(*page, isCaptain) : nullptr;
    };
    const auto icon = [captain]() -> engine::Node* {
        CrewMember* const member = captain();
        return member ? member->getIcon() : nullptr;
    };
    const auto whole = [captain]() -> engine::Node* { return captain(); };
    std::vector<LessonStep> steps;
    for (const rzresource::StringResource* const text :
         {&MULTI_QUEST_TUTORIAL_DECK_EDIT_1, &MULTI_QUEST_TUTORIAL_DECK_EDIT_2,
          &MULTI_QUEST_TUTORIAL_DECK_EDIT_3}) {
        LessonWords words = sayInCoop(Speaker::PELLAM_NORMAL, *text, kPlace);
        words.balloon.popup = Speaker::POPUP_MOVES_DOWN;  // below him
        // Both the captain's icon and his whole place are lifted in each of the three steps, which
        // differ only in their text.
        steps.push_back({.words = {words}, .lifted = {icon, whole}});
    }
    steps.front().arrow = arrowAtButton();
    // The last step has no words, just an arrow at the back button. That button sits higher or
    // lower by the crew screen's titleRaise, so the same amount is added before the search.
    steps.push_back(
        {.arrow = LessonArrow::atButton(rzlayout::tutorial::MULTI_QUEST_BACK_TO_TOP_ARROW),
         .button =
             [&screen] {
                 return LessonTargets::findButtonAt(
                     screen, rzlayout::common::TITLE_BACK_BUTTON.getCenterPoint() +
                                 engine::Point{0, CoopRules::crewKind().titleRaise});
             },
         .act = [&screen](const std::function<void(bool)>&) { save(screen); }});
    Lesson::show(screen, std::move(steps));
}

void openCrews(CoopTopScene& screen) {
    DeckManager& crews = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    crews.loadDecks();
    // The lesson's captain is set after loading, so that the load can't overwrite him. The server
    // learns of him in save().
    crews.setMultiQuestDeckCaptainsAndShip(event().getLessonCharacter());
    screen.topScene(new CrewStation(explainCrews,
                                    CrewVisit{.kind = &CoopRules::crewKind(), .hasFooter = false}));
}

}  // namespace

void CoopGuide::begin(CoopTopScene& screen, const Buttons& buttons) {
    const int done = event().getLesson();
    // The numbers that go on are -1 and 1 to 4. With 0 or with ALL there is nothing to teach.
    if (!event().isRunning() || done == 0 || done < -1 || done >= ALL) {
        return;
    }
    // Lesson steps want a function that finds the node, and this wraps a button that is already
    // known. The buttons have to live as long as the lesson.
    const auto find = [](engine::Node* button) { return [button] { return button; }; };
    // Covers -1 and 1. A player who saw the captains but has none yet starts here again.
    if (done <= SAW_CAPTAINS) {
        const auto go = [&screen] {
            report(screen, SAW_CAPTAINS,
                   [&screen] { screen.topScene(ScreenEntries::coopCaptainLesson.create()); });
        };
        // The lesson begins only after the help picture is closed, when begin() has long returned.
        // Buttons and functions are therefore captured as copies.
        showHelpPictures(screen, {"fight_together_help_01.png"}, [&screen, find, buttons, go] {
            const auto say = [](const rzresource::StringResource& text) {
                return sayInCoop(Speaker::BRENNAR_NORMAL, text);
            };
            Lesson::show(screen,
                         {{.words = {say(MULTI_QUEST_TUTORIAL_TOP_START_1)}},
                          {.words = {say(MULTI_QUEST_TUTORIAL_TOP_START_2)}},
                          {.words = {say(MULTI_QUEST_TUTORIAL_TOP_START_3)},
                           .arrow = arrowAtButton(),
                           .button = find(buttons.captains),
                           .act = LessonStep::goOn}},
                         go);
        });
    } else if (done <= SAW_CREWS) {
        Lesson::show(
            screen,
            {{.words = {sayInCoop(Speaker::PELLAM_NORMAL, MULTI_QUEST_TUTORIAL_TOP_EDIT_1)},
              .arrow = arrowAtButton(),
              .button = find(buttons.crews),
              .act = LessonStep::goOn}},
            [&screen] { report(screen, SAW_CREWS, [&screen] { openCrews(screen); }); });
    } else {
        Lesson::show(
            screen,
            {{.words = {sayInCoop(Speaker::PELLAM_NORMAL, MULTI_QUEST_TUTORIAL_TOP_FINISH_1)}},
             {.words = {sayInCoop(Speaker::PELLAM_NORMAL, MULTI_QUEST_TUTORIAL_TOP_FINISH_2)},
              .arrow = arrowAtButton(),
              .lifted = {find(buttons.departure)}}},
            [&screen] { report(screen, ALL, [] {}); });
    }
}
