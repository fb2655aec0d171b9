#pragma once

#include <cstdint>

namespace Quest {

struct AbnormalState;
class Actor;
struct Battle;
struct Outcome;

// What states do by themselves as long as they last: poisons, burns, strikes after the attacks, and
// healing.

// How many perfect taps of this turn will burn the party.
void noteBurns(Battle& battle);
// A strike after the attacks goes by what the attack of whoever has given it has done.
void repeatAfterAttacks(Battle& battle, const Actor& attacker, int64_t damage);
// Whom a strike after the attacks is meant for: all enemies where it names nobody.
Actor* meantBy(Battle& battle, const AbnormalState& state);
void strikeAfterAttacks(Battle& battle, const AbnormalState& state, Outcome& outcome);
// The party's turn is over; what its characters have laid on the enemies works.
void wearEnemiesDown(Battle& battle, Outcome& outcome);
// The enemies have attacked: their strike after that, and the fire that has waited for them. What
// else wears the party down comes later.
void strikePartyAfterAttacks(Battle& battle, Outcome& outcome);
void burnEnemies(Battle& battle, Outcome& outcome);
void wearPartyDown(Battle& battle, Outcome& outcome);
// What of that also comes when the wave is won before the enemies could act.
void burnParty(Battle& battle, Outcome& outcome);
void bleed(Battle& battle, Outcome& outcome);
void payForHealing(Battle& battle, Outcome& outcome);
// In a fierce battle each attack of the party's hurts itself, too.
void payForAttack(Battle& battle, Actor& payer, Outcome& outcome);
void healEnemies(Battle& battle, Outcome& outcome);

}  // namespace Quest
