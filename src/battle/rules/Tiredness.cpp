/*
 * Works out on demand whether a character looks tired, and keeps a forced look that runs out by
 * turns. The parameter flags win over all else; then enemies are judged by their own list, while
 * allies pass the check for the whole party before hunger or a toy can rule the look out. Forcing
 * writes the flag and its turns together, and the countdown clears the flag when the turns reach
 * zero.
 */
#include "battle/rules/Tiredness.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

using K = StateKind;

constexpr K kOfEnemies[]{K::EnemyPoison, K::EnemyDamageUpPoison, K::EnemyBurn, K::Weakened,
                         K::MaxHpPoison};
constexpr K kOfAllies[]{K::NoHealing, K::Burn, K::Bleeding};
// A party that stands as one doesn't show these.
constexpr K kOfSingleAllies[]{K::Poison, K::DamageUpPoison, K::Hunger, K::SlotRateWithDamage};

// Kept apart from suffersItself because these alone pass from one ally to whoever stands for the
// party. A bound member skill or being blown away tires just the character itself.
bool isHindered(const CharacterAbnormalState& own) {
    return own.bindTurns > 0 || own.leaderSkillBindTurns > 0 || own.skillBindTurns > 0 ||
           own.paralyzeTurns > 0 || own.fainted || own.skillTurnFixedTurns > 0;
}

bool suffersItself(const CharacterAbnormalState& own) {
    return isHindered(own) || own.memberSkillBindTurns > 0 || own.blownTurns > 0;
}

}  // namespace

bool isTired(const BattleField& field, const Actor& actor) {
    const auto isInForce = [&field](K kind) { return field.status.isInForce(kind); };
    const CharacterAbnormalState& own = actor.abnormalState;
    if (actor.parameter.isTired || actor.parameter.isTiredForced) {
        return true;
    }
    if (actor.team == Team::Enemies) {
        return suffersItself(own) || own.deadlyPoisonTurns > 0 || own.amoramTurns > 0 ||
               own.amoramLockedTurns > 0 || std::ranges::any_of(kOfEnemies, isInForce);
    }
    const bool isCombined = field.isCombined();
    // Who stands for all is as tired as any of them.
    if ((isCombined || field.fortressActor() == &actor) &&
        field.allies.find([](const Actor& ally) { return isHindered(ally.abnormalState); })) {
        return true;
    }
    // Hunger and toys have a look of their own.
    if (actor.isHungry() || actor.uniqueAbnormalState.toyTurns > 0) {
        return false;
    }
    return suffersItself(own) || actor.uniqueAbnormalState.tiredByTransform ||
           std::ranges::any_of(kOfAllies, isInForce) ||
           (!isCombined && std::ranges::any_of(kOfSingleAllies, isInForce));
}

void forceTiredness(BattleField& field, const ForcedTiredness& forced, const Actor& except) {
    for (const Team team : {Team::Allies, Team::Enemies}) {
        if (forced.side != Team::None && forced.side != team) {
            continue;
        }
        field.party(team).each([&](Actor& actor) {
            // The one left out is told by address and keeps both its flag and its remaining turns.
            if (&actor != &except) {
                actor.parameter.isTiredForced = forced.isTired;
                actor.parameter.tiredForcedTurns = forced.isTired ? forced.turns : 0;
            }
        });
    }
}

void countForcedTiredness(BattleField& field) {
    for (const Team team : {Team::Allies, Team::Enemies}) {
        field.party(team).each([](Actor& actor) {
            // Without a number it lasts until another act ends it.
            int& turns = actor.parameter.tiredForcedTurns;
            // With 2 turns the first count leaves 1 and the look stays; the second reaches 0 and
            // ends it. At 0 nothing is taken off, so the number can't fall below zero.
            if (turns > 0 && --turns == 0) {
                actor.parameter.isTiredForced = false;
            }
        });
    }
}

}  // namespace Quest
