#pragma once

#include <cstdint>

#include "data/growth/ReinforceContext.h"

class RZNormalScene;

// Opens the menu of growth over a screen, for one of the player's characters. What is chosen there
// takes the screen's place, and leads back to the origin.
void openGrowthMenu(RZNormalScene& screen, uint64_t userCharacterId, GrowthOrigin origin);
