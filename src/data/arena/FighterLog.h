#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "framework/json/JsonTree.h"

// What is counted of each fighter of the arena. Captains get the sums of their teams.
enum class FighterCount {
    Criticals,
    Guards,
    KnockBacks,
    AlliesFallen,
    EnemiesFallen,
    HitsGiven,
    HitsTaken,
    HealingsGiven,
    HealingsTaken,
    TicksWithoutSkill,
    HarmGiven,
    HarmTaken,
    AllyHealing,
    EnemyHealing,
    NormalAttacks,
    HeavyAttacks,
    FullAttacks,
    HealingActs,
    StatesGiven,
    StatesTaken,
    AllySkills,
    EnemySkills,
    AllySkillsTaken,
    EnemySkillsTaken,
    SkillBinds,
    Delays,
};

struct FighterCountRow {
    FighterCount count;
    const char* key;  // in what is read and reported; null for what stays here
    // Whatever a fighter gets here, his captain gets too.
    bool isCaptains;
};

struct FighterLog {
    static constexpr size_t COUNTS = static_cast<size_t>(FighterCount::Delays) + 1;
    static constexpr size_t STATES = 8;
    static constexpr size_t RAISES = 13;

    // In the order of the enumeration.
    static std::span<const FighterCountRow> rows();

    // Sums stop at the largest number.
    void add(FighterCount count, int amount = 1);
    int operator[](FighterCount count) const { return counts[static_cast<size_t>(count)]; }
    // A captain's counts begin anew after each of his skills.
    void clearCounts();
    void readCaptains(yajl_val object);

    std::array<int, COUNTS> counts{};
    // How often each kind of state was received, by its number in triggers.
    std::array<int, STATES> states{};
    // The strongest sum of each value that rises and falls, by its number.
    std::array<int, RAISES> strongest{};
    // Of a captain's skill.
    int usesLeft = 0;
    std::vector<int> skillTicks;

    bool operator==(const FighterLog&) const = default;
};
