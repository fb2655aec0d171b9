/*
 * Leads a beginner through the trail's first battles and explains the map. createCrewEditor() puts
 * the number of the lesson into the quest choice, opens the crew screen with its explanation and
 * passes the choice on to the helper screen, which picks its words by the same number. createEnd()
 * goes on to the captain's evolution if he can be found. The explain functions put words over the
 * map and then call their callback; TrailGuides keeps which were shown, and its isInLesson
 * switches them off or, in explainEnd(), turns them into praise.
 */
#include "scenes/trail/TrailLessons.h"

#include <algorithm>
#include <iterator>

#include "data/character/CharacterBox.h"
#include "data/character/HighestForm.h"
#include "data/deck/DeckManager.h"
#include "data/deck/TrialDecks.h"
#include "data/growth/ReinforceContext.h"
#include "data/trail/TrailGrid.h"
#include "data/trail/TrailGuides.h"
#include "data/trail/TrailRun.h"
#include "engine/MenuItem.h"
#include "engine/Sprite.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewPager.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/trail/TrailExplanations.h"
#include "scenes/trail/TrailTopScene.h"
#include "text/trail_map.h"
#include "text/trail_tutorial.h"
#include "text/tutorial.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/growth/ReinforceMenuLayer.h"
#include "ui/layout/trail_top.h"
#include "ui/popup/Popup.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/tutorial/TutorialStation.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzresource::trail_tutorial;
using Side = FaceBalloon::Side;

namespace {

constexpr int kCaptain = 11287;
// Takes kCaptain's place as the speaker on the helper screen of the third battle.
constexpr int kCaptainLater = 13233;
constexpr int kShipwright = 11290;
// Lessons have the numbers 1 to 3; other numbers mean none.
constexpr int kBattles = 3;

LessonWords byFace(int characterId, const rzresource::TutorialPopupResource& words) {
    return LessonWords::byFace(characterId, Side::Left, words);
}

// A lesson in which somebody speaks, whose picture has to be there first.
template <class Screen>
class SpokenStation : public TutorialStation<Screen> {
public:
    template <class... Arguments>
    SpokenStation(int speaker, std::function<void(Screen& screen)> teach, Arguments&&... arguments)
        : TutorialStation<Screen>(
              [this, speaker](Screen&) {
                  // The base gets a function that uses m_face and m_explain, which are constructed
                  // after it, so it may call it only once the whole object is there. The
                  // explanation begins when the speaker's picture is loaded.
                  loadResources(this, m_face, RESOURCE_CHARACTERS, {speaker},
                                {this, &SpokenStation::begin});
              },
              std::forward<Arguments>(arguments)...),
          m_explain(std::move(teach)) {}

private:
    void begin() { m_explain(*this); }

