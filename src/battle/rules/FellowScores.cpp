/*
 * Counts during the battle what the quest's rankings measure and turns it into scores. Blows,
 * kills, attacks and turns are reported one by one and go into counters within the ranking
 * entries, each into those of the fitting type. workOutScores later reads these counters, or for
 * the composite ranking the turns, the party's cost and the taps. resetScores sets counters and
 * scores back to zero.
 */
#include "battle/rules/FellowScores.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/Outcome.h"

namespace Quest {
namespace {

using Type = FellowRank::Type;

// Turns beyond this cost no further points, which bounds how far the composite score can be pulled
// down.
constexpr int kMostScoredTurns = 100;
constexpr float kTurnPoints = 600'000;
constexpr float kCostPoints = 400'000;
constexpr float kTapPoints = 200'000;
constexpr float kCostLimit = 440;

// Several rankings may share a type, and all of them are visited. The entry is passed by
// reference, so the visitor changes the quest's own counters.
template <class Visit>
void eachOf(Battle& battle, Type type, const Visit& visit) {
    for (FellowRank& rank : battle.quest.fellowRanks) {
        if (rank.rankingType == type) {
            visit(rank);
        }
    }
}

void scoreListed(Battle& battle, const Actor& enemy, int64_t points) {
    eachOf(battle, Type::ListedEnemies, [&](FellowRank& rank) {
        if (contains(rank.enemyIds, enemy.parameter.userCharacterId)) {
            rank.listedEnemyDamage += points;
        }
    });
}

// The standard is the number of waves unless the ranking sets one, and at least 1 so that the
// division holds. With a standard of 8, 2 turns give 450000 points and 12 turns give -300000,
// which is taken from the other parts of the sum.
int turnPoints(const Battle& battle, const FellowRank& rank) {
    const int64_t standard = std::max<int64_t>(
        1, rank.args.integer("standard_turn", static_cast<int64_t>(battle.quest.waves.size())));
    const int turns = std::min(kMostScoredTurns, battle.progress.battleTurns);
    return static_cast<int>((1 - static_cast<float>(turns) / static_cast<float>(standard)) *
                            kTurnPoints);
}

// Captains count twice.
int costPoints(const Battle& battle) {
    int cost = 0;
    battle.field.allies.each([&cost](const Actor& ally) {
        cost += ally.parameter.cost * (ally.hasCaptainMark() ? 2 : 1);
    });
    // The share is squared, so points fall quickly as cost rises: a cost of 220 is half the limit
    // but leaves a quarter of the points, 100000.
    const float share = (kCostLimit - static_cast<float>(cost)) / kCostLimit;
    return static_cast<int>(share * share * kCostPoints);
}

// Without attacks there is nothing to divide by.
int tapPoints(const Progress& progress) {
    if (progress.attacks == 0) {
        return 0;
    }
    // Four perfect and four great taps in 8 attacks make 6 good ones, so 0.75 of the points:
    // 150000.
    const float good = static_cast<float>(progress.perfectTaps) +
                       0.5f * static_cast<float>(progress.greatTaps) +
                       0.2f * static_cast<float>(progress.goodTaps);
    return static_cast<int>(good / static_cast<float>(progress.attacks) * kTapPoints);
}

int64_t scoreOf(const Battle& battle, const FellowRank& rank, bool isCleared) {
    switch (rank.rankingType) {
    case Type::Composite:
        // Unless the battle is cleared, the score stays as it was. Continues divide the whole sum:
        // 900000 points with two continues become 300000.
        return isCleared
                   ? (turnPoints(battle, rank) + costPoints(battle) + tapPoints(battle.progress)) /
                         (battle.progress.continues + 1)
                   : rank.score;
    case Type::StrongAttacks: return rank.overDamageAttackCount;
    case Type::AllyDamage: return rank.allyDamageTotal;
    case Type::BattleDamage: return rank.totalDamageInBattle;
    case Type::TurnDamage: return rank.maxTurnTotalDamage;
    case Type::ListedEnemies: return rank.listedEnemyDamage;
    default: return rank.score;
    }
}

}  // namespace

void scoreBlow(Battle& battle, const Blow& blow) {
    if (blow.target->team == Team::Allies) {
        // Of what allies suffer, only attack damage counts.
        if (blow.kind == DamageKind::Attack) {
            eachOf(battle, Type::AllyDamage,
                   [&blow](FellowRank& rank) { rank.allyDamageTotal += blow.amount; });
        }
        return;
    }
    // His whole health counts as he falls.
    const int64_t beyond = blow.amount - blow.target->parameter.health;
    // The blow is set against the health still left, so it has to be scored before that health is
    // reduced. A blow of 500 against 300 adds 200 here, and scoreKill adds the full maximum.
    if (beyond > 0 && blow.target->isStanding()) {
        scoreListed(battle, *blow.target, beyond);
    }
}

void scoreKill(Battle& battle, const Actor& enemy) {
    scoreListed(battle, enemy, enemy.parameter.maxHealth);
}

// The threshold is the ranking's own, and damage equal to it counts. The comparison adds 1 or 0.
void scoreAttack(Battle& battle, int64_t damage) {
    eachOf(battle, Type::StrongAttacks, [damage](FellowRank& rank) {
        rank.overDamageAttackCount += damage >= rank.args.integer("damage");
    });
}

// Belongs once to a turn, while the damage total is still that turn's: a second call would add it
// to the battle's sum again.
void scoreTurn(Battle& battle) {
    eachOf(battle, Type::BattleDamage,
           [&battle](FellowRank& rank) { rank.totalDamageInBattle += battle.taps.damage.total; });
    eachOf(battle, Type::TurnDamage, [&battle](FellowRank& rank) {
        rank.maxTurnTotalDamage = std::max(rank.maxTurnTotalDamage, battle.taps.damage.total);
    });
}

void resetScores(Battle& battle) {
    for (FellowRank& rank : battle.quest.fellowRanks) {
        rank.score = rank.allyDamageTotal = rank.totalDamageInBattle = 0;
        rank.maxTurnTotalDamage = rank.listedEnemyDamage = 0;
        rank.overDamageAttackCount = 0;
    }
}

// The counters are left as they are, so this can be repeated after a pause. Negative results
// become 0.
void workOutScores(Battle& battle, bool isCleared) {
    for (FellowRank& rank : battle.quest.fellowRanks) {
        rank.score = std::max<int64_t>(0, scoreOf(battle, rank, isCleared));
    }
}

}  // namespace Quest
