#include "battle/rules/EnemyChoices.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/EffectChanges.h"
#include "battle/rules/EnemyConditions.h"
#include "battle/rules/EnemyTargets.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/Reach.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

// How an answer is aimed at the ally who has struck.
enum Aim { AT_POSITION = 1, AT_ATTRIBUTE, AT_TYPES, AT_NEIGHBOURS, AT_BOTH };

// The ally's neighbours, after himself where he is meant, too.
std::string positionsAround(const BattleField& field, const Actor& ally, bool isMeant) {
    std::vector<const Actor*> actors;
    if (isMeant) {
        actors.push_back(&ally);
    }
    field.allies.each([&](const Actor& other) {
        if (areNeighbours(ally, other) && !other.isBlownAway()) {
            actors.push_back(&other);
        }
    });
    return positionsOf(actors);
}

void aimAt(const BattleField& field, const Actor& ally, SkillEffect& effect) {
    const auto number = [](auto code) { return std::to_string(static_cast<int>(code)); };
    switch (effect.args.integer("revenge_type")) {
    case AT_POSITION: effect.args.set("positions", positionsOf({&ally})); break;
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
    case AT_NEIGHBOURS: effect.args.set("positions", positionsAround(field, ally, false)); break;
    case AT_BOTH: effect.args.set("positions", positionsAround(field, ally, true)); break;
    default: break;
    }
}

bool answersSkill(const Battle& battle, const EnemyTrigger& trigger) {
    return std::ranges::any_of(battle.memory.answeredEffects, [&](const SkillEffect& effect) {
        return contains(trigger.triggerSkillTypes, effect.type);
    });
}

// Some states are named along with another that stands for them, too.
StateKind partnerOf(StateKind kind) {
    switch (kind) {
    case StateKind::DamageCut: return StateKind::CountedDamageCut;
    case StateKind::AilmentDamageUp: return StateKind::DoubleDamageUp;
    case StateKind::Burn: return StateKind::SuperBurn;
    default: return kind;
    }
}

// Each answer to a skill asks whether the states are there or gone now, whoever has changed them.
bool answersState(const Battle& battle, const Actor& enemy, const EnemyTrigger& trigger) {
    using K = StateKind;
    constexpr std::array kUnanswered{K::Delay, K::DeadlyPoison, K::Counter,   K::Paralysis,
                                     K::Charm, K::Formidable,   K::CharmLock, K::BountyHead};
    const TeamStatus& status = battle.field.status;
    const CharacterAbnormalState& own = enemy.abnormalState;
    return std::ranges::any_of(trigger.abnormalStates, [&](int number) {
        const auto kind = static_cast<K>(number);
        const bool isThere =
            kind == K::EnemyGuts ? own.gutsTurns > 0
            : kind == K::ComboBarrier
                ? own.barrier.turns > 0
                : status.isInForce(standingFor(status, kind)) || status.isInForce(partnerOf(kind));
        return !contains(kUnanswered, kind) && isThere != trigger.isObliterate;
    });
}

// Some answer only certain kinds of exceed skills: all of them, or the latest.
bool answersExceed(const Battle& battle, const EnemyBehavior& behaviour) {
    const ExceedEffects& exceed = battle.field.status;
    bool isForLatest = false;
    const auto isMet = [&](const SkillEffect& condition) {
        isForLatest |= condition.args.text("is_evalute_or") == "1";
        const std::vector<int> kinds = condition.args.integers("exceedTypes");
        return kinds.empty() ||
               (isForLatest ? contains(kinds, exceed.lastTriggeredExceedType)
                            : std::ranges::all_of(kinds, [&exceed](int kind) {
                                  return contains(exceed.triggeredExceedTypes, kind);
                              }));
    };
    return behaviour.conditions.empty() || std::ranges::any_of(behaviour.conditions, isMet);
}

