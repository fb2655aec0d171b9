#pragma once

#include "net/http/ServerCall.h"

// The players that this one knows, from the game server: his friends, and others whom it offers as
// helpers.
namespace FriendSync {

void syncFriends(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
void syncAdventurers(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

// Both, once a friend may have come or gone; at once when nothing has changed.
void bringUpToDate(RZHttpAgent& agent, AsyncCallback done);

}  // namespace FriendSync
