#include "battle/rules/EnemyChoices.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/Counters.h"
#include "battle/rules/EnemyConditions.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// How an answer is aimed at the ally who has struck.
enum Aim { AT_POSITION = 1, AT_ATTRIBUTE, AT_TYPES, AT_NEIGHBOURS, AT_BOTH };

std::string positionOf(const Actor& actor) {
    return std::to_string(actor.transform.column) + "," + std::to_string(actor.transform.row);
}

std::string neighboursOf(const BattleField& field, const Actor& actor) {
    std::string positions;
    field.allies.each([&](const Actor& other) {
        const int distance = std::abs(other.transform.column - actor.transform.column) +
                             std::abs(other.transform.row - actor.transform.row);
        if (distance == 1 && !other.isBlownAway()) {
            positions += (positions.empty() ? "" : ",") + positionOf(other);
        }
    });
    return positions;
}

void aimAt(const BattleField& field, const Actor& ally, SkillEffect& effect) {
    const auto number = [](auto code) { return std::to_string(static_cast<int>(code)); };
    const std::string neighbours = neighboursOf(field, ally);
    switch (effect.args.integer("revenge_type")) {
    case AT_POSITION: effect.args.set("positions", "[" + positionOf(ally) + "]"); break;
    case AT_ATTRIBUTE:
        effect.args.set("trademarks", "[" + number(ally.attributeInForce()) + "]");
        break;
    case AT_TYPES: {
        const CharacterType second = subTypeInForce(field, ally);
        effect.args.set("character_types",
                        "[" + number(typeInForce(field, ally)) +
                            (second == CharacterType::None ? "" : "," + number(second)) + "]");
        break;
    }
    case AT_NEIGHBOURS: effect.args.set("positions", "[" + neighbours + "]"); break;
    case AT_BOTH:
        effect.args.set("positions", "[" + positionOf(ally) +
                                         (neighbours.empty() ? "" : "," + neighbours) + "]");
        break;
    default: break;
    }
}

bool answersSkill(const Battle& battle, const EnemyTrigger& trigger) {
    return std::ranges::any_of(battle.memory.currentSkillEffects, [&](const SkillEffect& effect) {
        return std::ranges::find(trigger.triggerSkillTypes, effect.type) !=
               trigger.triggerSkillTypes.end();
    });
}

bool answersState(const Battle& battle, const EnemyTrigger& trigger) {
    const std::vector<StateKind>& changed =
        trigger.isObliterate ? battle.memory.endedStates : battle.memory.begunStates;
    return std::ranges::any_of(trigger.abnormalStates, [&changed](int state) {
        return std::ranges::find(changed, static_cast<StateKind>(state)) != changed.end();
    });
}

bool isCalled(const Battle& battle, const EnemyTrigger& trigger, BehaviorTrigger phase) {
    switch (trigger.type) {
    case BehaviorTrigger::Reaction: return phase == BehaviorTrigger::Reaction;
    case BehaviorTrigger::OnExceed: return phase == BehaviorTrigger::OnExceed;
    case BehaviorTrigger::OnSkill:
        return phase == BehaviorTrigger::OnSkill && answersSkill(battle, trigger);
    case BehaviorTrigger::OnState:
        return phase == BehaviorTrigger::OnState && answersState(battle, trigger);
    case BehaviorTrigger::Death: return phase == BehaviorTrigger::Death;
    default: return phase == BehaviorTrigger::Turn;
    }
}

// An entry for each behaviour, whatever a save has brought.
int& entryOf(std::vector<int>& counts, size_t behaviour, int otherwise) {
    while (counts.size() <= behaviour) {
        counts.push_back(otherwise);
    }
    return counts[behaviour];
}

int usesLeft(const EnemyAI& ai, size_t behaviour) {
    return behaviour < ai.behaviorCounts.size() ? ai.behaviorCounts[behaviour]
                                                : ai.behaviors[behaviour].count;
}

bool hasUnused(const EnemyAI& ai, BehaviorTrigger type) {
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        if (usesLeft(ai, i) != 0 && ai.behaviors[i].trigger.type == type) {
            return true;
        }
    }
    return false;
}

// A redirect stands for one of several acts.
EnemyAct resolve(Battle& battle, const EnemyAI& ai, const EnemyAct& act) {
    if (act.behaviorType != ActKind::Redirect || act.behaviorOpts.empty()) {
        return act;
    }
    const int id = act.behaviorOpts[battle.random.below(static_cast<int>(act.behaviorOpts.size()))];
    const auto found = std::ranges::find(ai.acts, id, &EnemyAct::actId);
    return found == ai.acts.end() ? EnemyAct() : *found;
}

