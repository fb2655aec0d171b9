/*
 * Binds captains' and the ship's one-attack protections to the enemy who strikes, by storing him
 * in each skill's `weakened`, and shows at most one cue for each strike. The bond outlasts the
 * call, so freeProtection has to run before another enemy can claim it without a skill.
 */
#include "battle/passives/Protection.h"

#include <algorithm>

#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

template <class Visit>
void eachProtecting(Battle& battle, const Visit& visit) {
    std::ranges::for_each(battle.evaluators.captains, visit);
    visit(battle.evaluators.ship);
}

}  // namespace

void tieProtection(Battle& battle, Actor& enemy, Actor& ally, bool isSkill, Outcome& outcome) {
    const auto has = [&](const PassiveSkill& skill, bool PassiveEffect::*isKind) {
        return std::ranges::any_of(skill.effects, [&](const PassiveEffect& effect) {
            return effect.*isKind &&
                   isActing(battle, skill, effect, CaptainEffect::DamageReduction) &&
                   reaches(battle, skill, effect, enemy);
        });
    };
    bool isSeen = false;
    eachProtecting(battle, [&](PassiveSkill& skill) {
        isSeen |= has(skill, &PassiveEffect::endsWithAttack);
        // A protection already claimed shows no cue from here, not even to its holder; a skill
        // claims it again all the same.
        if ((!skill.weakened || isSkill) && has(skill, &PassiveEffect::isForOneAttack)) {
            skill.weakened = &enemy;
            isSeen = true;
        }
    });
    if (isSeen) {
        outcome.entries.emplace_back(Cue{CueKind::DamageCut, &ally});
    }
}

void freeProtection(Battle& battle) {
    eachProtecting(battle, [](PassiveSkill& skill) { skill.weakened = nullptr; });
}

}  // namespace Quest
