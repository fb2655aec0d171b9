#include "battle/special/Rush.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/Damage.h"
#include "battle/special/SpecialSkills.h"

namespace Quest {
namespace {

// Some values are meant for one form of the character only.
double valueOf(const Actor& actor, const Arguments& arguments, const char* key) {
    const std::string own = std::string(key) + "_" + actor.fileKey();
    return arguments.has(own.c_str()) ? arguments.number(own.c_str()) : arguments.number(key);
}

int64_t costOf(const Battle& battle, const Actor& actor) {
    const SkillConfig* const config = actor.rushAttack.config(0);
    return config ? afterHealthGuard(battle, config->args.integer("consumed_hp_value")) : 0;
}

void pay(Battle& battle, Actor& actor, Outcome& outcome) {
    const int64_t cost = costOf(battle, actor);
    if (cost > 0) {
        hurt(battle,
             {.attacker = &actor,
              .target = &actor,
              .amount = cost,
              .kind = DamageKind::Exempt,
              .recoils = false,
              .isSkill = true},
             outcome);
    }
}

}  // namespace

bool isRushOrder(const Actor& actor, int order) {
    constexpr int kOrder = 7;
    const std::vector<SkillCondition>& conditions = actor.rushAttack.conditions;
    const auto condition = std::ranges::find(conditions, kOrder, &SkillCondition::type);
    if (condition == conditions.end()) {
        return true;
    }
    const std::vector<int> orders = condition->args.integers("order");
    return std::ranges::find(orders, order) != orders.end();
}

bool canPayRush(const Battle& battle, const Actor& actor) {
    const int64_t health = battle.field.status.teamHp;
    return health > 1 && health > costOf(battle, actor);
}

void beginRush(Battle& battle, Actor& actor) {
    RushRun& rush = battle.evaluators.rushRun;
    rush = {.isRunning = true, .isUsed = true};
    if (const SkillConfig* const config = actor.rushAttack.config(actor.status.tapOrder + 1)) {
        rush.most = std::max(1, static_cast<int>(valueOf(actor, config->args, "tap_count")));
        rush.firstFactor = valueOf(actor, config->args, "first_tap_coefficient");
        rush.laterFactor = valueOf(actor, config->args, "rush_tap_coefficient");
        rush.lastFactor = valueOf(actor, config->args, "finish_tap_coefficient");
    }
}

Motion nextRushStrike(Battle& battle, Actor& actor, Timing timing, Outcome& outcome) {
    RushRun& rush = battle.evaluators.rushRun;
    const bool isFirst = rush.strikes == 0;
    const bool isTimed = timing == Timing::Perfect || timing == Timing::RushPerfect;
    const bool goesOn = (isFirst || isTimed) && canPayRush(battle, actor);
    rush.chainTaps += !isFirst && isTimed;
    ++rush.strikes;
    if (goesOn) {
        pay(battle, actor, outcome);
    }
    if (!goesOn || rush.strikes >= rush.most) {
        useSpecial(battle, actor, actor, Special::Rush, outcome);
        return Motion::Rush4;
    }
    return isFirst ? Motion::Rush1 : rush.strikes % 2 == 0 ? Motion::Rush2 : Motion::Rush3;
}

void endRush(Battle& battle) {
    battle.evaluators.rushRun.isRunning = false;
}

}  // namespace Quest
