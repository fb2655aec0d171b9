/*
 * Runs one sea as one scene. initAppearance picks the map and loads pictures, showSea builds the
 * sea and its buttons, and from then on update turns frame time into fixed steps, which sail feeds
 * to m_helm, whose events decide what happens next. m_state is the shared gate: it says whether
 * input counts and whether an event means arriving, sailing or leaving the map. Another sea or
 * mode is a new WorldMapScene, which reads its mode, map and island from WorldMapCondition, so
 * these must be stored before it is constructed.
 */
#include "scenes/world/WorldMapScene.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "data/boardgame/BoardRecord.h"
#include "data/trail/TrailRun.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/world/WorldMapCondition.h"
#include "db/models/AccountCache.h"
#include "db/models/master/world/MstWorldMapScenarioModel.h"
#include "db/models/user/ComposedBanner.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Actions.h"
#include "framework/core/Clock.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/world/AreaPanel.h"
#include "scenes/world/EventSigns.h"
#include "scenes/world/SeaCompass.h"
#include "scenes/world/SeaFiles.h"
#include "scenes/world/SeaLayer.h"
#include "scenes/world/SeaLessons.h"
#include "scenes/world/SeaModeButton.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/FooterDeckLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/ContentOpeningLayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/reward/NoticeCreature.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using Condition = WorldMapCondition;
using engine::Point;

namespace {

constexpr auto kVoyage = MstUnlockLevelModel::UNLOCK_CATEGORY_VOYAGE;

// The clouds come out as 3 and the compass as 4, so the clouds lie over the buttons, signs,
// summary and creature, but under the compass.
enum Depth { DEPTH_SEA, DEPTH_MENUS = 2, DEPTH_CLOUDS, DEPTH_COMPASS };

// The first new ship waits until the player is told of it. The greetings forget what the last quest
// has brought, and may lead him away first.
class NewShip final : private AccountCache {
public:
    static NewShip& getInstance() {
        // It outlives the scenes, so the news survives when the greetings replace this scene
        // before it could be told.
        static NewShip ship;
        return ship;
    }
    void look() {
        constexpr int kAreaWithShip = 5;
        const auto& last = QuestResultParameter::getInstance();
        // Or-ed in, so that a later visit after another quest doesn't lose the news. Clearing area
        // 5 for the first time sets it, and it stays set through further looks until take.
        m_isWaiting |= last.quest().areaId == kAreaWithShip && last.result().isAreaInitialClear;
    }
    bool take() { return std::exchange(m_isWaiting, false); }

private:
    void empty() override { m_isWaiting = false; }

    bool m_isWaiting = false;
};

// A new player has one thing to learn here, and nothing else to see or hear.
bool isFirstVisit() {
    return TutorialProgress::get() == TutorialProgress::kWorldMap;
}

// These are no real indices but places before the first island and past the last one. findPlace
// passes them on unchanged when the ship comes from another sea, and would clamp them to real
// islands otherwise.
constexpr int kFirstIsland = -1;
constexpr int kLastIsland = std::numeric_limits<int>::max();

}  // namespace

// The members are initialized in the order of their declaration: m_mapId needs m_mode, and
// m_voyage needs m_openedAt. A scene that follows another sea is given that one's openedAt, so a
// whole trip sees the same season; without it the clock is read.
WorldMapScene::WorldMapScene(const SeaArrival& arrival)
    : m_arrival(arrival),
      m_mode(Condition::getMode()),
      m_openedAt(arrival.openedAt > 0 ? arrival.openedAt : Clock::wallSeconds()),
      m_mapId(Condition::getMapId(m_mode)),
      m_stories(*this),
      m_voyage(*this, m_openedAt,
               [this](const Quest::QuestChoice& choice) { startVoyage(choice); }) {}

WorldMapScene::~WorldMapScene() = default;

