/*
 * Leads the player along a trail, one step at a time. The map is fetched from the server, the
 * pictures of its characters are loaded, and show() builds the field, the header and a fresh
 * m_walk. From then on perform() acts out the walk's current step, and the walk moves on by
 * next(), by a choice of the player or by an answer of the server, each of which leads back to
 * perform(). An answer that gets lost leads to a new fetch, so show() can run more than once.
 * m_isLeaving is set as soon as another scene is on its way, and holds back taps on the header and
 * the change of day.
 */
#include "scenes/trail/TrailMapScene.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "data/arena/ArenaFightRecord.h"
#include "data/arena/AutomaticCrews.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/trail/TrailAdventurer.h"
#include "data/trail/TrailTop.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/trail/TrailArenaCall.h"
#include "scenes/trail/TrailCards.h"
#include "scenes/trail/TrailExplanations.h"
#include "scenes/trail/TrailHelp.h"
#include "scenes/trail/TrailLessons.h"
#include "scenes/trail/TrailMapLayer.h"
#include "scenes/trail/TrailTopScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/trail_map.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/trail_map.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/trail/TrailBonusPopup.h"

namespace text = rzresource::trail_map;

namespace {

// HEADER is also the tag under which perform() finds the distance to the goal.
enum Depth {
    HEADER = 400,
    QUESTION = 490,
    CARDS = 500,
    FILM = 900,
};

// 0 when the map has no goal.
int bossLevelOf(const TrailMap& map) {
    const TrailGrid* const goal = map.getGoal();
    return goal ? TrailRun::getInstance().getBeatenLevel(*goal) : 0;
}

// At the goal the level from before the battle is seen, until the map opens again.
int chooseBossLevel(const TrailMap& map) {
    // Each call overwrites the stored level, so the old one has to be read first, and show() calls
    // this once and keeps the result. With 4 stored and 5 now, a crew at the goal sees 4, and the
    // next call gives 5. Away from the goal, or with -1 stored, the present level is used.
    const int level = bossLevelOf(map);
    const int before = UserConditionModel::getTrailMapBeforeBossDefeatLevel();
    UserConditionModel::setTrailMapBeforeBossDefeatLevel(level);
    const bool isAtGoal = map.find(map.getCrewsGrid())->isGoal();
    return isAtGoal && before != -1 && before < level ? before : level;
}

}  // namespace

// ---- the map ----

void TrailMapScene::initAppearance() {
    // update() compares this with the present time to notice a new game day.
    m_openedAt = Clock::wallSeconds();
    startFade();
    QuestResultParameter::getInstance().settle();
    if (!TrailTop::getInstance().findEvent()) {
        fail(Fault::Over);
        return;
    }
    // A trail that goes on needs no word to the server before its map is read; a new one must be
    // begun there first.
    if (!m_isNew) {
        const auto fight = ArenaFightRecord::load();
        // The map would close a fight as lost whose report the server hasn't heard yet.
        fight && fight->getType() == FightType::Trail ? goToKeptFight() : fetch();
        return;
    }
    askServer(
        this,
        [](RZHttpAgent& agent, std::function<void(RZHttpAgent&, Fault)> done) {
            TrailRequests::begin(agent, std::move(done));
        },
        [this](Fault fault) { fault == Fault::None ? fetch() : fail(fault); });
}

// A scene can't be left while it is made.
void TrailMapScene::goToKeptFight() {
    // Set at once, though the change of scene waits for the action to run.
    m_isLeaving = true;
    runAction(
        engine::Call::create([this] { topScene(ScreenEntries::resumedArenaFight.create()); }));
}

void TrailMapScene::fetch() {
    askServer(
        this,
        [](RZHttpAgent& agent,
           std::function<void(RZHttpAgent&, std::shared_ptr<TrailMap>, Fault)> done) {
            TrailRequests::fetchMap(agent, std::move(done));
        },
        [this](std::shared_ptr<TrailMap> map, Fault fault) {
            if (!map) {
                fail(fault);
                return;
            }
            m_map = std::move(map);
            m_adventurer = getTrailAdventurer();
            // A set, so that a character who stands on several grids is loaded once. Ids of 0 or
            // less are left out, as there is nobody to load.
            std::set<int64_t> ids{m_adventurer};
            for (const TrailGrid& grid : m_map->grids() | std::views::values) {
                if (grid.characterId > 0) {
                    ids.insert(grid.characterId);
                }
            }
            loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                          {this, &TrailMapScene::show});
        });
}

