/*
 * Runs a lesson over two scenes: a list of captains, then the detail of the one the lesson is
 * about. Choosing his icon replaces the list with the detail, where the learner either goes
 * through the release popup or, if the abilities are released already, only has the step reported.
 * Both ways end in leadBack, which points at the back button and opens the co-op top. A failed
 * request goes to goHomeAfter instead.
 */
#include "scenes/character/CoopCaptainLesson.h"

#include <algorithm>

#include "data/character/CharacterBox.h"
#include "data/coop/CoopAbilities.h"
#include "data/coop/CoopEvent.h"
#include "engine/Sprite.h"
#include "scenes/character/CharacterBoxScene.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/character/CoopGrowth.h"
#include "scenes/character/CoopPage.h"
#include "text/multi_quest_event_tutorial.h"
#include "ui/coop/CoopWords.h"
#include "ui/layout/common.h"
#include "ui/layout/tutorial.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/tutorial/TutorialStation.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzresource::multi_quest_event_tutorial;
using Record = std::shared_ptr<const CharacterDataLite>;
using Captain = std::shared_ptr<const CharacterDataDetail>;
using Speaker = rzresource::TutorialPopupResource;

namespace {

constexpr int kReleased = 2;

LessonWords say(const rzresource::StringResource& text, const engine::Point& place = {120, 250}) {
    return sayInCoop(Speaker::BRENNAR_NORMAL, text, place);
}

// Has the shape of a request for askServer, so teachRelease can pass it as it is, while release
// wraps it to act on the result first.
void report(RZHttpAgent& agent, AsyncCallback done) {
    CoopEvent& event = CoopEvent::getInstance();
    event.reportLesson(kReleased, event.getLessonCharacter(), agent, std::move(done));
}

// ---- his detail ---------------------------------------------------------------------------------

void leadBack(CharacterDetailScene& screen, const rzresource::StringResource& text) {
    Lesson::show(
        screen,
        {{.words = {say(text)},
          .arrow = LessonArrow::atButton(rzlayout::tutorial::MULTI_QUEST_BACK_TO_TOP_ARROW),
          .button = LessonTargets::buttonAt(screen, rzlayout::common::TITLE_BACK_BUTTON),
          .act = LessonStep::goOn}},
        [&screen] { screen.topScene(WaysOut::entry(WayOut::CoopTop).create()); });
}

// The server releases the abilities when the lesson's step is reported.
void release(CharacterDetailScene& screen, const Captain& character) {
    // Capturing the shared pointer keeps the record alive for as long as the popup may ask for it.
    const auto current = [character] { return ShownCharacter(character, 0); };
    const auto request = [id = character->userCharacterId](RZHttpAgent& agent, AsyncCallback done) {
        report(agent, [id, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // The release is noted before done runs, so whatever follows the reply already finds
            // it. After a failure nothing is noted, and the result is passed on unchanged.
            if (result == ASYNC_RESULT_SUCCESS) {
                CoopAbilities::noteReleased(id);
            }
            done(same, result);
        });
    };
    const auto released = [&screen](bool isByLevel) {
        screen.showRelease(
            isByLevel, [&screen] { leadBack(screen, MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_4); });
    };
    const auto failed = [&screen](ASYNC_RESULT result) { goHomeAfter(screen, result); };
    // The third argument can be empty: with a lesson given, a success goes to released and a
    // failure to failed, and the usual change callback isn't called. CoopGrowth is a temporary
    // here, but its popup callback holds a copy of it.
    CoopGrowth(screen, current, [] {
    }).release(released, CoopGrowth::Lesson{.request = request, .failed = failed});
}

// Picks the way through the second scene. Both lambdas handed to Lesson run after this function
// has returned, so they hold the captain by value.
void teachRelease(CharacterDetailScene& screen, const Captain& character) {
    constexpr int kOpenLevel = 150;
    constexpr int kInFront = 1000;
    // A skill level above 0 means there is nothing left to release, for instance when the lesson
    // is entered again. The step is still reported, and the closing words differ from those after
    // a real release.
    if (character->coopSkillLevel > 0) {
        Lesson::show(screen, {{.words = {say(MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_1)}}},
                     [&screen] {
                         askServer(&screen, report, [&screen](ASYNC_RESULT result) {
                             result == ASYNC_RESULT_SUCCESS
                                 ? leadBack(screen, MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_5)
                                 : goHomeAfter(screen, result);
                         });
                     });
        return;
    }
    // The button is part of the page; a copy in its place takes the tap.
    engine::Node* const button = UtilityForLayout::safeCreateForCCSprite(
        "UI_CharacterCommon_btn_fight_together_release.png");
    // The same anchor and place as the button on the page: CoopPage subtracts its own offset from
    // RELEASE_BUTTON, so that both end at this point.
    button->setAnchorPoint({0.5f, 0});
    button->setPosition(CoopPage::RELEASE_BUTTON);
    screen.getBaseLayer()->addChild(button, kInFront);
    // Only chooses the words: level 150 gets REINFORCE_2, level 149 gets REINFORCE_3. The popup
    // makes its own decision through CoopAbilities::isReleasedByLevel.
    const bool isByLevel = character->level >= kOpenLevel;
    Lesson::show(screen,
                 {{.words = {say(MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_1)}},
                  {.words = {say(isByLevel ? MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_2
                                           : MULTI_QUEST_TUTORIAL_DETAIL_REINFORCE_3)},
                   .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                   .button = [button] { return button; },
                   .act = LessonStep::goOn}},
                 [&screen, character, button] {
                     // The copy has done its work once tapped; left in place it would go on
                     // covering the page's own button.
                     button->removeFromParent();
                     release(screen, character);
                 });
}

// ---- the list -----------------------------------------------------------------------------------

// The list of captains with everybody in it, and the lesson's character first.
struct CaptainsOfLesson : CoopCaptainsScene {
    BoxUse getUse() const override {
        BoxUse use = CoopCaptainsScene::getUse();
        // Replaces the whole condition, so that no filter the player has set can hide the lesson's
        // character.
        use.adjust = [](SortFilterCondition& condition) {
            condition = SortFilterCondition();
            condition.sortOrder = SORT_ORDER_COOP_EVENT_LEVEL;
        };
        use.context.heroId = CoopEvent::getInstance().getLessonCharacter();
        return use;
    }
};

// Finds the lesson's character in the box and points at his icon. If he isn't there, the scene
// goes home, since there would be nothing to tap.
void choose(CaptainsOfLesson& screen) {
    const uint64_t id = CoopEvent::getInstance().getLessonCharacter();
    const LiteCharacterList& all = CharacterBox::all();
    const auto found =
        std::ranges::find_if(all, [id](const Record& each) { return each->userCharacterId == id; });
    CharacterVisit visit = CharacterVisit::box();
    visit.from = CharacterVisit::From::Coop;
    // The iterator is dereferenced only when the search found something.
    visit = found == all.end() ? visit : visit.of(**found);
    if (!visit.character) {
        screen.goHome();
        return;
    }
    // Holds the visit by value, because it runs on the tap, long after choose has returned.
    const auto look = [&screen, visit] {
        const auto teach = [captain = visit.character](CharacterDetailScene& next) {
            teachRelease(next, captain);
        };
        screen.replaceScene(new TutorialStation<CharacterDetailScene>(teach, visit));
    };
    const auto icon = LessonTargets::iconOf(screen, *found);
    // Asked once now just to learn where the icon stands; the lesson gets the function itself and
    // can ask again.
    const engine::Node* const node = icon();
    constexpr float kMiddle = 240;
    // Keeps the words off the icon. With the icon at y 300 they stand at 80; at 240 or lower, or
    // without a node, they stand at 250.
    const bool isHigh = node && node->convertToWorldSpace({}).y > kMiddle;
    Lesson::show(screen,
                 {{.words = {say(MULTI_QUEST_TUTORIAL_SELECT_CHARACTER_1,
                                 isHigh ? engine::Point{120, 80} : engine::Point{120, 250})},
                   .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                   .button = icon,
                   .act = LessonStep::goOn}},
                 look);
}

}  // namespace

RZSceneBase* createCoopCaptainLesson() {
    return new TutorialStation<CaptainsOfLesson>(choose);
}