void WorldMapScene::initAppearance() {
    QuestResultParameter::getInstance().comeToSea();
    NewShip::getInstance().look();
    BoardRecord::getInstance().leaveBoard();
    TrailRun::getInstance().forget();
    LastPlace::set([] { return ScreenEntries::worldMap.create(); });
    setCommonMenu(HEADER_NORMAL);
    FooterMenu& footer = getCommonMenu()->getFooter();
    footer.setSection(FOOTER_MENU_ADVENTURE);
    // Stays so until arrive, as nobody may leave through the footer while the sea loads or the
    // ship comes in.
    footer.setTouchable(false);
    // Must come before the clouds and the sound, as it may put the default map in the place of
    // m_mapId.
    findPlace();
    if (m_arrival.direction != 0) {
        // The clouds' first picture hides the sea until it is there.
        addClouds(SeaFiles::name(SeaFiles::kComing, m_arrival.fromMap, m_mapId));
        if (m_clouds) {
            m_clouds->pause();
        }
    }
    m_sound = std::make_unique<SeaSound>(m_mapId);
    m_sound->play();
    // A set, as a boss or a banner's character may also be in the crew and needs loading only
    // once.
    std::set<int64_t> shown = getBannerCharacters();
    if (m_mode == WorldMap::VOYAGE) {
        const std::vector<int64_t> bosses = VoyagePanels::findBosses();
        shown.insert(bosses.begin(), bosses.end());
    }
    for (int place = 0; place < FooterDeckLayer::PLACES; ++place) {
        shown.insert(FooterDeckLayer::characterAt(place));
    }
    // Nothing is scheduled or touchable until showSea is called, and m_state stays Loading, which
    // counts as busy.
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {shown.begin(), shown.end()},
                  {this, &WorldMapScene::showSea});
}

void WorldMapScene::findPlace() {
    int island = Condition::getAreaIndex(m_mode);
    m_data = WorldMapData::load(m_mapId, m_mode, m_openedAt);
    if (m_data.areas.empty()) {
        // Nothing there is in season any more.
        m_mapId = m_mode == WorldMap::VOYAGE ? Condition::DEFAULT_VOYAGE_MAP_TYPE_ID
                                             : Condition::DEFAULT_MAP_TYPE_ID;
        // The stored index belonged to the map just given up.
        island = 0;
        m_data = WorldMapData::load(m_mapId, m_mode, m_openedAt);
    }
    WorldMapMoveInfo way;
    way.init(m_mapId, m_data.areas, m_data.paths);
    if (m_arrival.direction == 0) {
        // A stored index may lie beyond what can be reached now: 7 with five reachable islands
        // becomes 4. With none reachable the upper bound would be -1, below the lower one, which
        // std::clamp doesn't allow, so it is held at 0.
        island = std::clamp(island, 0, std::max(way.getReachableAreaCount() - 1, 0));
    }
    way.setCurrentIdx(island);
    m_helm = Helm(std::move(way), MstWorldMapPathScenarioModel::getBuoyScenario(m_mapId));
}

void WorldMapScene::showSea() {
    if (m_mode == WorldMap::VOYAGE) {
        m_voyage.addPoints();
    } else {
        // The crew's pictures are there now.
        getCommonMenu()->getFooter().showCharacterThumbnailLayer();
    }
    m_sea = SeaLayer::create(m_mapId, m_data, m_helm, [this] { return mayTouch(); });
    getBaseLayer()->addChild(m_sea);
    m_sea->show(0);
    scheduleUpdate();
    addCompass();
    if (!isFirstVisit()) {
        addModeButton();
        addEventSigns();
    }
    if (m_mode == WorldMap::VOYAGE) {
        m_voyage.addHeader();
    }
    // From here sail takes the helm's events as those of the way in, where only Arrived counts.
    m_state = State::Arriving;
    if (m_arrival.direction != 0 && m_helm.isAtIsland()) {
        // No way leads in from the other sea.
        Condition::setCondition(m_mode, m_mapId, m_helm.getIsland());
        m_arrival.direction = 0;
        if (m_clouds) {
            std::exchange(m_clouds, nullptr)->removeFromParent();
        }
    }
    if (m_arrival.direction == 0) {
        startFade();
        arrive();
        return;
    }
    // Without a picture to hide behind, the scene fades in and the ship starts at once.
    if (!m_clouds) {
        startFade();
        m_helm.sailOn(m_arrival.direction);
        return;
    }
    // The ship starts at the tag in the animation, or at its end if the tag didn't come. The
    // copies of this function share one flag, so whichever is second does nothing.
    const auto start = [this, isDone = std::make_shared<bool>(false)] {
        if (!std::exchange(*isDone, true)) {
            m_helm.sailOn(m_arrival.direction);
        }
    };
    m_clouds->play();
    m_clouds->setCallbackWithTag("world_move_start", [start](engine::Node*) { start(); });
    playToEnd(m_clouds, [this, start](engine::Node*) {
        start();
        // Only hidden; m_clouds keeps pointing at them until addClouds sets it anew.
        m_clouds->setVisible(false);
    });
}

