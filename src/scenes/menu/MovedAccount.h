#pragma once

#include "data/account/AccountRequests.h"

class RZNormalScene;

namespace MovedAccount {

// Leaves for the boot, which finds out who plays here. Where nobody knows whether the account has
// moved, the player hears that something went wrong.
void beginAnew(RZNormalScene& screen, MoveAnswer answer);

}  // namespace MovedAccount
