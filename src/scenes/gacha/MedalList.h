#pragma once

#include <vector>

#include "data/gacha/LimitedGashaMedalDataManager.h"

namespace engine {
class Node;
}

// The medals that pay for gachas, in a framed list with the player's total below.
namespace MedalList {

using Medals = std::vector<LimitedGashaMedalDataManager::LimitedGachaMedal>;

engine::Node* createAvailable(const Medals& medals);
engine::Node* createExpired(const Medals& medals);

}  // namespace MedalList
