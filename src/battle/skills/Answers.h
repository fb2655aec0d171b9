#pragma once

#include <vector>

#include "battle/actors/AbnormalState.h"
#include "battle/data/SkillData.h"
#include "battle/rules/Outcome.h"

// What a skill lets the player choose, and what his answer does.
namespace Quest {

struct Battle;
struct BattleField;

// Whether an ally can be picked for an effect that is for chosen members, and whether it would do
// anything for him.
bool mayBeChosen(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally);
bool wouldGain(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally);

// One of the states that he can pick.
struct Offer {
    AbnormalState state = {};
    // What sets it, where it isn't in force yet.
    SkillEffect effect = {};
};
struct Offers {
    std::vector<Offer> states;
    int most = 0;
};
// Empty when there is nothing to choose.
Offers offersOf(const Battle& battle, const Choice& choice);
// By their places among the offers, in the order in which they were picked.
void pickStates(Battle& battle, const Choice& choice, const Offers& offers,
                const std::vector<int>& picks, Outcome& outcome);

// Also who is blown away has a slot to give, but gets none.
bool mayGiveSlot(const Actor& ally);
bool mayTakeSlot(const Actor& ally);
// Somebody has one to give, and somebody else may take it.
bool canMoveSlots(const BattleField& field);

// The user gets another attribute and other types; the second type may be none.
void changeKind(Battle& battle, Actor& user, Attribute attribute, CharacterType type,
                CharacterType subType, Outcome& outcome);

}  // namespace Quest
