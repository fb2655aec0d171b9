/*
 * Builds the guided screens of the tutorial: map, home, power-up, evolution, the way to the gacha,
 * crew and name. Each create method returns an ordinary screen as a TutorialStation, with a
 * function that lays a Lesson over it or moves straight on. A lesson's steps carry words, arrows
 * and buttons, and an act either leaves the screen or reports back through done. The growth
 * screens pass one shared ReinforceContext along. TutorialRoad::goOn joins the stations, and the
 * hero's presence in the character box tells which growth steps are already behind the player.
 */
#include "app/tutorial/TutorialLessons.h"

#include <algorithm>

#include "app/tutorial/TutorialRoad.h"
#include "battle/data/QuestChoice.h"
#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "data/deck/DeckDraft.h"
#include "data/growth/Evolution.h"
#include "data/growth/ReinforceManager.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialLog.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/UserCharacterModel.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewPager.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/growth/EvolutionConfirmScene.h"
#include "scenes/growth/EvolutionResultScene.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceConfirmScene.h"
#include "scenes/growth/ReinforceMaterialSelectScene.h"
#include "scenes/growth/ReinforceResultScene.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/menu/ChangeUserNameScene.h"
#include "scenes/quest/QuestScene.h"
#include "text/change_user_name.h"
#include "text/tutorial.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/growth/GrowthMenu.h"
#include "ui/growth/ReinforceMenuLayer.h"
#include "ui/layout/character_menu.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/layout/evolution.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/layout/tutorial.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/MapGoal.h"
#include "ui/tutorial/FailedStep.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/tutorial/TutorialStation.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using namespace LessonTargets;
using namespace rzresource::tutorial;
using Context = ReinforceManager::Context;
using Hero = std::shared_ptr<const CharacterDataDetail>;
using Record = std::shared_ptr<const CharacterDataLite>;
namespace look = rzlayout::tutorial;

namespace {

constexpr int kArea = 1000;
// Both maps, before and after the battle, name this quest and area, so the second shows as cleared
// what the first has started.
constexpr int kQuest = 90003;
// A kind of character, not the player's own copy of it. Evolution changes the kind, so the code
// reads "not in the box" as "has evolved".
constexpr int kHero = 14435;

// Gives the first match in the box's order, so of two copies the earlier one counts, and null when
// there is none.
Record find(int characterId) {
    const LiteCharacterList& all = CharacterBox::all();
    const auto found = std::ranges::find_if(
        all, [=](const Record& character) { return character->characterId == characterId; });
    return found == all.end() ? nullptr : *found;
}

// ---- what is pointed at -------------------------------------------------------------------------

// A tap that leads to another screen, with which the lesson ends.
template <class Leave>
auto leaving(Leave leave) {
    // Drops the lesson's done callback: the screen goes away with the step, and nothing is left to
    // report to.
    return [leave](const std::function<void(bool)>&) { leave(); };
}

// ---- growth -------------------------------------------------------------------------------------

Context createContext(const Hero& hero) {
    // Needs a hero, as his characterId is read at once. The context is shared, so that what one
    // screen selects is there on the next.
    const auto context = std::make_shared<ReinforceContext>();
    context->selection.addBaseCharacter(hero, createCharacterFinalReinforce(hero->characterId));
    return context;
}

bool isPoweredUp() {
    const Hero hero = TutorialLessons::findHero();
    // A missing hero counts as powered up, because evolution comes after it. Otherwise the level
    // decides: 39 of 40 is false, 40 of 40 is true.
    return !hero || hero->level >= hero->maxLevel;
}

bool isEvolved() {
    return !TutorialLessons::findHero();
}

// The server doesn't know of what the lesson is about. Either it has happened before, or the device
// and the server have lost each other, and the road begins anew.
void settleRefusal(RZNormalScene& screen, bool (*hasHappened)(), TutorialRoad::Step next) {
    // The order matters: beginUpdate() precedes the fetch, and hasHappened is called after the
    // answer, so that it judges by what the server has sent and not by the old box.
    UserCharacterModel::beginUpdate();
    askServer(&screen, StartSync::fetchMarked, [&screen, hasHappened, next](ASYNC_RESULT) {
        if (hasHappened()) {
            TutorialRoad::goOn(screen, next);
            return;
        }
        // Set before the notice is shown, so that the road begins anew even if the app is closed
        // while the notice is open.
        TutorialProgress::set(TutorialRoad::START);
        screen.popups().showNotice(TUTORIAL_ERROR.get(), [&screen] { screen.goToTitle(); });
    });
}

// A reply may have been lost; then he is stronger than he seems, and the road leads past.
void powerUp(ReinforceConfirmScene& screen, const Context& context,
             const std::function<void(bool)>& done) {
    // Four ways out: success shows the result, a broken database is settled with the server, a
    // hero already at his highest level moves on, and any other failure offers the step again.
    // Just the last one calls done, with false, because the others leave this screen or hand over
    // to settleRefusal().
    askServer(
        &screen,
        [context](RZHttpAgent& agent, AsyncCallback answered) {
            ReinforceManager::reinforceExecuteForTutorial(context, agent, std::move(answered));
        },
        [&screen, context, done](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                // Stored before the result screen comes, so that a restart from there doesn't ask
                // for the power-up again.
                TutorialProgress::set(TutorialRoad::POWERED_UP);
                screen.replaceScene(new ReinforceResultScene(context));
            } else if (result == ASYNC_RESULT_DATABASE_BROKEN) {
                settleRefusal(screen, isPoweredUp, TutorialRoad::POWERED_UP);
            } else if (isPoweredUp()) {
                TutorialRoad::goOn(screen, TutorialRoad::POWERED_UP);
            } else {
                offerStepAgain(screen, result, [done] { done(false); });
            }
        });
}

