#pragma once

#include <yajl/yajl_tree.h>

#include "db/user/UserErrand.h"

// The player's progress in errands.
class UserErrandModel : public korveldb::UserErrand {
public:
    using UserErrand::UserErrand;

    static void insertFromJson(yajl_val entry);
    // Takes over the server's entry; the caller saves it.
    void updateValue(yajl_val entry);
};
