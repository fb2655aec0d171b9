#pragma once

#include <vector>

class CharacterDataDetail;

// How much proficiency each step of his limit break asks for, the least first. Those of the
// extension count once he has done all others.
std::vector<int> getProficiencySteps(const CharacterDataDetail& character);