bool isCalled(const Battle& battle, const Actor& enemy, const EnemyBehavior& behaviour,
              BehaviorTrigger phase) {
    const EnemyTrigger& trigger = behaviour.trigger;
    switch (trigger.type) {
    case BehaviorTrigger::Reaction: return phase == BehaviorTrigger::Reaction;
    case BehaviorTrigger::OnExceed:
        return phase == BehaviorTrigger::OnExceed && answersExceed(battle, behaviour);
    case BehaviorTrigger::OnSkill:
        return phase == BehaviorTrigger::OnSkill && answersSkill(battle, trigger);
    case BehaviorTrigger::OnState:
        // Skills bring states, too.
        return (phase == BehaviorTrigger::OnState || phase == BehaviorTrigger::OnSkill ||
                phase == BehaviorTrigger::OnExceed) &&
               answersState(battle, enemy, trigger);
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

// A redirect stands for one of several acts.
EnemyAct resolve(Battle& battle, const EnemyAI& ai, const EnemyAct& act) {
    if (act.behaviorType != ActKind::Redirect || act.behaviorOpts.empty()) {
        return act;
    }
    const int id = act.behaviorOpts[battle.random.below(static_cast<int>(act.behaviorOpts.size()))];
    const auto found = std::ranges::find(ai.acts, id, &EnemyAct::actId);
    return found == ai.acts.end() ? act : *found;
}

// Once one has struck first, none of them does so again; what it does as it dies counts for all
// that it could do then.
void useUp(EnemyAI& ai, size_t index) {
    const BehaviorTrigger type = ai.behaviors[index].trigger.type;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        int& left = entryOf(ai.behaviorCounts, i, ai.behaviors[i].count);
        const bool isAlike = ai.behaviors[i].trigger.type == type;
        if (type == BehaviorTrigger::Preemptive && isAlike) {
            left = 0;
        } else if (left > 0 && (i == index || (type == BehaviorTrigger::Death && isAlike))) {
            --left;
        }
    }
}

// In one turn all or none of its paralysis counts.
void drawParalysis(Battle& battle, CharacterAbnormalState& own) {
    if (own.enemyParalyzeTurns > 0 && !std::exchange(own.paralysisDrawn, true)) {
        own.enemyParalyzeFlag = battle.random.happens(static_cast<double>(own.enemyParalyzeChance));
    }
}

bool isParalysed(Battle& battle, CharacterAbnormalState& own) {
    drawParalysis(battle, own);
    return std::exchange(own.paralysisDrawn, false) && own.enemyParalyzeFlag;
}

// Whether the skill would change anything; aims it.
bool isWorthIt(Battle& battle, Actor& enemy, const EnemyAct& act) {
    if (act.effects.empty()) {
        return false;
    }
    aimSkill(battle, enemy, static_cast<EffectType>(act.effects.front().type));
    return wouldAct(battle, enemy, act.conditions, changedByCaptains(battle, enemy, act.effects));
}

void announce(EnemyChoice& choice, Announces what, const EnemyTrigger& trigger) {
    choice.announces = what;
    choice.announcement = trigger.message;
    choice.voice = trigger.voice.empty() ? choice.voice : trigger.voice;
}

void choose(EnemyChoice& choice, EnemyAct act, size_t behaviour, size_t place) {
    choice.act = std::move(act);
    choice.behavior = static_cast<int>(behaviour);
    choice.place = static_cast<int>(place);
}

bool isAnswer(BehaviorTrigger trigger) {
    return trigger != BehaviorTrigger::Turn && trigger != BehaviorTrigger::Death;
}

// Such an act does nothing: the enemy's next behaviour may have more to say.
bool isNothing(ActKind kind) {
    return kind == ActKind::None || kind == static_cast<ActKind>(-1);
}

// Whether an enemy can do it in such a phase.
bool isKnown(ActKind kind, BehaviorTrigger phase) {
    switch (kind) {
    case ActKind::Speech:
    case ActKind::Skill: return true;
    case ActKind::RunAway: return !isAnswer(phase) || phase == BehaviorTrigger::Reaction;
    case ActKind::Twice:
    case ActKind::Charge:
    case ActKind::Motion:
    case ActKind::Talk: return !isAnswer(phase);
    default: return false;
    }
}

void aimAnswer(const Battle& battle, const EnemyAI& ai, BehaviorTrigger phase, EnemyAct& act) {
    const bool isToSkill = isAnswer(phase) && phase != BehaviorTrigger::Reaction;
    const int source = isToSkill ? ai.breakingSourceIndex : ai.defeaterIndex;
    if (const Actor* ally = battle.field.allies.at(source)) {
        for (SkillEffect& effect : act.effects) {
            aimAt(battle.field, *ally, effect);
        }
    }
}

}  // namespace

void drawEnemiesParalysis(Battle& battle) {
    battle.field.enemies.each([&battle](Actor& enemy) {
        if (enemy.isStanding()) {
            drawParalysis(battle, enemy.abnormalState);
        }
    });
}

