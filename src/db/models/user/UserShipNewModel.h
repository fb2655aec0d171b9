#pragma once

#include "db/models/Marks.h"
#include "db/user/UserShipNew.h"

// The owned ships that the player has not looked at yet.
class UserShipNewModel : public Marks<&korveldb::UserShipNew::userShipUniqueId> {
public:
    static bool isNewShip(uint64_t uniqueId) { return isMarked(uniqueId); }
};
