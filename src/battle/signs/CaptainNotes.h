#pragma once

#include <string>

namespace Quest {

class Actor;
struct Battle;

// What a captain's skill counts in this battle, to stand under its description: uses and their
// limits, what it has put by, for how long its conditions have held.
std::string captainNotes(const Battle& battle, const Actor& captain);

}  // namespace Quest
