/*
 * Turns finger movements and frame steps into the ship's movement, and reports at most one event
 * at a time. The touch methods only note what the finger does; update acts on it, through drag
 * while a pull lasts and otherwise by moving the ship step by step. Both paths go through look,
 * which checks for the edge first, then the arrival, then a buoy. Once the edge is reported only
 * arrivals count, and that lasts as long as the object does.
 */
#include "data/world/Helm.h"

#include <algorithm>
#include <cmath>

using engine::Point;

namespace {

// A finger that moves so far doesn't tap.
constexpr float kTapRadius = 9;
constexpr float kLeastPush = 15;

int signOf(float number) {
    return number < 0 ? -1 : number > 0 ? 1 : 0;
}

}  // namespace

// m_lastRatio reads the member m_way, which is declared before it and so is filled already; the
// parameter has been moved from by then.
Helm::Helm(WorldMapMoveInfo way, std::vector<BuoyScenario> buoys)
    : m_way(std::move(way)), m_buoys(std::move(buoys)), m_lastRatio(m_way.getCurrentRatio()) {
    // Below every place on the way, so a buoy whose area isn't on it never fires. It still gets an
    // entry, because m_triggers and m_buoys share their indices.
    constexpr float kNowhere = -2;
    for (const BuoyScenario& buoy : m_buoys) {
        const int island = m_way.convAreaIdToIdx(buoy.prevAreaId);
        m_triggers.push_back(
            {island < 0 ? kNowhere : m_way.getBuoyRatio(island, buoy.pathSeqNo), true});
    }
}

bool Helm::isAtIsland() const {
    return getIsland() >= 0 && getIsland() < m_way.getReachableAreaCount();
}

// ---- the finger ---------------------------------------------------------------------------------

void Helm::touchBegan(Point at) {
    m_start = m_now = at;
    // With no point before, the first frame of a drag pulls by nothing, wherever the finger lands.
    m_before.reset();
    m_isTapped = false;
    // A pull that no frame has seen the end of goes on.
    m_touch = m_isSailing || m_touch >= Touch::Drags ? Touch::Drags : Touch::Pressed;
}

void Helm::touchMoved(Point at) {
    m_now = at;
    if (m_touch == Touch::Pressed && !m_way.isEndNode() &&
        std::hypot(at.x - m_start.x, at.y - m_start.y) >= kTapRadius) {
        m_touch = Touch::Drags;
    }
}

void Helm::touchEnded(Point at, bool isOnIsland) {
    // The last position may itself turn a press into a drag, so it counts before the state is
    // read.
    touchMoved(at);
    if (m_touch == Touch::Drags) {
        m_touch = Touch::Released;
    } else if (m_touch == Touch::Pressed) {
        m_touch = Touch::None;
        // The distance is tested again because on a way with nowhere to go even a far finger stays
        // Pressed.
        m_isTapped = isOnIsland && std::hypot(at.x - m_start.x, at.y - m_start.y) < kTapRadius;
    }
}

void Helm::touchCancelled() {
    m_touch = m_touch == Touch::Drags ? Touch::Released : Touch::None;
}

Helm::Event Helm::drag() {
    // A finger that goes down pulls the ship forward.
    const Point moved = m_before ? *m_before - m_now : Point();
    m_before = m_now;
    const float pull = moved.y / 3;
    if (const int direction = signOf(pull)) {
        m_direction = direction;
    }
    if (m_touch == Touch::Released) {
        return push(pull);
    }
    m_isSailing = false;
    // Sideways movement adds to the distance but doesn't choose the direction: 4 across and 8 down
    // give 3 * hypot(2, 8/3) = 10 forward.
    if (pull != 0 &&
        !m_way.addCurPosOfs(3 * std::hypot(moved.x / 2, pull) * static_cast<float>(m_direction))) {
        return push(pull);
    }
    return look(false);
}

Helm::Event Helm::push(float pull) {
    m_touch = Touch::None;
    // A finger that rested before it let go still gives 15 in the last direction; addCurPosOfs
    // caps the push at 20.
    m_way.addCurPosOfs(std::max(std::abs(pull), kLeastPush) * static_cast<float>(m_direction));
    m_isSailing = m_way.movePosVelStart(m_direction);
    if (!m_isSailing) {
        // With nowhere left to sail, this puts the ship exactly on its island.
        m_way.setCurrentIdx(m_way.getCurrentIdx());
    }
    if (const Event event = look(false); event != Event::Nothing) {
        return event;
    }
    if (!m_isSailing) {
        arrive();  // the finger has brought it there
    }
    return m_isSailing ? Event::Started : Event::Arrived;
}

// ---- the ship -----------------------------------------------------------------------------------

void Helm::sailOn(int direction) {
    m_direction = direction;
    m_isSailing = true;
    m_isThereAlready = !m_way.movePosVelStart(direction);
}

Helm::Event Helm::update(int steps) {
    if (m_touch >= Touch::Drags) {
        return drag();
    }
    for (int i = 0; i < steps && m_isSailing; ++i) {
        // A sailOn that couldn't start counts as an arrival here, without moving the ship.
        const Event event = look(std::exchange(m_isThereAlready, false) || m_way.moveUpdate());
        if (event != Event::Nothing) {
            return event;
        }
    }
    return Event::Nothing;
}

// Over the edge nothing counts but the arrival.
Helm::Event Helm::look(bool hasArrived) {
    const int edge = m_isOver ? 0 : findEdge();
    if (edge > 0) {
        m_isOver = true;
        m_nextMap = edge;
        m_touch = Touch::None;
        return Event::Edge;
    }
    if (hasArrived) {
        return arrive();
    }
    if (!m_isOver && passesBuoy()) {
        m_touch = Touch::None;
        return Event::Scene;
    }
    return Event::Nothing;
}

Helm::Event Helm::arrive() {
    if (!m_isOver && !isAtIsland() && m_way.getReachableAreaCount() > 0) {
        // The way leads on, but not to another sea: the ship turns back.
        sailOn(-m_direction);
        return Event::Nothing;
    }
    m_isSailing = false;
    m_lastRatio = m_way.getCurrentRatio();
    return Event::Arrived;
}

// A missing neighbour has the number 0, which look takes for no edge.
int Helm::findEdge() const {
    const float ratio = m_way.getCurrentRatio();
    return m_direction > 0 && ratio >= m_way.getLeadOutRatio()  ? m_way.getNextMapTypeId()
           : m_direction < 0 && ratio <= m_way.getLeadInRatio() ? m_way.getPrevMapTypeId()
                                                                : 0;
}

bool Helm::passesBuoy() {
    const float ratio = m_way.getCurrentRatio();
    // Renewed on the way back too, so a buoy that is still armed can fire when the ship comes
    // forward over it again. Sailing back fires none.
    const float last = std::exchange(m_lastRatio, ratio);
    const auto passed = std::ranges::find_if(m_triggers, [=](const Trigger& trigger) {
        return trigger.isArmed && last <= trigger.ratio && trigger.ratio <= ratio;
    });
    if (ratio <= last || passed == m_triggers.end()) {
        return false;
    }
    passed->isArmed = false;
    m_scene = static_cast<int>(passed - m_triggers.begin());
    return true;
}
