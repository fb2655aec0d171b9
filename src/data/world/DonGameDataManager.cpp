#include "data/world/DonGameDataManager.h"

#include "db/models/user/UserConditionModel.h"
#include "framework/json/ServerObject.h"

DonGameDataManager& DonGameDataManager::getInstance() {
    static DonGameDataManager instance;
    return instance;
}

void DonGameDataManager::saveBonuses(const std::string& reply) {
    clearBonuses();
    const JsonTree tree(reply);
    if (!tree) {
        return;
    }
    const ServerObject root(tree);
    const ServerObject jewels = root.object("dpoint");
    don = static_cast<int>(root.integer("don"));
    pointQuantity = static_cast<int>(jewels.integer("quantity"));
    pointTotal = static_cast<int>(jewels.integer("total"));
    UserConditionModel::updateDonGameData(don, pointQuantity);
}
