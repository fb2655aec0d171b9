#pragma once

#include "net/http/ServerCall.h"

// Brings what the game server knows of the player. One at a time.
namespace StartSync {

// All that the home screen needs, after the login and the master data. "isFull" fetches again what
// this device has already.
void syncUserData(RZHttpAgent& agent, AsyncCallback done, bool isFull);

// What a lost reply may have changed: the marked tables, the player's figures and his items. Asks
// nothing while all is known. Whoever holds a record looks it up again by its id then. If it can't
// be fetched, the game goes back to the title, and the next start brings it.
void fetchMarked(RZHttpAgent& agent, AsyncCallback done);

}  // namespace StartSync