    const std::function<void(Screen& screen)> m_explain;
    HeldResources m_face;
};

// ---- the crew -----------------------------------------------------------------------------------

void explainCrew(CrewEditor& screen, int number) {
    constexpr engine::Point kGo{160, 22};
    // The crew and the button are given as functions, so they are looked up when the lesson needs
    // them.
    const auto crew = [&screen] { return LessonTargets::findBelow<CrewPager>(screen); };
    LessonStep go{.arrow = LessonArrow(DECK_EDIT_OK_ARROW), .lifted = {crew}};
    go.button = [&screen, kGo] { return LessonTargets::findButtonAt(screen, kGo); };
    std::vector<LessonStep> steps;
    // Each case ends with the step go, which is pushed last because its words are filled in here:
    // lesson 1 has two steps, lesson 2 only go, lesson 3 a film and then go without words.
    if (number == 1) {
        // The captain's skill stands where the first hour has shown it.
        LessonArrow arrow(DECK_EDIT_LEADER_SKILL_ARROW);
        // Only the place comes from the other arrow; the rest stays as
        // DECK_EDIT_LEADER_SKILL_ARROW has it.
        arrow.place = LessonArrow(rzresource::tutorial::LEADERSKILL_ARROW).place;
        auto skills = CrewPager::liftSkill(screen, CrewPage::Skill::Captain);
        std::ranges::copy(CrewPager::liftSkill(screen, CrewPage::Skill::Crew),
                          std::back_inserter(skills));
        steps.push_back({.words = {byFace(kCaptain, DECK_EDIT_BATTLE_1_WORD_1)},
                         .arrow = arrow,
                         .lifted = std::move(skills)});
        go.words = {byFace(kCaptain, DECK_EDIT_BATTLE_1_WORD_2)};
    } else if (number == 2) {
        go.words = {byFace(kShipwright, DECK_EDIT_BATTLE_2_WORD_1)};
    } else {
        steps.push_back(
            {.film = LessonFilm{
                 .file = "trail_tutorial_pop_02.ssd", .place = {160, 240}, .isEndless = true}});
    }
    steps.push_back(std::move(go));
    Lesson::show(screen, std::move(steps));
}

// ---- the helper ---------------------------------------------------------------------------------

// The list works as ever, but in the menu of a helper nothing leads away from him.
class TrailHelperLesson : public SpokenStation<SelectHelperScene> {
public:
    explicit TrailHelperLesson(const Quest::QuestChoice& quest)
        : SpokenStation(
              quest.trailBeginnerTutorial == kBattles ? kCaptainLater : kCaptain,
              [this](SelectHelperScene&) { teach(); }, quest) {}

protected:
    // Leaves the first button as it is and switches the others off: with three buttons, 1 and 2.
    // Then moves the lesson on to its next step, if it is still there.
    void menuOpened(const std::vector<engine::MenuItem*>& buttons) override {
        for (size_t i = 1; i < buttons.size(); ++i) {
            buttons[i]->setEnabled(false);
        }
        if (m_lesson) {
            m_lesson->next();
        }
    }

private:
    void teach() {
        const int number = getChoice().trailBeginnerTutorial;
        const auto& words = number == 1   ? SELECTHELPER_1_MESSAGE_1
                            : number == 2 ? SELECTHELPER_2_MESSAGE_1
                                          : SELECTHELPER_3_MESSAGE_1;
        // The face has to be the one the constructor has had loaded, so both choose it by the same
        // test for the third battle.
        m_lesson = Lesson::show(
            *this, {{.words = {byFace(number == kBattles ? kCaptainLater : kCaptain, words)},
                     .mask = nullptr,
                     .arrow = LessonArrow(SELECTHELPER_ARROW),
                     .isFree = true},
                    {.mask = nullptr,
                     .arrow = LessonArrow(rzresource::tutorial::FRIEND_SELECT_ARROW),
                     .isFree = true}});
    }

    WeakPointer<Lesson> m_lesson;
};

// ---- the map ------------------------------------------------------------------------------------

void tellOnce(RZNormalScene& screen, TrailGuide guide,
              std::initializer_list<const rzresource::TutorialPopupResource*> words,
              std::function<void()> then) {
    TrailGuides& guides = TrailGuides::getInstance();
    // In both cases the caller goes on at once, so then is called whether or not something is
    // shown.
    if (guides.isInLesson || guides.wasShown(guide)) {
        then();
        return;
    }
    std::vector<LessonStep> steps;
    for (const rzresource::TutorialPopupResource* const each : words) {
        steps.push_back({.words = {LessonWords(*each, rzlayout::trail_top::TUTORIAL_BALLOON_TEXT)},
                         .mask = nullptr});
    }
    Lesson::show(screen, std::move(steps), [guide, then = std::move(then)] {
        // Marked only at the end, so words that were not followed through come again.
        TrailGuides::getInstance().setShown(guide);
        then();
    });
}

void praise(RZNormalScene& screen, std::function<void()> then) {
    using namespace rzresource::trail_map;
    engine::Node* const picture =
        UtilityForLayout::safeCreateForCCSprite("trail_pop_image_tutorial_clear.png");
    screen.popups().show({.rows = {picture, TUTORIA_CLEAR_POPUP_TEXT},
                          .buttons = {{.label = TUTORIA_CLEAR_POPUP_CLOSE_BUTTON,
                                       .then = std::move(then),
                                       .size = RZCommonButton::BUTTON_LARGE}}});
    // The film is drawn for the whole screen.
    if (RZSSPlayer* const film = RZSSPlayer::create("trail_tutorial_clear_effect_full.ssd", 1)) {
        // The picture has a parent only after show() has put it into the popup.
        engine::Node* const popup = picture->getParent();
        const engine::Size size = popup->getContentSize();
        // Shifts the film from the popup's corner so that it lies over the screen: a popup of 280
        // x 300 gives {-20, 34}.
        film->setPosition({size.width / 2 - 160, size.height / 2 - 116});
        popup->addChild(film, 100);
    }
}

}  // namespace