// Called by showSea when the ship is already at its place, or by sail when it has come in. Input
// opens here, before the greetings.
void WorldMapScene::arrive() {
    m_state = State::Open;
    m_isBackKeyEnabled = true;
    getCommonMenu()->getFooter().setTouchable(true);
    getCommonMenu()->getHeader().setEnableStaminaHealButton(true);
    getCommonMenu()->getHeader().setStaminaHealTouchEnabled(true);
    if (isFirstVisit()) {
        afterGreetings();
    } else {
        Greetings::start(*this, GREET_MAP, [this] { afterGreetings(); });
    }
}

// At most one of these offers comes up in a visit: the first that applies returns. Their order is
// the lesson, the new ship, then what the mode has to show.
void WorldMapScene::afterGreetings() {
    getCommonMenu()->setDayChangeChecked(true);
    lookForCreature();
    showIsland();
    if (isFirstVisit()) {
        SeaLessons::teachCompass(*this, *m_compass, [this] {
            // The lesson ends at the first area of the default map, whatever the stored place is.
            askForArea(MapGoal::DEFAULT_AREA_ID, Condition::DEFAULT_MAP_TYPE_ID, 0);
        });
        return;
    }
    // Taken only here, so the news waits for another visit if the greetings led away or the lesson
    // came first.
    if (NewShip::getInstance().take()) {
        SeaLessons::showNewShip(*this);
        return;
    }
    if (m_mode == WorldMap::STORY) {
        // The button is there, as showSea leaves it out only on a first visit, which has returned
        // above.
        if (m_modeButton->getLock()) {
            ContentOpeningLayer::show(this,
                                      {{.category = kVoyage,
                                        .findLock = [this] { return m_modeButton->getLock(); },
                                        .open = [this] { m_modeButton->unlock(); }}});
        }
        return;
    }
    // An area in the arrival means that the player comes back to a voyage's missions, which open
    // again at the same quest and level. The help waits for a visit without one.
    if (m_arrival.areaId > 0) {
        m_voyage.showMissions(m_arrival.areaId, m_arrival.questId, m_arrival.level);
    } else if (!ShownFlags::isShowedVoyageHelpFlag()) {
        m_voyage.showHelp();
    }
}

void WorldMapScene::termScene() {
    m_sound->silence();
}

bool WorldMapScene::mayTouch() const {
    return m_state == State::Open && !RZNormalScene::isBusy();
}

// ---- sailing ------------------------------------------------------------------------------------

// The ship sails in steps of a sixtieth of a second, so that it is as fast on every screen.
int WorldMapScene::takeSteps(float dt) {
    // After a long halt the ship moves on by five steps at most. Half a second gives 30 steps, of
    // which five are taken, and the rest of the time is dropped rather than made up in later
    // frames.
    constexpr int kMost = 5;
    constexpr float kPerSecond = 60;
    // Lets a frame count that is a little short of a step. 0.0166 seconds are 0.996 steps, which
    // would round down to none; with the tenth added they are one, and the tiny debt stays in
    // m_time.
    constexpr float kNearly = 0.1F;
    m_time += dt;
    const int steps = static_cast<int>(std::floor(m_time * kPerSecond + kNearly));
    m_time = steps > kMost ? 0 : m_time - static_cast<float>(steps) / kPerSecond;
    return std::min(steps, kMost);
}

