#pragma once

#include <cstdint>

class RZNormalScene;

// Whose points count more than once in a festival's ranking.
void showFestivalBonuses(RZNormalScene& screen, int64_t festivalId);
