#pragma once

#include "net/http/ServerCall.h"

// Brings all that the home screen needs from the game server, after the login and the master data.
// One at a time.
namespace StartSync {

// "isFull" fetches again what this device has already.
void syncUserData(RZHttpAgent& agent, AsyncCallback done, bool isFull);

}  // namespace StartSync
