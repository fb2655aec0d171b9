#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "data/growth/ReinforceContext.h"

class RZNormalScene;

// Opens the menu of growth over a screen, for one of the player's characters. What is chosen there
// takes the screen's place, and leads back to the origin. For growth in co-op a close look at him
// comes over the screen, unless it has its own way. "prepare" is called before another screen
// comes, and goes on. Who comes back from there still has the materials that he chose "before".
void openGrowthMenu(RZNormalScene& screen, uint64_t userCharacterId, GrowthOrigin origin,
                    const std::shared_ptr<ReinforceContext>& before = nullptr,
                    const std::function<void()>& showCoop = nullptr,
                    const std::function<void(std::function<void()> goOn)>& prepare = nullptr);
