#pragma once

#include <yajl/yajl_tree.h>

#include "db/models/SyncState.h"
#include "db/user/UserMission.h"

// The player's progress in missions.
class UserMissionModel : public korveldb::UserMission, public Synchronised<korveldb::UserMission> {
public:
    using UserMission::UserMission;

    static void insertFromJson(yajl_val entry);
    // An entry without a mission is passed over.
    static void updateOrInsertFromJson(yajl_val entry);

private:
    void fill(yajl_val entry);
};
