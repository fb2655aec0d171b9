/*
 * Picks what an enemy does next: its behaviours are asked in order until one decides, and what
 * they say is gathered in one choice. beginActing() opens the turn, sets the place within each
 * behaviour back to the first act and settles countdown and paralysis; chooseAct() then takes the
 * act that is due and moves the behaviour on. Uses left stand in behaviorCounts, where 0 is used
 * up and a negative number has no limit, and places in turnUseCounts, both indexed like behaviors.
 * Answers to what allies do take the same path under another phase.
 */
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
    // Each way writes a list as text over the effect's own aim: attribute 3 becomes [3], types 2
    // and 5 become [2,5], and without a second type it is just [2]. Any other number leaves the
    // aim alone.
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
    // Ruled out by name, since otherwise their mere absence would pass for being gone when
    // isObliterate is set.
    constexpr std::array kUnanswered{K::Delay, K::DeadlyPoison, K::Counter,   K::Paralysis,
                                     K::Charm, K::Formidable,   K::CharmLock, K::BountyHead};
    const TeamStatus& status = battle.field.status;
    const CharacterAbnormalState& own = enemy.abnormalState;
    return std::ranges::any_of(trigger.abnormalStates, [&](int number) {
        const auto kind = static_cast<K>(number);
        // Guts and the combo barrier are read from the enemy itself, the rest from the status of
        // the field.
        const bool isThere =
            kind == K::EnemyGuts ? own.gutsTurns > 0
            : kind == K::ComboBarrier
                ? own.barrier.turns > 0
                : status.isInForce(standingFor(status, kind)) || status.isInForce(partnerOf(kind));
        // With isObliterate the test is turned round, so neither the state nor its partner may be
        // in force. One listed state that fits is enough.
        return !contains(kUnanswered, kind) && isThere != trigger.isObliterate;
    });
}

// Some answer only certain kinds of exceed skills: all of them, or the latest.
bool answersExceed(const Battle& battle, const EnemyBehavior& behaviour) {
    const ExceedEffects& exceed = battle.field.status;
    // Once a condition has set this it holds for those after it in the list, too, so their order
    // matters.
    bool isForLatest = false;
    const auto isMet = [&](const SkillEffect& condition) {
        isForLatest |= condition.args.text("is_evalute_or") == "1";
        const std::vector<int> kinds = condition.args.integers("exceedTypes");
        // With kinds 1 and 2 and only 1 triggered the condition fails; judged by the latest it
        // holds if that was 1. An empty list is content with any exceed skill.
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
    // First strikes end up here as well: they are chosen in the Turn phase, not in one of their
    // own.
    default: return phase == BehaviorTrigger::Turn;
    }
}

bool isReady(const Battle& battle, const Actor& enemy, size_t behaviour, BehaviorTrigger phase) {
    const EnemyAI& ai = enemy.enemyAI;
    return ai.behaviorCounts[behaviour] != 0 &&
           isCalled(battle, enemy, ai.behaviors[behaviour], phase);
}

// A redirect stands for one of several acts.
EnemyAct resolve(Battle& battle, const EnemyAI& ai, const EnemyAct& act) {
    if (act.behaviorType != ActKind::Redirect || act.behaviorOpts.empty()) {
        return act;
    }
    const int id = act.behaviorOpts[battle.random.below(static_cast<int>(act.behaviorOpts.size()))];
    // Looked up just once: a redirect that leads to another, or to an id that isn't found, stays a
    // redirect, and isKnown() then refuses it.
    const auto found = std::ranges::find(ai.acts, id, &EnemyAct::actId);
    return found == ai.acts.end() ? act : *found;
}

// One without limit uses nothing up, neither of its own nor of others.
void useUp(EnemyAI& ai, size_t behaviour) {
    int& left = ai.behaviorCounts[behaviour];
    if (left <= 0) {
        return;
    }
    switch (ai.behaviors[behaviour].trigger.type) {
    case BehaviorTrigger::Preemptive:
        // Once one has struck first, none of them does so again.
        for (size_t i = 0; i < ai.behaviors.size(); ++i) {
            // This clears first strikes without limit, too, but only when the one used has a limit
            // itself.
            if (ai.behaviors[i].trigger.type == BehaviorTrigger::Preemptive) {
                ai.behaviorCounts[i] = 0;
            }
        }
        break;
    case BehaviorTrigger::Death: useDeathAct(ai); break;
    default: --left;
    }
}

// In one turn all or none of its paralysis counts.
void drawParalysis(Battle& battle, CharacterAbnormalState& own) {
    // The exchange marks the draw, so further calls keep its result until takeParalysis() clears
    // the mark. Without turns of paralysis nothing is drawn.
    if (own.enemyParalyzeTurns > 0 && !std::exchange(own.paralysisDrawn, true)) {
        own.enemyParalyzeFlag = battle.random.happens(static_cast<double>(own.enemyParalyzeChance));
    }
}

