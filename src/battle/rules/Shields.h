#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Some barriers break by well timed taps or by slots. Told for each hit, before its damage.
bool strikeBarrier(Actor& enemy, const Actor& attacker, bool isFirstHit, bool isTimed,
                   Outcome& outcome);
// What the barrier lets through. It flashes, unless the blow passes it anyway.
int64_t afterBarrier(Actor& enemy, Actor& attacker, int64_t damage, Outcome& outcome,
                     bool flashes = true);
// The same for damage that takes a share of the target.
int64_t shareAfterBarrier(Actor& enemy, Actor& attacker, int64_t damage, double share,
                          Outcome& outcome);
int64_t afterFortress(Battle& battle, int64_t damage, Outcome& outcome);
// Where the party is guarded against what wears it down, so is the fortress.
int64_t shareAfterFortress(Battle& battle, int64_t damage, double share, bool isGuarded,
                           Outcome& outcome);
// Who has guts keeps 1 of his health.
int64_t afterGuts(Battle& battle, Actor& target, Actor& attacker, int64_t damage, Outcome& outcome);

}  // namespace Quest