void confirmPowerUp(ReinforceConfirmScene& screen, const Context& context) {
    using namespace rzlayout::reinforce_confirm_scene;
    // The act isn't wrapped in leaving(), since the request may fail and the step then needs done
    // to be offered again.
    Lesson::show(screen, {{.words = {REINFORCE_EXPLAIN_ABOUT_TURTLE},
                           .arrow = look::REINFORCE_CONFIRM_ARROW,
                           .lifted = {buttonAt(screen, MATERIAL_CHARACTER_1)},
                           .button = buttonAt(screen, REINFORCE_BUTTON),
                           .act = [&screen, context](const std::function<void(bool)>& done) {
                               powerUp(screen, context, done);
                           }}});
}

void chooseTurtle(ReinforceMaterialSelectScene& screen, const Context& context) {
    const Record turtle = find(GrowthWays::LESSON_TURTLE);
    // One finder serves both steps: the first merely lifts the icon while the words explain it,
    // the second makes it the button.
    const auto icon = iconOf(screen, turtle);
    const auto choose = [&screen, context, turtle] {
        // With no turtle in the box nothing is added to the selection, and the confirm screen
        // opens all the same.
        if (const Hero material = turtle ? turtle->createFullCharacterData() : nullptr) {
            context->selection.addCharacter(material, 1);
        }
        // Copies the context, as this runs on the next screen, after the present one has been
        // replaced.
        const auto confirm = [context](ReinforceConfirmScene& next) {
            confirmPowerUp(next, context);
        };
        screen.replaceScene(new TutorialStation<ReinforceConfirmScene>(confirm, context));
    };
    Lesson::show(screen, {{.words = {REINFORCE_MATERIAL_EXPLANATION},
                           .arrow = LessonArrow(REINFORCE_MATERIAL_SELECT_ARROW),
                           .lifted = {icon}},
                          {.words = {REINFORCE_MATERIAL_SELECT},
                           .arrow = LessonArrow(REINFORCE_MATERIAL_SELECT_ARROW),
                           .button = icon,
                           .act = leaving(choose)}});
}

