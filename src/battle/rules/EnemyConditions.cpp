/*
 * Tests the conditions that an enemy's behaviour carries in its data against the present state of
 * the battle. Each condition names in "target" what is looked at. Numbers are then compared with
 * bounds from the same arguments, while other measures ask whether a certain actor is present or
 * whether an ally was behind an event. All conditions must hold, and the check stops at the first
 * that fails. The battle is only read; the one thing written is the caller's "answers" flag.
 */
#include "battle/rules/EnemyConditions.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/EnemyActs.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// The numbers come from the data and run on from 1, so a new measure belongs at the end: one put
// in between would shift the meaning of those after it.
enum Measure {
    HEALTH = 1,
    PARTY_HEALTH,
    ATTACKS,
    WAVE_TURNS,
    CLEARS,
    ENEMIES,
    FELLED_BY_ALLY,
    COST,
    RARITY,
    ANY_ALIVE,
    ANSWERS_ALLY,
    OTHERS_HEALTH,
    ATTRIBUTE_AT,
    TYPE_AT,
};

// A step of 0 means that there is none, which also keeps the remainder from dividing by zero.
bool isStep(int64_t value, int64_t step) {
    return step == 0 || value % step == 0;
}

// The bounds are tried in this order and the first one present decides, with one exception: a
// value that keeps a direct bound but misses its step is passed on to the next bound. At least 3
// with step 2 takes 5, refuses 2 at once, and hands 4 on, which fails if no other bound follows.
bool compare(const Arguments& args, int64_t value, int64_t most = 0) {
    const int64_t step = args.integer("step");
    if (args.has("greater_than_or_equal_to_direct")) {
        const int64_t least = args.integer("greater_than_or_equal_to_direct");
        if (value < least || isStep(value - least, step)) {
            return value >= least;
        }
    }
    if (args.has("less_than_or_equal_to_direct")) {
        const int64_t limit = args.integer("less_than_or_equal_to_direct");
        // Here the step counts from zero, not from the limit: at most 7 with step 3 takes 6, 3 and
        // 0.
        if (value > limit || isStep(value, step)) {
            return value <= limit;
        }
    }
    if (args.has("greater_than_or_equal_to_percentage")) {
        return value >= scaled(most, args.number("greater_than_or_equal_to_percentage"));
    }
    if (args.has("less_than_or_equal_to_percentage")) {
        return value <= scaled(most, args.number("less_than_or_equal_to_percentage"));
    }
    return args.has("equal_to_direct") && value == args.integer("equal_to_direct");
}

// Whether somebody stands at one of the places who has what is asked for.
bool anyAt(const BattleField& field, const Arguments& args, bool isAttribute) {
    const std::vector<int> positions = args.integers("positions");
    const std::vector<int> wanted = args.integers(isAttribute ? "trademarks" : "character_types");
    return field.allies.find([&](const Actor& ally) {
        return standsAt(positions, ally) && (isAttribute ? contains(wanted, ally.attributeInForce())
                                                         : isOfType(field, ally, wanted));
    });
}

// An ally of -1 stands for nobody. The argument may ask for an ally (not 0) or for the lack of one
// (0), and only the first kind marks the act as an answer. The flag is added to and not cleared
// here, so it may be set even though a later condition fails.
bool isAnswer(const Arguments& args, int ally, bool& answers) {
    if (!args.has("attacked_from_ally")) {
        return false;
    }
    const bool asksForAlly = args.integer("attacked_from_ally") != 0;
    const bool wasAlly = ally != -1;
    answers |= asksForAlly && wasAlly;
    return asksForAlly == wasAlly;
}

// An enemy that no longer stands is treated like one that was never there.
const Actor* enemyOf(const BattleField& field, uint64_t id) {
    return field.enemies.find([id](const Actor& enemy) {
        return enemy.isStanding() && enemy.parameter.userCharacterId == id;
    });
}

bool holds(const Battle& battle, const Actor& enemy, const EnemyBehavior& behaviour,
           const Arguments& args, bool& answers) {
    const BattleField& field = battle.field;
    // One ally within the bounds is enough; those blown away are passed over.
    const auto anyAlly = [&](auto value) {
        return field.allies.find([&](const Actor& ally) {
            return !ally.isBlownAway() && compare(args, value(ally));
        }) != nullptr;
    };
    switch (args.integer("target")) {
    case HEALTH: return compare(args, enemy.parameter.health, enemy.parameter.maxHealth);
    case PARTY_HEALTH: return compare(args, field.status.teamHp, field.status.totalMaxHp);
    // A reaction has a further demand: its attack interval must equal its attack turns. For the
    // other triggers the count alone decides.
    case ATTACKS:
        return (behaviour.trigger.type != BehaviorTrigger::Reaction ||
                enemy.enemyAI.attackInterval == enemy.enemyAI.attackTurns) &&
               compare(args, enemy.status.aiAttackCount);
    case WAVE_TURNS: return compare(args, battle.progress.waveTurns);
    case CLEARS: return compare(args, battle.quest.clearCount);
    case ENEMIES: return compare(args, field.enemies.count(&Actor::isLeft));
    case FELLED_BY_ALLY: return isAnswer(args, enemy.enemyAI.defeaterIndex, answers);
    case ANSWERS_ALLY: return isAnswer(args, enemy.enemyAI.breakingSourceIndex, answers);
    case COST: return anyAlly([](const Actor& ally) { return ally.parameter.cost; });
    case RARITY: return anyAlly([](const Actor& ally) { return ally.parameter.rarity; });
    case ANY_ALIVE:
        return std::ranges::any_of(args.ids("alive_ids"),
                                   [&field](uint64_t id) { return enemyOf(field, id); });
    case OTHERS_HEALTH: {
        // Without an id, or when that enemy no longer stands, the condition fails.
        const Actor* other =
            args.has("id") ? enemyOf(field, static_cast<uint64_t>(args.integer("id"))) : nullptr;
        return other && compare(args, other->parameter.health, other->parameter.maxHealth);
    }
    case ATTRIBUTE_AT: return anyAt(field, args, true);
    case TYPE_AT: return anyAt(field, args, false);
    default: return false;
    }
}

}  // namespace

// A behaviour without conditions holds at once.
bool hold(const Battle& battle, const Actor& enemy, const EnemyBehavior& behaviour, bool& answers) {
    return std::ranges::all_of(behaviour.conditions, [&](const SkillEffect& condition) {
        return holds(battle, enemy, behaviour, condition.args, answers);
    });
}

}  // namespace Quest
