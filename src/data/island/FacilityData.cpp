/*
 * Holds one facility's fixed figures, the player's level and the moment its stock is full, and
 * works out from these what can be collected now. The constructor reads the fixed part;
 * setLevelUpData() must follow for the interval, quantity and requirements. No stock count is
 * stored: it is reckoned backwards from maxStockTime against the server's time, so changing
 * maxStockTime changes the stock.
 */
#include "data/island/FacilityData.h"

#include <algorithm>

#include "data/user/Login.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "framework/core/TextFormat.h"

FacilityData::FacilityData(const MstFacilityModel& facility)
    : facilityId(facility.serverId),
      type(MstFacilityModel::getFacilityType(facility.facilityType.value())),
      maxStock(type == MstFacilityModel::FACILITY_TYPE_DAILY ? 1 : facility.maxStock.value()),
      x(facility.x),
      y(facility.y),
      name(facility.name),
      gift(facility.iconImageFileName),
      lockCpuNickname(facility.lockCpuNickname),
      description(MstFacilityLevelModel::getFacilityDescription(facilityId, 1)) {}

void FacilityData::setLevelUpData(int newLevel) {
    level = newLevel;
    // Without a row for the level, or for the one after it, the fields it would fill keep their
    // values.
    if (const auto now = MstFacilityLevelModel::getFacilityLevelModel(facilityId, level)) {
        description = now->description;
        interval = now->interval;
        quantity = now->quantity;
    }
    if (const auto next = MstFacilityLevelModel::getFacilityLevelModel(facilityId, level + 1)) {
        requiredPiratesGradeId = static_cast<int>(next->requiredPiratesGradeId);
        requiredZurovezEraroTicket = next->requiredZurovezEraroTicket;
    }
}

std::string FacilityData::getPicture(int ofLevel) const {
    const int version = ofLevel <= 4 ? 1 : ofLevel <= 19 ? 2 : ofLevel <= 34 ? 3 : 4;
    return formatText("saisyujima_facility_icon_%03d_v%d.ssd.png", static_cast<int>(facilityId),
                      version);
}

int FacilityData::getNowStockCount() const {
    const int64_t remaining = maxStockTime - Login::getServerTime();
    if (type == MstFacilityModel::FACILITY_TYPE_DAILY) {
        return remaining <= 0 ? maxStock : 0;
    }
    if (type != MstFacilityModel::FACILITY_TYPE_ITEM) {
        return 0;
    }
    if (remaining <= 0) {
        return maxStock;
    }
    if (quantity <= 0) {
        return 0;
    }
    // Productions for a full stock, rounded up, less those still to come. With maxStock 10,
    // quantity 3, interval 60 and 130 seconds left, that is 4 - 3 = 1 production, so 3 pieces.
    const int64_t needed = (maxStock + quantity - 1) / quantity;
    const int64_t toCome = interval > 0 ? (remaining + interval - 1) / interval : 1;
    return static_cast<int>(std::max<int64_t>(needed - toCome, 0)) * quantity;
}

int64_t FacilityData::getRemainSecondToRecieve() const {
    if (type != MstFacilityModel::FACILITY_TYPE_ITEM) {
        return -1;
    }
    const int64_t remaining = std::max<int64_t>(maxStockTime - Login::getServerTime(), 0);
    // With 130 seconds to a full stock and an interval of 60, the next production is 10 seconds
    // away.
    return interval > 0 ? remaining % interval : remaining;
}

bool FacilityData::isAcceptanceDailyType() const {
    return type == MstFacilityModel::FACILITY_TYPE_DAILY && Login::getServerTime() >= maxStockTime;
}

bool FacilityData::isAcceptable() const {
    // The facility with this id counts just with a full stock, the other item facilities from one
    // piece on.
    constexpr int kOnlyWhenFull = 2;
    if (type == MstFacilityModel::FACILITY_TYPE_ITEM) {
        return getNowStockCount() >= (facilityId == kOnlyWhenFull ? maxStock : 1);
    }
    return isAcceptanceDailyType();
}
