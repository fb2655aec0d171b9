/*
 * Builds the board as one large sea node inside a zoom view and plays what moves on it. The sea is
 * filled first and then wrapped in the view, whose offset serves as the camera. Moves that take a
 * callback pass it to the end of their last animation, so a caller can chain one step to the next.
 * While the ship or the intruder travels, m_followed points at it and update keeps the camera on
 * it; the end of the move clears the pointer. Drawing order decides what hides what, and some
 * nodes change theirs during play.
 */
#include "scenes/boardgame/BoardLayer.h"

#include <algorithm>
#include <cmath>

#include "data/boardgame/BoardGame.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "engine/controls/ZoomScrollView.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardShip.h"
#include "scenes/boardgame/BoardSpotNode.h"
#include "ui/animation/After.h"
#include "ui/animation/MultiSsdPlayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/TapAction.h"

using engine::Point;

namespace {

constexpr float kSeaSize = 2048;
constexpr float kScale = 0.6f;
// At this zoom the sea still measures about 819 units (2048 * 0.4). It has to stay at least as
// large as the window, because moveCamera clamps between the view's two limits and std::clamp
// needs them in order.
constexpr float kSmallest = 0.4f;
constexpr float kLargest = 1;
// Where the window holds the ship when the camera is on it; other targets go to the middle of the
// game window.
constexpr Point kShipInView{155, 160};

// Drawing order.
constexpr int kGround = -4000;
constexpr int kBuoys = -3000;
constexpr int kSpots = -2000;
// Above the spots: addSpots keeps their order at least one below this value.
constexpr int kIntruderBehind = -1500;
constexpr int kShip = -1000;
constexpr int kLevels = -950;
// Used while the intruder leaves, so that he passes over the ship and over a raised level board.
constexpr int kIntruderBefore = -900;
constexpr int kArrows = -500;

constexpr float kIntruderMove = 0.5f;
constexpr const char* kIntruderWaits = "motion_t_%lld_wait.ssd";
// showIntruder recognises this constant by its address, so pass the constant itself and not
// another string with the same text.
constexpr const char* kIntruderGoes = "motion_t_%lld_go.ssd";

// The file name decides the kind of node: an animation for ".ssd", a still picture for ".png".
// With another name, or when the node can't be made, nothing is added.
void addThing(engine::Node* sea, const BoardMap::Thing& thing) {
    engine::Node* node = nullptr;
    if (thing.file.find(".ssd") != std::string::npos) {
        node = RZSSPlayer::create(thing.file, 0);
    } else if (thing.file.find(".png") != std::string::npos) {
        node = UtilityForLayout::safeCreateForCCSprite(thing.file);
    }
    if (node) {
        node->setPosition({thing.x, thing.y});
        node->setScale(thing.scale);
        sea->addChild(node, kGround);
    }
}

}  // namespace

BoardLayer* BoardLayer::create(const BoardGame& game) {
    return engine::make<BoardLayer>(game);
}

// The order matters: raiseLevelBoard needs the spots, lookAtShip needs both the ship and the view,
// and the view is given a sea that is already filled.
bool BoardLayer::init(const BoardGame& game) {
    m_game = &game;
    m_sea = engine::Layer::create();
    m_sea->setContentSize({kSeaSize, kSeaSize});
    addSea();
    addWays();
    addSpots();
    addIntruder();
    m_ship = BoardShip::create(game.map().islandId);
    m_ship->setPosition(placeOf(game.play().spot));
    m_sea->addChild(m_ship, kShip);
    raiseLevelBoard(game.play().spot);
    // The cat is already aboard when the board opens in the middle of its steps, and nothing has
    // to wait for it here.
    if (game.play().catSteps > 0) {
        m_ship->takeCat([] {});
    }
    // Order 0 lies above the negative orders of the other things, so this foreground covers even
    // the arrows.
    if (RZSSPlayer* const near = RZSSPlayer::create(game.map().near, 0)) {
        m_sea->addChild(near, 0);
    }

    m_view = engine::ZoomScrollView::create(UtilityForKorvel::getWinSize(), m_sea);
    m_view->setContentSize({kSeaSize, kSeaSize});
    m_view->setBounceable(false);
    m_view->setMinScale(kSmallest);
    m_view->setMaxScale(kLargest);
    // Set before lookAtShip, since moveCamera reckons with the sea's current scale.
    m_view->setZoomScale(kScale);
    addChild(m_view);
    // Dragging stays off until the caller turns it on.
    setScrollable(false);
    lookAtShip();
    scheduleUpdate();
    return true;
}

