#pragma once

#include "battle/presentations/CutInLook.h"

namespace Quest {

class Actor;
struct Battle;

// Before an exceed skill: its user, and then whom it will strengthen. A ball flies to each of them.
CutInLook exceedCutIn(const Battle& battle, const Actor& user);

}  // namespace Quest
