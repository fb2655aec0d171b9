/*
 * Finds a ship's top level, overall or before the second kind of parts is needed, among levels
 * whose start has come.
 */
#include "db/models/master/home/MstShipLevelModel.h"

#include "db/models/Rows.h"

using Model = MstShipLevelModel;

static Rows<Model> startedLevels(int64_t shipId, int64_t now, const litesql::Expr& condition = {}) {
    return findRows<Model>(Model::ShipId == shipId && Model::StartAt <= now && condition);
}

std::optional<Model> Model::getMaxLevelModel(int64_t shipId, int64_t now) {
    return startedLevels(shipId, now).orderByDescending(Level).first();
}

std::optional<Model> Model::getNormalMaxLevelModel(int64_t shipId, int64_t now) {
    // If levels 1 to 4 need 0, 0, 5 and 8 of these parts, this gives level 3.
    auto level = startedLevels(shipId, now, RequiredShipParts2 > 0).orderBy(Level).first();
    return level ? std::move(level) : getMaxLevelModel(shipId, now);
}
