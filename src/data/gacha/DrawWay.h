#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/gacha/OfferedGasha.h"
#include "data/user/UserDataObject.h"

// One way to draw from a gacha, and what it costs. Whoever shows a price or pays it reads it here.
struct DrawWay {
    enum class Currency { Jewels, SuperJewels, FriendPoints, FestivalStones, Ticket };

    int count = 1;
    Currency currency = Currency::Jewels;
    int64_t price = 0;
    int64_t medals = 0;  // that pay a part of the price
    bool isAffordable = true;
    bool overflowsCoins = false;  // some would be lost

    bool isMany() const { return count > 1; }
    bool operator==(const DrawWay&) const = default;

    static constexpr int MOST_COINS = 99999;
};

// The smallest first.
std::vector<DrawWay> getDrawWays(const OfferedGasha& gasha, const UserDataObject& user);

// How often the player may still draw at this price; nothing where that has no limit.
std::optional<int> getDrawsLeft(const OfferedGasha& gasha, const UserDataObject& user);
