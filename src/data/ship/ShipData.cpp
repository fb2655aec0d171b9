/*
 * Puts ships together from master data and the player's own rows. readShip takes texts and levels
 * from the master data, readHold adds what the player has made of the ship, and the create
 * functions choose between the two. readSchedule has to come last, because a running schedule
 * overwrites the effects that were set before. Levels and schedules are judged by one reading of
 * the clock per call, so they agree within a ship and across the whole list.
 */
#include "data/ship/ShipData.h"

#include <algorithm>

#include "data/ship/ShipDataManager.h"
#include "db/master/MstShip.h"
#include "db/master/MstShipLevelBoost.h"
#include "db/models/MasterTable.h"
#include "db/models/MissingText.h"
#include "db/models/master/home/MstShipEffectScheduleModel.h"
#include "db/models/master/home/MstShipLevelModel.h"
#include "db/user/UserShip.h"
#include "framework/core/Clock.h"

using korveldb::UserShip;
using masterdb9::MstShipLevelBoost;

namespace {

std::string levelEffect(int shipId, int level) {
    return textOrNothing(findRows<MstShipLevelModel>(MstShipLevelModel::ShipId == shipId &&
                                                     MstShipLevelModel::Level == level)
                             .first(&MstShipLevelModel::effectDescription, ""));
}

std::string boostedEffect(int shipId, int level, int phase) {
    return textOrNothing(findRows<MstShipLevelBoost>(MstShipLevelBoost::ShipId == int64_t{shipId} &&
                                                     MstShipLevelBoost::Level == level &&
                                                     MstShipLevelBoost::Phase == phase)
                             .first(&MstShipLevelBoost::effectDescription, ""));
}

std::string highestEffect(const ShipData& ship) {
    // At this level the highest effect is that with the best modifications.
    constexpr int kBoostedLevel = 12;
    constexpr int kLastPhase = 2;
    // With a highest level of 12 the text comes from the row of level 12, phase 2; with 10 it
    // comes from the plain row of level 10.
    return ship.maxLevel == kBoostedLevel ? boostedEffect(ship.shipId, kBoostedLevel, kLastPhase)
                                          : levelEffect(ship.shipId, ship.maxLevel);
}

void readLevels(ShipData& ship, int64_t now) {
    // If no such level is found, maxLevel stays -1 and maxEffect empty.
    if (const auto last = MstShipLevelModel::getMaxLevelModel(ship.shipId, now)) {
        ship.maxLevel = last->level;
        // Needs the maxLevel from the line above, as highestEffect chooses its table by it.
        ship.maxEffect = highestEffect(ship);
    }
    if (const auto last = MstShipLevelModel::getNormalMaxLevelModel(ship.shipId, now)) {
        ship.normalMaxLevel = last->level;
    }
    // These rows aren't filtered by time, so requiredParts can hold steps beyond maxLevel.
    for (const MstShipLevelModel& row :
         findRows<MstShipLevelModel>(MstShipLevelModel::ShipId == ship.shipId)
             .orderBy(MstShipLevelModel::Level)
             .all()) {
        // If a level occurs twice, try_emplace keeps the first row.
        ship.requiredParts.try_emplace(
            row.level, ShipData::Parts{row.requiredShipParts, row.requiredShipParts2});
    }
}

void readSchedule(ShipData& ship, int64_t now) {
    if (const auto schedule = MstShipEffectScheduleModel::getCurrentSchedule(ship.shipId, now)) {
        ship.effectEndAt = schedule->endAt.value().timeStamp();
        // Both effects get the text of the scheduled level, whatever level the ship has.
        ship.effect = ship.maxEffect = textOrNothing(
            findRows<MstShipLevelModel>(MstShipLevelModel::ServerId == schedule->shipLevelId)
                .first(&MstShipLevelModel::effectDescription, ""));
    }
}

// Without its effect.
std::optional<ShipData> readShip(int shipId, int64_t now) {
    const auto* const row = masterRow<masterdb9::MstShip>(shipId);
    // createHold and createAllHold leave such a ship out, while the two master functions go on
    // with one that has just its id.
    if (!row) {
        return std::nullopt;
    }
    ShipData ship;
    ship.shipId = shipId;
    ship.name = row->name;
    ship.subName = textOrNothing(row->subName);
    ship.description = textOrNothing(row->description);
    ship.boostPhase1Description = textOrNothing(row->boostPhase1Description);
    ship.boostPhase2Description = textOrNothing(row->boostPhase2Description);
    readLevels(ship, now);
    return ship;
}

std::optional<ShipData> readHold(const UserShip& row, int64_t now) {
    std::optional<ShipData> ship = readShip(row.shipId, now);
    if (!ship) {
        return std::nullopt;
    }
    ship->uniqueId = row.uniqueId;
    ship->level = row.level;
    ship->boostPhase = row.shipLevelBoostPhase;
    // Phase 0 means that no boost is reached, and the text of the plain level applies.
    ship->effect = ship->boostPhase > 0 ? boostedEffect(ship->shipId, ship->level, ship->boostPhase)
                                        : levelEffect(ship->shipId, ship->level);
    ship->modifications[ShipData::STATUS_STAMINA] = {row.staminaRank, row.staminaBuff};
    ship->modifications[ShipData::STATUS_ATTACK] = {row.attackRank, row.attackBuff};
    ship->modifications[ShipData::STATUS_HEALING] = {row.healingRank, row.healingBuff};
    ship->modHelpPercentage = row.modHelpPercentage;
    // A stored phase of 0 becomes 1, the lowest that a ship shows. The explicit int is needed
    // because the column and the literal differ in type, which std::max couldn't deduce.
    ship->modHelpPhase = std::max<int>(row.modHelpPhase, 1);
    readSchedule(*ship, now);
    return ship;
}

}  // namespace

