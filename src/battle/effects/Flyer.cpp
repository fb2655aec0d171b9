/*
 * Moves an effect between two points of the screen. Each tick sets the position from the share of
 * the time that has passed and then lets the animation go on. The constructor keeps m_arrival at
 * least one above m_start, which the division in tick() needs.
 */
#include "battle/effects/Flyer.h"

#include <algorithm>
#include <cmath>

#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {

Flyer::Flyer(BattleRun& run, const std::string& file, const Way& way, ScreenDepth depth)
    : Effect(run, file, way.from, depth), m_way(way) {
    if (player()) {
        player()->setLoop(0);
        m_way.ticks = std::max(1, way.ticks > 0 ? way.ticks : player()->getTotalFrame());
        m_start = std::max(0, player()->getFrameNoOfTag("move_start"));
        const int arrival = player()->getFrameNoOfTag("move_end");
        m_arrival = arrival > m_start ? arrival : std::max(m_start + 1, m_way.ticks);
    }
}

void Flyer::tick() {
    if (player()) {
        // With 14 ticks and no marks, the fifteenth tick gives 14 / 14 and leaves m_ticks at 15,
        // the first value that isOver() accepts, so the target is reached before the flight is
        // over. Clamping the share makes the rests before and after the way.
        const float share =
            static_cast<float>(m_ticks++ - m_start) / static_cast<float>(m_arrival - m_start);
        player()->setPosition(pointAt(std::clamp(share, 0.0f, 1.0f)));
    }
    Effect::tick();
}

engine::Point Flyer::pointAt(float share) const {
    const engine::Point way = m_way.to - m_way.from;
    // Half the time covers only 1/32 of the way. At share 0 the formula would give 1/1024, so the
    // start is set by itself.
    if (m_way.swing == 0) {
        // Ever faster.
        return m_way.from + way * (share == 0 ? 0 : std::exp2(10 * (share - 1)));
    }
    // A cubic curve whose first two control points both lie at the start. At half the time bend is
    // 0.375 and pull 0.125: a swing of 100 adds 37.5 points to the side, on top of an eighth of
    // the way.
    const float bend = 3 * (1 - share) * share * share;
    const float pull = share * share * share;
    return m_way.from +
           engine::Point{bend * m_way.swing + pull * way.x, bend * way.y / 8 + pull * way.y};
}

engine::Point onScreen(const BattleRun& run, const engine::Point& point) {
    return run.elements->screenLayer().convertToNodeSpace(
        run.elements->fieldLayer().convertToWorldSpace(point));
}

}  // namespace Quest
