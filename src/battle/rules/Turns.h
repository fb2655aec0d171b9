#pragma once

#include "battle/data/Codes.h"
#include "battle/rules/Outcome.h"

// What each moment of a battle changes besides what the characters do: counts run down, poison
// strikes, slots are drawn, skills charge. The director calls one of these and shows the outcome.
namespace Quest {

struct Battle;

// The party stands there: its health, its captains' and members' skills, its first slots.
void beginBattle(Battle& battle, Outcome& outcome);
// The wave's enemies stand there. A resumed battle has these changes behind it.
void beginWave(Battle& battle, Outcome& outcome, bool followsPartner = false);

// The player's turn, then that of the enemies. Between the first two of these captains answer what
// has happened since his last one.
void openTurn(Battle& battle, Outcome& outcome);
void beginTurn(Battle& battle, Outcome& outcome);
// With the first tap of the turn: who can be tapped in it, who holds the slot for joint strikes and
// what captains' conditions have counted is settled for all of its attacks.
void beginAttacks(Battle& battle, const Actor& first);
void endTurn(Battle& battle, Outcome& outcome);
// The party has made its attacks: what they have earned for later is put by, also when they have
// won the wave.
void settleAttacks(Battle& battle);
// What the turn's taps have brought counts for the battle.
void addTurnUp(Battle& battle);
// The same at once, as the party has fallen between its attacks: who leaves the game now comes back
// without them.
void addCutTurnUp(Battle& battle);
void endEnemyTurn(Battle& battle, Outcome& outcome);

// The party goes on to the next wave; the wave's number has been raised. When the partner has won
// the last one, what runs down with a turn does so on his side.
void leaveWave(Battle& battle, Outcome& outcome, bool followsPartner = false);

// Nobody has been tapped, and nothing that counts for one turn has happened.
void forgetTurn(Battle& battle);
// States, the ground and what lies on the enemies last one turn less.
void passStates(Battle& battle, Outcome& outcome);

// The fallen party stands up with all its health: paid for, which frees it from all that hindered
// it, or by a skill.
void continueBattle(Battle& battle, Outcome& outcome);
void reviveParty(Battle& battle, Outcome& outcome);
// Whether the latter comes behind the party's attacks, and the turn passes with it.
bool doesRevivalEndTurn(const Battle& battle);

}  // namespace Quest