void WorldMapScene::update(float dt) {
    // Taken before the return below, so that no time piles up in the meantime.
    const int steps = takeSteps(dt);
    if (!m_sea || m_state == State::Leaving) {
        return;
    }
    if (m_modeButton) {
        m_modeButton->setFree(m_helm.isAtRest() && !m_compass->isOpen());
    }
    const bool isMenuOpen = getCommonMenu()->getFooter().getOverlays().isOpen();
    if (isMenuOpen) {
        m_compass->close();
    }
    // The ship waits while something lies over the sea, which would go with it at the edge.
    const bool isCovered = RZNormalScene::isBusy() || isMenuOpen;
    // While the ship arrives or leaves the map it sails on, whatever covers the sea. In the open
    // state only a ship under way is held up; one at rest is still updated, and sail itself checks
    // isBusy before it takes a tap.
    if (m_state != State::Story && (m_state != State::Open || m_helm.isAtRest() || !isCovered)) {
        sail(steps);
    }
    m_sea->show(steps);
    // Asked after sail, which may have begun a scene in this very frame. The sound stays silent
    // until the scene's follow-up plays it again.
    if (m_state == State::Story) {
        m_sound->silence();
        return;
    }
    m_sound->update(steps, getCommonMenu()->getFooter().getOverlays().isOpen());
}

void WorldMapScene::sail(int steps) {
    const Helm::Event event = m_helm.update(steps);
    if (m_state == State::Arriving) {
        if (event == Helm::Event::Arrived) {
            // Stored before arrive, whose greetings may lead to another scene.
            Condition::setCondition(m_mode, m_mapId, m_helm.getIsland());
            arrive();
        }
    } else if (m_state == State::NextSea) {
        // Kept in a member, as Arrived comes in one update while the clouds may need many more.
        // Missing clouds count as finished.
        m_isSeaLeft = m_isSeaLeft || event == Helm::Event::Arrived;
        if (m_isSeaLeft && (!m_clouds || m_clouds->isEndOfAnimation())) {
            enterNextSea();
        }
    } else {
        // Goes before the tap, since the event may start a scene or leave the sea, and isBusy then
        // holds the tap back.
        came(event);
        if (m_helm.isAtRest() && !isBusy() && m_helm.takeTap() && m_helm.isAtIsland()) {
            SoundManager::playTapSE();
            askForArea(m_data.areas[m_helm.getIsland()].areaId, m_mapId, m_helm.getIsland());
        }
    }
}

void WorldMapScene::came(Helm::Event event) {
    switch (event) {
    case Helm::Event::Nothing: break;
    case Helm::Event::Started:
        // The member is cleared at once, so that lookForCreature can make a new one while the old
        // one still fades. The fade therefore holds its own pointer.
        if (NoticeCreature* const last = std::exchange(m_creature, nullptr)) {
            constexpr float kGoing = 0.2F;
            last->stopAllActions();
            UIAnimation::fadeOutAll(
                last, engine::Call::create([last] { last->removeFromParent(); }), kGoing);
        }
        // A new day waits until he is ashore.
        getCommonMenu()->setDayChangeChecked(false);
        // The ship no longer rests, so this only takes the summary away.
        showIsland();
        break;
    case Helm::Event::Arrived:
        getCommonMenu()->setDayChangeChecked(true);
        Condition::setCondition(m_mode, m_mapId, m_helm.getIsland());
        lookForCreature();
        showIsland();
        break;
    case Helm::Event::Edge: leaveSea(); break;
    case Helm::Event::Scene:
        play(m_helm.getScene()->scenarios, [this] {
            // play leaves the state at Story and update has silenced the sound, so both are set
            // back here before the ship sails on forward.
            m_state = State::Open;
            m_sound->play();
            m_helm.sailOn(1);
        });
        break;
    }
}

// Sets Story only if there is something to play, and never sets the state back: what follows must
// do so itself, as came does with Open and the others with Leaving.
void WorldMapScene::play(Scenes scenes, const std::function<void()>& then) {
    if (!scenes.empty()) {
        m_state = State::Story;
        m_sea->setStill(true);
    }
    m_stories.play(std::move(scenes), [this, then] {
        m_sea->setStill(false);
        then();
    });
}

