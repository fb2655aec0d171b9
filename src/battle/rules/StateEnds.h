#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct Battle;
struct Outcome;
struct TeamStatus;

// A state goes, with all that goes with it. What it gives at its end comes only when its time is
// up.
void endState(Battle& battle, StateKind kind, Outcome& outcome, bool isTimeUp = false);
// Takes turns off a state; below 1 it ends. Whether it had any turns to lose.
bool shortenState(Battle& battle, StateKind kind, int turns, Outcome& outcome);
// Whether it could be lengthened; some count no turns.
bool lengthenState(Battle& battle, StateKind kind, int turns);
bool canLengthen(const AbnormalState& state);

// Ends all states that are bad for a side; "by" is whose skill it is. Some states resist the other
// side's skills. With a side given, only those that lie on that side.
void cure(Battle& battle, Team side, Team by, Outcome& outcome, Team on = Team::None);
// Whether that would end any.
bool canCure(const Battle& battle, Team side, Team by, Team on = Team::None);

// Whether a state is bad for a side. Those about slots are so for the side that hasn't set them.
bool isBadFor(Team side, const AbnormalState& state);
// How many states are good for the party now.
int countAdvantages(const TeamStatus& status);

// Others last by the party's health, or for so many hits or uses: they only ever end whole.
bool countsTurns(const AbnormalState& state);

// Resistances to types and attributes add up. They are worth what their parts are together, and
// last as long as the longest of these.
bool isResistance(StateKind kind);
void sumUp(AbnormalState& state);
// Resistances with parts that are bad for a side. Taking turns off these parts may end the whole; 0
// ends them.
std::vector<StateKind> resistancesBadFor(Team side, const TeamStatus& status);
void shortenParts(Battle& battle, Team side, StateKind kind, int turns, Outcome& outcome);

// An enemy whose turn was put off acts again, or has fallen.
void forgetDelayed(Battle& battle, const Actor& enemy, Outcome& outcome, bool isItsTurn = false);

// What an enemy has given to nobody but himself falls with him.
void endOwnStates(Battle& battle, const Actor& enemy, Outcome& outcome);

// A turn has passed, or a wave.
void countDownStates(Battle& battle, Outcome& outcome);
void countDownWaveStates(Battle& battle, Outcome& outcome);
// The party has taken damage; some states last until it was enough.
void countDownByDamage(Battle& battle, int64_t damage, Outcome& outcome);
// Hits that were evaded or cut have used up one of so many.
void countDownByHits(Battle& battle, Outcome& outcome);

// A new wave, and a party that begins anew.
void clearEnemyStates(Battle& battle);
void clearPartyStates(Battle& battle, Outcome& outcome);

}  // namespace Quest
