#pragma once

#include <array>
#include <cstdint>
#include <string>

// What a cell of a character's limit-break map gives.
struct LimitBreakMapCellAcquirement {
    int plusStamina = 0;
    int plusAttack = 0;
    int plusHealing = 0;
    int plusOptionSkill = 0;
    int plusSkillInterval = 0;
    int updateLeaderSkillId = 0;  // 0 for none, also below
    std::array<int, 2> updateMemberSkillIds{};
    std::array<bool, 3> potentialSkills{};
    bool extension = false;

    // Nothing for a text that can't be read.
    static LimitBreakMapCellAcquirement read(const std::string& effectsJson);
};
