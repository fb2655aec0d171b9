/*
 * Draws the sea around the ship and passes the finger on to the helm. init builds the children
 * once, at fixed depths. After that show reads the ship's place from the helm, moves the camera
 * and lays tiles, sky, wind and elements around it. The touch methods send positions to the helm
 * and keep only whether the finger is on the island and for how many steps, from which show takes
 * the island's size. The camera is a member, so the director may hold it only between onEnter and
 * onExit.
 */
#include "scenes/world/SeaLayer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Sprite.h"
#include "engine/TileMap.h"
#include "engine/Touch.h"
#include "scenes/world/SeaElements.h"
#include "scenes/world/SeaFiles.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZProjection.h"
#include "ui/widgets/RZTapController.h"

using engine::Point;
using engine::Projection;

namespace {

// Other depths are drawn flat, or by the screen's own projection.
enum SeaDepth {
    DEPTH_TILES = 10,
    DEPTH_FLAT = 30,
    DEPTH_HIGHLIGHT = 40,
    DEPTH_WAVES = 60,
    DEPTH_SHADOW = 70,
    DEPTH_SKY = 80,
    DEPTH_BLUR = 90,
    DEPTH_ELEMENTS = 100,
    DEPTH_WIND = 1100,
};

constexpr float kHorizon = 281;
constexpr float kTileScale = 3;

// The step is cut down to one period before it becomes a float, so a long count costs no
// precision. With height 5 and period 180, step 45 gives 5, step 90 about 0 and step 135 gives -5.
float wave(float height, unsigned step, unsigned period) {
    return height * std::sin(2 * std::numbers::pi_v<float> * static_cast<float>(step % period) /
                             static_cast<float>(period));
}

}  // namespace

SeaLayer* SeaLayer::create(int mapId, const WorldMapData& data, Helm& helm,
                           std::function<bool()> mayTouch) {
    return engine::make<SeaLayer>(mapId, data, helm, std::move(mayTouch));
}

bool SeaLayer::init(int mapId, const WorldMapData& data, Helm& helm,
                    std::function<bool()> mayTouch) {
    if (!Layer::init()) {
        return false;
    }
    m_mapId = mapId;
    m_helm = &helm;
    m_mayTouch = std::move(mayTouch);
    // The projections go in ahead of the scenery that shares their depths. Keep that order:
    // between children of equal depth only the order of adding decides.
    for (const auto& [projection, depth] :
         std::initializer_list<std::pair<Projection, int>>{{Projection::Custom, DEPTH_TILES},
                                                           {Projection::Flat, DEPTH_FLAT},
                                                           {Projection::Custom, DEPTH_ELEMENTS},
                                                           {Projection::Perspective, DEPTH_WIND}}) {
        addChild(RZProjection::create(projection), depth);
    }
    addTiles();
    // About a quarter of the full 255.
    constexpr uint8_t kFaint = 63;
    addScenery(SeaFiles::kOverlay, DEPTH_FLAT, {0, 1}, kHorizon, kFaint);
    addScenery(SeaFiles::kHighlight, DEPTH_HIGHLIGHT, {0, 1}, kHorizon);
    addScenery(SeaFiles::kShadow, DEPTH_SHADOW, {0, 0}, 0)->setScaleY(2);
    addScenery(SeaFiles::kBlur, DEPTH_BLUR, {0, 0.5F}, kHorizon);
    // Gives null when the player can't be made, so whoever uses m_waves or m_wind has to test them
    // first.
    const auto addPlayer = [this](const char* pattern, const Point& place, int depth) {
        RZSSPlayer* const player = RZSSPlayer::create(SeaFiles::name(pattern, m_mapId), 0);
        if (player) {
            player->setPosition(place);
            addChild(player, depth);
        }
        return player;
    };
    m_waves = addPlayer(SeaFiles::kWaves, UtilityForKorvel::getGameWindowCenter(), DEPTH_WAVES);
    // Same order as m_wind: index 0 blows forward, index 1 back, and showWind chooses by that
    // index.
    constexpr const char* kWinds[] = {SeaFiles::kWindForward, SeaFiles::kWindBack};
    for (size_t i = 0; i < m_wind.size(); ++i) {
        constexpr float kSize = 1.5F;
        m_wind[i] = addPlayer(kWinds[i], {160, 260}, DEPTH_WIND);
        if (m_wind[i]) {
            m_wind[i]->setScale(kSize);
            // Both winds wait until showWind finds that the ship sails.
            m_wind[i]->setSuspend(true);
        }
    }
    addSky();
    m_elements = SeaElements::create(mapId, data, helm.getWay());
    addChild(m_elements, DEPTH_ELEMENTS);
    setTouchMode(engine::TouchMode::OneByOne);
    // Below all buttons over the sea.
    setTouchPriority(TouchPriority::LIST + 1);
    setTouchEnabled(true);
    return true;
}

