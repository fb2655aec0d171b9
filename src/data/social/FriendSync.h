#pragma once

#include "data/deck/DeckManager.h"
#include "net/http/ServerCall.h"

// The players that this one knows, from the game server: his friends, and others whom it offers as
// helpers.
namespace FriendSync {

void syncFriends(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
void syncAdventurers(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

// Both, once a friend may have come or gone; at once when nothing has changed.
void bringUpToDate(RZHttpAgent& agent, AsyncCallback done);

// The same, and whom friends have put up for a crew of the board game or the raid. Its position is
// the one at the server.
void bringHelpersUpToDate(RZHttpAgent& agent, DECK_TYPE crews, int position, AsyncCallback done);

}  // namespace FriendSync
