#pragma once

#include <string>
#include <vector>

class CharacterDataDetail;

struct ArenaLimitBreakItem {
    std::string type;  // of MstLimitBreakItemModel
    int64_t id = 0;
    int count = 0;
};

// What a character's limit break for the arena costs: mostly stones of his own attribute. Empty for
// those that have none.
std::vector<ArenaLimitBreakItem> getArenaLimitBreakPrice(const CharacterDataDetail& character);
