#include "battle/skills/SkillEngine.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <set>

#include "battle/actors/Battle.h"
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

// What is for the others waits for whoever is picked.
bool findsAnybodyToPick(const Battle& battle, Actor& user, const SkillEffect& effect) {
    return effect.args.has("unselect") || battle.field.allies.find([&](const Actor& ally) {
        return mayBeChosen(battle, user, effect, ally);
    });
}

// Effects come as they are listed, but for the exchange of captains. It comes when it is seen: at
// first, or after all when the skill begins with blows or another form.
std::vector<size_t> orderOf(const Battle& battle, const Actor& user, const SkillUse& skill,
                            const std::vector<SkillEffect>& effects,
                            const ConditionMoment& moment) {
    std::vector<size_t> order(effects.size());
    std::iota(order.begin(), order.end(), 0);
    const auto isExchange = [&effects](size_t place) {
        return effects[place].is(EffectType::ExchangeCaptain);
    };
    if (std::ranges::none_of(order, isExchange)) {
        return order;
    }
    const bool isLast = std::ranges::any_of(order, [&](size_t place) {
        const EffectInfo& info = infoOf(static_cast<EffectType>(effects[place].type));
        // A barrage may have felled those whom its condition counts.
        return info.order < infoOf(EffectType::ExchangeCaptain).order &&
               ((skill.hasStruckBefore && isBarrage(info.type)) ||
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
int turnsOfForm(Battle& battle, Actor& user, std::span<const SkillCondition> conditions,
                std::span<const SkillEffect> effects, const ConditionMoment& moment) {
    bool endsStates = false;
    std::optional<int> most;
    for (size_t i = 0; i < effects.size(); ++i) {
        const SkillEffect& effect = effects[i];
        const auto type = static_cast<EffectType>(effect.type);
        if (!effectActs(battle, conditions, i, &user, moment)) {
            continue;
        }
        endsStates |= type == EffectType::CancelEnemyStates &&
                      effect.args.integer("target_team") != static_cast<int>(Team::Enemies);
        const bool isStrength = type == EffectType::AttackUp || type == EffectType::SlotFactorUp;
        if (isStrength && findsTarget(battle, user, effect) &&
            (endsStates || canSetState(battle, user, effect, user))) {
            const StateKind state = stateOf(battle, user, effect);
            const int turns = turnsLengthened(battle, state) - turnsPressedOff(battle, state);
            most = std::max(most.value_or(turns), turns);
        }
    }
    return most.value_or(0);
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

// Exceed skills wait for what enemies do to the party, also if it is resisted.
void noteAttempt(Battle& battle, const Actor& user, const SkillEffect& effect) {
    const StateKind state =
        user.team == Team::Enemies ? stateOf(battle, user, effect) : StateKind::None;
    if (state != StateKind::None) {
        battle.memory.enemyAbnormalTypesForExceedCondition.push_back(state);
    }
}

}  // namespace

void SkillEngine::use(Actor& user, const SkillUse& skill, Outcome& outcome) {
    // Whoever it calls may begin with a skill of his own, which is part of it.
    const bool isFirst = skill.hit == 0 && !m_battle.memory.isInSkill();
    const Meanwhile now(m_battle.memory.skill, skill.kind);
    const Together together(m_battle, true);
    SkillTrace& trace = m_battle.memory.latestSkill;
    // Supporters answer what such a skill has brought.
    const bool isOfEnemy = skill.kind == SkillKind::Skill && user.team == Team::Enemies;
    m_battle.field.status.maxHpAtSkillStart = m_battle.field.status.totalMaxHp;
    if (isFirst) {
        trace = {};
        noteSlots(m_battle);
        if (isOfEnemy) {
            m_battle.memory.appliedEnemyEffects.clear();
        }
    }
    m_battle.memory.enhanceAppendSkills.clear();
    const Meanwhile counted(m_battle.memory.stateCountsBeforeSkill,
                            countStates(m_battle.field.status));
    const ConditionMoment moment{.isInSkill = user.team == Team::Allies,
                                 .movieCombo = skill.movieCombo};
    std::vector<SkillEffect> effects(skill.effects.begin(), skill.effects.end());
    if (skill.kind == SkillKind::Skill && !skill.isChanged) {
        effects = changedByCaptains(m_battle, user, std::move(effects), &outcome);
    }
    for (const size_t i : orderOf(m_battle, user, skill, effects, moment)) {
        SkillEffect& effect = effects[i];
        if (i != skill.only.value_or(i) ||
            !effectActs(m_battle, skill.conditions, i, &user, moment)) {
            continue;
        }
        if (effect.is(EffectType::Transform) && user.team == Team::Allies) {
            const int turns = static_cast<int>(effect.args.number("turn"));
            const int more = turnsOfForm(m_battle, user, skill.conditions, effects, moment);
            if (turns >= 0 && more != 0) {
                effect.args.set("turn", std::to_string(std::max(1, turns + more)));
            }
        }
        // Uses of skills that share them are counted once for each.
        const bool countsUse =
            skill.kind == SkillKind::Skill && user.team == Team::Allies && !skill.only;
        if (skill.hasDoneBarrages && isBarrage(static_cast<EffectType>(effect.type))) {
            trace.effects.push_back(effect);
            trace.actedEffects.push_back(effect);
            if (countsUse) {
                countUseByGroup(m_battle, user, skill.conditions, i);
            }
            continue;
        }
        const bool isWorthIt = findsTarget(m_battle, user, effect);
        if (user.team == Team::Allies && asksPlayer(effect)) {
            if (findsAnybodyToPick(m_battle, user, effect)) {
                outcome.entries.push_back(Choice{ChoiceKind::Members, &user, {effect}});
                trace.effects.push_back(effect);
                trace.actedEffects.push_back(effect);
            }
            continue;
        }
        if (needsTarget(skill.kind) && !isWorthIt) {
            continue;
        }
        if (isWorthIt) {
            noteAttempt(m_battle, user, effect);
        }
        if (isOfEnemy) {
            // Guts have held against one strike of his, not against all that he does.
            m_battle.memory.repelledActor = nullptr;
        }
        const SkillCondition* const condition =
            i < skill.conditions.size() ? &skill.conditions[i] : nullptr;
        const bool hasActed =
            applyOne(user, effect, outcome, condition, skill.hit, skill.countsDamage);
        if (isFirst && hasActed) {
            trace.actedEffects.push_back(effect);
        }
        if (!isWorthIt || !hasActed) {
            continue;
        }
        if (isOfEnemy) {
            m_battle.memory.appliedEnemyEffects.push_back(static_cast<EffectType>(effect.type));
        }
        if (isFirst && !effect.args.has("is_replace_effect")) {
            trace.effects.push_back(effect);
        }
        if (countsUse) {
            countUseByGroup(m_battle, user, skill.conditions, i);
        }
    }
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
                           const SkillCondition* condition, int hit, bool countsDamage,
                           const Actor* only) {
    const EffectHandler handler = handlerOf(static_cast<EffectType>(effect.type), user.team);
    if (!handler) {
        tellUnknown(effect.type);
        return false;
    }
    EffectRun run{m_battle, user, effect, outcome, condition, countsDamage, hit, false, only};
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
            // They keep it when captains change places.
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
    return applyOne(user, effect, outcome, nullptr, 0, countsDamage, only);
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
