#pragma once

#include <string>
#include <vector>

// A named group of characters that fight better together.
struct CooperationCharacter {
    int characterId = -1;  // -1 for one that the master data lack
    int cost = 0;
    bool isInDeck = false;
    bool isHold = false;
    bool isRegistCharacterDictionary = false;  // the player once had it
};

struct CooperationPattern {
    int type = 0;
    std::string name;
    std::string subName;
    std::string description;
    std::vector<CooperationCharacter> characters;

    int getTotalCost() const;
};

// All groups that have one of these characters, who count as members of the player's crew.
std::vector<CooperationPattern> searchCooperationPatterns(const std::vector<int>& characterIds);
std::vector<CooperationPattern> getAllCooperationPatterns();
// Only whether there are any, which is much cheaper.
bool hasCooperationPattern(const std::vector<int>& characterIds);
// Whether there are any in the game.
bool hasCooperationPatterns();