// Between two seas clouds hide all but the frame.
void WorldMapScene::addClouds(const std::string& file) {
    // If no player can be made, this also clears the pointer to earlier clouds, so nobody waits
    // for those.
    m_clouds = RZSSPlayer::create(file, 1);
    if (m_clouds) {
        getBaseLayer()->addChild(m_clouds, DEPTH_CLOUDS);
    }
}

void WorldMapScene::leaveSea() {
    // From now on sail keeps the events to itself. came would take the Arrived at the end of this
    // last stretch for an island.
    m_state = State::NextSea;
    getCommonMenu()->getFooter().setTouchable(false);
    m_helm.sailOn(m_helm.getDirection());
    addClouds(SeaFiles::name(SeaFiles::kLeaving, m_mapId, m_helm.getNextMap()));
}

void WorldMapScene::enterNextSea() {
    // Both are read before the scenes play, so what follows doesn't depend on the helm any more.
    const int next = m_helm.getNextMap();
    const int direction = m_helm.getDirection();
    play(MstWorldMapScenarioModel::getShiftMapScenario(m_mapId, next), [this, next, direction] {
        m_state = State::Leaving;
        // Sailing forward, the ship comes in before the next map's first island, and backward past
        // its last one. This must precede the new scene, whose constructor reads the map from
        // here.
        Condition::setCondition(m_mode, next, direction > 0 ? kFirstIsland : kLastIsland);
        replaceScene(new WorldMapScene(
            {.fromMap = m_mapId, .direction = direction, .openedAt = m_openedAt}));
    });
}

// ---- the islands --------------------------------------------------------------------------------

void WorldMapScene::lookForCreature() {
    // Both the end of the greetings and each arrival come here; one that is already shown stays.
    if (m_creature || !m_helm.isAtIsland()) {
        return;
    }
    const int areaId = m_data.areas[m_helm.getIsland()].areaId;
    if (const auto place = CampaignCatch::find(m_mapId, areaId, m_openedAt)) {
        m_creature = NoticeCreature::create(*this, *place);
        getBaseLayer()->addChild(m_creature, DEPTH_MENUS);
    }
}

void WorldMapScene::showIsland() {
    constexpr Point kPlace{160, 158};
    if (engine::Node* const last = std::exchange(m_summary, nullptr)) {
        last->removeFromParent();
    }
    // The index into the areas is valid only at an island, so the summary is created last in the
    // condition. It may be null, and then nothing is shown.
    if (m_mode == WorldMap::VOYAGE && m_helm.isAtRest() && m_helm.isAtIsland() &&
        (m_summary = m_voyage.createSummary(m_data.areas[m_helm.getIsland()].areaId))) {
        UtilityForKorvel::addChildAt(getBaseLayer(), m_summary, kPlace);
    }
}

// A tap on the island, the compass and the first lesson all end here. The compass may name an
// island of another sea, so mapId can differ from m_mapId. On voyages only the area counts.
void WorldMapScene::askForArea(int areaId, int mapId, int island) {
    if (m_mode == WorldMap::VOYAGE) {
        m_voyage.showQuests(areaId);
        return;
    }
    AreaPanel::show(*this, areaId, [=, this] {
        m_compass->close();
        enterArea(areaId, mapId, island);
    });
}

// The crew comes first, then who comes along.
void WorldMapScene::startVoyage(const Quest::QuestChoice& choice) {
    CrewVisit visit = QuestCrews::visitOf(choice, 0);
    visit.page.reset();
    // These functions run after this scene is replaced, so they hold a copy of the choice and
    // nothing of the scene.
    visit.createBack = [choice] {
        return ScreenEntries::voyageMissions.create({.areaId = choice.areaId,
                                                     .questId = choice.questId,
                                                     .level = choice.voyageQuestMissionLevel});
    };
    visit.createNext = [choice](size_t) { return new SelectHelperScene(choice); };
    m_state = State::Leaving;
    replaceScene(new CrewEditor(std::move(visit)));
}