void chooseHero(ReinforceBaseSelectScene& screen) {
    const Hero hero = TutorialLessons::findHero();
    // A player who has evolved the hero already has nothing to learn here and is sent past both
    // growth lessons.
    if (!hero) {
        TutorialRoad::goOn(screen, TutorialRoad::EVOLVED);
        return;
    }
    // Opening the menu keeps the screen, so done(true) follows at once and brings the second step,
    // whose button is in that menu.
    const auto openMenu = [&screen, hero](const std::function<void(bool)>& done) {
        openGrowthMenu(screen, hero->userCharacterId, GrowthOrigin::BaseSelection);
        done(true);
    };
    const auto chooseLevel = [&screen, hero] {
        const Context context = createContext(hero);
        const auto choose = [context](ReinforceMaterialSelectScene& next) {
            chooseTurtle(next, context);
        };
        screen.replaceScene(new TutorialStation<ReinforceMaterialSelectScene>(choose, context));
    };
    // A function and not a node, because the menu doesn't exist yet when the steps are put
    // together. It gives null as long as no menu is open.
    const auto findLevel = [&screen]() -> Node* {
        constexpr engine::Point kLevel{89, 339};
        const auto* const menu = findBelow<ReinforceMenuLayer>(screen);
        return menu ? findButtonAt(*menu, kLevel) : nullptr;
    };
    Lesson::show(screen, {{.words = {REINFORCE_EXPLANATION},
                           .arrow = LessonArrow(CHARACTER_BOX_POS_1_ARROW),
                           .button = iconOf(screen, find(kHero)),
                           .act = openMenu},
                          {.words = {REINFORCE_MENU_REINFORCE_LEVEL_SELECT},
                           .arrow = LessonArrow(REINFORCE_MENU_REINFORCE_LEVEL_ARROW),
                           .button = findLevel,
                           .act = leaving(chooseLevel)}});
}

void praise(ReinforceConfirmScene& screen) {
    // Two steps go in and three are shown: the praise, the footer's button that leadThroughMenu()
    // ties to the second words, and the evolution button it adds.
    TutorialLessons::leadThroughMenu(
        screen, {{.words = {REINFORCE_PRAISE}}, {.words = {GOTO_EVOLUTION_SCENE}}},
        rzlayout::character_menu::EVOLUTION, [&screen] {
            constexpr int kOnTheWay = 94;
            TutorialLog::report(kOnTheWay);
            TutorialRoad::goOn(screen, TutorialRoad::EVOLUTION);
        });
}

void evolve(EvolutionConfirmScene& screen, const Context& context, const EvolutionPattern& pattern,
            const std::function<void(bool)>& done) {
    // Taken from the context and held by the callbacks, since after a success findHero() no longer
    // finds him, while the result screen still has to show who he was.
    const Hero hero = context->selection.getBaseCharacter();
    askServer(
        &screen,
        [hero, pattern](RZHttpAgent& agent, GiftsCallback answered) {
            executeTutorialEvolution(*hero, pattern, agent, std::move(answered));
        },
        [&screen, context, hero, pattern, done](ASYNC_RESULT result,
                                                const std::vector<QuestResult::Bonus>& gifts) {
            // The same order of cases as in powerUp(), with isEvolved() as the test. Here the
            // reply also brings gifts, which go on to the result screen.
            if (result == ASYNC_RESULT_SUCCESS) {
                TutorialProgress::set(TutorialRoad::EVOLVED);
                screen.replaceScene(new EvolutionResultScene(context, hero, pattern, gifts));
            } else if (result == ASYNC_RESULT_DATABASE_BROKEN) {
                settleRefusal(screen, isEvolved, TutorialRoad::EVOLVED);
            } else if (isEvolved()) {
                TutorialRoad::goOn(screen, TutorialRoad::EVOLVED);
            } else {
                offerStepAgain(screen, result, [done] { done(false); });
            }
        });
}

void confirmEvolution(EvolutionConfirmScene& screen, const Context& context) {
    const Hero hero = context->selection.getBaseCharacter();
    const auto patterns = getEvolutionPatterns(hero->characterId, hero->userCharacterId);
    // The check for an empty list has to come first, as front() needs an element. If the evolution
    // isn't possible, the road leads past it, so that the player isn't stuck at a button that
    // can't work.
    if (patterns.empty() || getEvolutionState(patterns.front(), *hero) != EVOLUTION_POSSIBLE) {
        TutorialRoad::goOn(screen, TutorialRoad::EVOLVED);
        return;
    }
    // The first pattern is copied into the act, because the list is gone when the player taps.
    const auto act = [&screen, context,
                      pattern = patterns.front()](const std::function<void(bool)>& done) {
        evolve(screen, context, pattern, done);
    };
    Lesson::show(screen, {{.words = {TRY_TO_EVOLUTION},
                           .arrow = look::EVOLUTION_CONFIRM_ARROW,
                           .button = buttonAt(screen, rzlayout::evolution::EVOLUTION_BUTTON),
                           .act = act}});
}

