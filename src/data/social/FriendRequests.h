#pragma once

#include <yajl/yajl_tree.h>

#include "net/http/ServerCall.h"

struct FriendData;

// From where the player asks to become somebody's friend.
enum FELLOW_REQUEST_TYPE : int {
    FELLOW_REQUEST_AFTER_QUEST = 100,
    FELLOW_REQUEST_FROM_SEARCH = 101,
};

namespace FriendRequests {

void fellowRequest(int64_t userId, FELLOW_REQUEST_TYPE type, RZHttpAgent& agent,
                   AsyncCallback done);

// A player as a reply tells of him.
FriendData readPlayer(yajl_val player, bool isFriend, int firstTakeAlong);

}  // namespace FriendRequests
