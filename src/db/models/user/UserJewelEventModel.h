#pragma once

#include <yajl/yajl_tree.h>

#include "db/user/UserJewelEvent.h"

// A jewel event that the player released.
class UserJewelEventModel : public korveldb::UserJewelEvent {
public:
    using UserJewelEvent::UserJewelEvent;

    static void insertFromJson(yajl_val entry);
};
