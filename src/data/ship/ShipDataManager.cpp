#include "data/ship/ShipDataManager.h"

#include "db/models/Rows.h"
#include "db/user/UserShip.h"

namespace {

constexpr int kSolwyn = 13;

}  // namespace

bool ShipDataManager::hasSolwynShip() {
    return findRows<korveldb::UserShip>(korveldb::UserShip::ShipId == kSolwyn).isExist();
}
