/*
 * Carries a character along a planned way by setting his place and scale afresh on each tick from
 * start, goal and share of ticks gone. start() asks the plan and keeps where he stood; tick()
 * interpolates and calls the arrival callback once he is there. If the plan gives no way, nothing
 * moves and the callback isn't called.
 */
#include "battle/characters/RunStep.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"

namespace Quest {

RunStep::RunStep(CharacterScElm& character, Motion motion, Plan plan,
                 std::function<void()> onArrival)
    : m_character(character),
      m_motion(motion),
      m_plan(std::move(plan)),
      m_onArrival(std::move(onArrival)) {}

void RunStep::start() {
    m_way = m_plan();
    if (m_way) {
        const auto& place = m_character.actor().transform;
        m_from = {place.currentX, place.currentY};
        m_fromScale = place.currentScale;
        const bool isHeavy = isFortress(m_character.battle(), m_character.actor());
        m_character.show(isHeavy ? Motion::Scroll : Motion::Go, m_motion);
    }
}

bool RunStep::tick() {
    if (!m_way) {
        return false;
    }
    ++m_ticks;
    const float share = std::min(1.0f, static_cast<float>(m_ticks) / m_way->ticks);
    auto& place = m_character.actor().transform;
    place.currentX = std::lerp(m_from.x, m_way->to.x, share);
    place.currentY = std::lerp(m_from.y, m_way->to.y, share);
    const float rest = 1 - share;
    // The smooth curve is slow at both ends: a share of 0.25 gives 0.125, and 0.75 gives 0.875.
    const float grown = !m_way->growsSmoothly ? share
                        : share < 0.5f        ? 2 * share * share
                                              : 1 - 2 * rest * rest;
    place.currentScale = std::lerp(m_fromScale, m_way->scale, grown);
    if (share < 1) {
        return true;
    }
    if (m_onArrival) {
        m_onArrival();
    }
    return false;
}

}  // namespace Quest