bool beginActing(Battle& battle, Actor& enemy, Outcome& outcome) {
    EnemyAI& ai = enemy.enemyAI;
    CharacterAbnormalState& own = enemy.abnormalState;
    ai.turnUseCounts.assign(ai.behaviors.size(), 0);
    ai.afterActPending = false;
    const bool isParalysed = Quest::isParalysed(battle, own);
    const bool isCharmed = own.amoramTurns > 0;
    if (ai.attackTurns > 0 && !isCharmed) {
        if (isParalysed) {
            outcome.entries.push_back(Cue{CueKind::EnemyHeld, &enemy});
        } else {
            --ai.attackTurns;
        }
    }
    const bool acts = !std::exchange(ai.stayByRestore, false) && ai.attackTurns == 0 &&
                      (!isCharmed || own.preemptiveFlag);
    if (acts) {
        forgetDelayed(battle, enemy, outcome, true);
    }
    return acts;
}

EnemyChoice chooseAct(Battle& battle, Actor& enemy, BehaviorTrigger phase) {
    EnemyAI& ai = enemy.enemyAI;
    EnemyChoice choice;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        // A copy, since the choice may change the enemy.
        const EnemyBehavior behaviour = ai.behaviors[i];
        const bool strikesFirst = behaviour.trigger.type == BehaviorTrigger::Preemptive;
        if (usesLeft(ai, i) == 0 || !isCalled(battle, enemy, behaviour, phase)) {
            continue;
        }
        if (strikesFirst) {
            announce(choice, Announces::FirstStrike, behaviour.trigger);
            choice.announcer = static_cast<int>(i);
        }
        bool answers = false;
        if (behaviour.acts.empty() || !hold(battle, enemy, behaviour, answers)) {
            // It has said that it strikes first, whatever comes of it.
            if (strikesFirst) {
                useUp(ai, i);
                choice.endsTurn = behaviour.actFinish;
            }
            continue;
        }
        int& played = entryOf(ai.turnUseCounts, i, 0);
        const size_t place = std::clamp<size_t>(played, 0, behaviour.acts.size() - 1);
        EnemyAct act = resolve(battle, ai, behaviour.acts[place]);
        const bool isLast = place + 1 == behaviour.acts.size();
        if (isNothing(act.behaviorType)) {
            if (strikesFirst && isLast) {
                useUp(ai, i);
                choice.endsTurn = behaviour.actFinish;
            }
            continue;
        }
        if (isAnswer(phase)) {
            announce(choice, Announces::Answer, behaviour.trigger);
        }
        if (act.behaviorType == ActKind::Charge && ai.isCharging && place == 0 &&
            !isAnswer(phase)) {
            // What it has charged goes into its attack. That counts, and so does the charging where
            // nothing follows it.
            for (int times = 0; times < (isLast ? 2 : 1); ++times) {
                useUp(ai, i);
            }
            return choice.isForSecondAttack ? choice : EnemyChoice();
        }
        if (answers) {
            aimAnswer(battle, ai, phase, act);
        }
        const bool isPossible =
            isKnown(act.behaviorType, phase) &&
            (act.behaviorType != ActKind::Skill || isWorthIt(battle, enemy, act));
        if (!isPossible && !strikesFirst && phase != BehaviorTrigger::Death) {
            // It gives up, and keeps the behaviour for another time.
            return choice;
        }
        choice.isFirstAct = place == 0;
        choice.isLast = isLast || choice.isForSecondAttack;
        choice.endsTurn = isLast && behaviour.actFinish;
        if (act.behaviorType == ActKind::Charge) {
            announce(choice, Announces::Charge, behaviour.trigger);
            ai.isCharging = true;
            ai.chargeCoefficient = act.coefficient;
            // Charging uses nothing up as long as something follows it.
            int& left = entryOf(ai.behaviorCounts, i, behaviour.count);
            left += left > 0 && !isLast;
        }
        if (!isLast) {
            ++played;
        } else if (act.behaviorType != ActKind::Charge || strikesFirst) {
            useUp(ai, i);
        }
        if (act.behaviorType == ActKind::Twice) {
            announce(choice, Announces::SecondAttack, behaviour.trigger);
            choice.isForSecondAttack = true;
            // Unless it does something else as well, that is all there is to tell.
            choose(choice, std::move(act), i, place);
            choice.isLast = true;
            choice.endsTurn = false;
            continue;
        }
        if (isPossible) {
            choose(choice, std::move(act), i, place);
        }
        return choice;
    }
    return choice;
}

bool hasBehaviour(const Battle& battle, const Actor& enemy, BehaviorTrigger trigger) {
    const EnemyAI& ai = enemy.enemyAI;
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        if (usesLeft(ai, i) != 0 && isCalled(battle, enemy, ai.behaviors[i], trigger)) {
            return true;
        }
    }
    return false;
}

bool hasUnused(const EnemyAI& ai, BehaviorTrigger type) {
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        if (usesLeft(ai, i) != 0 && ai.behaviors[i].trigger.type == type) {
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
