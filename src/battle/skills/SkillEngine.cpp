#include "battle/skills/SkillEngine.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <set>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/Meanwhile.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/EffectChanges.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/skills/Answers.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/EffectTable.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/Pressure.h"
#include "battle/skills/StateConditions.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

// Numbers come from outside: one that nobody knows does nothing, and says so once.
void tellUnknown(int type) {
    static std::set<int> told;
    if (told.insert(type).second) {
        logMessage(LogLevel::Warning, "SkillEngine", "effect %d does nothing", type);
    }
}

// Effects that ask whom they are for.
bool asksPlayer(const SkillEffect& effect) {
    return effect.args.has("select") || effect.args.has("unselect");
}

// An effect for those who aren't picked waits for the choice in any case.
bool findsAnybodyToPick(const Battle& battle, Actor& user, const SkillEffect& effect) {
    return effect.args.has("unselect") || battle.field.allies.find([&](const Actor& ally) {
        return mayBeChosen(battle, user, effect, ally);
    });
}

// A barrage that has struck acts on: it may have felled those whom its own condition counts.
bool hasStruck(const SkillUse& skill, size_t place) {
    return skill.struck && skill.struck->contains(place);
}

// Effects come as they are listed, but for the exchange of captains. It comes when it is seen: at
// first, or after all when the skill begins with blows or another form.
std::vector<size_t> orderOf(const Battle& battle, const Actor& user, const SkillUse& skill,
                            const ConditionMoment& moment) {
    std::vector<size_t> order(skill.effects.size());
    std::iota(order.begin(), order.end(), 0);
    const auto isExchange = [&skill](size_t place) {
        return skill.effects[place].is(EffectType::ExchangeCaptain);
    };
    if (std::ranges::none_of(order, isExchange)) {
        return order;
    }
    const bool isLast = std::ranges::any_of(order, [&](size_t place) {
        const EffectInfo& info = infoOf(static_cast<EffectType>(skill.effects[place].type));
        return info.order < infoOf(EffectType::ExchangeCaptain).order &&
               (hasStruck(skill, place) ||
                effectActs(battle, skill.conditions, place, &user, moment));
    });
    std::ranges::stable_partition(order, [&](size_t place) { return isExchange(place) != isLast; });
    return order;
}

// Last taps and their kin leave out what finds nobody; other effects may act all the same, as
// changes of form do.
bool needsTarget(SkillKind kind) {
    return kind == SkillKind::LastTap || kind == SkillKind::SuperCooperation ||
           kind == SkillKind::Rush;
}

// A form that comes along with more strength lasts as much longer as captains lengthen that.
void lengthenForm(const Battle& battle, const Actor& user, const SkillUse& skill,
                  const ConditionMoment& moment, SkillEffect& form) {
    bool endsStates = false;
    std::optional<int> most;
    for (size_t i = 0; i < skill.effects.size(); ++i) {
        const SkillEffect& effect = skill.effects[i];
        const auto type = static_cast<EffectType>(effect.type);
        if (!effectActs(battle, skill.conditions, i, &user, moment)) {
            continue;
        }
        endsStates |= type == EffectType::CancelEnemyStates &&
                      effect.args.integer("target_team") != static_cast<int>(Team::Enemies);
        const bool isStrength = type == EffectType::AttackUp || type == EffectType::SlotFactorUp;
        if (isStrength && findsTarget(battle, user, effect) &&
            (endsStates || canSetState(battle, user, effect, user))) {
            const StateKind state = stateOf(battle, user, effect);
            const int more = turnsLengthened(battle, state) - turnsPressedOff(battle, state);
            most = std::max(most.value_or(more), more);
        }
    }
    const int turns = static_cast<int>(form.args.number("turn"));
    const int more = most.value_or(0);
    if (turns >= 0 && more != 0) {
        form.args.set("turn", std::to_string(std::max(1, turns + more)));
    }
}

// As they are before the skill changes or uses them up.
void noteSlots(Battle& battle) {
    std::vector<Slot>& slots = battle.memory.latestSkill.slots;
    slots.assign(Party::PLACES, Slot::Blank);
    battle.field.allies.each([&slots](const Actor& ally) {
        if (!ally.isBlownAway() && ally.abnormalState.slotDisabledTurns <= 0) {
            slots[static_cast<size_t>(ally.originalSlotIndex)] = ally.status.chanceSlot;
        }
    });
}