void chooseForEvolution(EvolutionSelectScene& screen) {
    const Hero hero = TutorialLessons::findHero();
    if (!hero) {
        TutorialRoad::goOn(screen, TutorialRoad::EVOLVED);
        return;
    }
    // A fresh context with the hero alone: nothing from the power-up is carried over.
    const auto choose = [&screen, hero] {
        const Context context = createContext(hero);
        const auto confirm = [context](EvolutionConfirmScene& next) {
            confirmEvolution(next, context);
        };
        screen.replaceScene(new TutorialStation<EvolutionConfirmScene>(confirm, context));
    };
    Lesson::show(screen, {{.words = {SELECT_EVOLUTION},
                           .arrow = LessonArrow(CHARACTER_BOX_POS_1_ARROW),
                           .button = iconOf(screen, find(kHero)),
                           .act = leaving(choose)}});
}

void leadToGacha(EvolutionSelectScene& screen) {
    // The footer belongs to the screen's menu, so the step may hold a reference to it. The button
    // itself is looked up when the step needs it.
    const FooterMenu& footer = screen.getCommonMenu()->getFooter();
    Lesson::show(screen,
                 {{.words = {GOTO_GASHA}},
                  {.words = {DESCRIBE_MAGIC_STONE},
                   .arrow = LessonArrow::atButton(look::GOTO_REINFORCE_ARROW),
                   .button = [&footer] { return footer.getButton(FOOTER_MENU_GASHA); },
                   .act = leaving([&screen] { TutorialRoad::goOn(screen, TutorialRoad::DRAW); })}});
}

// ---- the crew -----------------------------------------------------------------------------------

// The player puts somebody into the crew's second place, and hears of the captain.
class FirstCrewScene : public TutorialStation<CrewEditor> {
public:
    // The callback mustn't run while the base is being constructed, since m_chosen and m_frame are
    // initialised after it. Without the footer the player can't wander off before the crew is
    // saved.
    FirstCrewScene()
        : TutorialStation(
              [this](CrewEditor&) { begin(); },
              CrewVisit{
                  .kind = &QuestCrews::kind(DECK_TYPE_NORMAL), .page = 0, .hasFooter = false}) {}

