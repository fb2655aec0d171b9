#pragma once

#include <yajl/yajl_tree.h>

#include <optional>

#include "data/social/FriendData.h"
#include "net/http/ServerCall.h"

// From where the player asks to become somebody's friend.
enum FELLOW_REQUEST_TYPE : int {
    FELLOW_REQUEST_AFTER_QUEST = 100,
    FELLOW_REQUEST_FROM_SEARCH = 101,
};

namespace FriendRequests {

void fellowRequest(int64_t userId, FELLOW_REQUEST_TYPE type, RZHttpAgent& agent,
                   AsyncCallback done);

// Who has that code; nobody where nobody has it.
using PlayerCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<FriendData>)>;
void search(const std::string& code, RZHttpAgent& agent, PlayerCallback done);

void endFriendship(int64_t userId, RZHttpAgent& agent, AsyncCallback done);

// For requests in the inbox, which are gone from it then.
void accept(int64_t requestId, RZHttpAgent& agent, AsyncCallback done);
void refuse(int64_t requestId, RZHttpAgent& agent, AsyncCallback done);

// A player as a reply tells of him.
FriendData readPlayer(yajl_val player, bool isFriend, int firstTakeAlong);
// The same for a reply that may name nobody.
std::optional<FriendData> findPlayer(yajl_val player);

}  // namespace FriendRequests