void TrailMapScene::show() {
    // This may be a second showing, after a lost answer. Whatever hung on the old content goes
    // with it, so the pointers to cards, icons and question have to be cleared too.
    removePart(m_content);
    m_cards = nullptr;
    m_icons = m_question = nullptr;
    m_content = engine::Node::create();
    getBaseLayer()->addChild(m_content);
    // The walk and the boss level come before the field and the header, which read them. perform()
    // comes last, as it needs both on the screen.
    m_walk.emplace(*m_map, TrailRun::getInstance(), TrailGuides::getInstance());
    m_bossLevel = chooseBossLevel(*m_map);
    addField();
    addHeader();
    updateIcons();
    m_field->updateHunger(TrailRun::getInstance());
    // On grid 1 the crew stays hidden, for the overview to drop it in or a walk to show it.
    if (m_map->getCrewsGrid() != 1) {
        m_field->put(m_map->getCrewsGrid());
    }
    m_isBackKeyEnabled = true;
    // Not before m_walk is there, since update() asks it for its step.
    scheduleUpdate();
    perform();
}

// A new game day begins with the start of the game, but not while something else is under way.
void TrailMapScene::update(float) {
    // A change of day waits until the player is choosing a way, with no cards open. m_isLeaving
    // keeps the next frames from starting the game anew again.
    if (m_isLeaving || m_cards || isBusy() || m_walk->step().kind != TrailStep::Select ||
        !UtilityForDateTime::isDayChanged(m_openedAt, Clock::wallSeconds())) {
        return;
    }
    m_isLeaving = true;
    SoundManager::unbindAllWithBlock();
    topScene(BootEntry::create(BootEntry::LAUNCH_DAY_CHANGED));
}

void TrailMapScene::addField() {
    // The scenery comes first: it names the ground that the layer builds, and follows the layer's
    // scrolling through the last callback.
    m_scenery.emplace(*m_content, m_bossLevel);
    m_field = TrailMapLayer::create(
        m_map, {.ground = m_scenery->getGround(),
                .adventurer = m_adventurer,
                .tap =
                    [this](int grid) {
                        // The order matters: select() may change the walk, so it isn't asked while
                        // something is under way.
                        if (!isBusy() && m_walk->select(grid)) {
                            choose();
                        }
                    },
                .hold =
                    [this](int grid) {
                        if (!isBusy() && m_walk->step().kind == TrailStep::Select) {
                            explain(grid);
                        }
                    },
                .scrolled = [this](float offset) { m_scenery->scroll(offset); }});
    m_content->addChild(m_field, TrailScenery::DEPTH_GRIDS);
}

engine::Point TrailMapScene::getPlaceOf(int grid) const {
    return m_field->getPlaceOnScreen(grid);
}

// The conditions are checked when the button is tapped, not when it is made. The four steps named
// here wait for the player. In the others a film or a request is running whose end would call back
// into this scene, so a tap is dropped without a sound.
TapAction TrailMapScene::whenFree(std::function<void()> act) {
    return [this, act = std::move(act)] {
        const auto kind = m_walk->step().kind;
        const bool isWaiting = kind == TrailStep::Select || kind == TrailStep::Reward ||
                               kind == TrailStep::LevelChoice || kind == TrailStep::ArenaCall;
        const bool isCovered = popups().isOpen() || (m_cards && m_cards->isCovered());
        if (isWaiting && !m_isLeaving && !isCovered) {
            SoundManager::playTapSE();
            act();
        }
    };
}

