#pragma once

#include "battle/data/StateKind.h"
#include "battle/special/Crew.h"

namespace Quest {

class Actor;
struct Battle;

// Skills that act with the attack of their owner: with the turn's last tap, with a series of
// strikes, or with one that several join. They have conditions, effects and values in common.
enum class Special { LastTap, Rush, SuperCooperation };

// Whether the party is under as many of the listed states as the condition asks for: a number of
// them, one or all. Also who asks for none waits for some state. Some may count that were given in
// between.
bool hasListedStates(const Battle& battle, const Arguments& arguments,
                     const std::vector<StateKind>& given = {});

// Whether all that the owner's skill asks for is there. At which tap a rush begins is another
// question.
bool isSpecialPossible(const Battle& battle, const Actor& owner, Special special);
// The same for his super cooperation, if these join it; there may be too many of them.
bool isCooperationPossible(const Battle& battle, const Actor& owner, const CrewMembers& members);
// Whether they are whom it asks for, whatever else it waits for.
bool isCooperationsCrew(const Battle& battle, const Actor& owner, const CrewMembers& members);
// Whether all that it waits for besides its crew is there.
bool isCooperationDue(const Battle& battle, const Actor& owner);
// Who of the crew could join it.
CrewMembers candidatesOf(const Battle& battle, const Actor& owner);

}  // namespace Quest
