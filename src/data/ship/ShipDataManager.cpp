/*
 * Looks up the player's ships in his own rows, by kind or by unique id.
 */
#include "data/ship/ShipDataManager.h"

#include "db/models/Rows.h"
#include "db/user/UserShip.h"

using korveldb::UserShip;

namespace {

constexpr int kBrightsail = 2;
constexpr int kSolwyn = 13;

}  // namespace

bool ShipDataManager::hasSolwynShip() {
    return findRows<UserShip>(UserShip::ShipId == kSolwyn).isExist();
}

// Without that ship the one with the lowest ship id stands in; 0 means no ships.
uint64_t ShipDataManager::getBrightsailUniqueId() {
    const auto first = findRows<UserShip>(UserShip::ShipId == kBrightsail).first();
    return first ? first->uniqueId.value()
                 : findRows<UserShip>().orderBy(UserShip::ShipId).first(&UserShip::uniqueId, 0);
}

// 0 when no row has this id.
int ShipDataManager::getShipId(uint64_t uniqueId) {
    return findRows<UserShip>(UserShip::UniqueId == uniqueId).first(&UserShip::shipId, 0);
}
