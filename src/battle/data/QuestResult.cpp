/*
 * Keeps the tallies that a battle leaves behind, in lists indexed by wave that grow on demand.
 */
#include "battle/data/QuestResult.h"

namespace Quest {
namespace {

// The screens after the battle tell wave and skill apart by this.
constexpr int kWaveFactor = 10'000'000;

// Waves that were passed over get the value otherwise; wave must not be negative.
template <class Value>
Value& entryOf(std::vector<Value>& waves, int wave, Value otherwise) {
    if (waves.size() <= static_cast<size_t>(wave)) {
        waves.resize(static_cast<size_t>(wave) + 1, otherwise);
    }
    return waves[static_cast<size_t>(wave)];
}

}  // namespace

void QuestResult::addDamage(int wave, int64_t damage) {
    entryOf<int64_t>(damagePerWave, wave, 0) += damage;
}

void QuestResult::addDefeat(int wave) {
    // The entries are running totals, so skipped waves repeat the last one: {2} becomes {2, 2, 3}
    // with a defeat in wave 2.
    const int before = defeatsPerWave.empty() ? 0 : defeatsPerWave.back();
    entryOf(defeatsPerWave, wave, before) = ++defeatCount;
}

void QuestResult::setTurns(int wave, int turns) {
    entryOf(turnsPerWave, wave, 0) = turns;
}

void QuestResult::addSkillUse(int wave, int skillId) {
    skillUses.push_back(wave * kWaveFactor + skillId);
}

}  // namespace Quest
