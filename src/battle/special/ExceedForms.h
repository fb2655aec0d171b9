#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// Some captains take another form while exceed skills have switched on what they need, and leave it
// afterwards.
void changeFormsByExceed(Battle& battle, Outcome& outcome);

}  // namespace Quest
