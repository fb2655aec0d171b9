#pragma once

#include "battle/data/StateKind.h"

// What captains and members make of states that somebody gives.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;

// A good state that is in force gives way to a new one of its kind: with some captains it stays
// beside it, with others the new one makes it stronger instead. Whether it did so.
bool doublesState(const Battle& battle, const Actor& user, StateKind kind);
bool strengthensState(const Battle& battle, const Actor& user, const SkillEffect& effect,
                      StateKind kind);
bool doubleState(Battle& battle, Actor& user, StateKind kind, Outcome& outcome);
bool strengthenState(Battle& battle, Actor& user, const SkillEffect& effect, StateKind kind,
                     Outcome& outcome);

// By how many turns captains will lengthen a state of the party.
int turnsLengthened(const Battle& battle, StateKind kind);
// A state was given: skills may answer, lengthen, shorten or raise it. One that has taken another's
// place keeps its turns.
void answerState(Battle& battle, Actor& user, StateKind kind, bool isOverwritten, Outcome& outcome);
// A state has begun in another way, for the party or on a bearer: it is seen and answered.
void beginState(Battle& battle, StateKind kind, Outcome& outcome, Actor* bearer = nullptr);
// Some states bring something else along whenever one of a list is given.
void bringAlong(Battle& battle, const Actor& user, StateKind kind, Outcome& outcome);
// An enemy has given himself or his side something. Members take turns off the enemies for that:
// once for all of it, before the party's turn comes.
void noteEnemysState(Battle& battle, StateKind kind);
void answerEnemiesStates(Battle& battle, Outcome& outcome);

}  // namespace Quest
