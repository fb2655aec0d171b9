#pragma once

#include "battle/characters/Way.h"

namespace Quest {

struct Battle;

// A fortress strikes from where it stands; those whom it shelters come out of it and go back.
bool isFortress(const Battle& battle, const Actor& actor);
bool isSheltered(const Battle& battle, const Actor& actor);

// Out of its door, growing.
Way wayOut(const Battle& battle, Actor& actor);
Way wayIn(const Battle& battle, const Actor& actor);
// A way to or from the fortress is never a long run.
Way hurried(Way way);

}  // namespace Quest