void TrailMapScene::addHeader() {
    // The cards keep the touches from all that has up to 20 less than they.
    constexpr int kPriority = TrailCards::PRIORITY - 21;
    // The buttons are drawn above the cards as well, because they work while rewards or levels are
    // offered, unless whenFree() finds the cards covered.
    constexpr int kOverCards = CARDS + 1;
    addPicture(*m_content, "trail_header_base.png", {160, 460}, HEADER);
    addPictureButton(*m_content, "common_title_back_button.png", {40, 456}, kOverCards,
                     whenFree([this] { goToTop(); }), kPriority);
    addPictureButton(*m_content, "common_btn_help_small.png", {150, 456}, kOverCards,
                     whenFree([this] { showTrailHelp(*this); }), kPriority);
    addPictureButton(*m_content, "trail_btn_bonus.png", {42, 24}, kOverCards,
                     whenFree([this] { showTrailBonuses(*this); }), kPriority);
    if (RZLabelAtlas* const distance = addNumber(
            *m_content, RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW,
            rzlayout::trail_map::TRAIL_DISTANCE_TO_GOAL_TEXT.getRect().origin(), HEADER + 1)) {
        distance->setString(std::to_string(
            crewsGrid().kind == TrailGrid::Start ? m_map->getWidth() - 1 : crewsGrid().distance));
        // perform() looks the number up by this tag and sets it at every step. On a map 12 wide
        // with the crew in column 5 it shows 7.
        distance->setTag(HEADER);
    }
    // In the lesson no boss level is shown, here or with the rewards of clear().
    if (!TrailGuides::getInstance().isInLesson) {
        addPicture(*m_content, "trail_label_defeat_lv.png", {284, 56}, HEADER);
        if (RZLabelAtlas* const level = addNumber(
                *m_content, RZLabelAtlas::FONT_TYPE_NUMBER_23_ORANGE_BIG, {284, 30}, HEADER)) {
            level->setString(std::to_string(m_bossLevel));
        }
    }
}

// The icons are built anew each time, and there may be none to add.
void TrailMapScene::updateIcons() {
    removePart(m_icons);
    m_icons = m_helpers.createIcons();
    if (m_icons) {
        m_content->addChild(m_icons, HEADER);
    }
}

// ---- the steps ----

void TrailMapScene::next() {
    m_walk->end();
    perform();
}

// Steps that need no decision get end as their callback and so run on by themselves. Select,
// Reward, LevelChoice and ArenaCall stop here until the player acts, and the steps sent to the
// server until answered() is called.
void TrailMapScene::perform() {
    const TrailStep& step = m_walk->step();
    const auto end = [this] { next(); };
    if (auto* const distance = dynamic_cast<RZLabelAtlas*>(m_content->getChildByTag(HEADER))) {
        distance->setString(std::to_string(m_map->getWidth() - crewsGrid().column));
    }
    m_field->setChoosing(step.kind == TrailStep::Select);
    // The pointer is cleared before the fading starts, so the next step can't fade the same
    // picture twice; the node removes itself at the end.
    if (m_question) {
        UIAnimation::fadeOutAll(
            std::exchange(m_question, nullptr),
            engine::Call::createWithNode([](engine::Node* gone) { gone->removeFromParent(); }));
    }
    switch (step.kind) {
    case TrailStep::Boss:
        m_field->jumpToGoal();
        playFilm("trail_opening_boss.ssd", {160, 240}, end);
        break;
    case TrailStep::Overview: m_field->showAll(end); break;
    case TrailStep::Walk: m_field->walkTo(step.grid, end); break;
    case TrailStep::Guide: showGuide(); break;
    case TrailStep::Bonus: tellBonus(); break;
    case TrailStep::Gains: tellGains(); break;
    case TrailStep::Leave:
        // The cards have stayed open since the player chose, so that the gains could be shown with
        // them.
        closeCards();
        updateIcons();
        m_field->leave(step.grid, end);
        break;
    case TrailStep::Lost: tellLoss(); break;
    case TrailStep::Select: {
        m_question = addPicture(*m_content, "tutorial_nararion.png", {160, 420}, QUESTION);
        RZLabelTTF* const words =
            RZLabelTTF::createNormalFont(text::SELECT_GRID_TEXT, FontCodes::FONT_PATTERN_13);
        words->setPosition(
            {m_question->getContentSize().width / 2, m_question->getContentSize().height / 2});
        m_question->addChild(words);
        UIAnimation::fadeInAll(m_question);
        TrailLessons::explainMap(*this, [] {});
        break;
    }
    case TrailStep::Reward: offerRewards(); break;
    case TrailStep::LevelChoice: offerLevels(); break;
    case TrailStep::Arrive:
    case TrailStep::StartQuest:
    case TrailStep::Report:
    case TrailStep::Finish: ask(); break;
    case TrailStep::ArenaCall:
        m_content->addChild(TrailArenaCall::create([this] { goToArena(crewsGrid(), true); }),
                            CARDS);
        break;
    case TrailStep::CrewEditor: goToCrews(); break;
    case TrailStep::Cleared: clear(); break;
    // answered() has told the player already.
    case TrailStep::Failed: break;
    }
}