// Once one has struck first, none of them does so again.
void useUp(EnemyAI& ai, size_t index) {
    const BehaviorTrigger type = ai.behaviors[index].trigger.type;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        int& left = entryOf(ai.behaviorCounts, i, ai.behaviors[i].count);
        if (type == BehaviorTrigger::Preemptive && ai.behaviors[i].trigger.type == type) {
            left = 0;
        } else if (i == index && left > 0) {
            --left;
        }
    }
}

// In one turn all or none of its paralysis counts.
bool isParalysed(Battle& battle, CharacterAbnormalState& own) {
    if (own.enemyParalyzeTurns <= 0) {
        return false;
    }
    return std::exchange(own.paralysisDrawn, false)
               ? own.enemyParalyzeFlag
               : battle.random.happens(static_cast<double>(own.enemyParalyzeChance));
}

}  // namespace

bool beginActing(Battle& battle, Actor& enemy, Outcome& outcome) {
    EnemyAI& ai = enemy.enemyAI;
    CharacterAbnormalState& own = enemy.abnormalState;
    ai.turnUseCounts.assign(ai.behaviors.size(), 0);
    ai.afterActPending = false;
    const bool isCharmed = own.amoramTurns > 0 && !std::exchange(own.preemptiveFlag, false);
    if (isCharmed) {
        if (own.amoramLockedTurns <= 0) {
            relieve(battle, enemy, Counter::Charm, 1, outcome);
        }
    } else if (ai.attackTurns > 0 && isParalysed(battle, own)) {
        outcome.entries.emplace_back(Cue{CueKind::Paralysed, &enemy});
    } else if (ai.attackTurns > 0) {
        --ai.attackTurns;
    }
    return !std::exchange(ai.stayByRestore, false) && !isCharmed && ai.attackTurns == 0;
}

EnemyChoice chooseAct(Battle& battle, Actor& enemy, BehaviorTrigger trigger) {
    EnemyAI& ai = enemy.enemyAI;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        // The choice may change the enemy.
        const EnemyBehavior behaviour = ai.behaviors[i];
        const bool isFirst = behaviour.trigger.type == BehaviorTrigger::Preemptive;
        bool answers = false;
        if (usesLeft(ai, i) == 0 || !isCalled(battle, behaviour.trigger, trigger)) {
            continue;
        }
        if (behaviour.acts.empty() || !hold(battle, enemy, behaviour, answers)) {
            // It strikes first all the same, by its attack alone.
            if (isFirst) {
                useUp(ai, i);
                return {{}, behaviour.trigger.message, behaviour.trigger.voice};
            }
            continue;
        }
        int& played = entryOf(ai.turnUseCounts, i, 0);
        const size_t place = std::clamp<size_t>(played, 0, behaviour.acts.size() - 1);
        EnemyChoice choice{resolve(battle, ai, behaviour.acts[place])};
        choice.isLast = place + 1 == behaviour.acts.size();
        choice.endsTurn = choice.isLast && behaviour.actFinish;
        if (place == 0) {
            choice.announcement = behaviour.trigger.message;
            choice.voice = behaviour.trigger.voice;
        }
        const bool charges = choice.act.behaviorType == ActKind::Charge && !ai.isCharging;
        if (choice.isLast) {
            // Charging counts when the charge is used.
            if (!charges) {
                useUp(ai, i);
            }
        } else {
            ++played;
        }
        const int source = trigger == BehaviorTrigger::Turn || trigger == BehaviorTrigger::Death
                               ? ai.defeaterIndex
                               : ai.breakingSourceIndex;
        if (const Actor* ally = answers ? battle.field.allies.at(source) : nullptr) {
            for (SkillEffect& effect : choice.act.effects) {
                aimAt(battle.field, *ally, effect);
            }
        }
        return choice;
    }
    return {};
}

bool hasBehaviour(const Battle& battle, const Actor& enemy, BehaviorTrigger trigger) {
    const EnemyAI& ai = enemy.enemyAI;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        if (usesLeft(ai, i) != 0 && isCalled(battle, ai.behaviors[i].trigger, trigger)) {
            return true;
        }
    }
    return false;
}

bool strikesFirst(const Actor& enemy) {
    return hasUnused(enemy.enemyAI, BehaviorTrigger::Preemptive);
}

bool hasDeathAct(const Actor& enemy) {
    return hasUnused(enemy.enemyAI, BehaviorTrigger::Death);
}

}  // namespace Quest
