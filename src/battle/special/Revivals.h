#pragma once

#include <optional>

#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// A captain's skill that brings the fallen party back.
struct Rescue {
    // Tolu: he takes another form, and the party keeps its states.
    enum class Kind { Skill, Tolu };

    Kind kind = Kind::Skill;
    // The friend's captain, or the partner's: each captain has one of each kind in a battle.
    bool isFriends = false;
    WeakPointer<Actor> captain;
};

// What is offered to the party now, if anything. When the turns have run out, Tolu can't help.
std::optional<Rescue> findRescue(const Battle& battle, bool mayBeTolu = true);
// Whether this captain could still help in that way.
bool holdsRescue(const Battle& battle, const Actor& captain, Rescue::Kind kind);
void useRescue(Battle& battle, const Rescue& rescue, Outcome& outcome);

}  // namespace Quest
