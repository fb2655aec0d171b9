#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <vector>

#include "db/models/SyncState.h"
#include "db/user/UserScenario.h"

// The scenarios that the player has read.
class UserScenarioModel : public korveldb::UserScenario,
                          public Synchronised<korveldb::UserScenario> {
public:
    using UserScenario::UserScenario;

    static void insertFromJson(yajl_val entry);
    static void readScenario(int64_t scenarioId);
    static bool isReadScenario(int64_t scenarioId);
    // Each once, in the order in which they were read.
    static std::vector<int64_t> getAllReadScenarioId();
};