bool takeParalysis(Battle& battle, CharacterAbnormalState& own) {
    drawParalysis(battle, own);
    // The flag keeps its old value between turns, so it counts only together with a draw. The mark
    // is cleared whatever was drawn, which lets the next turn draw anew.
    return std::exchange(own.paralysisDrawn, false) && own.enemyParalyzeFlag;
}

// Whether the skill would change anything; aims it. With nobody to see it it waits, also one for
// its own good.
bool isWorthIt(Battle& battle, Actor& enemy, const EnemyAct& act) {
    if (act.effects.empty() || !isAnybodyThere(battle.field)) {
        return false;
    }
    // Aims the whole skill by the type of its first effect, before wouldAct() asks what it would
    // change.
    aimSkill(battle, enemy, static_cast<EffectType>(act.effects.front().type));
    return wouldAct(battle, enemy, act.conditions, changedByCaptains(battle, enemy, act.effects));
}

void announce(EnemyChoice& choice, Announces what, const EnemyTrigger& trigger) {
    choice.announces = what;
    choice.announcement = trigger.message;
    // An empty voice keeps the one from an earlier announcement, while the message is replaced in
    // any case.
    choice.voice = trigger.voice.empty() ? choice.voice : trigger.voice;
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
    // Without an ally at that index the effects keep the aim they have. They belong to a copy of
    // the act, so the behaviour itself stays as it was for later turns.
    if (const Actor* ally = battle.field.allies.at(source)) {
        for (SkillEffect& effect : act.effects) {
            aimAt(battle.field, *ally, effect);
        }
    }
}

// Which of a behaviour's acts is due; they follow each other. Without kind it does nothing now.
struct NextAct {
    EnemyAct act;
    int place = 0;
    bool isLast = true;
};

NextAct nextAct(Battle& battle, Actor& enemy, size_t index, BehaviorTrigger phase) {
    EnemyAI& ai = enemy.enemyAI;
    const EnemyBehavior& behaviour = ai.behaviors[index];
    ai.turnUseCounts.resize(ai.behaviors.size());
    const int last = std::max(0, static_cast<int>(behaviour.acts.size()) - 1);
    // Held to the acts there are: with three acts a count of 5 gives place 2, the last. With no
    // acts the place is 0 and counts as last, and the act stays without kind.
    const int place = std::clamp(ai.turnUseCounts[index], 0, last);
    NextAct next{.place = place, .isLast = place == last};
    bool answers = false;
    if (!behaviour.acts.empty() && hold(battle, enemy, behaviour, answers)) {
        next.act = resolve(battle, ai, behaviour.acts[static_cast<size_t>(place)]);
        if (answers) {
            aimAnswer(battle, ai, phase, next.act);
        }
    }
    return next;
}

void countAct(EnemyAI& ai, size_t index, const NextAct& next) {
    // Charging uses nothing up.
    int& left = ai.behaviorCounts[index];
    // Balances the use that useUp() takes below: as the last act of an ordinary behaviour, a
    // charge turns 2 into 3 and back into 2. A count of 0 or less isn't raised.
    left += next.act.behaviorType == ActKind::Charge && left > 0;
    if (next.isLast) {
        useUp(ai, index);
    } else {
        ai.turnUseCounts[index] = next.place + 1;
    }
}

Announces announcementOf(ActKind kind, BehaviorTrigger phase) {
    return isAnswer(phase)           ? Announces::Answer
           : kind == ActKind::Charge ? Announces::Charge
           : kind == ActKind::Twice  ? Announces::SecondAttack
                                     : Announces::Nothing;
}