// For those who answer the skill, and for the limit of its uses.
void noteUse(Battle& battle, const Actor& user, const SkillUse& skill, size_t place,
             const SkillEffect& effect, bool isTraced) {
    if (isTraced && !effect.args.has("is_replace_effect")) {
        battle.memory.latestSkill.effects.push_back(effect);
    }
    if (skill.kind == SkillKind::Skill && user.team == Team::Enemies) {
        battle.memory.appliedEnemyEffects.push_back(static_cast<EffectType>(effect.type));
    } else if (skill.kind == SkillKind::Skill) {
        countUseByGroup(battle, user, skill.conditions, place);
    }
}

// Exceed skills wait for what enemies do to the party, also if it is resisted.
void noteAttempt(Battle& battle, const Actor& user, const SkillEffect& effect) {
    const StateKind state =
        user.team == Team::Enemies ? stateOf(battle, user, effect) : StateKind::None;
    if (state != StateKind::None) {
        battle.memory.enemyAbnormalTypesForExceedCondition.push_back(state);
    }
}

}  // namespace

void SkillEngine::use(Actor& user, const SkillUse& asked, Outcome& outcome) {
    // Whoever it calls may begin with a skill of his own, which is part of it.
    const bool isFirst = !asked.isContinued && !m_battle.memory.isInSkill();
    const Meanwhile now(m_battle.memory.skill, asked.kind);
    const Together together(m_battle, true);
    SkillTrace& trace = m_battle.memory.latestSkill;
    m_battle.field.status.maxHpAtSkillStart = m_battle.field.status.totalMaxHp;
    if (isFirst) {
        trace = {};
        noteSlots(m_battle);
        // Supporters answer what such a skill has brought.
        if (asked.kind == SkillKind::Skill && user.team == Team::Enemies) {
            m_battle.memory.appliedEnemyEffects.clear();
        }
    }
    m_battle.memory.enhanceAppendSkills.clear();
    const Meanwhile counted(m_battle.memory.stateCountsBeforeSkill,
                            countStates(m_battle.field.status));
    const ConditionMoment moment{.isInSkill = user.team == Team::Allies,
                                 .movieCombo = asked.movieCombo};
    std::vector<SkillEffect> effects(asked.effects.begin(), asked.effects.end());
    if (asked.kind == SkillKind::Skill && !asked.isChanged) {
        effects = changedByCaptains(m_battle, user, std::move(effects), &outcome);
    }
    SkillUse skill = asked;
    skill.effects = effects;
    for (const size_t place : orderOf(m_battle, user, skill, moment)) {
        SkillEffect effect = effects[place];
        const Settled settled = settle(user, skill, place, effect, moment, outcome);
        if (isFirst && settled != Settled::Idle) {
            trace.actedEffects.push_back(effect);
        }
        if (settled == Settled::Used) {
            noteUse(m_battle, user, skill, place, effect, isFirst);
        }
    }
}

void SkillEngine::countStruck(const Actor& user, const SkillUse& skill) {
    for (const size_t place : *skill.struck) {
        const SkillEffect& effect = skill.effects[place];
        m_battle.memory.latestSkill.actedEffects.push_back(effect);
        noteUse(m_battle, user, skill, place, effect, true);
    }
}

