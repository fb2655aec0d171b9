#include "battle/skills/EffectTargets.h"

#include <algorithm>

#include "battle/actors/PersistRandoms.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Damage.h"
#include "battle/rules/States.h"
#include "battle/skills/DamageBase.h"
#include "battle/skills/EffectRun.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

bool isWeakEnough(const EffectRun& run, const Actor& enemy) {
    const auto health = static_cast<double>(enemy.parameter.health);
    if (run.arguments.has("remain_hp_percent")) {
        return health <= run.arguments.number("remain_hp_percent") *
                             static_cast<double>(enemy.parameter.maxHealth);
    }
    return run.arguments.has("coefficient") &&
           health <= run.arguments.number("coefficient") *
                         static_cast<double>(strikingPower(run.battle, run.user));
}

bool anyAlly(const EffectRun& run, bool (*test)(const Actor&)) {
    return run.field.allies.find([&](const Actor& ally) {
        return ally.isStanding() && test(ally) &&
               matches(run.field, run.arguments.criteria(), ally, &run.user);
    });
}

template <Counter counter>
bool isUnderCounter(const Actor& ally) {
    return turnsOf(ally, counter) > 0;
}

bool hasAnyOf(const EffectRun& run, const std::vector<StateKind>& states) {
    return std::ranges::any_of(
        states, [&run](StateKind kind) { return run.status.isInForce(kind); });
}

bool canPay(const EffectRun& run) {
    return run.status.teamHp >= 2 && run.status.teamHp > healthToKeep(run);
}

// Effects with a rule of their own.
bool hasOwnTarget(const EffectRun& run) {
    const TeamStatus& party = run.status;
    const Actor& user = run.user;
    switch (run.type()) {
    case EffectType::Heal:
    case EffectType::FixedHeal:
    case EffectType::RandomHeal:
    case EffectType::HealShare: return !party.isInForce(StateKind::NoHealing);
    case EffectType::HealUpTo: {
        const double share = run.arguments.number("coefficient");
        return !party.isInForce(StateKind::NoHealing) &&
               static_cast<double>(party.teamHp) <
                   static_cast<double>(party.totalMaxHp) * (share > 0 ? share : 1);
    }
    case EffectType::DamageForHp:
    case EffectType::FixedDamageForHp:
    case EffectType::ConsumedHpDamage:
    case EffectType::HurtSelf: return canPay(run);
    case EffectType::RevengeDamage: return party.damageSinceAttack > 0;
    case EffectType::LastTurnDamage: return party.lastTurnDamage > 0;
    case EffectType::OverkillDamage: return party.lastTurnOverkill > 0;
    case EffectType::OverHealDamage: return user.status.totalOverHealed > 0;
    case EffectType::StockedDamage: return user.status.totalStockDamage > 0;
    case EffectType::EndBind: return anyAlly(run, isUnderCounter<Counter::Bind>);
    case EffectType::EndLeaderSkillBind:
        return anyAlly(run, isUnderCounter<Counter::LeaderSkillBind>);
    case EffectType::EndSkillBind: return anyAlly(run, isUnderCounter<Counter::SkillBind>);
    case EffectType::EndMemberSkillBind:
        return anyAlly(run, isUnderCounter<Counter::MemberSkillBind>);
    case EffectType::EndSilence: return anyAlly(run, isUnderCounter<Counter::Silence>);
    case EffectType::EndParalysis: return anyAlly(run, isUnderCounter<Counter::Paralysis>);
    case EffectType::EndDisabledSlot: return anyAlly(run, isUnderCounter<Counter::DisabledSlot>);
    case EffectType::EndLockedSlot: return anyAlly(run, isUnderCounter<Counter::LockedSlot>);
    case EffectType::EndBlow: return anyAlly(run, &isUnderCounter<Counter::Blow>);
    case EffectType::EndFaint:
        return anyAlly(run, [](const Actor& ally) { return ally.abnormalState.fainted; });
    case EffectType::EndShipBind: return party.isInForce(StateKind::ShipBind);
    case EffectType::CurePoison:
        return party.isInForce(StateKind::Poison) || party.isInForce(StateKind::DamageUpPoison);
    case EffectType::CancelStates: return !badStates(party).empty();
    case EffectType::CancelListed:
    case EffectType::CancelListedToo:
        return hasAnyOf(run, withAlike(run.arguments.integers("badstates")));
    case EffectType::ExtendStates:
        return hasAnyOf(run, withAlike(run.arguments.integers("goodstates")));
    case EffectType::ExtendAll: return !goodStates(party).empty();
    case EffectType::SkillTurnsDown:
    case EffectType::SkillTurnsDownWithSelf:
    case EffectType::OtherSkillTurnsDown:
        return anyAlly(run, [](const Actor& ally) {
            return ally.skill.remainingTurns > 0 || ally.skill.hasType25Condition;
        });
    case EffectType::ShipTurnsDown: return party.hasShipSkill && party.shipTurnsLeft > 0;
    case EffectType::Guts:
        return run.isAllys() ? !party.isInForce(StateKind::Guts)
                             : user.abnormalState.gutsTurns == 0;
    default: return true;
    }
}

