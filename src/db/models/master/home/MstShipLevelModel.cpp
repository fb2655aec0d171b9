#include "db/models/master/home/MstShipLevelModel.h"

#include "db/models/Rows.h"
#include "framework/core/Clock.h"

using Model = MstShipLevelModel;

static Rows<Model> startedLevels(int64_t shipId, const litesql::Expr& condition = {}) {
    return findRows<Model>(Model::ShipId == shipId && Model::StartAt <= Clock::wallSeconds() &&
                           condition);
}

std::optional<Model> Model::getMaxLevelModel(int64_t shipId) {
    return startedLevels(shipId).orderByDescending(Level).first();
}

std::optional<Model> Model::getNormalMaxLevelModel(int64_t shipId) {
    auto level = startedLevels(shipId, RequiredShipParts2 > 0).orderBy(Level).first();
    return level ? std::move(level) : getMaxLevelModel(shipId);
}