RZSceneBase* TrailLessons::createCrewEditor(const TrailGrid& grid, Quest::QuestChoice quest) {
    // Integer division gives lesson 1 for the columns 3 and 4, 2 for 5 and 6, 3 for 7 and 8;
    // columns 1 and 2 give 0.
    quest.trailBeginnerTutorial = (grid.column - 1) / 2;
    const int number = quest.trailBeginnerTutorial;
    DeckManager& crews = DeckManager::getInstance();
    // Has to come before isDeckLent is worked out. The lambdas below copy quest, so the choice
    // must be complete before them too.
    crews.setTrialDecks(createTrialDecks(quest.questId, false));
    quest.isDeckLent = crews.getTrialDeckData() != nullptr;
    CrewVisit visit = QuestCrews::visitOf(quest, crews.getActiveDeckNo());
    visit.createBack = []() -> RZSceneBase* { return new TrailTopScene; };
    visit.createNext = [quest](size_t) -> RZSceneBase* { return new TrailHelperLesson(quest); };
    // Outside the lessons both screens come without explanation.
    if (number < 1 || number > kBattles) {
        visit.createNext = [quest](size_t) -> RZSceneBase* { return new SelectHelperScene(quest); };
        return new CrewEditor(std::move(visit));
    }
    return new SpokenStation<CrewEditor>(
        number == 2 ? kShipwright : kCaptain,
        [number](CrewEditor& screen) { explainCrew(screen, number); }, std::move(visit));
}

RZSceneBase* TrailLessons::createEnd() {
    TrailRun::getInstance().forget();
    using Record = std::shared_ptr<const CharacterDataLite>;
    const LiteCharacterList& all = CharacterBox::all();
    const auto isWorse = [](const Record& one, const Record& other) {
        // Captains rank by level and all others at -1: levels 40 and 70 beside a stranger of 99
        // give the captain of 70.
        const auto rank = [](const Record& each) {
            return each->characterId == kCaptain ? each->level : -1;
        };
        return rank(one) < rank(other);
    };
    const auto best = std::ranges::max_element(all, isWorse);
    // Without a captain max_element still returns somebody, and for an empty box it returns end(),
    // so both are tested.
    std::shared_ptr<const CharacterDataDetail> captain =
        best != all.end() && (*best)->characterId == kCaptain ? (*best)->createFullCharacterData()
                                                              : nullptr;
    if (captain) {
        const auto context = std::make_shared<ReinforceContext>();
        context->selection.addBaseCharacter(std::move(captain),
                                            createCharacterFinalReinforce(kCaptain));
        if (RZSceneBase* const evolution =
                ScreenEntries::growth.create(GrowthWay::Evolution, context)) {
            return evolution;
        }
    }
    // Reached when there is no captain or the evolution screen could not be created.
    return new TrailTopScene;
}

void TrailLessons::explainMap(RZNormalScene& screen, std::function<void()> then) {
    tellOnce(screen, TrailGuide::MapEntered, {&MAP_START_MESSAGE_1, &MAP_START_MESSAGE_2},
             std::move(then));
}

void TrailLessons::explainLoss(RZNormalScene& screen, std::function<void()> then) {
    tellOnce(screen, TrailGuide::BattleLost, {&MAP_LOSE_MESSAGE}, std::move(then));
}

void TrailLessons::explainEnd(RZNormalScene& screen, std::function<void()> then) {
    if (TrailGuides::getInstance().isInLesson) {
        praise(screen, std::move(then));
        return;
    }
    // Asked before tellOnce(), which marks the guide as shown before it calls back; inside the
    // callback the answer would already be lost.
    const bool isNew = !TrailGuides::getInstance().wasShown(TrailGuide::MapCleared);
    tellOnce(screen, TrailGuide::MapCleared, {&MAP_CLEAR_MESSAGE_1, &MAP_CLEAR_MESSAGE_2},
             [&screen, isNew, then = std::move(then)] {
                 isNew ? showTrailGuide(screen, "trail_help_01_02.png", then, GuideEnd::Close)
                       : then();
             });
}
