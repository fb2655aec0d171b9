#pragma once

#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
struct Outcome;

// One captain lets the whole party fight as one for some turns; then he needs rest.
bool canCombine(const Battle& battle, const Actor& captain);
void combine(Battle& battle, Actor& captain, Outcome& outcome);
// A turn has passed.
void countDownCombination(Battle& battle, Outcome& outcome);
// A bound captain holds nobody together. Who begins anew has no need of rest either.
void breakUp(Battle& battle, Outcome& outcome);

// Whose doing it is that a party fights as one; null while each fights for himself.
const Actor* combinerOf(const BattleField& field);
// While the party is combined: by which type the ally takes part in it; None where that says
// nothing about him.
CharacterType typeInCombination(const Battle& battle, const Actor& ally);
// He strikes as the captain's combination does for his type. That may change while it lasts.
void strikeTogether(const Battle& battle, Actor& ally);
// Whoever isn't tapped along with the combined attack has had his chance.
void closeCombinedAttack(Battle& battle);

// Whom an ally's attack strikes, its target first, and with which part of its strength.
struct Struck {
    Actor* enemy = nullptr;
    double share = 1;
};
std::vector<Struck> struckBy(Battle& battle, const Actor& attacker, Actor& target);

}  // namespace Quest
