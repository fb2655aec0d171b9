#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/actors/TapTurn.h"
#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;

// Health falls at once, that of an ally is the party's. An attack hurts with each of its hits and
// shows them together a little later.
void hurt(Battle& battle, const Blow& blow);
// Lets a blow be seen that has hurt already, and all answer it that do.
void showBlow(Battle& battle, const Blow& blow, Outcome& outcome);
// Both at once.
void hurt(Battle& battle, const Blow& blow, Outcome& outcome);
// Hurts the party where nobody in particular was struck. The kind decides what may still change
// the damage.
void hurtParty(Battle& battle, int64_t damage, DamageKind kind, Outcome& outcome);
struct PartyHarm {
    int64_t damage = 0;
    DamageKind kind = DamageKind::OverTime;
    // The crew's common skill that eases it.
    int easedBy = 0;
    // Of the party's health; a fortress loses the same share of its own.
    double share = 0;
    // What raises all damage raises it.
    bool isRaised = true;
};
void hurtParty(Battle& battle, const PartyHarm& harm, Outcome& outcome);
// An ally pays for something with the party's health: nothing eases or raises that.
void payHealth(Battle& battle, Actor& ally, int64_t amount, Outcome& outcome, bool recoils = false);
// Adds what an ally has dealt to the turn's sums; shown is what it was before limits.
void countTurnDamage(Battle& battle, const Actor& ally, int64_t damage, int64_t shown);
void heal(Battle& battle, Actor& enemy, int64_t amount, Outcome& outcome);
// States may forbid it, take something off or turn it into damage. What heals up to a share isn't
// lessened, and some healing goes beyond the most.
struct HealingWay {
    bool isWhole = false;
    bool goesBeyond = false;
};
void healParty(Battle& battle, int64_t amount, Outcome& outcome, const HealingWay& way = {});
// Whether all healing may go beyond the most.
bool mayOverHeal(const Battle& battle);
// What states leave of healing that the party is to get.
int64_t afterHealingStates(const Battle& battle, int64_t amount, bool isWhole = false);
// That of slots is turned into damage by a state of its own, which works as the turn ends.
void healPartyBySlots(Battle& battle, int64_t amount, Outcome& outcome);

// One hit of an attack.
struct Hit {
    Actor& attacker;
    Actor& target;
    const Tap& tap;
    int index = 0;
    int count = 1;
    // The part of a combined party's attack that is this member's.
    double share = 1.0;
    // The target has taken that much from the same attack.
    int64_t damageBefore = 0;
};
// What it takes off its target, and the number that is shown for it.
struct Dealt {
    int64_t damage = 0;
    int64_t shown = 0;
};
// All of it, down to what parries, barriers, guts and limits leave.
Dealt dealtBy(Battle& battle, const Hit& hit, Outcome& outcome);

// The hit itself, before all that protects the target in the end.
int64_t damageOf(Battle& battle, const Hit& hit, Outcome& outcome);
// The same as text, a line with each step and what it has made of the damage.
std::string explainDamage(Battle& battle, const Hit& hit);

// What a character is worth now, with all that passive skills, the ship and the quest add.
int64_t attackOf(const Battle& battle, const Actor& actor);
int64_t recoveryOf(const Battle& battle, const Actor& actor);
int64_t mostHealthOf(const Battle& battle, const Actor& ally);
// The same with the states in force: the attack of a hit after such taps, and how much a character
// heals.
int64_t strikingPower(const Battle& battle, const Actor& actor, const Tap* tap = nullptr);
int64_t healingOf(const Battle& battle, const Actor& actor);
// Damage of an ally's skill with all that raises it.
int64_t skillDamageOf(const Battle& battle, const Actor& user, int64_t damage);

// Nothing that protects the target counts: for any attacker, for this one's attacks, his skills.
bool penetrates(const Battle& battle);
bool penetrates(const Battle& battle, const Actor& attacker, const Actor& target);
bool skillPenetrates(const Battle& battle, const Actor& user, const Actor& target);
// Skills of this user pass all that protects their target by its kind.
bool ignoresDefence(const Battle& battle, const Actor& user, const Actor& target);

// The steps by which damage reaches its target. Each takes what the one before has left.
int64_t afterReduction(const Battle& battle, const Actor& target, const Actor& attacker,
                       int64_t damage, bool hasAttribute = true);
// Slots and attackers that the enemies are guarded against.
int64_t afterSlotCut(const Battle& battle, const Actor& target, const Actor& attacker,
                     int64_t damage);
// With what states add and take off.
int64_t armourOf(const Battle& battle, const Actor& actor);
int64_t afterArmour(const Battle& battle, const Actor& target, int64_t damage);
int64_t afterTerritory(const Battle& battle, const Actor& target, const Actor& attacker,
                       int64_t damage);
// Marks on an enemy, and a price on its head, raise what it takes.
int64_t amplified(const Battle& battle, const Actor& enemy, int64_t damage, DamageKind kind);
bool hasBounty(const Battle& battle, const Actor& attacker, const Actor& enemy);
int64_t withBounty(const Battle& battle, const Actor& attacker, const Actor& enemy, int64_t damage);
// Enemies who suffer from certain states take more.
int64_t afterAilments(const Battle& battle, const Actor& target, int64_t damage);
// What captains, potential skills, the crew and supporters keep off the party.
int64_t easedForParty(Battle& battle, Actor& enemy, Actor& ally, int64_t damage, Outcome& outcome);
// What raises all damage that the party takes; wakes who has fainted.
int64_t amplifiedForParty(Battle& battle, int64_t damage, Outcome& outcome,
                          bool isBeforeLastHit = false);
// A state that leaves 1 of all damage but that of attacks.
int64_t afterOneDamage(const Battle& battle, const Actor& attacker, int64_t damage, DamageKind kind,
                       bool isForced = false);
int64_t afterParry(const Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                   int64_t damageBefore = 0);
int64_t afterEvasion(Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                     bool hasAttribute = true);
// Some barriers break by well timed taps or by slots. Told for each hit, before its damage.
void strikeBarrier(Actor& enemy, const Actor& attacker, bool isFirstHit, Outcome& outcome);
int64_t afterBarrier(Battle& battle, Actor& enemy, Actor& attacker, int64_t damage,
                     Outcome& outcome);
// Of damage that takes a share of the target.
int64_t shareAfterBarrier(Battle& battle, Actor& enemy, Actor& attacker, int64_t damage,
                          double share, Outcome& outcome);
int64_t afterFortress(Battle& battle, int64_t damage, Outcome& outcome);
int64_t shareAfterFortress(Battle& battle, int64_t damage, double share, Outcome& outcome);
// The most that a state allows to be done to the enemies in a turn.
int64_t afterLimit(Battle& battle, const Actor& enemy, int64_t damage);
// What one turn may do to the enemies while it is limited.
int64_t damageLimit(const Battle& battle);
int64_t shareAfterCut(const Battle& battle, int64_t damage, int64_t health);
// Damage over time and by the map, less what a state keeps off the party.
int64_t afterHealthGuard(const Battle& battle, int64_t damage);
// Who has guts keeps 1 of his health.
int64_t afterGuts(Battle& battle, Actor& target, Actor& attacker, int64_t damage, Outcome& outcome);

}  // namespace Quest
