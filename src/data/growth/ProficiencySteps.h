#pragma once

#include <vector>

class CharacterDataDetail;

struct ProficiencyStep {
    int needed = 0;
    bool hasBegun = true;  // else it can't be taken yet

    bool operator==(const ProficiencyStep&) const = default;
};

// How much proficiency each step of his limit break asks for, the least first. Those of the
// extension count once he has done all others.
std::vector<ProficiencyStep> getProficiencySteps(const CharacterDataDetail& character);
