#pragma once

#include <span>

// Conditions of skills that ask for states.
namespace Quest {

class Actor;
class Arguments;
struct Battle;
struct StateCounts;
struct StateQuery;
struct TeamStatus;

// Whether one or all of the listed states are in force, also those that characters keep themselves.
bool hasStates(const Battle& battle, std::span<const int> states, bool needsAll);
bool hasStates(const Battle& battle, const Arguments& arguments);
// The same with their turns, coefficients and values.
bool hasStatesAsGiven(const Battle& battle, const StateQuery& query);
// Whether one of the listed states is as strong as the bounds say, for this ally.
bool hasStrongState(const Battle& battle, const Actor& ally, const Arguments& arguments);
// Whether any state makes the party strike harder.
bool isStrengthened(const Battle& battle);

// Those in force now.
StateCounts countStates(const TeamStatus& status);
// While a skill takes effect, as they were before it.
StateCounts stateCounts(const Battle& battle);

}  // namespace Quest
