/*
 * Two helpers that run beside a battle: one now and then holds one of the run's waits at random,
 * the other reports as text when a rule of the battle is broken. Both remember the director's last
 * state and compare it with the present one, so they follow its changes only when called regularly
 * with the same run.
 */
#include "tests/kit/BattleTroubles.h"

#include <iterator>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/GameOver.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"

namespace Quest {

// Both ends belong to the range: roll(1, 100) has 100 outcomes, from 1 to 100.
int SlowSights::roll(int least, int most) {
    return least + static_cast<int>(m_dice() % static_cast<uint32_t>(most - least + 1));
}

void SlowSights::tick(BattleRun& run) {
    constexpr Wait kSeen[]{Wait::Message, Wait::Intro,    Wait::Scroll, Wait::Entrance,
                           Wait::Drop,    Wait::PartyBar, Wait::Total,  Wait::TurnDamage,
                           Wait::Resist,  Wait::Guts};
    constexpr int kPercent = 30;
    if (m_ticksLeft > 0 && --m_ticksLeft == 0) {
        m_hold.reset();
    }
    const DirectorState state = run.logic->state();
    // The exchange stands first, so a state is noted even when the roll fails and gets one chance
    // only, not one in each tick.
    if (std::exchange(m_state, state) != state && roll(1, 100) <= kPercent) {
        m_ticksLeft = roll(10, 70);
        m_hold = run.waits->hold(kSeen[roll(0, std::size(kSeen) - 1)]);
    }
}

void SlowSights::stop() {
    m_ticksLeft = 0;
    m_hold.reset();
}

std::string Lasting::fault(const BattleRun& run) {
    const DirectorState state = run.logic->state();
    const int wave = run.battle->progress.wave;
    const bool isNew = std::exchange(m_state, state) != state;
    // The wave is exchanged only when a setup newly begins; with -1 at the start, wave 0 passes
    // once.
    if (isNew && state == DirectorState::WaveSetup && wave <= std::exchange(m_lastWave, wave)) {
        return "wave " + std::to_string(wave) + " begins anew";
    }
    return run.elements->all<GameOver>().size() > 1 ? "the party falls twice" : "";
}

}  // namespace Quest
