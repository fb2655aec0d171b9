/*
 * Tells beforehand whether an effect would change anything, and whom. findsTarget picks a search
 * by the user's side and ends in a fixed answer, in a test of single actors, or in the effect's
 * own handler called with isAsked set; wouldAct goes through a list of effects with it, and
 * mayTouch tests one actor. These questions use an EffectRun over the real battle whose outcome is
 * dropped, so they rely on handlers that change nothing when asked. AimWithoutSkill and cameOf
 * prepare effects that come without a skill.
 */
#include "battle/skills/EffectTargets.h"

#include <utility>

#include "battle/actors/PersistRandoms.h"
#include "battle/data/EnemySearches.h"
#include "battle/rules/EnemyTargets.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/EffectRun.h"
#include "battle/skills/EffectTable.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

// The arguments are shares, not hundredths, and remain_hp_percent goes before coefficient. With
// 0.25 and a maximum of 40000 an enemy at 10000 falls and one at 10001 doesn't. Without either
// argument nobody is weak enough.
bool isWeakEnough(const EffectRun& run, const Actor& enemy) {
    const auto health = static_cast<double>(enemy.parameter.health);
    if (run.arguments.has("remain_hp_percent")) {
        return health <= run.arguments.number("remain_hp_percent") *
                             static_cast<double>(enemy.parameter.maxHealth);
    }
    return run.arguments.has("coefficient") &&
           health <= run.arguments.number("coefficient") *
                         static_cast<double>(attackWithoutStates(run.battle, run.user));
}

// An effect that is asked changes nothing, so it may be asked of what can't change.
EffectRun question(const Battle& battle, const Actor& user, const SkillEffect& effect,
                   Outcome& unseen) {
    return {.battle = const_cast<Battle&>(battle),
            .user = const_cast<Actor&>(user),
            .effect = effect,
            .outcome = unseen,
            .isAsked = true};
}

// Asks the effect itself whether it would do anything, for everybody or for one.
bool wouldTakeHold(EffectRun& run, const Actor* only = nullptr) {
    const EffectHandler handler = handlerOf(run.type(), run.user.team);
    // Written on each call, so that a run used for one actor and then for everybody doesn't stay
    // narrowed to the first.
    run.only = only;
    return handler && handler(run);
}

bool isTarget(EffectRun& run, const EffectInfo& info, const Actor& actor) {
    switch (info.test) {
    case TargetTest::Nobody: return false;
    case TargetTest::Anybody: return true;
    case TargetTest::State:
    case TargetTest::NewState: return canSetState(run.battle, run.user, run.effect, actor);
    case TargetTest::Criteria:
        return matches(run.field, run.arguments.criteria(), actor, &run.user);
    case TargetTest::Death: return diesAtOnce(run, actor);
    case TargetTest::Own: return wouldTakeHold(run, &actor);
    }
    return false;
}

bool anyTarget(EffectRun& run, const EffectInfo& info, Team side) {
    // Being out of reach counts only for effects with a select argument; the others also find
    // bound allies.
    const bool isChosen = run.arguments.has("select");
    return run.field.party(side).find([&](const Actor& actor) {
        const bool isHeld = isChosen && isOutOfReach(run.effect, actor);
        const bool isThere = side == Team::Enemies ? actor.isAlive() : !actor.isBlownAway();
        return actor.isStanding() && isThere && !isHeld && isTarget(run, info, actor);
    });
}

}  // namespace

bool findsTarget(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    Outcome unseen;
    EffectRun run = question(battle, user, effect, unseen);
    const EffectInfo& info = infoOf(run.type());
    const auto number = static_cast<size_t>(info.type);
    // Allies search as the info says, enemies by a table of their own that is indexed with the
    // type's number.
    switch (run.isAllys() ? info.search : ENEMY_SEARCHES[number]) {
    case TargetSearch::Never: return false;
    case TargetSearch::None: return true;
    case TargetSearch::Own: return wouldTakeHold(run);
    case TargetSearch::Allies: return anyTarget(run, info, Team::Allies);
    case TargetSearch::Enemies: return anyTarget(run, info, Team::Enemies);
    case TargetSearch::Cursor: {
        const Actor* const target = battle.taps.targetActor.get();
        return target && target->isAlive() && isTarget(run, info, *target);
    }
    }
    return false;
}

bool wouldAct(const Battle& battle, const Actor& user, std::span<const SkillCondition> conditions,
              std::span<const SkillEffect> effects) {
    const ConditionMoment moment{.isForeseen = user.team == Team::Allies};
    for (size_t i = 0; i < effects.size(); ++i) {
        if (effectActs(battle, conditions, i, &user, moment) &&
            findsTarget(battle, user, effects[i])) {
            return true;
        }
    }
    return false;
}

bool mayTouch(const Battle& battle, const Actor& user, const SkillEffect& effect,
              const Actor& target) {
    Outcome unseen;
    EffectRun run = question(battle, user, effect, unseen);
    // No search and no look at whether he stands or lives: the caller sees to that, as cameOf does
    // with isOnField.
    return isTarget(run, infoOf(run.type()), target);
}

bool isOutOfReach(const SkillEffect& effect, const Actor& ally) {
    switch (static_cast<EffectType>(effect.type)) {
    case EffectType::TransformToy:
    case EffectType::DelayedSkill:
    case EffectType::ChooseCaptainFromMembers: return false;
    // A bound ally must stay eligible for the effect that ends binds, so just a faint rules him
    // out.
    case EffectType::EndBind: return ally.abnormalState.fainted;
    default: return ally.isHeld();
    }
}

// m_target starts with the value he already has: at first it merely remembers it, and the body
// then sets the new aim. m_user is declared first and so destroyed last, when the old aim has been
// put back.
AimWithoutSkill::AimWithoutSkill(Battle& battle, Actor& user, const SkillEffect& effect,
                                 Actor* struck)
    : m_user(&user),
      m_target(user.target, user.target),
      m_isWithoutSkill(battle.memory.isWithoutSkill, !battle.memory.isInOwnSkill()) {
    if (user.team == Team::Allies) {
        keepCursor(battle);
        user.target = struck ? struck : battle.taps.targetActor.get();
    } else {
        // He may still aim at himself, as after a skill for his own good.
        aimSkill(battle, user, static_cast<EffectType>(effect.type));
    }
}

Came cameOf(Battle& battle, Actor& user, const SkillEffect& effect, Came::Look look) {
    Came came{.user = &user, .effect = effect, .look = look, .target = user.target.get()};
    for (const Team team : {Team::Allies, Team::Enemies}) {
        battle.field.party(team).each([&](Actor& actor) {
            if (actor.isOnField() && mayTouch(battle, user, effect, actor)) {
                came.touched.emplace_back(&actor);
            }
        });
    }
    return came;
}

bool diesAtOnce(EffectRun& run, const Actor& enemy) {
    if (run.status.isInForce(StateKind::NoInstantDeath)) {
        return false;
    }
    if (run.type() == EffectType::RandomInstantDeath) {
        // The question is answered before the draw, so asking uses up no random number. The cast
        // to float brings 7.000000000000001 back to 7, and a draw of exactly 7 then fails.
        return run.isAsked ||
               // 0.07 times 100 is a little more than 7.
               drawPersistRandom(run.battle, run.user) <
                   static_cast<float>(run.arguments.number("rate") * 100);
    }
    return isWeakEnough(run, enemy);
}

}  // namespace Quest