void BoardLayer::addSea() {
    if (RZSSPlayer* const far = RZSSPlayer::create(m_game->map().far, 0)) {
        m_sea->addChild(far, kGround);
    }
    for (const BoardMap::Thing& thing : m_game->map().things) {
        addThing(m_sea, thing);
    }
}

// Sets buoys along each way at even distances of 25 or a little more, leaving out both ends. A way
// of 110 gives 110 / 25 = 4 parts and so three buoys, 27.5 apart. A way shorter than 50 gives one
// part or none and gets no buoy.
void BoardLayer::addWays() {
    constexpr float kBetween = 25;
    const auto& map = m_game->map();
    std::vector<Point> buoys;
    for (const BoardSpot& spot : map.spots) {
        for (const int64_t id : spot.ways) {
            const Point from{spot.x, spot.y};
            const Point way = placeOf(id) - from;
            const int parts =
                static_cast<int>(std::hypot(way.x, way.y)) / static_cast<int>(kBetween);
            for (int i = 1; parts > 1 && i < parts; ++i) {
                buoys.push_back(from + way * (static_cast<float>(i) / static_cast<float>(parts)));
            }
        }
    }
    if (buoys.empty()) {
        return;
    }
    const std::string file = formatText("spot_buoy_%02d_anim.ssd", map.islandId);
    // One player draws all the buoys, so it wants the file name once for each position.
    if (MultiSsdPlayer* const player =
            MultiSsdPlayer::create(std::vector<std::string>(buoys.size(), file), buoys)) {
        player->play();
        m_sea->addChild(player, kBuoys);
    }
}

void BoardLayer::addSpots() {
    std::vector<const BoardSpot*> spots;
    for (const BoardSpot& spot : m_game->map().spots) {
        spots.push_back(&spot);
    }
    // What stands lower hides what is behind it.
    std::ranges::stable_sort(spots, std::greater{}, &BoardSpot::y);
    int order = kSpots;
    for (const BoardSpot* const spot : spots) {
        BoardSpotNode* const node = BoardSpotNode::create(*m_game, *spot);
        m_spots[spot->id] = node;
        // The order counts up from -2000, so later spots cover earlier ones. It stops at -1501,
        // which the 500th spot reaches; spots after that share it rather than climb above the
        // intruder.
        m_sea->addChild(node, std::min(order++, kIntruderBehind - 1));
        if (spot->kind == SpotKind::Growing) {
            // The board is a child of the sea and not of its spot, so that raiseLevelBoard can
            // lift it above the ship while the spot stays below.
            m_sea->addChild(node->createLevelBoard(), node->getZOrder());
        }
    }
}

// The ship hides the boards of all spots but its own.
void BoardLayer::raiseLevelBoard(int64_t shipSpot) {
    for (const auto& [id, node] : m_spots) {
        if (engine::Node* const board = node->getLevelBoard()) {
            // At -950 the board lies just above the ship at -1000. The others fall back to the
            // order of their own spot, which also undoes the raise for the spot the ship has left.
            m_sea->reorderChild(board, id == shipSpot ? kLevels : node->getZOrder());
        }
    }
}

// The intruder's node is made once and stays for the life of the board, hidden while he is away.
// showIntruder gives it a figure and makes it visible.
void BoardLayer::addIntruder() {
    m_intruder = RZSSPlayer::create(true);
    m_intruder->setVisible(false);
    m_sea->addChild(m_intruder, kIntruderBehind);
    if (const int64_t at = m_game->play().intruder.at; at > 0) {
        showIntruder(kIntruderWaits, placeOf(at), placeOf(at));
    }
}

