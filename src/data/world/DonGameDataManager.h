#pragma once

#include "db/models/AccountCache.h"
#include "framework/json/JsonTree.h"

// What the mini-game has brought that the player plays while the first resources are downloaded.
class DonGameDataManager final : private AccountCache {
public:
    static DonGameDataManager& getInstance();

    void saveBonuses(const JsonTree& reply);
    void clearBonuses() { don = pointQuantity = pointTotal = 0; }

    int don = 0;
    int pointQuantity = 0;
    int pointTotal = 0;

private:
    void empty() override { clearBonuses(); }
};
