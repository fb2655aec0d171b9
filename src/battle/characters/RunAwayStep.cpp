/*
 * Moves the actor from his stand to the ordered point while he fades. Unless isPartners is set,
 * start() books the kill, the fade sets off the drops, and the last tick takes the spoils. An
 * actor with isPartners set just runs, fades and dies, with no kill, drops or spoils from here.
 */
#include "battle/characters/RunAwayStep.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/Drops.h"
#include "battle/elements/Places.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Kills.h"
#include "battle/run/BattleRun.h"

namespace Quest {

void RunAwayStep::start() {
    Actor& actor = m_character.actor();
    m_from = standOf(actor);
    m_character.show(Motion::Go, Motion::Go);
    if (actor.isPartners) {
        return;
    }
    Outcome outcome;
    bookKill(m_character.battle(), actor, nullptr, Going::OnFoot, outcome);
    m_character.run().logic->show(outcome);
}

// The square of m_ticks is divided by the ticks of the order: with 100 the run is over on the 10th
// tick, not the 100th.
bool RunAwayStep::tick() {
    constexpr float kFadeStart = 0.4f;
    Actor& actor = m_character.actor();
    ++m_ticks;
    // Ever faster.
    const float share = std::min(1.0f, static_cast<float>(m_ticks) * static_cast<float>(m_ticks) /
                                           static_cast<float>(std::max(1, m_order.ticks)));
    actor.transform.currentX = std::lerp(m_from.x, static_cast<float>(m_order.x), share);
    actor.transform.currentY = std::lerp(m_from.y, static_cast<float>(m_order.y), share);
    if (share >= kFadeStart) {
        // The fade begins at a share of 0.4, so opacity drops at once from full to 153 or less.
        m_character.motions().setOpacity(static_cast<int>(255 - 255 * share));
        if (!std::exchange(m_hasDropped, true) && !actor.isPartners) {
            showDrops(m_character.run(), actor, m_from, true);
        }
    }
    if (share < 1) {
        return true;
    }
    actor.setHealth(0);
    actor.status.actionState = ActionState::Dead;
    if (actor.isPartners) {
        return false;
    }
    Outcome outcome;
    takeSpoils(m_character.battle(), actor, outcome);
    m_character.run().logic->show(outcome);
    return false;
}

}  // namespace Quest
