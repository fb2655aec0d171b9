#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/character/CharacterAppearance.h"
#include "data/character/CharacterDataDetail.h"
#include "data/errand/BonusParser.h"

// What a draw has brought. It is the player's when this is there (a festival's waits in a stock);
// the show only tells him, and works with any other just as well.
struct Drawn {
    struct One {
        std::shared_ptr<const CharacterDataDetail> character;
        bool isNew = false;
        std::string poster;
        std::string wall;  // the animation in which it falls down before him
        CharacterAppearance appearance;
    };
    // Animations that hint at what comes.
    struct Omens {
        std::vector<std::string> cutIns;
        std::vector<std::string> sea;
        std::vector<std::string> sky;
        std::vector<std::string> buttons;
        std::vector<std::string> doors;
    };
    // More than ten for friend points come as a list.
    struct Counted {
        int characterId = 0;
        int quantity = 0;
        bool isNew = false;
    };

    // In the order of the show; those that are given besides come last.
    std::vector<One> characters;
    Omens omens;
    std::vector<Counted> list;
    int count = 1;  // how many were asked for
    int coinType = 0;
    int coinsForEach = 0;
    int step = 0;  // the gacha's step that gave the next ones
    std::vector<QuestResult::Bonus> stepGifts;
    std::vector<QuestResult::Bonus> gifts;  // of errands

    bool isMany() const { return characters.size() > 1; }
    bool isList() const { return count > 10 && !list.empty(); }
    int getCoins() const { return coinsForEach * static_cast<int>(characters.size()); }

    static Omens readOmens(yajl_val reply);
    static One readAppearance(yajl_val entry);
};