void TrailMapScene::choose() {
    SoundManager::playTapSE();
    perform();
}

// What is sent depends on the walk's current step, so the walk must not move until the answer is
// here.
void TrailMapScene::ask() {
    const auto send = [this](RZHttpAgent& agent, TrailRequests::Answered done) {
        TrailRequests::send(agent, *m_map, m_walk->step(), std::move(done));
    };
    askServerFor(this, Waiting::Clear, send,
                 std::function<void(const TrailRequests::Answer&)>(
                     [this](const TrailRequests::Answer& answer) { answered(answer); }));
}

// There are three outcomes: a reply, a refusal, or nothing heard. After a refusal the walk decides
// whether it has failed or has another step to act out. The first time nothing is heard for a
// step, the map is read again; if the same step is lost a second time in a row, the scene gives
// up.
void TrailMapScene::answered(const TrailRequests::Answer& answer) {
    if (answer.isThere) {
        // Read before the walk takes the answer, which may move it to another step.
        const bool hasArrived = m_walk->step().kind == TrailStep::Arrive;
        m_walk->answered(answer.reply, answer.gifts);
        if (hasArrived) {
            m_field->closeOthers(m_walk->step().grid);
        }
        perform();
    } else if (answer.refusal) {
        m_walk->failed(*answer.refusal);
        m_walk->step().kind == TrailStep::Failed ? fail(TrailRequests::faultOf(*answer.refusal))
                                                 : perform();
    } else if (m_walk->step() == m_lostStep) {
        fail(Fault::Failed);
    } else {
        // Outlives the new fetch, and that is how a second loss of the same step is recognised.
        m_lostStep = m_walk->step();
        lostAnswer();
    }
}

// The map tells how far the crew got. After the goal there may be none any more.
void TrailMapScene::lostAnswer() {
    if (m_walk->step().kind == TrailStep::Finish) {
        // The finish may have counted: the player's things are fetched once the map was read.
        UserCharacterModel::beginUpdate();
    }
    // Anywhere but at the end of the goal, the fetched map shows whether the step counted, and the
    // new walk starts from there.
    if (m_walk->step().kind != TrailStep::Finish || !crewsGrid().isGoal()) {
        fetch();
        return;
    }
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            TrailTop::getInstance().fetch(agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            // If the trail is still on its way, or that can't be learned, the map is read again.
            // If it is over, the finish did count, and the walk goes on with an empty answer in
            // place of the lost one.
            if (result != ASYNC_RESULT_SUCCESS || TrailTop::getInstance().isOnTheWay) {
                fetch();
            } else {
                m_walk->answered({});
                perform();
            }
        });
}

// A long tap shows what waits on a grid and leaves the walk as it is. The levels open without a
// choice, and an opponent can be looked at without a fight.
void TrailMapScene::explain(int number) {
    const TrailGrid& grid = *m_map->find(number);
    SoundManager::playTapSE();
    if (grid.kind == TrailGrid::Quest) {
        auto* const cards =
            TrailCards::createLevels(*this, grid, false, [this](auto) { closeCards(); });
        m_cards = cards;
        m_content->addChild(cards, CARDS);
    } else if (grid.kind == TrailGrid::Arena) {
        goToArena(grid, false);
    } else if (grid.kind == TrailGrid::Bonus) {
        showTrailFriends(*this, true);
    } else {
        explainTrailGrid(*this, grid);
    }
}

void TrailMapScene::showGuide() {
    const TrailGrid& grid = crewsGrid();
    const bool isLesson = TrailGuides::getInstance().isInLesson;
    showTrailGuide(*this, isLesson ? "trail_help_tutorial_lose.png" : getTrailGuide(grid),
                   [this] { next(); });
}

void TrailMapScene::closeCards() {
    removePart(m_cards);
}