std::optional<ShipData> ShipData::createHold(uint64_t uniqueId) {
    const auto row =
        findRows<UserShip>(UserShip::UniqueId ==
                           (uniqueId ? uniqueId : ShipDataManager::getBrightsailUniqueId()))
            .first();
    return row ? readHold(*row, Clock::wallSeconds()) : std::nullopt;
}

std::vector<ShipData> ShipData::createAllHold() {
    const int64_t now = Clock::wallSeconds();
    std::vector<ShipData> ships;
    for (const UserShip& row :
         findRows<UserShip>().orderBy(UserShip::ShipId).orderBy(UserShip::InsertTimestamp).all()) {
        // Ships that the master data don't know are skipped, so the list can be shorter than the
        // player's rows.
        if (auto ship = readHold(row, now)) {
            ships.push_back(std::move(*ship));
        }
    }
    return ships;
}

ShipData ShipData::createMaster(int shipId) {
    const int64_t now = Clock::wallSeconds();
    ShipData ship = readShip(shipId, now).value_or(ShipData{.shipId = shipId});
    // The map is sorted, so its first key is the lowest level that has a row. The check keeps
    // begin() from being read on an empty map.
    if (!ship.requiredParts.empty()) {
        ship.effect = levelEffect(shipId, ship.requiredParts.begin()->first);
    }
    readSchedule(ship, now);
    return ship;
}

ShipData ShipData::createMasterMaxLevel(int shipId) {
    const int64_t now = Clock::wallSeconds();
    ShipData ship = readShip(shipId, now).value_or(ShipData{.shipId = shipId});
    // This is the plain text of the highest level, even where maxEffect holds the boosted one.
    // level itself stays 1.
    ship.effect = levelEffect(shipId, ship.maxLevel);
    readSchedule(ship, now);
    return ship;
}

ShipData::Parts ShipData::getPartsForLevels(int levels) const {
    Parts sum;
    // The end is left out, since each step is stored under the level it starts from: at level 3,
    // two levels sum the steps 3 and 4 and lead to level 5. Levels without an entry add nothing,
    // and 0 levels give an empty sum.
    for (auto step = requiredParts.lower_bound(level);
         step != requiredParts.end() && step->first < level + levels; ++step) {
        sum.normal += step->second.normal;
        sum.super += step->second.super;
    }
    return sum;
}
