#pragma once

#include <vector>

#include "battle/data/Arguments.h"

// Who in the crew fits what a condition of a special skill asks for.
namespace Quest {

class Actor;
struct Battle;

using CrewMembers = std::vector<const Actor*>;
using CrewTest = bool (*)(const Battle& battle, const Actor& member, const Arguments& arguments);

// By groups, attributes and types. The character's own record and its other forms count as well.
bool isAskedFor(const Battle& battle, const Actor& member, const Arguments& arguments);
// By the potential skills that it has.
bool hasAskedPotentials(const Battle& battle, const Actor& member, const Arguments& arguments);

// Whether the right number of the crew passes: at least one, and any number, unless the condition
// says otherwise. The owner of the skill counts only where it says so.
bool hasCrew(const Battle& battle, const Actor& owner, const Arguments& arguments, CrewTest test);

// How many of some allies are asked for, and how many by each list of the condition. Where it
// counts the owner of the skill, he need not fit any of them.
struct CrewCount {
    int members = 0;
    int groups = 0;
    int attributes = 0;
    int types = 0;
};
CrewCount countAskedFor(const Battle& battle, const Actor& owner, const CrewMembers& members,
                        const Arguments& arguments);

// Nothing holds it down.
bool isUnhindered(const Actor& actor);
// And it acts of its own accord, within reach.
bool isFree(const Actor& actor);

}  // namespace Quest