// An unknown spot yields the origin, not an error, so callers that must tell the difference have
// to look the spot up themselves.
Point BoardLayer::placeOf(int64_t spot) const {
    const BoardSpot* const found = m_game->map().find(spot);
    return found ? Point{found->x, found->y} : Point{};
}

BoardSpotNode* BoardLayer::spot(int64_t id) {
    const auto node = m_spots.find(id);
    return node == m_spots.end() ? nullptr : node->second;
}

void BoardLayer::setScrollable(bool isScrollable) {
    m_view->setTouchEnabled(isScrollable);
}

// ---- the view ----

void BoardLayer::moveCamera(const Point& point, const Point& offset, float seconds) {
    const float scale = m_sea->getScale();
    // The offset that brings the point to the wanted place in the window. For a ship at (1000,
    // 500) and scale 0.6 it is (155 - 600, 160 - 300) = (-445, -140). The clamp below then keeps
    // the view within the sea, so near an edge the point may end up elsewhere in the window.
    const Point wanted = offset - point * scale;
    const Point least = m_view->minContainerOffset();
    const Point most = m_view->maxContainerOffset();
    const Point place{std::clamp(wanted.x, least.x, most.x), std::clamp(wanted.y, least.y, most.y)};
    if (seconds > 0) {
        m_view->setContentOffsetInDuration(place, seconds);
    } else {
        m_view->setContentOffset(place);
    }
    // Makes the next update check at once which spots are in view, instead of waiting out the
    // interval.
    m_untilLook = 0;
}

void BoardLayer::lookAtShip(float seconds) {
    moveCamera(m_ship->getPosition(), kShipInView, seconds);
}

void BoardLayer::lookAtCorner() {
    m_view->setContentOffset(m_view->minContainerOffset());
}

void BoardLayer::lookAt(int64_t spot, float seconds, Done done) {
    lookAt(spot, UtilityForKorvel::getGameWindowCenter(), seconds, std::move(done));
}

void BoardLayer::lookAt(int64_t spot, const Point& place, float seconds, Done done) {
    moveCamera(placeOf(spot), place, seconds);
    // The callback runs on a timer of its own and not from the scrolling, so both must be given
    // the same seconds.
    after(this, seconds, std::move(done));
}

void BoardLayer::update(float dt) {
    constexpr float kLookInterval = 0.1f;
    constexpr float kMargin = 120;
    // Following comes before the check below, so that the check uses the new offset. As moveCamera
    // also clears the wait, spots are checked on each frame during a move and otherwise about ten
    // times a second.
    if (m_followed) {
        moveCamera(m_followed->getPosition(),
                   m_followed == m_ship ? kShipInView : UtilityForKorvel::getGameWindowCenter(), 0);
    }
    m_untilLook -= dt;
    if (m_untilLook > 0) {
        return;
    }
    m_untilLook = kLookInterval;
    const float scale = m_sea->getScale();
    const Point offset = m_view->getContentOffset();
    const engine::Size window = UtilityForKorvel::getWinSize();
    for (const auto& [id, node] : m_spots) {
        // From sea to window coordinates, the reverse of the sum in moveCamera. The margin counts
        // a spot as in view while its centre is up to 120 units outside, since its picture may
        // still reach into the window.
        const Point place = offset + node->getPosition() * scale;
        node->setInView(place.x > -kMargin && place.x < window.width + kMargin &&
                        place.y > -kMargin && place.y < window.height + kMargin);
    }
}

// ---- moves ----

void BoardLayer::sail(int64_t to, Done done) {
    constexpr float kStep = 0.175f;
    constexpr float kStepToLastBoss = 2;
    const BoardSpot* const goal = m_game->map().find(to);
    const bool isLast = goal && goal->kind == SpotKind::LastBoss;
    m_followed = m_ship;
    // Done at departure, so the goal's board already lies above the ship when it arrives.
    raiseLevelBoard(to);
    m_ship->sail(placeOf(to), isLast ? kStepToLastBoss : kStep, [this, to, done = std::move(done)] {
        // Cleared before done runs, because done may start the next move and set m_followed anew.
        m_followed = nullptr;
        if (BoardSpotNode* const node = spot(to)) {
            node->ripple();
        }
        done();
    });
}

