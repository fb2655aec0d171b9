#pragma once

#include <cstdint>

#include "battle/rules/Outcome.h"

namespace Quest {

class Actor;
struct Battle;
struct TeamStatus;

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
    // It strikes so often and shows as one.
    int times = 1;
    // The crew's common skill that eases it.
    int easedBy = 0;
    // Of the party's health; a fortress loses the same share of its own.
    double share = 0;
    // What raises all damage raises it.
    bool isRaised = true;
    // All who are there are thrown back.
    bool recoils = false;
    // So much goes in any case; only what is more can be eased, or taken by a fortress.
    int64_t least = 0;
    // Who was struck: it shows over him.
    Actor* target = nullptr;
    // Where it shows if nobody in particular was.
    NumberPlace place = NumberPlace::Middle;
    Attribute attribute = Attribute::None;
};
void hurtParty(Battle& battle, const PartyHarm& harm, Outcome& outcome);
// Whoever has fainted stands up, and nothing hurts more for it.
void wakeAll(Battle& battle);
// An ally pays for something with the party's health: nothing eases or raises that. It may throw
// all of them back.
void payHealth(Battle& battle, Actor& ally, int64_t amount, Outcome& outcome, bool recoils = false,
               NumberPlace place = NumberPlace::Default);
// Adds what an ally has dealt to the turn's sums. Attacks have one of their own, which goes by what
// they show.
void countTurnDamage(Battle& battle, const Actor& ally, int64_t damage, int64_t shownOfAttack = 0);
void heal(Battle& battle, Actor& enemy, int64_t amount, Outcome& outcome);
// What becomes of the party's healing. States may forbid it, take something off or turn it into
// damage; healing up to a share isn't lessened, and some goes beyond the most.
struct HealingWay {
    bool isWhole = false;
    bool goesBeyond = false;
    // What is turned into damage throws the party back.
    bool recoils = true;
};
void healParty(Battle& battle, int64_t amount, Outcome& outcome, const HealingWay& way = {});
// Whether all healing may go beyond the most.
bool mayOverHeal(const Battle& battle);
// What states leave of healing that the party is to get.
int64_t afterHealingStates(const Battle& battle, int64_t amount, bool isWhole = false);
// A share of the healing that is saved up until the wave ends goes with its owner.
void loseStockedHealing(TeamStatus& party, double& share);
// Healing by slots, from which states have taken their part as it was earned. A state of its own
// turns it into damage, which hurts as the turn ends.
void healPartyBySlots(Battle& battle, int64_t amount, Outcome& outcome);

}  // namespace Quest
