#pragma once

#include <span>
#include <vector>

#include "battle/data/StateKind.h"

// Lists of states that skills work on.
namespace Quest {

struct TeamStatus;

// Those that make the party strike harder.
std::span<const StateKind> strengtheningStates();

// Of the party, in force, without those that count no turns.
std::vector<StateKind> goodStates(const TeamStatus& status);
std::vector<StateKind> badStates(const TeamStatus& status);
// Of the enemies, which are as bad for the party.
std::vector<StateKind> enemyAdvantages(const TeamStatus& status);

// The state as which one of these comes on top of another of its kind; none for all others.
StateKind secondOf(StateKind kind);

// The states of a skill's list, each once, with their worse and second forms: for what takes
// states away.
std::vector<StateKind> withAlike(const std::vector<int>& codes);
// The same for what keeps or strengthens them: only damage to the ailing brings its second along.
std::vector<StateKind> withSecond(const std::vector<int>& codes);
// The same state, or the second damage to the ailing where the first has ended.
StateKind standingFor(const TeamStatus& status, StateKind kind);
// Those in force that a skill can put by, as its list says: none that are bad.
std::vector<StateKind> keepableStates(const TeamStatus& status, const std::vector<int>& codes);

}  // namespace Quest
