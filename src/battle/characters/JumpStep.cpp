/*
 * Lifts a character from where he stands to a fixed height, waits there until the smoke is half
 * over, and then shows him in his own place in the aloft motion, growing to full size.
 */
#include "battle/characters/JumpStep.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

constexpr int kFlightTicks = 10;
constexpr int kGrowthTicks = 9;
constexpr float kSmall = 0.1f;

}  // namespace

// The hold is taken on construction and not in start, so it already counts while the step is still
// queued.
JumpStep::JumpStep(CharacterScElm& character)
    : m_character(character), m_wait(character.run().waits->hold(Wait::Change)) {}

void JumpStep::start() {
    m_from = standOf(m_character.actor());
    const auto* const smoke = m_character.run().elements->add<Effect>(
        "leaderskill_captainattack_effect_jamp.ssd", m_from, characterDepth(m_from.y));
    // Smoke of 30 frames gives 15 ticks, of which 10 are flight and the rest is spent at the top.
    // Short smoke never cuts the flight.
    m_ticksUp = std::max(kFlightTicks, smoke->frames() / 2);
    m_character.show(Motion::Go, Motion::Go);
}

bool JumpStep::tick() {
    CharacterPlace& place = m_character.actor().transform;
    ++m_ticks;
    if (m_ticks < m_ticksUp) {
        const float share = std::min(1.0f, static_cast<float>(m_ticks) / kFlightTicks);
        place.currentX = std::lerp(m_from.x, place.x, share);
        // Rises fast and slows towards the top: half of the time covers 0.5 * 1.5 = 0.75 of the
        // height.
        place.currentY = std::lerp(m_from.y, HEIGHT, share * (2 - share));
        return true;
    }
    if (m_ticks == m_ticksUp) {
        place.currentX = place.x;
        place.currentY = place.y;
        m_character.show(Motion::Aloft, Motion::Aloft);
    }
    // Starts at 0 on the tick of the landing, with a tenth of the size, and reaches 1 nine ticks
    // later, which ends the step.
    const float growth = static_cast<float>(m_ticks - m_ticksUp) / kGrowthTicks;
    place.currentScale = place.scale * std::lerp(kSmall, 1.0f, std::min(1.0f, growth));
    return growth < 1;
}

}  // namespace Quest
