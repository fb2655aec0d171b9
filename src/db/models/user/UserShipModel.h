#pragma once

#include <yajl/yajl_tree.h>

#include "db/models/SyncState.h"
#include "db/user/UserShip.h"

// The ships that the player owns.
class UserShipModel : public korveldb::UserShip, public Synchronised<korveldb::UserShip> {
public:
    using UserShip::UserShip;

    // Answers the ship's id; 0 for what is no ship.
    static uint64_t updateOrInsertFromJson(yajl_val ship);
    static void insertFromJson(yajl_val ship) { updateOrInsertFromJson(ship); }
};
