/*
 * Picks whom an enemy aims at. For an attack the reachable allies are gathered and the enemy's
 * routines run over them in order: a routine either names the target or narrows the list, and
 * chance decides among those left. For a skill a table indexed by its first effect tells whether
 * it goes to the party, to the enemy itself or to the target already set. A fortress, where there
 * is one, stands in for the whole party. Draws depend on the targets that standing enemies already
 * hold, so the order in which enemies choose matters.
 */
#include "battle/rules/EnemyTargets.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/EnemySearches.h"

namespace Quest {
namespace {

// These are the numbers found in the enemy's list of routines, counted from 1, so their order must
// stay.
enum Routine { LEAST_HEALTH = 1, MOST_HEALTH, NEAREST, FARTHEST, MALE, FEMALE, RANDOM };

using Actors = std::vector<Actor*>;

// An ally in the middle of a jump is on the field and still out of reach.
bool isThere(const Actor& ally) {
    return ally.isOnField() && ally.uniqueAbnormalState.jumpTurns <= 0;
}

// Whoever hides is attacked only when all others are gone.
Actors candidatesIn(BattleField& field) {
    Actors seen;
    Actors hidden;
    field.allies.each([&](Actor& ally) {
        const bool isHidden =
            ally.uniqueParameter.stealthTurns > 0 || ally.uniqueParameter.zemaZemaTurns > 0;
        if (isThere(ally)) {
            (isHidden ? hidden : seen).push_back(&ally);
        }
    });
    // This may be empty, which callers must check before they draw.
    return seen.empty() ? hidden : seen;
}

// Enemies spread their attacks while there are enough allies.
Actor* drawTarget(Battle& battle, const Actors& candidates) {
    // Needs at least one candidate. Allies at whom a standing enemy already aims are taken out of
    // a copy, so the full list is still there to fall back on.
    Actors free = candidates;
    size_t aiming = 0;
    battle.field.enemies.each([&](const Actor& enemy) {
        if (const Actor* target = enemy.isStanding() ? enemy.target.get() : nullptr) {
            ++aiming;
            std::erase(free, target);
        }
    });
    // With three candidates and two enemies aiming at the same one, 2 is below 3 and the draw is
    // between the other two. With three enemies aiming, all candidates are open again.
    const Actors& drawn = aiming < candidates.size() && !free.empty() ? free : candidates;
    return drawn[battle.random.below(static_cast<int>(drawn.size()))];
}

// The square of the distance, which is enough for telling nearer from farther.
float distance(const Actor& actor, const Actor& other) {
    const float x = actor.transform.x - other.transform.x;
    const float y = actor.transform.y - other.transform.y;
    return x * x + y * y;
}

// The list must not be empty, as the result of the search is dereferenced at once. Among equals
// the first in the list is taken.
Actor* choose(Battle& battle, const Actor& enemy, int routine, Actors& candidates) {
    const auto health = [](const Actor* ally) { return ally->parameter.health; };
    const auto distanceTo = [&enemy](const Actor* ally) { return distance(enemy, *ally); };
    switch (routine) {
    case LEAST_HEALTH: return *std::ranges::min_element(candidates, {}, health);
    case MOST_HEALTH: return *std::ranges::max_element(candidates, {}, health);
    case NEAREST: return *std::ranges::min_element(candidates, {}, distanceTo);
    case FARTHEST: return *std::ranges::max_element(candidates, {}, distanceTo);
    case RANDOM: return drawTarget(battle, candidates);
    case MALE:
    case FEMALE: {
        const int gender = routine == MALE ? 0 : 1;
        Actors preferred;
        std::ranges::copy_if(
            candidates, std::back_inserter(preferred),
            [gender](const Actor* ally) { return ally->parameter.gender == gender; });
        // If nobody fits, the list stays whole, so a preference cannot leave the enemy without a
        // target. Null sends chooseTarget on to the next routine: FEMALE followed by LEAST_HEALTH
        // gives the weakest among those preferred.
        candidates = preferred.empty() ? candidates : preferred;
        return nullptr;
    }
    default: return nullptr;
    }
}

}  // namespace

// Those who hide count too, since they become candidates once nobody else is left.
bool isAnybodyThere(const BattleField& field) {
    return field.allies.find(isThere);
}

// Only returns the choice; setting it as the enemy's target is left to the caller.
Actor* chooseTarget(Battle& battle, Actor& enemy) {
    if (Actor* fortress = battle.field.fortressActor()) {
        return fortress;
    }
    Actors candidates = candidatesIn(battle.field);
    for (const int routine : enemy.enemyAI.routines) {
        Actor* const chosen =
            candidates.empty() ? nullptr : choose(battle, enemy, routine, candidates);
        if (chosen) {
            return chosen;
        }
    }
    // Routines that only prefer somebody leave the choice among them to chance.
    return candidates.empty() ? nullptr : drawTarget(battle, candidates);
}

void aimSkill(Battle& battle, Actor& enemy, EffectType firstEffect) {
    const auto number = static_cast<size_t>(firstEffect);
    // A number outside the table is treated as aiming at the last target.
    const EnemyAim aim = number < EFFECT_COUNT ? ENEMY_AIMS[number] : EnemyAim::Last;
    if (aim == EnemyAim::Party) {
        Actor* const fortress = battle.field.fortressActor();
        const Actors candidates = fortress ? Actors{fortress} : candidatesIn(battle.field);
        if (!candidates.empty()) {
            enemy.target = drawTarget(battle, candidates);
        }
    } else if (!enemy.target || aim == EnemyAim::Itself) {
        // A skill for the last target falls back on the enemy itself when it has none.
        enemy.target = &enemy;
    }
}

}  // namespace Quest