// The routes are indices into the ways of the spot where the ship lies, not spot ids, and must be
// within that list. The same index goes to "choose". Earlier arrows are removed first, so a second
// call replaces them.
void BoardLayer::offerWays(const std::vector<int>& routes, std::function<void(int)> choose) {
    closeWays();
    const BoardSpot* const here = m_game->map().find(m_game->play().spot);
    if (!here) {
        return;
    }
    // One parent for all the arrows lets closeWays remove them together.
    m_ways = engine::Node::create();
    m_sea->addChild(m_ways, kArrows);
    for (const int route : routes) {
        engine::Sprite* const face = engine::Sprite::create();
        face->setContentSize({60, 80});
        if (RZSSPlayer* const arrow = RZSSPlayer::create("spot_arrow.ssd", 0)) {
            arrow->setPosition({30, 40});
            face->addChild(arrow);
        }
        RZMenuItemSprite* const item = RZMenuItemSprite::create(face);
        item->setCallback([choose, route] { choose(route); });
        RZMenu* const menu = UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE);
        menu->setPosition(placeOf(here->ways[static_cast<size_t>(route)]) + Point{0, 30});
        m_ways->addChild(menu);
    }
}

void BoardLayer::closeWays() {
    if (m_ways) {
        m_ways->removeFromParent();
        // With the pointer cleared, closing twice does no harm.
        m_ways = nullptr;
    }
}

// All growing spots play the step, but only the one the ship comes to receives the ship and the
// callback, so done isn't called once for each spot. If that spot isn't there, done runs at once.
void BoardLayer::grow(const BoardStep& step, Done done) {
    BoardSpotNode* const here = spot(step.to);
    for (const auto& [id, node] : m_spots) {
        if (node->spot().kind == SpotKind::Growing && node != here) {
            node->grow(step, nullptr, [] {});
        }
    }
    here ? here->grow(step, m_ship, std::move(done)) : done();
}

// Spots name their boss by quest and enemy character, while the ids given here are those of the
// boss found for that pair. Only bosses on the way are cleared; a last boss with the same id
// stays.
void BoardLayer::clearBosses(const std::vector<int64_t>& characterIds) {
    for (const auto& [id, node] : m_spots) {
        const BoardSpot& spot = node->spot();
        if (spot.kind == SpotKind::BossOnTheWay &&
            std::ranges::count(
                characterIds,
                BoardAreas::findBoss(spot.questId, spot.enemyCharacterId).characterId) > 0) {
            node->clear();
        }
    }
}

void BoardLayer::updateSigns() {
    for (const auto& [id, node] : m_spots) {
        node->updateSign();
    }
}

// ---- the intruder ----

// Some intruders have a figure for each side; the others are turned round.
void BoardLayer::showIntruder(const char* file, const Point& from, const Point& to) {
    // Without an intruder in this area the node keeps its former state, visible or not.
    const auto& area = m_game->area();
    if (!area || !area->intruder) {
        return;
    }
    const int64_t id = area->intruder->characterId;
    // Only the direction from "from" to "to" counts. Equal points, as used for waiting, give the
    // figure facing right.
    const bool isLeft = to.x < from.x;
    const std::string turned = formatText("motion_r_t_%lld_go.ssd", id);
    m_intruder->setScaleX(isLeft ? -1.f : 1.f);
    const std::string plain = formatText(file, id);
    // The separate figure is used only for going left and only if its file exists. For id 7 that
    // is "motion_r_t_7_go.ssd", else "motion_t_7_go.ssd".
    m_intruder->setAnimation(
        isLeft && file == kIntruderGoes && UtilityForFile::isExistFile(turned) ? turned : plain, 0);
    m_intruder->setPosition(from);
    m_intruder->setVisible(true);
    m_intruder->play();
}

