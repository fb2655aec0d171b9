/*
 * Holds what the mini-game has earned, as read from the server's reply, and passes part of it on
 * to the player's stored condition.
 */
#include "data/world/DonGameDataManager.h"

#include "db/models/user/UserConditionModel.h"
#include "framework/json/ServerObject.h"

DonGameDataManager& DonGameDataManager::getInstance() {
    static DonGameDataManager instance;
    return instance;
}

void DonGameDataManager::saveBonuses(const JsonTree& reply) {
    // Comes first, so that a missing reply leaves zeros, not the last game's numbers. The stored
    // condition isn't touched then.
    clearBonuses();
    if (!reply) {
        return;
    }
    const ServerObject root(reply);
    const ServerObject jewels = root.object("dpoint");
    don = static_cast<int>(root.integer("don"));
    pointQuantity = static_cast<int>(jewels.integer("quantity"));
    pointTotal = static_cast<int>(jewels.integer("total"));
    UserConditionModel::updateDonGameData(don, pointQuantity);
}