void SeaLayer::onEnter() {
    engine::Director::instance().setProjectionDelegate(&m_camera);
    Layer::onEnter();
}

void SeaLayer::onExit() {
    // A finger may still be down when the layer goes. Without this the tap controller would stay
    // taken and the helm would wait for the end of a touch.
    letGo();
    // The next sea may be there already.
    engine::Director& director = engine::Director::instance();
    // If the next sea entered first, its camera is the delegate by now, and clearing without a
    // look would take that one away.
    if (director.getProjectionDelegate() == &m_camera) {
        director.setProjectionDelegate(nullptr);
    }
    Layer::onExit();
}

// ---- scenery ------------------------------------------------------------------------------------

engine::Sprite* SeaLayer::addScenery(const char* pattern, int depth, const Point& anchor, float y,
                                     uint8_t opacity) {
    engine::Sprite* const picture =
        UtilityForLayout::safeCreateForCCSprite(SeaFiles::name(pattern, m_mapId));
    picture->setAnchorPoint(anchor);
    picture->setPosition({0, y});
    picture->setOpacity(opacity);
    addChild(picture, depth);
    return picture;
}

// Stops at the first map that can't be made. The array fills from the front, so a last entry that
// isn't null means that all nine are there, which is what showTiles tests.
void SeaLayer::addTiles() {
    for (engine::TileMap*& tile : m_tiles) {
        tile = engine::TileMap::create(SeaFiles::name(SeaFiles::kTiles, m_mapId));
        if (!tile) {
            return;
        }
        tile->setScale(kTileScale);
        addChild(tile, DEPTH_TILES);
    }
}

// Three by three around the ship.
void SeaLayer::showTiles(const Point& ship) {
    if (!m_tiles.back()) {
        return;
    }
    // The maps are laid out by half their size in tiles, times the scale: 10 tiles of 64 across
    // give a step of 10 * 64 / 2 * 3 = 960.
    const engine::Size map = m_tiles[0]->getMapSize();
    const engine::Size tile = m_tiles[0]->getTileSize();
    const engine::Size step{map.width * tile.width / 2 * kTileScale,
                            map.height * tile.height / 2 * kTileScale};
    // Both are divided by below.
    if (step.width <= 0 || step.height <= 0) {
        return;
    }
    // floor, not a cast, keeps the ship in the middle column west of zero as well. With a step of
    // 960, x = -100 gives column -1, and the three columns start at -1920, -960 and 0. A cast
    // would give 0 and leave the ship in the outer column.
    const float column = std::floor(ship.x / step.width);
    const float row = std::floor(ship.y / step.height);
    constexpr float kBehind = 320;
    constexpr float kAhead = 1750;  // to the horizon
    for (size_t i = 0; i < m_tiles.size(); ++i) {
        // i / 3 is the row and i % 3 the column, each less 1 to run from -1 to 1: tile 5 lies in
        // the ship's row, one column to the right.
        const float y = (row + static_cast<float>(i / 3) - 1) * step.height;
        m_tiles[i]->setPosition({(column + static_cast<float>(i % 3) - 1) * step.width, y});
        // A tile is hidden once it ends 320 or more behind the ship, or begins 1750 or more ahead
        // of it.
        m_tiles[i]->setVisible(y + step.height > ship.y - kBehind && y < ship.y + kAhead);
    }
}