// Flies to the place, stays there for "rest" seconds and only then calls done.
void BoardLayer::flyIntruder(const Point& to, float seconds, float rest, Done done) {
    m_intruder->runAction(
        engine::Sequence::create({engine::MoveTo::create(seconds, to), engine::Delay::create(rest),
                                  engine::Call::create(std::move(done))}));
}

// He starts 500 above the spot in his waiting figure. On landing the board shakes while the smoke
// plays, and done is passed on to the smoke film.
void BoardLayer::dropIntruder(int64_t spot, Done done) {
    constexpr Point kFromAbove{0, 500};
    const Point place = placeOf(spot);
    showIntruder(kIntruderWaits, place + kFromAbove, place + kFromAbove);
    flyIntruder(place, kIntruderMove, 0, [this, place, done = std::move(done)] {
        tremble();
        BoardFilms::play(m_sea, "map_intrusion_smoke_anim.ssd", place, done);
    });
}

// Sixteen moves of 0.02 seconds, 0.32 in all: out to each jolt and back again. The goals are
// worked out from the layer's position at the time of the call, so the layer must be at rest in
// its usual place by then.
void BoardLayer::tremble() {
    constexpr float kSeconds = 0.02f;
    constexpr Point kJolts[]{{21, 9}, {4, 27},  {28, 14}, {12, 3},
                             {7, 22}, {25, 25}, {16, 6},  {9, 17}};
    std::vector<engine::Ref<engine::IntervalAction>> moves;
    for (const Point& jolt : kJolts) {
        moves.emplace_back(engine::MoveTo::create(kSeconds, getPosition() + jolt));
        moves.emplace_back(engine::MoveTo::create(kSeconds, getPosition()));
    }
    runAction(engine::Sequence::create(moves));
}

// The flight takes half a second and the rest another half, so done comes after one second. The
// camera follows him all that time, and he is back in his waiting figure before done runs.
void BoardLayer::moveIntruder(int64_t to, Done done) {
    showIntruder(kIntruderGoes, m_intruder->getPosition(), placeOf(to));
    m_followed = m_intruder;
    flyIntruder(placeOf(to), kIntruderMove, kIntruderMove, [this, to, done = std::move(done)] {
        m_followed = nullptr;
        showIntruder(kIntruderWaits, placeOf(to), placeOf(to));
        done();
    });
}

// Changes only the figure and its direction; he stays where he is.
void BoardLayer::turnIntruder(int64_t towards) {
    showIntruder(kIntruderGoes, m_intruder->getPosition(), placeOf(towards));
}

void BoardLayer::breakBlock(int64_t block, Done done) {
    BoardSpotNode* const node = spot(block);
    node ? node->breakBlock(std::move(done)) : done();
}

// If he gives up, he flies off to the upper right in one second and rests half a second more. If
// beaten, he first waits half a second, then goes the same way in half the time amid smoke. Either
// way "gone" ends the scene and calls done.
void BoardLayer::removeIntruder(bool isBeaten, Done done) {
    static constexpr Point kAway{500, 500};
    const Point from = m_intruder->getPosition();
    m_intruder->getParent()->reorderChild(m_intruder, kIntruderBefore);
    // Hides him and restores the order that addIntruder gave him, so that a later drop starts from
    // the same state.
    const auto gone = [this, done = std::move(done)] {
        m_intruder->setVisible(false);
        m_intruder->getParent()->reorderChild(m_intruder, kIntruderBehind);
        done();
    };
    if (!isBeaten) {
        showIntruder(kIntruderGoes, from, from + kAway);
        flyIntruder(from + kAway, 2 * kIntruderMove, kIntruderMove, gone);
        return;
    }
    const auto fall = [this, from, gone] {
        BoardFilms::play(m_sea, "map_intrusion_smoke_anim.ssd", from, [] {});
        // The goal given here lies to the left although he flies to the right, so he faces left
        // and is blown away backwards.
        showIntruder(kIntruderGoes, from, from - kAway);
        flyIntruder(from + kAway, kIntruderMove, 0, gone);
    };
    after(this, kIntruderMove, fall);
}
