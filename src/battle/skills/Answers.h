#pragma once

#include <vector>

#include "battle/data/SkillData.h"
#include "battle/data/StateKind.h"
#include "battle/rules/Outcome.h"

// What a skill lets the player choose, and what his answer does.
namespace Quest {

struct Battle;

// Whether an effect that is for chosen members would do anything for this one.
bool mayBeChosen(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally);

// One of the states that he can pick.
struct Offer {
    StateKind state = StateKind::None;
    int turns = 0;
    // It lasts until so much damage was taken.
    bool countsDamage = false;
    // What sets the state, where it isn't in force yet.
    SkillEffect effect;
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

// The user gets another attribute and other types; the second type may be none.
void changeKind(Battle& battle, Actor& user, Attribute attribute, CharacterType type,
                CharacterType subType, Outcome& outcome);

}  // namespace Quest
