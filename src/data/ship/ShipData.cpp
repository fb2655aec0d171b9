#include "data/ship/ShipData.h"

#include "db/master/MstShip.h"
#include "db/models/MasterTable.h"
#include "db/models/master/home/MstShipEffectScheduleModel.h"
#include "db/models/master/home/MstShipLevelModel.h"
#include "db/user/UserShip.h"
#include "framework/core/Clock.h"

using korveldb::UserShip;

std::optional<ShipData> ShipData::createHold(uint64_t uniqueId) {
    const auto row = findRows<UserShip>(UserShip::UniqueId == uniqueId).first();
    if (!row) {
        return std::nullopt;
    }
    ShipData ship = createMaster(row->shipId);
    ship.uniqueId = uniqueId;
    ship.level = row->level;
    ship.boostPhase = row->shipLevelBoostPhase;
    ship.modifications[STATUS_STAMINA] = {row->staminaRank, row->staminaBuff};
    ship.modifications[STATUS_ATTACK] = {row->attackRank, row->attackBuff};
    ship.modifications[STATUS_HEALING] = {row->healingRank, row->healingBuff};
    return ship;
}

ShipData ShipData::createMaster(int shipId) {
    const int64_t now = Clock::wallSeconds();
    ShipData ship;
    ship.shipId = shipId;
    if (const auto* row = masterRow<masterdb9::MstShip>(shipId)) {
        ship.name = row->name;
        ship.subName = row->subName;
        ship.description = row->description;
        ship.boostPhase1Description = row->boostPhase1Description;
        ship.boostPhase2Description = row->boostPhase2Description;
    }
    if (const auto last = MstShipLevelModel::getMaxLevelModel(shipId, now)) {
        ship.maxLevel = last->level;
    }
    if (const auto last = MstShipLevelModel::getNormalMaxLevelModel(shipId, now)) {
        ship.normalMaxLevel = last->level;
    }
    ship.hasEffectSchedule =
        MstShipEffectScheduleModel::getCurrentSchedule(shipId, now).has_value();
    return ship;
}