// What the way there has to tell comes first.
void WorldMapScene::enterArea(int areaId, int mapId, int island) {
    getCommonMenu()->getFooter().setTouchable(false);
    if (isFirstVisit()) {
        // From here isFirstVisit is false for this scene too.
        TutorialProgress::set(TutorialProgress::kWorldMap + 1);
    }
    Scenes scenes;
    for (const BuoyScenario& buoy : MstWorldMapPathScenarioModel::getBuoyScenarioTo(areaId)) {
        scenes.insert(scenes.end(), buoy.scenarios.begin(), buoy.scenarios.end());
    }
    // The map's own scenes play only on the way to its first island, after those of the buoys.
    if (island == 0) {
        const Scenes first = MstWorldMapScenarioModel::getNextMapScenario(mapId);
        scenes.insert(scenes.end(), first.begin(), first.end());
    }
    play(std::move(scenes), [=, this] { leaveFor(areaId, mapId, island); });
}

void WorldMapScene::leaveFor(int areaId, int mapId, int island) {
    m_state = State::Leaving;
    endFade([=, this] {
        // Stored once the screen is dark and before leaving, so that the next visit begins at the
        // chosen island. If the way out is refused, the lines below bring the sea back and undo
        // the locks of enterArea.
        Condition::setCondition(m_mode, mapId, island);
        if (!WaysOut::leave(*this, WayOut::QuestMap, {.areaId = areaId})) {
            startFade();
            m_state = State::Open;
            getCommonMenu()->getFooter().setTouchable(true);
        }
    });
}

// ---- buttons over the sea -----------------------------------------------------------------------

void WorldMapScene::addCompass() {
    m_compass =
        SeaCompass::create(*this, {.mayOpen = [this] { return mayTouch() && m_helm.isAtRest(); },
                                   .load = [this] { return loadWarpList(m_mode, m_openedAt); },
                                   .chosen =
                                       [this](const WarpCell& cell) {
                                           askForArea(cell.areaId, cell.mapTypeId, cell.island);
                                       }});
    getBaseLayer()->addChild(m_compass, DEPTH_COMPASS);
}

void WorldMapScene::addModeButton() {
    m_modeButton = SeaModeButton::create(m_mode == WorldMap::VOYAGE);
    m_modeButton->setCallback([this] {
        if (mayTouch() && m_helm.isAtRest()) {
            SoundManager::playTapSE();
            changeMode();
        }
    });
    getBaseLayer()->addChild(
        UtilityForLayout::packageCommonButton(m_modeButton, TouchPriority::LIST), DEPTH_MENUS);
}

void WorldMapScene::addEventSigns() {
    const auto choose = [this](int areaId) {
        if (mayTouch() && m_helm.isAtRest()) {
            SoundManager::playTapSE();
            // Leaves without storing a place, so the ship is still at its island on the next
            // visit. Neither fade nor state was changed, so a refusal needs no undoing.
            WaysOut::leave(*this, WayOut::QuestMap, {.areaId = areaId});
        }
    };
    if (engine::Node* const signs = createEventSigns(m_data.eventSigns, choose)) {
        getBaseLayer()->addChild(signs, DEPTH_MENUS);
    }
}

void WorldMapScene::changeMode() {
    if (m_mode == WorldMap::STORY) {
        // Only the way to the voyages can be locked. The lock is looked up at the tap, and its
        // message then takes the place of the change.
        if (auto* const lock = UtilityForLock::checkUnlockAndCreateAttention(kVoyage)) {
            addLayerAboveAllFront(lock);
            return;
        }
    }
    m_state = State::Leaving;
    endFade([this] {
        // Comes before the new scene, which reads its mode in the constructor. With no arrival
        // given, that scene also takes a fresh time.
        Condition::setMode(m_mode == WorldMap::VOYAGE ? WorldMap::STORY : WorldMap::VOYAGE);
        replaceScene(new WorldMapScene);
    });
}

// ---- the frame ----------------------------------------------------------------------------------

bool WorldMapScene::beforeRecoveryCallback() {
    // False when the offer isn't shown, which would otherwise lie over a scene or a moving ship.
    if (isBusy()) {
        return false;
    }
    SoundManager::playTapSE();
    StaminaOffer::show(*this, *getCommonMenu(), 0, {});
    return true;
}

void WorldMapScene::keyBackClickedForScene() {
    if (!isBusy()) {
        popups().askToEndGame();
    }
}
