#pragma once

#include <yajl/yajl_tree.h>

#include "db/user/Adventurer.h"

// A player whom the server offers as a helper although it is no friend.
class AdventurerModel : public korveldb::Adventurer {
public:
    using Adventurer::Adventurer;

    // Adds the player with its leader character.
    static void insertFromJson(yajl_val adventurer);
    // Empties both tables.
    static void deleteAll();

    // Deletes the leader character too.
    void del() override;
};