    void callbackFromPopScene() override {
        CrewEditor::callbackFromPopScene();
        // Places count from 0, so 1 is the second place, the one that the frame surrounds. If it
        // is still empty, the step hears false.
        const bool isChosen = DeckManager::getInstance().getDeck(0).getCharacterData(1) != nullptr;
        // The callback is swapped for an empty one before it is called, so it answers once, and a
        // later return from some other screen does nothing.
        std::exchange(m_chosen, [](bool) {})(isChosen);
    }

private:
    void begin() {
        addFrame();
        const auto choose = [this](const std::function<void(bool)>& done) {
            // Has to be stored before pick() opens the choice, because callbackFromPopScene()
            // answers through it.
            m_chosen = done;
            pick(1);
        };
        Lesson::show(*this,
                     {{.words = {DECK_EDIT_EXPLANATION}},
                      {.words = {TRY_TO_DECK_EDIT},
                       .arrow = LessonArrow::atButton(look::TRY_TO_DECK_EDIT_ARROW),
                       .button = [this]() -> Node* { return m_frame; },
                       .act = choose}},
                     [this] { fill(); });
    }
    void addFrame() {
        m_frame =
            UtilityForLayout::safeCreateForCCSprite(look::DECK_EDIT_CHARACTER_FRAME.getFilename());
        m_frame->setPosition(rzlayout::deck_edit_scene::CHARACTER_2_ICON.getCenterPoint());
        constexpr int kAbovePages = 1000;
        getBaseLayer()->addChild(m_frame, kAbovePages);
    }
    // Even who has drawn nobody has these two characters.
    void fill() {
        m_frame->removeFromParent();
        // Cleared along with the removal, or the pointer would outlive the child.
        m_frame = nullptr;
        DeckDraft crew(DeckManager::getInstance(), 0);
        // Starts at the third place, as the second was the player's own choice.
        int place = 2;
        for (const int kind : {13817, 13780}) {
            const Record member = find(kind);
            // Skips places that are taken. If place 2 is taken and 3 is free, the first character
            // goes to 3; then 3 is taken too, and the second goes to 4. A character that is
            // missing or not allowed leaves the place to the next one.
            while (place < crew.countPlaces() && crew.at(place)) {
                ++place;
            }
            if (member && place < crew.countPlaces() &&
                crew.findFault(*member, place) == PlaceFault::None) {
                crew.put(place, member->createFullCharacterData());
            }
        }
        // Kept before refresh(), so that the screen shows the new members, and before save(),
        // which sends what the DeckManager holds.
        crew.keep();
        refresh();
        explainCaptain();
    }
    // Nine steps in a row: one for the filled crew, three at the captain's skill, one more with
    // words, three films, and the last words, whose act saves.
    void explainCaptain() {
        std::vector<LessonStep> steps = {{.words = {ADD_DECK}}};
        for (const auto* const words :
             {&LEADERSKILL_INFO_01, &LEADERSKILL_INFO_02, &LEADERSKILL_INFO_03}) {
            steps.push_back({.words = {*words},
                             .arrow = LessonArrow(LEADERSKILL_ARROW),
                             .lifted = CrewPager::liftSkill(*this, CrewPage::Skill::Captain)});
        }
        steps.push_back({.words = {LEADERSKILL_INFO_04}});
        for (const auto* const film :
             {&LEADERSKILL_OTHER_01, &LEADERSKILL_OTHER_02, &LEADERSKILL_OTHER_03}) {
            steps.push_back({.film = LessonFilm{.file = film->get()}});
        }
        // Saving hangs on the last step, so the server gets the crew after everything has been
        // explained, and a failure repeats this step and not the whole lesson.
        steps.push_back({.words = {LEADERSKILL_INFO_05},
                         .act = [this](const std::function<void(bool)>& done) { save(done); }});
        Lesson::show(*this, std::move(steps));
    }
    void save(const std::function<void(bool)>& done) {
        askServer(
            this,
            [](RZHttpAgent& agent, AsyncCallback answered) {
                DeckManager::getInstance().saveDecks(agent, std::move(answered));
            },
            [this, done](ASYNC_RESULT result) {
                if (result == ASYNC_RESULT_SUCCESS) {
                    TutorialRoad::goOn(*this, TutorialRoad::NAME);
                } else {
                    offerStepAgain(*this, result, [done] { done(false); });
                }
            });
    }

    // Starts as a function that does nothing, since calling an empty std::function throws, and a
    // return from another screen may come before anybody is to be picked.
    std::function<void(bool)> m_chosen = [](bool) {};
    Node* m_frame = nullptr;  // a child
};

// ---- the name -----------------------------------------------------------------------------------

class FirstNameScene : public TutorialStation<ChangeUserNameScene> {
public:
    FirstNameScene()
        : TutorialStation([](ChangeUserNameScene& screen) { Lesson::tell(screen, {ENTER_NAME}); }) {
    }

protected:
    void initAppearance() override {
        // The base goes first, or its own title would replace the one set below.
        ChangeUserNameScene::initAppearance();
        // There is no way back.
        setSceneTitle(rzresource::change_user_name::SCENE_TITLE, true);
    }
    void nameChanged() override {
        // The road goes on after the words are done with, so the praise isn't cut off by the next
        // screen.
        Lesson::tell(*this, {PRAISE_NAME},
                     [this] { TutorialRoad::goOn(*this, TutorialRoad::DOWNLOAD); });
    }
};

}  // namespace

// ---- the stations -------------------------------------------------------------------------------

