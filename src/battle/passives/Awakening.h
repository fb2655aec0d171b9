#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// A captain has tapped the movie of his skill, from 0 to 100 well. That may awake what else his
// captain's skill can do, for some turns.
void awaken(Battle& battle, Actor& captain, int score, Outcome& outcome);

}  // namespace Quest
