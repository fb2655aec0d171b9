#pragma once

#include <string>
#include <vector>

namespace Quest {

// A hint about the game, for the end of a battle.
struct Tip {
    std::string title;
    // May be empty.
    std::string image;
    std::string body;
};

std::vector<Tip> parseTips(const std::string& json);
// All that came with the resources.
std::vector<Tip> loadTips();

}  // namespace Quest
