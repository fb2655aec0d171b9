#pragma once

#include <functional>
#include <vector>

#include "data/boardgame/BoardPlay.h"

class RZNormalScene;

// Tells the player what the board has given him, one thing after the other.
namespace BoardGifts {

enum class Source { Spot, PointGoal };
// The gifts are his already; the header gets each with its popup.
void show(RZNormalScene& screen, const std::vector<BoardReward>& gifts, Source source,
          const std::function<void()>& done);

}  // namespace BoardGifts