SkillEngine::Settled SkillEngine::settle(Actor& user, const SkillUse& skill, size_t place,
                                         SkillEffect& effect, const ConditionMoment& moment,
                                         Outcome& outcome) {
    if (skill.struck && isBarrage(static_cast<EffectType>(effect.type))) {
        return hasStruck(skill, place) ? Settled::Used : Settled::Idle;
    }
    if (!effectActs(m_battle, skill.conditions, place, &user, moment)) {
        return Settled::Idle;
    }
    if (effect.is(EffectType::Transform) && user.team == Team::Allies) {
        lengthenForm(m_battle, user, skill, moment, effect);
    }
    if (hasDrawnOneGone(m_battle, user, effect)) {
        effect = withDrawnTargets(m_battle, user, effect);
    }
    const bool isAnybody = findsTarget(m_battle, user, effect);
    if (user.team == Team::Allies && asksPlayer(effect)) {
        if (!findsAnybodyToPick(m_battle, user, effect)) {
            return Settled::Idle;
        }
        outcome.entries.push_back(Choice{ChoiceKind::Members, &user, {effect}});
        return isAnybody ? Settled::Used : Settled::Done;
    }
    if (needsTarget(skill.kind) && !isAnybody) {
        return Settled::Idle;
    }
    if (isAnybody) {
        noteAttempt(m_battle, user, effect);
    }
    if (skill.kind == SkillKind::Skill && user.team == Team::Enemies) {
        // Guts have held against one strike of his, not against all that he does.
        m_battle.memory.repelledActor = nullptr;
    }
    // Guts go by the share of health that they are given for.
    const SkillCondition* const condition =
        conditionOf(skill.conditions, place, SkillConditionType::PartyHealth);
    if (!applyOne(user, effect, outcome, condition, skill.countsDamage, nullptr,
                  skill.isRepeated)) {
        return Settled::Idle;
    }
    return isAnybody ? Settled::Used : Settled::Done;
}

void SkillEngine::useInitialSkill(Actor& enemy, Outcome& outcome) {
    if (enemy.hasInitialSkill) {
        enemy.target = &enemy;
        const PlayedSkill skill = playedSkill(m_battle, enemy, SkillKind::Initial);
        use(enemy, {.kind = skill.kind, .conditions = skill.conditions, .effects = skill.effects},
            outcome);
    }
}

bool SkillEngine::applyOne(Actor& user, const SkillEffect& effect, Outcome& outcome,
                           const SkillCondition* condition, bool countsDamage, const Actor* only,
                           bool isRepeated) {
    const EffectHandler handler = handlerOf(static_cast<EffectType>(effect.type), user.team);
    if (!handler) {
        tellUnknown(effect.type);
        return false;
    }
    EffectRun run{m_battle,     user,  effect, outcome,   condition,
                  countsDamage, false, only,   isRepeated};
    m_battle.memory.lastSkillEffectType = run.type();
    const bool hasActed = handler(run);
    keepSouls(m_battle);
    return hasActed;
}

void SkillEngine::resume(Actor& user, const std::vector<SkillEffect>& effects,
                         const std::vector<int>& chosen, Outcome& outcome) {
    const Meanwhile now(m_battle.memory.skill, SkillKind::Skill);
    const Together together(m_battle);
    for (SkillEffect effect : effects) {
        // The chosen ones by their places, as any effect names its targets.
        std::vector<const Actor*> allies;
        for (const int place : chosen) {
            if (const Actor* const ally = m_battle.field.allies.at(place)) {
                allies.push_back(ally);
            }
        }
        if (!allies.empty()) {
            effect.args.set("positions", positionsOf(allies));
            // The chosen ones keep what they get when captains change places.
            effect.args.set("is_related_to_chara", "1");
            outcome.entries.push_back(cameOf(m_battle, user, effect, Came::Look::OnEach));
            apply(user, effect, outcome);
        }
    }
}

bool SkillEngine::apply(Actor& user, const SkillEffect& effect, Outcome& outcome, bool countsDamage,
                        const Actor* only) {
    if (!m_battle.memory.isInSkill()) {
        noteSlots(m_battle);
    }
    noteAttempt(m_battle, user, effect);
    return applyOne(user, effect, outcome, nullptr, countsDamage, only);
}

bool SkillEngine::canUse(const Actor& user) const {
    const CharacterAbnormalState& own = user.abnormalState;
    if (!user.hasSkill || own.skillBindTurns > 0 || own.silenceTurns > 0 || own.fainted ||
        user.isBound() || !user.isOnField()) {
        return false;
    }
    const int stage = stageOf(user.skill);
    if (user.isActionSkill) {
        return stage > 0;
    }
    return stage > 0 && wouldAct(m_battle, user, conditionsOf(user.skill, stage),
                                 changedByCaptains(m_battle, user, effectsOf(user.skill, stage)));
}

}  // namespace Quest
