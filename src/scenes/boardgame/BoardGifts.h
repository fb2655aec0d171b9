#pragma once

#include <functional>
#include <vector>

#include "data/boardgame/BoardPlay.h"

class RZNormalScene;

// Tells the player what the board has given him. The gifts are his already; the header gets them
// with their popups.
namespace BoardGifts {

// One after the other.
void showOfSpot(RZNormalScene& screen, const std::vector<BoardReward>& gifts,
                const std::function<void()>& done);
// Together, with the highest of the goals.
void showOfGoals(RZNormalScene& screen, const std::vector<BoardReward>& gifts,
                 const std::function<void()>& done);

}  // namespace BoardGifts
