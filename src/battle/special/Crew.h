#pragma once

#include "battle/data/Arguments.h"

// Who in the crew fits what a condition of a special skill asks for.
namespace Quest {

class Actor;
struct Battle;

using CrewTest = bool (*)(const Battle& battle, const Actor& member, const Arguments& arguments);

// By groups, attributes and types. The character's own record and its other forms count as well.
bool isAskedFor(const Battle& battle, const Actor& member, const Arguments& arguments);
// By the potential skills that it has.
bool hasAskedPotentials(const Battle& battle, const Actor& member, const Arguments& arguments);

// Whether the right number of the crew passes: at least one, and any number, unless the condition
// says otherwise. The owner of the skill counts only where it says so.
bool hasCrew(const Battle& battle, const Actor& owner, const Arguments& arguments, CrewTest test);

// Nothing keeps it from doing something special.
bool isFree(const Actor& actor);

}  // namespace Quest
