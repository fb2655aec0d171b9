#pragma once

#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/EnemyActs.h"

namespace Quest {

class Actor;
struct EnemyAI;
struct Battle;
struct Outcome;

// Decides who is held by his paralysis in the enemies' next turn. Whoever resumes the battle meets
// the same.
void drawEnemiesParalysis(Battle& battle);
// The enemies' turn begins: counts one down. Whether it acts and attacks in this turn.
bool beginActing(Battle& battle, Actor& enemy, Outcome& outcome);

// What goes before an act: the behaviour's own words, or where it has none what is always said.
enum class Announces { Nothing, FirstStrike, SecondAttack, Charge, Answer };

// What an enemy does next of its own accord. The same seed gives the same choice.
struct EnemyChoice {
    // Without kind: nothing, but there may be an announcement.
    EnemyAct act;
    Announces announces = Announces::Nothing;
    std::string announcement;
    std::string voice;
    // By number: whose words these are, whose act it is, and which of its acts, for a redirect its
    // own.
    int announcer = -1;
    int behavior = -1;
    int place = -1;
    // The enemy has chosen all that it will do in this phase.
    bool isLast = true;
    // The act takes the place of its attack.
    bool endsTurn = false;
    // It comes after its attack, and another attack after it.
    bool isForSecondAttack = false;
    // A behaviour's later acts are not marked as its first one is.
    bool isFirstAct = true;
};
// Uses up one of as many times as the behaviour may be chosen.
EnemyChoice chooseAct(Battle& battle, Actor& enemy, BehaviorTrigger trigger);
// An act that it had for its death is done, which counts for all of them.
void useDeathAct(EnemyAI& ai);
// Whether it has a behaviour for the trigger that isn't used up.
bool hasBehaviour(const Battle& battle, const Actor& enemy, BehaviorTrigger trigger);
bool hasUnused(const EnemyAI& ai, BehaviorTrigger trigger);
// Whether it acts before the player's first turn.
bool strikesFirst(const Actor& enemy);
// Whether it still has something to do when it dies.
bool hasDeathAct(const Actor& enemy);

}  // namespace Quest