// False: the next behaviour has its say, too.
bool decide(Battle& battle, Actor& enemy, size_t index, BehaviorTrigger phase,
            EnemyChoice& choice) {
    EnemyAI& ai = enemy.enemyAI;
    const EnemyBehavior& behaviour = ai.behaviors[index];
    const bool strikesFirst = behaviour.trigger.type == BehaviorTrigger::Preemptive;
    if (strikesFirst) {
        announce(choice, Announces::FirstStrike, behaviour.trigger);
        choice.announcer = static_cast<int>(index);
    }
    NextAct next = nextAct(battle, enemy, index, phase);
    choice.isFirstAct = next.place == 0;
    const ActKind kind = next.act.behaviorType;
    if (isNothing(kind)) {
        // It has said that it strikes first, whatever comes of it, and doesn't say so again. Others
        // may still do so unless this was all that it had to do.
        if (strikesFirst) {
            if (next.isLast) {
                useUp(ai, index);
            }
            ai.behaviorCounts[index] = 0;
            choice.endsTurn = next.isLast && behaviour.actFinish;
        }
        return false;
    }
    if (kind == ActKind::Charge && ai.isCharging && next.place == 0 && !isAnswer(phase)) {
        // What it has charged goes into its attack. That counts, and so does the charging where
        // nothing follows it.
        if (next.isLast) {
            // Where an ordinary behaviour does nothing but charge, a count of 2 goes to 1 here and
            // to 0 below. With acts after the charge only the lower step applies, and neither goes
            // under 0.
            useUp(ai, index);
        }
        int& left = ai.behaviorCounts[index];
        left -= left > 0;
        // A second attack promised by an earlier behaviour is kept; otherwise the choice is
        // emptied, announcements included.
        if (!choice.isForSecondAttack) {
            choice = {};
        }
        choice.endsTurn = false;
        return true;
    }
    if (const Announces what = announcementOf(kind, phase); what != Announces::Nothing) {
        announce(choice, what, behaviour.trigger);
    }
    const bool isPossible =
        isKnown(kind, phase) && (kind != ActKind::Skill || isWorthIt(battle, enemy, next.act));
    // First strikes and death acts go on even if impossible: they are counted as used, though no
    // act is put into the choice.
    if (!isPossible && !strikesFirst && phase != BehaviorTrigger::Death) {
        // It gives up, and keeps the behaviour for another time.
        return true;
    }
    if (kind == ActKind::Charge) {
        ai.isCharging = true;
        ai.chargeCoefficient = next.act.coefficient;
    }
    countAct(ai, index, next);
    // Unless it does something else as well, a second attack is all there is to tell.
    const bool isTwice = kind == ActKind::Twice;
    // Returning false at the end lets the next behaviour add an act of its own, and the flag, once
    // set, stays for it.
    choice.isForSecondAttack |= isTwice;
    choice.isLast = next.isLast || choice.isForSecondAttack;
    choice.endsTurn = next.isLast && behaviour.actFinish && !isTwice;
    if (isPossible) {
        choice.act = std::move(next.act);
        choice.behavior = static_cast<int>(index);
        choice.place = next.place;
    }
    return !isTwice;
}

}  // namespace

void drawEnemiesParalysis(Battle& battle) {
    battle.field.enemies.each([&battle](Actor& enemy) {
        if (enemy.isStanding()) {
            // beginActing() later takes this same result instead of drawing again.
            drawParalysis(battle, enemy.abnormalState);
        }
    });
}

bool beginActing(Battle& battle, Actor& enemy, Outcome& outcome) {
    EnemyAI& ai = enemy.enemyAI;
    CharacterAbnormalState& own = enemy.abnormalState;
    ai.turnUseCounts.assign(ai.behaviors.size(), 0);
    ai.afterActPending = false;
    // Taken even if it won't matter this turn, so that no old draw is left for the next one.
    const bool isParalysed = takeParalysis(battle, own);
    const bool isCharmed = own.amoramTurns > 0;
    // With 1 left the countdown reaches 0 and the enemy may act in this same turn; paralysed, it
    // stays at 1 and is shown as held. Charm stops the countdown without that cue. At 0 paralysis
    // no longer holds it back here.
    if (ai.attackTurns > 0 && !isCharmed) {
        if (isParalysed) {
            outcome.entries.push_back(Cue{CueKind::EnemyHeld, &enemy});
        } else {
            --ai.attackTurns;
        }
    }
    // The exchange stands first, so stayByRestore is cleared even if something else holds the
    // enemy, and it costs one turn only.
    const bool acts = !std::exchange(ai.stayByRestore, false) && ai.attackTurns == 0 &&
                      (!isCharmed || own.preemptiveFlag);
    if (acts) {
        forgetDelayed(battle, enemy, outcome, true);
    }
    return acts;
}

EnemyChoice chooseAct(Battle& battle, Actor& enemy, BehaviorTrigger phase) {
    EnemyChoice choice;
    bool isDecided = false;
    // Behaviours that return false may have left an announcement, an act or a second attack in the
    // choice, on which the next one builds. One that gives up counts as deciding, so nothing after
    // it is asked.
    for (size_t i = 0; i < enemy.enemyAI.behaviors.size() && !isDecided; ++i) {
        isDecided = isReady(battle, enemy, i, phase) && decide(battle, enemy, i, phase, choice);
    }
    return choice;
}

void useDeathAct(EnemyAI& ai) {
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        int& left = ai.behaviorCounts[i];
        // All death behaviours pay at once: counts of 1, 2 and -1 become 0, 1 and -1.
        left -= left > 0 && ai.behaviors[i].trigger.type == BehaviorTrigger::Death;
    }
}

bool hasBehaviour(const Battle& battle, const Actor& enemy, BehaviorTrigger trigger) {
    for (size_t i = 0; i < enemy.enemyAI.behaviors.size(); ++i) {
        // Asks for uses and trigger alone; chooseAct() may still come back without an act if the
        // behaviour's conditions don't hold.
        if (isReady(battle, enemy, i, trigger)) {
            return true;
        }
    }
    return false;
}

bool hasUnused(const EnemyAI& ai, BehaviorTrigger type) {
    for (size_t i = 0; i < ai.behaviors.size(); ++i) {
        // Compares the trigger itself, as isCalled() matches nothing to the phase Preemptive and
        // would give false for it.
        if (ai.behaviorCounts[i] != 0 && ai.behaviors[i].trigger.type == type) {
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
