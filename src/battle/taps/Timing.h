#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct HitFrames;

// How well a tap in this moment is timed, by the hit marks of whoever strikes. A plain judgement
// leaves out all that makes his taps easier or harder.
Timing judge(const Actor& attacker, bool isPlain = false);
constexpr bool breaksChain(Timing timing) {
    return timing == Timing::Early || timing == Timing::Impossible || timing == Timing::Late;
}

// -3 to 3: how much harder the character's taps are to time now.
int timingLevelOf(const Battle& battle, const Actor& actor);
// When the character's attack strikes, with taps as hard to time as they are now.
HitFrames hitFramesOf(const Actor& attacker);

// The lottery of a paralysed character has stopped it in this turn. Toys and hungry captains, whom
// nobody taps, strike all the same.
bool isParalysed(const Actor& actor);

// Whether a tap on the ally is accepted now, and whether it is in this turn at all.
bool canTap(const Battle& battle, const Actor& ally);
bool canStrike(const Battle& battle, const Actor& ally);
// How many taps a state leaves the party in this turn; -1 where it leaves all.
int tapsLeft(const Battle& battle);
// Whether all who can be tapped have been.
bool isLastTap(const Battle& battle);

}  // namespace Quest
