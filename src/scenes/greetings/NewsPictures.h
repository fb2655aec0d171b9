#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}

// Pictures that came with the operators' notices. Null for those that are missing.
namespace NewsPictures {

engine::Sprite* create(const std::string& file);
// The main picture of a notice about an event, which is found by where the notice leads.
engine::Sprite* ofEvent(const std::vector<int>& destinations);
// The banner of a notice about a gacha.
engine::Sprite* ofGacha(int64_t gachaId);

}  // namespace NewsPictures