bool isTarget(EffectRun& run, const EffectInfo& info, Actor& actor) {
    switch (info.test) {
    case TargetTest::Nobody: return false;
    case TargetTest::Anybody: return true;
    case TargetTest::State:
    case TargetTest::NewState:
        return canSetState(run.battle, run.user, run.effect, actor);
    case TargetTest::Criteria:
        return matches(run.field, run.arguments.criteria(), actor, &run.user);
    case TargetTest::Death: return isWeakEnough(run, actor);
    case TargetTest::Own:
        return matches(run.field, run.arguments.criteria(), actor, &run.user) &&
               hasOwnTarget(run);
    }
    return false;
}

bool anyTarget(EffectRun& run, const EffectInfo& info, Team side) {
    const bool isChosen = run.arguments.has("select");
    return run.field.party(side).find([&](const Actor& each) {
        auto& actor = const_cast<Actor&>(each);
        const bool isHeld =
            isChosen && (actor.abnormalState.fainted ||
                         (actor.isBound() && run.type() != EffectType::EndBind));
        const bool isThere = !actor.isBlownAway() || run.type() == EffectType::EndBlow;
        return actor.isStanding() && isThere && !isHeld && isTarget(run, info, actor);
    });
}

}  // namespace

bool findsTarget(Battle& battle, Actor& user, const SkillEffect& effect) {
    Outcome unseen;
    EffectRun run{battle, user, effect, unseen};
    const EffectInfo& info = infoOf(run.type());
    switch (info.search) {
    case TargetSearch::Never: return false;
    case TargetSearch::None: return true;
    case TargetSearch::Own: return hasOwnTarget(run);
    case TargetSearch::Allies: return anyTarget(run, info, user.team);
    case TargetSearch::Enemies: return anyTarget(run, info, run.opponents());
    case TargetSearch::Cursor: {
        Actor* const target = battle.taps.targetActor.get();
        return target && target->isAlive() && isTarget(run, info, *target);
    }
    }
    return false;
}

bool mayTouch(Battle& battle, Actor& user, const SkillEffect& effect, Actor& target) {
    Outcome unseen;
    EffectRun run{battle, user, effect, unseen};
    return isTarget(run, infoOf(run.type()), target);
}

bool diesAtOnce(EffectRun& run, const Actor& enemy) {
    if (run.status.isInForce(StateKind::NoInstantDeath)) {
        return false;
    }
    if (run.type() == EffectType::RandomInstantDeath) {
        return drawPersistRandom(run.battle, run.user) < run.arguments.number("rate") * 100;
    }
    return isWeakEnough(run, enemy);
}

}  // namespace Quest