// The cards aren't closed after the choice: tellGains() hands them to the show of the gains, and
// the Leave step removes them.
void TrailMapScene::offerRewards() {
    const TrailGrid& grid = crewsGrid();
    m_cards = TrailCards::createRewards(grid, TrailRun::getInstance().getChoice(grid),
                                        [this](std::vector<int> indices) {
                                            m_walk->choose(std::move(indices));
                                            perform();
                                        });
    m_content->addChild(m_cards, CARDS);
}

void TrailMapScene::offerLevels() {
    // Without levels the player would face cards with nothing to pick and no way on.
    if (crewsGrid().levels.empty()) {
        fail(Fault::Failed);
        return;
    }
    m_cards = TrailCards::createLevels(*this, crewsGrid(), true, [this](std::vector<int> indices) {
        m_walk->choose(std::move(indices));
        perform();
    });
    m_content->addChild(m_cards, CARDS);
}

void TrailMapScene::tellBonus() {
    const int character = crewsGrid().characterId;
    TrailHead::Content head{.film = "trail_event_effect_bonus.ssd",
                            .picture = TrailHead::createPicture(character),
                            .name = MstCharacterModel::getCharacterName(character)};
    TrailHead::letSpeak(head, character);
    // Holds both the talking head and the announcement after it, so that one removal clears them
    // before the next step.
    engine::Node* const speaker = engine::Node::create();
    m_content->addChild(speaker, CARDS);
    speaker->addChild(TrailHead::create(head, [this, speaker] {
        TrailCards::announce(*speaker, TrailEffect::specialBonus(), 0, [this, speaker] {
            speaker->removeFromParent();
            next();
        });
    }));
}

// The show is kept in a member because it goes on after this method returns; emplace() replaces
// the one from the step before.
void TrailMapScene::tellGains() {
    m_gains
        .emplace(*this, m_walk->getGains(),
                 TrailGainsShow::Places{.content = *m_content,
                                        .field = *m_field,
                                        .cards = m_cards,
                                        .grid = m_map->getCrewsGrid()},
                 [this] { next(); })
        .play();
}

// After a loss at the goal there is no way on, so the player is taken back to the trail's top;
// elsewhere the walk continues.
void TrailMapScene::tellLoss() {
    closeCards();
    TrailLessons::explainLoss(*this, [this] {
        const auto goOn = [this] {
            crewsGrid().isGoal() ? leaveByFilm(*this, [this] { goToTop(); }) : next();
        };
        showTrailGuide(*this, "trail_help_lose.png", goOn, GuideEnd::Close);
    });
}

// ---- away from here ----

// Whoever never made crews for the arena gets some.
void TrailMapScene::goToArena(const TrailGrid& grid, bool mustFight) {
    if (m_isLeaving) {
        return;
    }
    // Set before the requests, since a second tap while they run would open the opponent twice.
    m_isLeaving = true;
    // Takes a copy of the grid, as it runs after one or two requests. A fight that must be fought
    // replaces this scene; a mere look is laid over it, and callbackFromPopScene() frees the map
    // again on return.
    const auto go = [this, grid, mustFight] {
        TrailRun::getInstance().setUnderWay();
        RZSceneBase* const opponent = ScreenEntries::trailOpponent.create(grid.opponent, mustFight);
        mustFight ? topScene(opponent) : pushScene(opponent);
    };
    const auto fill = [this, go] {
        // The server is asked to save only if some deck was filled. Should that or the first
        // request fail, the player goes to the trail's top rather than to a fight without a crew.
        if (!AutomaticCrews::fillEmptyDecks(ArenaKind::Attack, {})) {
            go();
            return;
        }
        askServer(
            this,
            [](RZHttpAgent& agent, AsyncCallback done) {
                ArenaDecks::getInstance().save(ArenaKind::Attack, agent, std::move(done));
            },
            [this, go](ASYNC_RESULT result) { result == ASYNC_RESULT_SUCCESS ? go() : goToTop(); });
    };
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ArenaDecks::getInstance().fetchIfUnknown(agent, std::move(done));
        },
        [this, fill](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? CharacterWaitLayer::cover(*this, fill) : goToTop();
        });
}

void TrailMapScene::callbackFromPopScene() {
    m_isLeaving = false;
}

