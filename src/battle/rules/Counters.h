#pragma once

#include <optional>
#include <vector>

#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
enum class Hindrance;
struct Battle;
struct Outcome;

// What single characters are under for some turns of their own; states of a whole side stand in
// States.h. Each is a row of a table: where it is kept, what goes with it, what resists it.
enum class Counter {
    Bind,
    SkillBind,
    LeaderSkillBind,
    MemberSkillBind,
    Silence,
    Paralysis,
    Blow,
    SkillTurnFixed,
    DisabledSlot,
    KeptSlot,
    LockedSlot,
    // Of enemies.
    DeadlyPoison,
    Guts,
    Strike,
    Barrier,
    Charm,
    CharmLock,
    Formidable,
    EnemyParalysis,
    BountyHead,
};

int turnsOf(const Actor& actor, Counter counter);
// As they were told by somebody else; nothing else changes.
void setTurns(Actor& actor, Counter counter, int turns);
// Adds turns; the character may resist them, and with them what was there. Whether any are left.
bool hinder(Battle& battle, Actor& actor, Counter counter, int turns, Outcome& outcome);
// Of several at once each is resisted before anybody is hindered who may resist it for others. The
// party's own skills do it as a price.
void hinderAll(Battle& battle, const std::vector<Actor*>& actors, Counter counter, int turns,
               bool isOwn, Outcome& outcome);
// Takes turns off; at 0 all that goes with it ends. Whether there were any.
bool relieve(Battle& battle, Actor& actor, Counter counter, int turns, Outcome& outcome);
void free(Battle& battle, Actor& actor, Counter counter, Outcome& outcome);
// An attack wears down what goes only by well timed taps.
void wearLocks(Battle& battle, Actor& ally, Outcome& outcome);
// What resists it; nothing for some.
std::optional<Hindrance> hindranceOf(Counter counter);
// The counter that an enemy keeps for a state, where there is one.
const Counter* counterOf(StateKind kind);

}  // namespace Quest
