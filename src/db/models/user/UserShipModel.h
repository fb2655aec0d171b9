#pragma once

#include "db/models/SyncState.h"
#include "db/user/UserShip.h"

// The ships that the player owns.
class UserShipModel : public korveldb::UserShip, public Synchronised<korveldb::UserShip> {
public:
    using UserShip::UserShip;
};
