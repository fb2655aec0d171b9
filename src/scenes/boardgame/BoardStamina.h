#pragma once

#include <functional>
#include <string>

class RZNormalScene;

// Offers the stamina of the board game for a jewel; who has none is led to the shop.
void offerBoardStamina(RZNormalScene& screen, const std::string& words,
                       const std::function<void()>& recover);