void SeaLayer::addSky() {
    for (engine::Sprite*& sky : m_sky) {
        sky = UtilityForLayout::safeCreateForCCSprite(SeaFiles::name(SeaFiles::kSky, m_mapId));
        sky->setAnchorPoint({0.5F, 1});
        addChild(sky, DEPTH_SKY);
    }
}

// Two copies of one picture lie edge to edge and slide by a fifth of the ship's way sideways. x
// always ends up from -width to just below 0, so together they cover 0 to width. With width 1000
// and sideways 0, fmod gives 125 and x is -875: the copies meet at 125.
void SeaLayer::showSky(float sideways, float rise) {
    constexpr float kTop = 476;
    const float width = m_sky[0]->getContentSize().width;
    // fmod by 0 would give no number to place the sky by.
    if (width <= 0) {
        return;
    }
    float x = std::fmod(0.2F * sideways + 1.125F * width, width);
    // fmod keeps the sign of its first argument, so a ship far to the left gives a negative rest,
    // which is first lifted by one width.
    x += (x < 0 ? width : 0) - width;
    m_sky[0]->setPosition({x + width / 2, kTop + rise});
    m_sky[1]->setPosition({x + width * 3 / 2, kTop + rise});
}

// Stops only the players here. The flag also takes the bobbing out of show and is handed to the
// elements, while the steps count on.
void SeaLayer::setStill(bool isStill) {
    m_isStill = isStill;
    for (RZSSPlayer* const player : {m_waves, m_wind[0], m_wind[1]}) {
        if (player) {
            isStill ? player->pause() : player->play();
        }
    }
}

// The wind rises when the ship sets out, and dies down before the goal.
void SeaLayer::showWind(int steps) {
    constexpr float kRise = 8;
    constexpr float kLastStretch = 120;
    constexpr float kCalm = 40;
    // The wind blows only while the ship sails without a finger on it. Otherwise the count falls
    // to 0, and the next wind rises from nothing again.
    const bool blows = !m_helm->isAtRest() && !m_helm->isTouched();
    m_windSteps = blows ? m_windSteps + steps : 0;
    // Full after 8 steps; 2 steps give 0.25.
    float strength = std::min(static_cast<float>(m_windSteps) / kRise, 1.0F);
    const float left = m_helm->getWay().getDistanceLeft();
    if (left < kLastStretch) {
        // Falls evenly with the distance left: 1 at 120, 0.5 at 70 and 0.2 at 40. Below 40 it is
        // cut to 0.
        strength *= left < kCalm ? 0 : (left - 20) / 100;
    }
    for (size_t i = 0; i < m_wind.size(); ++i) {
        RZSSPlayer* const wind = m_wind[i];
        // A negative direction picks the back wind, any other the forward one, so at most one of
        // the two is seen.
        const bool isSeen = strength > 0 && (m_helm->getDirection() < 0) == (i == 1);
        // Suspends or wakes the player only when that changes, not on every frame.
        if (wind && isSeen != wind->isVisible()) {
            wind->setSuspend(!isSeen);
        }
        if (wind && isSeen) {
            wind->setOpacity(static_cast<uint8_t>(strength * 255));
        }
    }
}

// ---- every frame --------------------------------------------------------------------------------

