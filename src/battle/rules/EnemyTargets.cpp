#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/EnemyChoices.h"

namespace Quest {
namespace {

enum Routine { LEAST_HEALTH = 1, MOST_HEALTH, NEAREST, FARTHEST, MALE, FEMALE, RANDOM };

using Actors = std::vector<Actor*>;

// Effects of enemies' skills by whom they are for, in ascending order. All others are for whom the
// enemy has aimed at last.
constexpr int kForParty[] = {
    1,   2,   3,   11,  12,  13,  14,  16,  17,  18,  19,  20,  21,  24,  25,  26,  29,
    36,  38,  42,  47,  48,  53,  54,  62,  63,  65,  66,  67,  72,  73,  74,  76,  87,
    88,  90,  91,  92,  94,  99,  101, 103, 104, 106, 108, 109, 110, 111, 112, 113, 114,
    118, 120, 122, 127, 128, 140, 141, 147, 157, 163, 168, 169, 171, 172, 174, 175, 176,
    181, 184, 195, 196, 198, 200, 208, 209, 215, 218, 221, 224, 233, 238, 274,
};
constexpr int kForItself[] = {
    4,   5,   6,   7,   8,   10,  22,  23,  30,  31,  33,  35,  37,  39,  41,
    43,  45,  46,  49,  55,  58,  59,  60,  61,  64,  68,  69,  71,  77,  81,
    82,  83,  86,  89,  93,  95,  96,  100, 102, 107, 121, 124, 132, 133, 134,
    143, 145, 153, 154, 156, 159, 162, 165, 178, 180, 192, 204, 210, 236, 269,
};

// Whoever hides is attacked only when all others are gone.
Actors candidatesIn(BattleField& field) {
    Actors seen;
    Actors hidden;
    field.allies.each([&](Actor& ally) {
        const bool isHidden =
            ally.uniqueParameter.stealthTurns > 0 || ally.uniqueParameter.zemaZemaTurns > 0;
        if (ally.isStanding() && !ally.isBlownAway() && ally.uniqueAbnormalState.jumpTurns <= 0) {
            (isHidden ? hidden : seen).push_back(&ally);
        }
    });
    return seen.empty() ? hidden : seen;
}

// Enemies spread their attacks while there are enough allies.
Actor* drawTarget(Battle& battle, const Actors& candidates) {
    Actors free = candidates;
    size_t aiming = 0;
    battle.field.enemies.each([&](const Actor& enemy) {
        if (const Actor* target = enemy.isStanding() ? enemy.target.get() : nullptr) {
            ++aiming;
            std::erase(free, target);
        }
    });
    const Actors& drawn = aiming < candidates.size() && !free.empty() ? free : candidates;
    return drawn[battle.random.below(static_cast<int>(drawn.size()))];
}

float distance(const Actor& actor, const Actor& other) {
    const float x = actor.transform.x - other.transform.x;
    const float y = actor.transform.y - other.transform.y;
    return x * x + y * y;
}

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
        candidates = preferred.empty() ? candidates : preferred;
        return nullptr;
    }
    default: return nullptr;
    }
}

}  // namespace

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

void aimSkill(Battle& battle, Actor& enemy, int firstEffect) {
    if (std::ranges::binary_search(kForParty, firstEffect)) {
        Actor* const fortress = battle.field.fortressActor();
        const Actors candidates = fortress ? Actors{fortress} : candidatesIn(battle.field);
        if (!candidates.empty()) {
            enemy.target = drawTarget(battle, candidates);
        }
    } else if (!enemy.target || std::ranges::binary_search(kForItself, firstEffect)) {
        enemy.target = &enemy;
    }
}

}  // namespace Quest
