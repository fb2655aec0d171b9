/*
 * Runs what enemies do: acts and attacks in their own turn through tick, and answers to the
 * party's skills through callFor and answer. Both ways use act to choose and present to split the
 * choice into steps in m_due; goOn runs one step per call, and only when isWaiting finds nothing
 * in the way. An enemy's actState tells whether it may still choose, and beginTurn and beginPhase
 * open that again. The events heard here end an attack, a turn or a wave, and after the last two,
 * or a revival, the next tick begins a turn anew.
 */
#include "battle/flow/QuestEnemyAI.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/EnemyMarks.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/presentations/TalkPanel.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/EnemyTargets.h"
#include "battle/rules/Tiredness.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "sound/SoundManager.h"
#include "text/quest.h"

namespace Quest {
namespace {

// How far an enemy is with what it does of its own accord.
constexpr int CHOOSES = EnemyAI::CHOOSES;
// An enemy in this state chooses nothing more until beginTurn or beginPhase sets it back to
// CHOOSES.
constexpr int HAS_ACTED = EnemyAI::HAS_ACTED;

// Turns after which an enemy attacks never count further than this.
constexpr int kMostTurns = 99;

// Those who have fallen, are bound or have acted count as still whatever their motion shows;
// otherwise isWaiting would hold up the others for them.
bool standsStill(const Actor& enemy) {
    return !enemy.isStanding() || enemy.status.actedThisTurn || enemy.isBound() ||
           enemy.motion == Motion::Wait || enemy.motion == Motion::Tired;
}

// An enemy with an attack ordered may still be in its Wait motion, which standsStill takes for
// rest. That is why isWaiting asks for this as well.
bool isAboutToAttack(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Requested;
}

bool mayAttack(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Idle && !enemy.status.actedThisTurn;
}

// actedThisTurn isn't asked here, since the first attack has set it already.
bool attacksAgain(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Idle && enemy.enemyAI.afterActPending;
}

bool mayAct(const Actor& enemy) {
    return enemy.enemyAI.actState == CHOOSES && enemy.isLeft();
}

bool isDying(const Actor& enemy) {
    return enemy.status.actionState == ActionState::DyingActs;
}

// An announcement of the act's own goes before the standard texts; without either the result is
// empty, and present announces nothing.
std::string textOf(const EnemyChoice& choice) {
    if (!choice.announcement.empty()) {
        return choice.announcement;
    }
    switch (choice.announces) {
    case Announces::FirstStrike: return rzresource::quest::PREEMPTIVE_ATTACK.get();
    case Announces::SecondAttack: return rzresource::quest::ATTACK_TWICE.get();
    case Announces::Charge: return rzresource::quest::CHARGE.get();
    default: return {};
    }
}

}  // namespace

// m_run.events must exist before this object is made.
QuestEnemyAI::QuestEnemyAI(BattleRun& run) : m_run(run) {
    m_run.events->addListener<FinishAttack>(this);
    m_run.events->addListener<Revival>(this);
    m_run.events->addListener<TurnEnd>(this);
    m_run.events->addListener<WaveClear>(this);
}

bool QuestEnemyAI::isWaiting() const {
    return m_run.waits->any({Wait::Message, Wait::Skill, Wait::Change, Wait::Choice, Wait::Exchange,
                             Wait::Fortress}) ||
           !m_run.battle->field.enemies.all(standsStill) ||
           m_run.battle->field.enemies.find(isAboutToAttack);
}

bool QuestEnemyAI::goOn() {
    if (m_due.empty()) {
        return false;
    }
    // The step leaves the queue before it runs, so one that clears m_due or adds to it can't
    // destroy itself or come up twice.
    const std::function<void()> next = std::move(m_due.front());
    m_due.pop_front();
    next();
    return true;
}

void QuestEnemyAI::tick() {
    Party& enemies = m_run.battle->field.enemies;
    if (!m_hasBegun) {
        beginTurn();
    }
    // The order counts: first whatever is still running, then a due step, then a new choice.
    // Attacks come when no enemy has anything left to choose, and a tick does no more than one of
    // these.
    if (isWaiting() || goOn() || act({})) {
        return;
    }
    // Attackers go one by one, because attack leaves the enemy Requested and isWaiting holds back
    // the next while that lasts.
    if (Actor* next = enemies.find(mayAttack)) {
        attack(*next);
    } else if (enemies.find(attacksAgain) && m_run.battle->allStopped(Team::Enemies)) {
        attackAgain();
    }
}

// All who attack a second time strike together.
void QuestEnemyAI::attackAgain() {
    // For the party's guts the second strike is a phase of its own, so they may save it once more.
    m_run.battle->memory.gutsUsed = false;
    // The list is emptied before its acts run. Each act merely queues its steps, so the common
    // strike queued below comes behind all of them.
    for (Second& second : std::exchange(m_seconds, {})) {
        if (attacksAgain(*second.enemy)) {
            second.act();
        }
    }
    m_due.emplace_back([this] {
        Party& enemies = m_run.battle->field.enemies;
        // All have come home, and forgotten whom they have struck.
        enemies.each([](Actor& enemy) { enemy.target = nullptr; });
        // This is a second pass, so that no enemy chooses its target while another still holds an
        // old one.
        enemies.each([this](Actor& enemy) {
            const bool attacks = attacksAgain(enemy);
            // Cleared also for those who can't strike now, or isDone would wait for them forever.
            // It is cleared before attack, which counts the strike by it.
            enemy.enemyAI.afterActPending = false;
            if (attacks) {
                attack(enemy);
            }
        });
    });
}

void QuestEnemyAI::beginTurn() {
    m_hasBegun = true;
    m_run.battle->memory.gutsUsed = false;
    m_due.clear();
    m_seconds.clear();
    Outcome outcome;
    m_run.battle->field.enemies.each([&](Actor& enemy) {
        // This and the charm are read before beginActing works on the enemy.
        const bool staysAway = enemy.enemyAI.stayByRestore;
        const bool isCharmed = enemy.abnormalState.amoramTurns > 0;
        // beginActing is called for the dying, too; they may choose even if it says no.
        const bool acts = beginActing(*m_run.battle, enemy, outcome) || isDying(enemy);
        enemy.enemyAI.actState = acts ? CHOOSES : HAS_ACTED;
        // The dying get their act but no attack, as mayAttack refuses whoever has acted.
        enemy.status.actedThisTurn = isDying(enemy);
        // At whom they have aimed before isn't saved.
        enemy.target = nullptr;
        // giveUp would send FinishAttack, upon which hear sets attackTurns from 0 back to
        // attackInterval. Setting the flag alone leaves the count at 0.
        if (staysAway && enemy.enemyAI.attackTurns == 0) {
            // Its attack has only been put off, and doesn't count its turns anew.
            enemy.status.actedThisTurn = true;
        } else if (!acts || isCharmed) {
            // Who strikes first though it is charmed does no more than its act.
            giveUp(enemy);
        }
    });
    m_run.logic->show(outcome);
}

// Lets one enemy choose one act and queues what follows from it. Without a value in answered it is
// the enemies' own turn, otherwise the trigger is what they answer. False means that nobody is
// left to choose.
bool QuestEnemyAI::act(std::optional<BehaviorTrigger> answered) {
    // What a dying enemy still does comes between the turns, not as an answer to a skill.
    const bool mayDie = !answered || answered == BehaviorTrigger::Reaction;
    Battle& battle = *m_run.battle;
    Actor* const enemy = battle.field.enemies.find(
        [mayDie](const Actor& other) { return mayAct(other) && (mayDie || !isDying(other)); });
    if (!enemy) {
        return false;
    }
    const bool wasDying = isDying(*enemy);
    const BehaviorTrigger trigger =
        wasDying ? BehaviorTrigger::Death : answered.value_or(BehaviorTrigger::Turn);
    const EnemyChoice choice = chooseAct(battle, *enemy, trigger);
    // Whoever has more to do stays in CHOOSES and is found again by a later call, when the steps
    // queued here are done.
    if (choice.isLast) {
        enemy->enemyAI.actState = HAS_ACTED;
    }
    // The steps run in later ticks, so they hold the enemy by this reference and not by the bare
    // pointer.
    const engine::Ref<Actor> held = enemy;
    const bool isAnswer = answered.has_value();
    // The act is only set aside: attackAgain presents it when the first attacks are over.
    if (choice.isForSecondAttack) {
        enemy->enemyAI.afterActPending = true;
        m_seconds.push_back({held, [=, this] { present(*held, choice, isAnswer); }});
    } else {
        present(*enemy, choice, isAnswer);
    }
    // Queued behind the steps of present, so that the act is still seen before the enemy gives up
    // its attack.
    if (choice.endsTurn) {
        m_due.emplace_back([=, this] { giveUp(*held); });
    }
    // One that runs away is left to its own order and gets no fall here.
    if (wasDying && choice.act.behaviorType != ActKind::RunAway) {
        m_due.emplace_back([=, this] {
            // Whoever he has called may stand in his place by now, and then that was his last act.
            if (choice.isLast || !m_run.battle->field.enemies.holds(*held)) {
                endLastAct(m_run, *held);
            }
        });
    }
    return true;
}

// Queues up to three steps: the mark, the announcement and the act. They are separate so that
// isWaiting can let each play out before the next.
void QuestEnemyAI::present(Actor& enemy, const EnemyChoice& choice, bool isAnswer) {
    const engine::Ref<Actor> held = &enemy;
    // These go without marks, and a talk without an announcement.
    const ActKind kind = choice.act.behaviorType;
    const bool isQuiet = kind == ActKind::None || kind == ActKind::Talk ||
                         kind == ActKind::Motion || kind == ActKind::RunAway;
    const std::string text = kind == ActKind::Talk ? "" : textOf(choice);
    // A skill without any text is still marked, a mere motion only if it has something to
    // announce.
    const bool isSeen = !text.empty() || !isQuiet;
    if (isSeen && choice.isFirstAct) {
        m_due.emplace_back([=, this] { markActingEnemy(m_run, *held, isAnswer); });
    }
    // A first strike is announced with the enemy's first act alone, other texts with each act that
    // has one.
    if (!text.empty() && (choice.isFirstAct || choice.announces != Announces::FirstStrike)) {
        const bool isFirstStrike = choice.announces == Announces::FirstStrike;
        m_due.emplace_back([=, this] {
            if (isFirstStrike) {
                tellPartnerOfFirstStrike(m_run, *held, choice);
            }
            announceEnemyAct(m_run, text);
            SoundManager::playVOICE(choice.voice);
        });
    }
    m_due.emplace_back([=, this] {
        // The enemy may have gone since the step was queued; then the partner isn't told, either.
        if (held->isLeft()) {
            tellPartner(m_run, *held, choice);
            perform(*held, choice.act);
        }
    });
}

void QuestEnemyAI::perform(Actor& enemy, const EnemyAct& act) {
    switch (act.behaviorType) {
    case ActKind::Speech: say(enemy, act); break;
    case ActKind::Talk:
        if (act.targetTag != 0) {
            m_run.elements->add<TalkPanel>(act);
        }
        break;
    case ActKind::Skill: useSkill(enemy, act); break;
    case ActKind::Charge:
        // An attack may have come first and taken with it what was charged.
        if (enemy.enemyAI.isCharging && !std::exchange(enemy.status.hasChanceSlot, true)) {
            // An enemy that has a slot already keeps it. The cast takes the number of an attribute
            // for that of a slot, so the two must stay in step.
            enemy.status.chanceSlot = static_cast<Slot>(enemy.attributeInForce());
        }
        break;
    case ActKind::Motion:
        // motionTarget counts the sides from 1, Team from 0: a 1 in the data means the side with
        // the value 0.
        forceTiredness(m_run.battle->field,
                       {.side = static_cast<Team>(act.motionTarget - 1),
                        .isTired = act.motionType == static_cast<int>(Motion::Tired),
                        .turns = act.motionTurn},
                       enemy);
        break;
    case ActKind::RunAway:
        if (CharacterScElm* character = m_run.elements->character(enemy)) {
            // The delay grows with the root of frameNum: 100 gives 10 + 1 = 11 ticks, and 0 or
            // less gives 1.
            character->order(orders::RunAway{act.posX, act.posY, act.frameNum});
            // The battle waits until it is off the field, also when that is its last act.
            m_run.logic->delay(static_cast<int>(std::sqrt(std::max(0, act.frameNum))) + 1);
        }
        break;
    default: break;
    }
}

void QuestEnemyAI::useSkill(Actor& enemy, const EnemyAct& act) {
    // Starts from an empty skill, so that nothing of the last act stays in fields that aren't set
    // below.
    enemy.actSkill = Skill();
    enemy.actSkill.name = act.name;
    enemy.actSkill.voice = act.voice;
    enemy.actSkill.isUnique = act.unique;
    enemy.actSkill.skipsCutin = act.cutinSkip;
    enemy.actSkill.conditions = act.conditions;
    enemy.actSkill.effects = act.effects;
    playSkill(m_run, enemy, SkillKind::Skill);
}

void QuestEnemyAI::say(const Actor& enemy, const EnemyAct& act) {
    if (act.message.empty()) {
        SoundManager::playVOICE(act.voice);
        return;
    }
    // Whoever lets the battle play by itself doesn't read long.
    constexpr int kShort = 10;
    const int ticks = m_run.autoTap->isAutoPlay() ? kShort : act.wait;
    const engine::Point point(static_cast<float>(act.posX), static_cast<float>(act.posY));
    m_run.elements->add<SpeechBalloon>(enemy, act.message, point, ticks)->speak(act.voice);
}

void QuestEnemyAI::attack(Actor& enemy) {
    Actor* target = chooseTarget(*m_run.battle, enemy);
    CharacterScElm* character = m_run.elements->character(enemy);
    // An enemy that can't strike must still count as having acted, or tick would pick it again and
    // the turn would never end.
    if (!target || !character) {
        giveUp(enemy);
        return;
    }
    enemy.target = target;
    // Two strikes in a turn count as one: afterActPending is still set at the first, which adds 0,
    // and attackAgain has cleared it at the second, which adds 1.
    enemy.status.aiAttackCount += enemy.enemyAI.afterActPending ? 0 : 1;
    Tap tap;
    tap.attacker = &enemy;
    tap.target = target;
    enemy.status.attackRequested = false;
    enemy.status.waitMark = -1;
    character->order(orders::Attack{orders::AttackKind::Plain, tap});
    // It may still come back from the last attack; the turn waits for this one.
    enemy.status.actionState = ActionState::Requested;
}

void QuestEnemyAI::giveUp(Actor& enemy) {
    enemy.status.actedThisTurn = true;
    // The same event as after a real attack, so that hear starts the count to the next one here,
    // too.
    m_run.events->send(FinishAttack{&enemy});
}

bool QuestEnemyAI::isDone() const {
    const Battle& battle = *m_run.battle;
    const auto hasActed = [](const Actor& enemy) {
        // A standing enemy is done when it has nothing to choose, has acted and has no second
        // attack pending; one that has fallen needs only the first of these.
        return !mayAct(enemy) && (!enemy.isStanding() ||
                                  (enemy.status.actedThisTurn && !enemy.enemyAI.afterActPending));
    };
    // m_hasBegun keeps the turn from passing for done before its first tick, while flags of the
    // last turn may still be set.
    return m_hasBegun && m_due.empty() && battle.field.enemies.all(hasActed) &&
           battle.allStopped(Team::Enemies) && !m_run.waits->any({Wait::Message, Wait::Skill});
}

bool QuestEnemyAI::hasPreemptiveAct() const {
    return m_run.battle->field.enemies.find(
        [](const Actor& enemy) { return enemy.isStanding() && strikesFirst(enemy); });
}

void QuestEnemyAI::startWave() {
    if (!hasPreemptiveAct()) {
        return;
    }
    // The turn in which some strike first doesn't count for the others.
    m_run.battle->field.enemies.each([](Actor& enemy) {
        int& turns = enemy.enemyAI.attackTurns;
        enemy.abnormalState.preemptiveFlag = strikesFirst(enemy);
        // A first striker is due at once. For the others 2 becomes 3, which makes up for the extra
        // turn, and 99 stays 99.
        turns = strikesFirst(enemy) ? 0 : std::clamp(turns + 1, -1, kMostTurns);
    });
}

void QuestEnemyAI::callFor(Call call) {
    const Battle& battle = *m_run.battle;
    // Noted before anybody is asked, so that the enemies are judged by this call and not by the
    // one before.
    recall(call);
    // What comes right behind the skill may still bring a state that they answer.
    const bool mayBringStates =
        call.trigger == BehaviorTrigger::OnSkill || call.trigger == BehaviorTrigger::OnExceed;
    const auto answers = [&](const Actor& enemy) {
        return (enemy.isStanding() &&
                (hasBehaviour(battle, enemy, call.trigger) ||
                 (mayBringStates && hasUnused(enemy.enemyAI, BehaviorTrigger::OnState)))) ||
               (call.trigger == BehaviorTrigger::Reaction && isDying(enemy));
    };
    if (battle.field.enemies.find(answers)) {
        // A call that finds others waiting mustn't reset the enemies in the middle of an answer;
        // answer begins its phase when its time comes.
        if (m_called.empty()) {
            beginPhase();
        }
        m_called.push_back(std::move(call));
        m_run.logic->interrupt(DirectorState::SkillBreaking);
    }
}

void QuestEnemyAI::recall(const Call& call) {
    if (call.trigger == BehaviorTrigger::Reaction) {
        // The last skill stays noted: some enemies ask in their own turns, too, who has used it.
        return;
    }
    // What the enemies answer, and who has caused it, is kept where their choices can find it.
    m_run.battle->memory.answeredEffects = call.effects;
    m_run.battle->field.enemies.each(
        [&call](Actor& enemy) { enemy.enemyAI.breakingSourceIndex = call.source; });
}

void QuestEnemyAI::beginPhase() {
    // The party's guts save it once in each phase.
    m_run.battle->memory.gutsUsed = false;
    m_run.battle->field.enemies.each([](Actor& enemy) {
        // Every enemy may choose again, and what it has used in the phase before no longer counts.
        enemy.enemyAI.actState = CHOOSES;
        enemy.enemyAI.turnUseCounts.clear();
    });
}

// Meant to be called until it returns true. Each call runs one due step or lets one enemy choose;
// with an empty queue there is nothing to do.
bool QuestEnemyAI::answer() {
    if (m_called.empty()) {
        return true;
    }
    if (!isWaiting() && !goOn()) {
        // callFor may have noted a later call meanwhile, so the front one is noted again before
        // each choice.
        recall(m_called.front());
        if (!act(m_called.front().trigger)) {
            // Nobody has anything left to say to this call, and its steps are done, since goOn
            // comes before act. The next call starts with fresh enemies.
            m_called.pop_front();
            beginPhase();
        }
    }
    return m_called.empty();
}

void QuestEnemyAI::hear(const FinishAttack& event) {
    if (!event.attacker || event.attacker->team != Team::Enemies) {
        return;
    }
    EnemyAI& ai = event.attacker->enemyAI;
    CharacterAbnormalState& own = event.attacker->abnormalState;
    // The flag is used up by the first attack that ends, whether or not the count is set anew.
    const bool strikesAnyway = std::exchange(own.preemptiveFlag, false);
    // With an interval of 3 the count goes from 0 to 3. A charmed enemy stays at 0, unless it was
    // marked to strike first.
    if (ai.attackTurns == 0 && (own.amoramTurns <= 0 || strikesAnyway)) {
        ai.attackTurns = ai.attackInterval;
    }
}

void QuestEnemyAI::reactToSkill(const FinishSkill& event) {
    // What is used before the player may act goes unanswered, and what a captain does with his
    // partner.
    const bool isPlayersTurn = m_run.logic->mainState() == DirectorState::PlayerTurn;
    if (!event.user || event.user->team != Team::Allies || !isPlayersTurn ||
        event.kind == SkillKind::CoopAction) {
        return;
    }
    // Some are only answered for the states they bring.
    const bool bringsOnlyStates =
        event.kind == SkillKind::Versus || event.kind == SkillKind::Change;
    // The effects are taken over now, as another skill may be the latest by the time the call is
    // answered. A ship has no slot in the party, hence -1.
    callFor({.trigger = event.kind == SkillKind::Exceed ? BehaviorTrigger::OnExceed
                        : bringsOnlyStates              ? BehaviorTrigger::OnState
                                                        : BehaviorTrigger::OnSkill,
             .effects = m_run.battle->memory.latestSkill.effects,
             .source = event.kind == SkillKind::Ship ? -1 : event.user->originalSlotIndex});
}

// Drops unanswered calls and queued steps, so that nothing from before the revival goes on after
// it. m_seconds is left to beginTurn.
void QuestEnemyAI::hear(const Revival& event) {
    m_hasBegun = false;
    m_called.clear();
    m_due.clear();
}

void QuestEnemyAI::hear(const TurnEnd& event) {
    // Calls that still wait are kept; steps left in m_due are cleared by beginTurn.
    m_hasBegun = false;
}

void QuestEnemyAI::hear(const WaveClear& event) {
    m_hasBegun = false;
    m_called.clear();
    // The steps hold enemies of the wave that is over and mustn't run in the next.
    m_due.clear();
}

}  // namespace Quest
