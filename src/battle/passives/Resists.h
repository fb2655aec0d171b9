#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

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

}  // namespace Quest