Hero TutorialLessons::findHero() {
    // Builds the full data anew from the box's short record at each call, so the level is that of
    // the moment. Null means that the box has no such character.
    const Record hero = find(kHero);
    return hero ? hero->createFullCharacterData() : nullptr;
}

// Needs at least one step, because it takes over the last one: its words stay, while arrow, button
// and act are replaced. Then it adds a step without words for the button in the opened menu.
void TutorialLessons::leadThroughMenu(RZNormalScene& screen, std::vector<LessonStep> steps,
                                      const rzlayout::Layout& button, std::function<void()> then) {
    FooterMenu& footer = screen.getCommonMenu()->getFooter();
    const LessonArrow arrow = LessonArrow::atButton(look::GOTO_REINFORCE_ARROW);
    // The last words are about the footer.
    steps.back().arrow = arrow;
    steps.back().button = [&footer] { return footer.getButton(FOOTER_MENU_CHARACTER); };
    steps.back().act = [&footer](const std::function<void(bool)>& done) {
        // done is called once the overlay is open, as the next step looks for its button in there
        // and would find nothing before.
        footer.getOverlays().open(FOOTER_OVERLAY_CHARACTER, [done] { done(true); });
    };
    // Takes the centre of the layout by value, since the search runs later, when the reference may
    // be gone. While no overlay is open the search gives null.
    steps.push_back({.arrow = arrow,
                     .button = [&footer, place = button.getCenterPoint()]() -> Node* {
                         const FooterOverlay* const menu = footer.getOverlays().getOpen();
                         return menu ? findButtonAt(*menu, place) : nullptr;
                     },
                     .act = leaving(std::move(then))});
    Lesson::show(screen, std::move(steps));
}

RZSceneBase* TutorialLessons::createMapBeforeBattle() {
    const auto fight = [](AreaMapScene& screen) {
        // No lesson here: the map stands beneath, and the battle is put on top of it at once.
        screen.topScene(new Quest::QuestScene(
            {.questId = kQuest, .areaId = kArea, .deckType = DECK_TYPE_NORMAL, .deckPosition = 1}));
    };
    return new TutorialStation<AreaMapScene>(fight, MapGoal{.areaId = kArea, .questId = kQuest});
}

RZSceneBase* TutorialLessons::createMapAfterBattle() {
    const auto goHome = [](AreaMapScene& screen) {
        TutorialRoad::goOn(screen, TutorialRoad::HOME);
    };
    return new TutorialStation<AreaMapScene>(
        goHome, MapGoal{.type = MapGoal::TRANSITION_CLEARED, .areaId = kArea, .questId = kQuest});
}

RZSceneBase* TutorialLessons::createHome() {
    const auto lead = [](MyPageScene& screen) {
        // The single step is the last one as well, so its words appear at the footer's button, and
        // the added step leads to the power-up.
        leadThroughMenu(screen, {{.words = {GOTO_DECK_EDIT_EXPLANATION}}},
                        rzlayout::character_menu::REINFORCE,
                        [&screen] { TutorialRoad::goOn(screen, TutorialRoad::POWER_UP); });
    };
    return new TutorialStation<MyPageScene>(lead, ScreenEntries::CREATE_FROM_SCREEN);
}

RZSceneBase* TutorialLessons::createPowerUp() {
    return new TutorialStation<ReinforceBaseSelectScene>(chooseHero);
}

RZSceneBase* TutorialLessons::createPraise() {
    // The confirm screen serves as a mere background for the praise; its context has a base
    // character and no material.
    return new TutorialStation<ReinforceConfirmScene>(praise, createContext(findHero()));
}

RZSceneBase* TutorialLessons::createEvolution() {
    // The same kind of screen as in createWayToGacha(), but here the hero is still to be chosen,
    // while there the lesson points at the footer and doesn't need him.
    return new TutorialStation<EvolutionSelectScene>(chooseForEvolution);
}

RZSceneBase* TutorialLessons::createWayToGacha() {
    return new TutorialStation<EvolutionSelectScene>(leadToGacha);
}

RZSceneBase* TutorialLessons::createCrewEditor() {
    return new FirstCrewScene;
}

RZSceneBase* TutorialLessons::createNameEntry() {
    return new FirstNameScene;
}