void TrailMapScene::goToCrews() {
    const TrailGrid& grid = crewsGrid();
    // A battle can't be set up without both ids.
    if (grid.questId < 1 || grid.areaId < 1) {
        fail(Fault::Failed);
        return;
    }
    const std::vector<int> levels = TrailRun::getInstance().getLevels(grid);
    // An index, not a level: with levels 10, 20 and 30, a choice of 1 gives 20. An index past the
    // end gives 0, and so would a negative one, which turns into a huge number in the cast.
    const auto chosen = static_cast<size_t>(grid.chosenLevel);
    TrailRun::getInstance().selectedLevel = chosen < levels.size() ? levels[chosen] : 0;
    const Quest::QuestChoice quest{
        .questId = grid.questId, .areaId = grid.areaId, .title = grid.questName};
    // The lesson has an editor of its own, with the lent crew, and skips the visit set up below.
    if (TrailGuides::getInstance().isInLesson) {
        m_isLeaving = true;
        topScene(TrailLessons::createCrewEditor(grid, quest));
        return;
    }
    CrewVisit visit = QuestCrews::visitOf(quest, DeckManager::getInstance().getActiveDeckNo());
    visit.createBack = []() -> RZSceneBase* { return new TrailTopScene; };
    // The quest is copied, because this scene has been replaced by the time the editor goes on.
    visit.createNext = [quest](size_t) -> RZSceneBase* { return new SelectHelperScene(quest); };
    m_isLeaving = true;
    topScene(new CrewEditor(std::move(visit)));
}

// The boss's gifts are the player's already; here he sees them.
void TrailMapScene::clear() {
    closeCards();
    const auto leave = [this] {
        const auto go = [this] {
            m_isLeaving = true;
            // The lesson ends here and not sooner, because the steps before still ask the flag
            // which film and which rewards to show.
            std::exchange(TrailGuides::getInstance().isInLesson, false)
                ? static_cast<void>(topScene(TrailLessons::createEnd()))
                : goToTop();
        };
        const auto end = [this, go] {
            constexpr float kPause = 0.5f;
            after(m_content, kPause, [this, go] { leaveByFilm(*this, go); });
        };
        // The lesson's praise has a film of its own.
        TrailGuides::getInstance().isInLesson ? end()
                                              : playFilm("trail_clear_effect_full.ssd", {}, end);
    };
    const auto finish = [this, leave] { TrailLessons::explainEnd(*this, leave); };
    const bool isLesson = TrailGuides::getInstance().isInLesson;
    std::vector<int64_t>& rewards = TrailRun::getInstance().bossRewards;
    if (rewards.empty()) {
        isLesson ? finish() : leave();
        return;
    }
    // Taking the rewards out leaves the run's list empty, so they aren't shown a second time.
    const auto rows = MstTrailEventBossRewardModel::getDefeatRewards(std::exchange(rewards, {}));
    showClearRewards(*this, rows, isLesson ? 0 : bossLevelOf(*m_map), finish);
}

// then runs in any case: a film that can't be made must not stop the walk.
void TrailMapScene::playFilm(const char* file, const engine::Point& place,
                             std::function<void()> then) {
    RZSSPlayer* const film = RZSSPlayer::create(file, 1);
    if (film) {
        film->setPosition(place);
        m_content->addChild(film, FILM);
    }
    playToEnd(film, [then = std::move(then)](engine::Node* player) {
        // Holds the film until the callback is over. Removing it from its parent could otherwise
        // free it, and this function with it, before then was called.
        const engine::Ref<engine::Node> kept = player;
        if (player) {
            player->removeFromParent();
        }
        then();
    });
}

// The end of the scene for good. With m_isLeaving set, the header's buttons and the change of day
// stay quiet behind the notice, and closing it leads home.
void TrailMapScene::fail(Fault fault) {
    m_isLeaving = true;
    popups().showNotice(fault == Fault::Closed ? text::TRAIL_MAINTENANCE_MESSAGE.get()
                        : fault == Fault::Over ? rzresource::common::EVENT_FINISH_POPUP_BODY.get()
                                               : text::TRAIL_ERROR_MESSAGE.get(),
                        [this] { goHome(); });
}

void TrailMapScene::goToTop() {
    m_isLeaving = true;
    topScene(new TrailTopScene);
}

// The key does no more than show a notice; the way back is the button in the header, which
// whenFree() can hold off.
void TrailMapScene::backButtonPressed() {
    BackKeyNotAvailableToastDisplay::getInstance()->show();
}