// A pressed island grows, and keeps a little of that.
float SeaLayer::getIslandScale() const {
    // Nothing happens for the first 5 steps of a touch. Steps 5 to 9 grow from 1 to 1.08, step 10
    // reaches 1.1, steps 11 and 12 shrink again, and from 13 on it stays at 1.05. m_touchSteps
    // runs on without a finger, so m_isOnIsland has to bring the size back to 1.
    constexpr int kFirst = 5;
    const int step = m_touchSteps - kFirst;
    return !m_isOnIsland || step < 0 ? 1
           : step < 5                ? 1 + 0.02F * static_cast<float>(step)
           : step < 8                ? 1.1F - 0.05F * static_cast<float>(step - 5) / 3
                                     : 1.05F;
}

void SeaLayer::show(int steps) {
    // The way on is shown from step 90 of a rest up to 389, then not again until a touch or a
    // sailing ship sets m_restSteps back to 0.
    constexpr int kMarkFrom = 90;
    constexpr int kMarkUntil = 390;
    const bool isAtRest = m_helm->isAtRest();
    const bool isIdle = isAtRest && !m_helm->isTouched();
    m_steps += static_cast<unsigned>(steps);
    m_touchSteps += steps;
    m_restSteps = isIdle ? m_restSteps + steps : 0;
    const WorldMapMoveInfo& way = m_helm->getWay();
    const Point ship = way.getCurrentPoint();
    // At rest the ship heaves slowly, 5 high over 180 steps; under way it is 6 high over 90.
    const float bob = m_isStill ? 0 : isAtRest ? wave(5, m_steps, 180) : wave(6, m_steps, 90);
    // The camera moves first, because the elements below are placed with it, and the touch methods
    // use it to find the island.
    m_camera.follow(ship, bob);
    showTiles(ship);
    showSky(way.getFastPointInAll(way.getCurrentRatio()).x - way.getPointOfIdx(0).x, bob / 5);
    showWind(steps);
    m_elements->show(m_camera, {.ship = ship,
                                .island = m_helm->getIsland(),
                                .islandScale = getIslandScale(),
                                .showsWayOn = m_restSteps >= kMarkFrom && m_restSteps < kMarkUntil,
                                .steps = m_steps,
                                .isStill = m_isStill});
}

// ---- the finger ---------------------------------------------------------------------------------

bool SeaLayer::ccTouchBegan(engine::Touch* touch) {
    constexpr float kFooter = 96;
    const Point at = touch->getLocation();
    // A refused touch leaves everything as it was: nothing is taken, so nothing has to be
    // released.
    if (at.y < kFooter || !m_mayTouch() || !RZTapController::isFree()) {
        return false;
    }
    // From here on the controller is held until ccTouchEnded or letGo releases it.
    RZTapController::take(this);
    m_touchSteps = 0;
    m_isOnIsland = m_helm->isAtRest() && m_elements->isOnIsland(m_camera, m_helm->getIsland(), at);
    m_helm->touchBegan(at);
    return true;
}

void SeaLayer::ccTouchMoved(engine::Touch* touch) {
    const Point at = touch->getLocation();
    m_helm->touchMoved(at);
    // m_touchSteps isn't reset here: a finger that slides off the island and back finds it at the
    // size for the whole time since the touch began.
    m_isOnIsland = m_helm->isAtRest() && m_elements->isOnIsland(m_camera, m_helm->getIsland(), at);
}

void SeaLayer::ccTouchEnded(engine::Touch* touch) {
    const Point at = touch->getLocation();
    // Asked again, since the answer may have changed since the touch began. If it is no now, the
    // helm still learns of the end, but not of a tap on the island.
    const bool isTap = m_mayTouch();
    m_helm->touchEnded(at, isTap && m_elements->isOnIsland(m_camera, m_helm->getIsland(), at));
    m_isOnIsland = false;
    RZTapController::release(this);
}

void SeaLayer::ccTouchCancelled(engine::Touch*) {
    letGo();
}

// Serves a cancelled touch as well as onExit, so it also runs when no finger is down.
void SeaLayer::letGo() {
    m_helm->touchCancelled();
    m_isOnIsland = false;
    RZTapController::release(this);
}
