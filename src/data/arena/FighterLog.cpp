/*
 * Keeps one fighter's tallies as plain int arrays indexed by the enumeration and ties each count
 * to its key on the wire. During a fight add() raises single counts, while readCaptains()
 * overwrites them from a JSON object. Both store through bounded(), so neither can leave a
 * negative count or one that has wrapped round.
 */
#include "data/arena/FighterLog.h"

#include <algorithm>
#include <climits>
#include <cstdint>

#include "framework/json/ServerObject.h"

namespace {

using C = FighterCount;

constexpr FighterCountRow kRows[] = {
    {C::Criticals, "critical_count", true},
    {C::Guards, "guard_count", true},
    {C::KnockBacks, "knockback_count", true},
    {C::AlliesFallen, "knockout_ally_count", false},
    {C::EnemiesFallen, "knockout_enemy_count", false},
    {C::HitsGiven, "give_damage_count", true},
    {C::HitsTaken, "receive_damage_count", true},
    {C::HealingsGiven, "give_healing_count", true},
    {C::HealingsTaken, "receive_healing_count", true},
    {C::TicksWithoutSkill, "leader_skill_turn_count", false},
    {C::HarmGiven, "give_damage_value", true},
    {C::HarmTaken, "receive_damage_value", true},
    {C::AllyHealing, "receive_healing_value_ally", false},
    {C::EnemyHealing, "receive_healing_value_enemy", false},
    {C::NormalAttacks, "give_normal_attack_count", true},
    {C::HeavyAttacks, "give_heavy_attack_count", true},
    {C::FullAttacks, "give_full_attack_count", true},
    {C::HealingActs, "healing_action_count", true},
    {C::StatesGiven, "give_abnormal_state_count", true},
    {C::StatesTaken, "receive_abnormal_state_count", true},
    {C::AllySkills, "active_skill_ally_count", false},
    {C::EnemySkills, "active_skill_enemy_count", false},
    {C::AllySkillsTaken, "active_skill_ally_take_count", false},
    {C::EnemySkillsTaken, "active_skill_enemy_take_count", false},
    {C::SkillBinds, nullptr, false},
    {C::Delays, nullptr, false},
};
// Catches a count that was added without its row. It compares sizes only, so a row in the wrong
// place still compiles.
static_assert(std::size(kRows) == FighterLog::COUNTS);

int bounded(int64_t value) {
    return static_cast<int>(std::clamp<int64_t>(value, 0, INT_MAX));
}

}  // namespace

std::span<const FighterCountRow> FighterLog::rows() {
    return kRows;
}

void FighterLog::add(FighterCount count, int amount) {
    int& sum = counts[static_cast<size_t>(count)];
    // The sum is made in 64 bits, as an int would overflow before it could be clamped. A negative
    // amount stops at zero: 5 and -8 give 0.
    sum = bounded(static_cast<int64_t>(sum) + amount);
}

void FighterLog::clearCounts() {
    counts = {};
}

// Counts whose row has no key keep the value they had before.
void FighterLog::readCaptains(yajl_val object) {
    const ServerObject log(object);
    usesLeft = bounded(log.integer("limit"));
    for (const FighterCountRow& row : kRows) {
        if (row.key) {
            counts[static_cast<size_t>(row.count)] = bounded(log.integer(row.key));
        }
    }
}
