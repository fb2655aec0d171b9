#pragma once

#include "battle/data/Codes.h"

namespace Quest {

// The slot that a code of a skill or quest means, for a character of an attribute. An unknown code
// means a blank one.
Slot slotOf(int code, Attribute attribute);

}  // namespace Quest
