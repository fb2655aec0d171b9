#pragma once

#include "ui/util/RewardContent.h"

namespace engine {
class Sprite;
}

// How the picture of a reward tells how many there are.
enum class RewardCount {
    Digits,  // on a plate at its foot
    Words,   // the same, as a text
    Below,   // a text that hangs under it
    None,
};

// As wide as told, by its scale. Null when the reward has no picture.
engine::Sprite* createRewardIcon(const RewardContent& reward, float width, RewardCount count);
