#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;

// How well a tap in this moment is timed, by the hit marks of whoever strikes.
Timing judge(const Actor& attacker);
constexpr bool breaksChain(Timing timing) {
    return timing == Timing::Early || timing == Timing::Impossible || timing == Timing::Late;
}

// Whether a tap on the ally is accepted now.
bool canTap(const Battle& battle, const Actor& ally);
// Whether all who can be tapped have been.
bool isLastTap(const Battle& battle);

}  // namespace Quest
