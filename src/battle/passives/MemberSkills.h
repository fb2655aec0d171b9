#pragma once

#include <cstdint>

#include "battle/data/PassiveEffects.h"
#include "battle/rules/ValueStep.h"

// What the skills of members, potential skills and those of supporters do.
namespace Quest {

struct Battle;

// What each family makes of a number.
int64_t withMembers(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withPotentials(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withSupporters(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);

// Whether it has the skill and the skill works now. A chance is that of the present turn.
bool has(const Battle& battle, const Actor& actor, MemberEffect type);
bool has(const Battle& battle, const Actor& actor, PotentialEffect type);
// The strength of the potential skills of the type that work now, or 0.
double potentialRate(const Battle& battle, const Actor& actor, PotentialEffect type);

// By how much its skill charges in a turn.
int chargeStep(const Battle& battle, const Actor& actor);

// What can hinder a character, and what its own skills, its captains' and its supporter's can take
// off it.
enum class Hindrance {
    Bind,
    SkillBind,
    LeaderSkillBind,
    MemberSkillBind,
    Silence,
    Paralysis,
    Faint,
    Blow,
    Blind,
    SkillTurnsUp,
    DisabledSlot,
    LockedSlot,
    NoHealing,
    HealingJam,
    ShipBind,
    SkillLimit,
};
// How many of the turns are left after all resists.
int turnsAfterResists(Battle& battle, Actor& actor, Hindrance hindrance, int turns,
                      Outcome& outcome);

// Reads the skills anew, of all characters or of one that has changed.
void setUpMembers(Battle& battle);
void setUpMember(Battle& battle, Actor& actor);

}  // namespace Quest
