#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/gacha/OfferedGasha.h"
#include "net/http/ServerCall.h"

// How likely a gacha gives what. All texts are shown as the server writes them.
struct GashaRates {
    enum class Category { Red, Gold, Silver };  // from rare to common

    struct Rarity {
        int stars = 0;
        bool isPlus = false;

        auto operator<=>(const Rarity&) const = default;
    };
    struct Share {
        std::string probability;
        int count = 0;  // of characters
    };
    struct Character {
        int id = 0;
        std::string probability;
        std::string illustName;  // may be empty
    };
    struct Group {
        Category category = Category::Red;
        std::string probability;
        std::map<Rarity, Share> rarities;
        std::map<Rarity, std::vector<Character>> characters;
    };

    std::string title;
    std::string description;
    std::map<int, std::string> trademarks;
    std::vector<Group> groups;

    // Which draw is meant.
    struct Draw {
        bool isContinuous = false;
        int step = 0;  // 0 for none
        bool isOnlyFirst = false;
    };
    // A draw of many has a second set for what comes besides.
    using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<GashaRates>)>;
    static void request(const MstGashaModel& gasha, const Draw& draw, RZHttpAgent& agent,
                        const Done& done);

    // The draws of the current gachas that have rates, or of one of them.
    struct Entry {
        MstGashaModel gasha;
        std::string title;
        Draw draw;
        bool isNext = false;  // what the player would draw now
    };
    static std::vector<Entry> getEntries(int64_t gashaId, int64_t now);
};
