#pragma once

#include <cstdint>

#include "battle/data/Codes.h"
#include "battle/data/PassiveEffects.h"
#include "battle/rules/ValueStep.h"

// What the skills of members, potential skills and those of supporters do.
namespace Quest {

struct Battle;

// What each family makes of a number.
int64_t withMembers(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withPotentials(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withSupporters(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);

// Whether it has the skill and the skill works now.
bool has(const Battle& battle, const Actor& actor, MemberEffect type);
bool has(const Battle& battle, const Actor& actor, PotentialEffect type);
// Its attacks pass through barriers.
bool passesBarriers(const Battle& battle, const Actor& actor, Outcome* outcome = nullptr);
// How much more the party's attacks do beyond a trillion, by who stands there.
double trillionRate(const Battle& battle);
// What a well timed tap of the character heals by potential skills.
int64_t healingByTap(const Battle& battle, const Actor& tapped, Timing timing, Outcome& outcome);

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
    DamageTakenUp,
    Hunger,
};
// How many of the turns are left after all resists; without an actor of what lies on the party.
// Some of them may have been there before: each new hindrance lets the whole be resisted.
int turnsAfterResists(Battle& battle, Actor* actor, Hindrance hindrance, int turns,
                      Outcome& outcome, int before = 0);

// Reads the skills anew; see setUpPassives().
void setUpMembers(Battle& battle);

}  // namespace Quest
