/*
 * Turns a tap into a battle action, or refuses it. A request first checks whether the action is
 * possible at all, then takes a short input lock shared by nearly all of them, and only then
 * judges the strike or plays the skill. Strikes of every kind end in the same display step, which
 * gets the judged tap and its outcome and adds sound, shaking and judgement. Skills are checked
 * for uses and effect beforehand, so that a refusal can be explained and costs no lock.
 */
#include "battle/flow/TapRequests.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/ChainFactor.h"
#include "battle/effects/ComboCount.h"
#include "battle/effects/SkillAlert.h"
#include "battle/effects/TapEffects.h"
#include "battle/effects/TimingRing.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/menus/GearAlert.h"
#include "battle/presentations/CaptainActionPlay.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/presentations/Presentation.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillEngine.h"
#include "battle/skills/SkillNotes.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialActions.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "text/quest.h"

namespace Quest {
namespace {

constexpr int kLockTicks = 5;
constexpr int kLockTicksOfCombined = 8;

void stopRing(const BattleRun& run, const Actor& attacker) {
    for (TimingRing* ring : run.elements->all<TimingRing>()) {
        if (&ring->attacker() == &attacker) {
            ring->stop();
        }
    }
}

}  // namespace

// Succeeds only when the lock is at 0, and then sets it to 5 ticks, or 8 while the field is
// combined. The assigned value is never 0, so the whole expression is true. Asking already takes
// the lock, so a caller mustn't ask just to look.
bool TapRequests::takeLock() {
    const Battle& battle = *m_run.battle;
    int& lock = m_run.battle->taps.inputLockTicks;
    return lock == 0 && (lock = battle.field.isCombined() ? kLockTicksOfCombined : kLockTicks);
}

bool TapRequests::attack(Actor& actor, Actor* target) {
    Battle& battle = *m_run.battle;
    if (isRushGoingOn(battle) || !takeLock() || !m_run.elements->character(actor)) {
        return false;
    }
    if (!battle.taps.haveBegun) {
        beginAttacks(battle, actor);
        if (!actor.isHungry()) {
            // Whoever leaves the game now goes on with the enemies' turn.
            saveBattle(m_run);
        }
    }
    Outcome outcome;
    const JudgedTap tap = tapAlly(battle, actor, target, outcome);
    show(tap, outcome);
    if (const StatusChip* chip = StatusChip::at(m_run, actor.slotIndex)) {
        showTapOnChip(m_run, *chip, tap.timing);
    }
    showComboCount(m_run);
    return true;
}

void TapRequests::show(const JudgedTap& tap, const Outcome& outcome) {
    m_run.logic->show(outcome);
    // The opening tap has its own sound, but neither shakes the screen nor shows a judgement. A
    // last tap never counts as the opening one, even with an attackCount of 1.
    const bool isFirst = m_run.battle->taps.attackCount <= 1 && !tap.isLast;
    // A rush strike that nobody tapped for comes without sound, shaking or judgement, while its
    // outcome and a raised chain are still shown.
    if (tap.isMade) {
        playTapSound(tap, isFirst);
    }
    // Who is paralysed can only be followed too late.
    if (tap.attacker && (tap.timing != Timing::Late || isParalysed(*tap.attacker))) {
        stopRing(m_run, *tap.attacker);
    }
    if (tap.isMade && !isFirst) {
        if (tap.timing != Timing::Impossible && tap.timing != Timing::Late) {
            m_run.elements->shakeScreen(tap.isLast ? ScreenShake::FinalTap : ScreenShake::Tap);
        }
        showJudgement(m_run, tap);
    }
    if (tap.hasRaisedChain) {
        showChainFactor(m_run, *tap.hasRaisedChain);
    }
}

bool TapRequests::lastTap(Actor& attacker, Actor* target) {
    if (m_run.waits->any({Wait::Skill}) || !takeLock()) {
        return false;
    }
    // His skill is seen first, and then the tap counts.
    if (std::exchange(attacker.status.lastTapPlanned, false)) {
        playCutIn(m_run, attacker, CutInKind::LastTap,
                  [this, by = engine::Ref<Actor>(&attacker), at = engine::Ref<Actor>(target)] {
                      makeLastTap(*by, at.get());
                  });
    } else {
        makeLastTap(attacker, target);
    }
    return true;
}

void TapRequests::makeLastTap(Actor& attacker, Actor* target) {
    Outcome outcome;
    const JudgedTap tap = tapLast(*m_run.battle, attacker, target, outcome);
    show(tap, outcome);
}

bool TapRequests::goOnRushing(Actor* member) {
    RushRun& rush = m_run.battle->evaluators.rushRun;
    Actor* const rushing = m_run.battle->taps.currentAttacker.get();
    // A rush must be under way with strikes left, and rush.timing must still be unset, so a second
    // tap for the same strike is refused.
    if (!rushing || rush.strikes == 0 || rush.timing || !takeLock()) {
        return false;
    }
    // The rush tap isn't handed the member, so the choice is left in rushRun before the call. Null
    // is allowed and merely means that no chip shows the timing.
    rush.next = member;
    const Timing timing = rushTap(*rushing, true);
    const StatusChip* const chip = member ? StatusChip::at(m_run, member->slotIndex) : nullptr;
    if (chip) {
        showTapOnChip(m_run, *chip, timing);
    }
    return true;
}

// Takes no lock itself; goOnRushing has done so before it comes here.
Timing TapRequests::rushTap(Actor& rushing, bool isMade) {
    Outcome outcome;
    const JudgedTap tap = tapRush(*m_run.battle, rushing, isMade, outcome);
    show(tap, outcome);
    return tap.timing;
}

bool TapRequests::target(Actor& enemy) {
    const Actor* const striking = m_run.battle->taps.currentAttacker.get();
    // A hungry captain who strikes chooses his targets himself.
    if (m_run.logic->isBusy() || m_run.waits->any({Wait::Supporter}) ||
        (striking && striking->isHungry()) || !touchTarget(*m_run.battle, enemy)) {
        return false;
    }
    playBattleSE("se_quest_targetchange.ogg");
    return true;
}

void TapRequests::tellWhyNot(const Actor& user, bool hasUses,
                             const std::vector<SkillEffect>& effects) {
    using namespace rzresource::quest;
    // Used-up uses outrank a seal, and a seal outranks the plain notice that there would be no
    // effect.
    m_run.elements->add<SkillAlert>(!hasUses                                 ? USING_SKILL_LIMIT
                                    : isSealed(*m_run.battle, user, effects) ? INVALID_EFFECT
                                                                             : NO_EFFECT);
}

bool TapRequests::skill(Actor& actor) {
    Battle& battle = *m_run.battle;
    if (!SkillCharge(actor.skill).isReady()) {
        return false;
    }
    const bool isBound = actor.abnormalState.skillBindTurns > 0;
    // Uses and effects are those of the stage that would be played next, so the checks below and
    // the alert speak of the same one.
    const int stage = nextStageOf(actor.skill);
    const bool hasUses = !areUsesGone(battle, actor, conditionsOf(actor.skill, stage),
                                      effectsOf(actor.skill, stage).size());
    // A bound character whose uses are gone passes here and is told of the limit further down,
    // unless he is silenced, which refuses without any alert.
    if (isBound && hasUses) {
        m_run.elements->add<SkillAlert>(rzresource::quest::SKILL_BIND);
        return false;
    }
    if (actor.abnormalState.silenceTurns > 0) {
        return false;
    }
    if (!hasUses || !SkillEngine(battle).canUse(actor)) {
        tellWhyNot(actor, hasUses, effectsOf(actor.skill, stage));
        return false;
    }
    if (!takeLock()) {
        return false;
    }
    actor.parameter.wasCaptainAtSkill = actor.parameter.isLeader;
    // Only action skills are kept beforehand, and resumeTurn replays no others. It sets
    // hasUsedSkill and shows the payment again itself, so the save comes before both.
    if (actor.isActionSkill) {
        saveBeforeSkill(m_run, actor);
    }
    battle.taps.hasUsedSkill = true;
    showPayment(m_run, actor);
    playSkill(m_run, actor, SkillKind::Skill);
    return true;
}

bool TapRequests::shipSkill() {
    Battle& battle = *m_run.battle;
    const TeamStatus& party = battle.field.status;
    Actor* const captain = battle.field.captain();
    // These refusals are silent; only used-up uses or a lack of effect are explained below.
    if (!party.hasShipSkill || party.shipTurnsLeft > 0 || !captain ||
        party.isInForce(StateKind::ShipBind) || !m_run.logic->mayPlayerAct() ||
        !battle.allStopped(Team::Allies)) {
        return false;
    }
    const SkillData& skill = battle.quest.shipAbility;
    const bool hasUses = !areUsesGone(battle, *captain, skill.conditions, skill.effects.size());
    // The trial is made with an actor built from the captain by makeShip, while the skill is then
    // played with the captain himself.
    if (!hasUses || !wouldAct(battle, *makeShip(*captain), skill.conditions, skill.effects)) {
        tellWhyNot(*captain, hasUses, skill.effects);
        return false;
    }
    if (!takeLock()) {
        return false;
    }
    playSkill(m_run, *captain, SkillKind::Ship);
    return true;
}

bool TapRequests::specialAction(Actor& actor) {
    if (actor.abnormalState.silenceTurns > 0) {
        return false;
    }
    // A captain action goes before all others. The tap counts as accepted even if nothing is
    // played, since a notice or a question may have answered it; the payment is shown only after a
    // real start.
    if (captainActionOf(*m_run.battle, actor) != CaptainEffect::None) {
        if (!tellMissingPower(m_run, actor) && !askBeforeLeavingGear(m_run, actor) &&
            playCaptainAction(m_run, actor)) {
            showPayment(m_run, actor);
        }
        return true;
    }
    if (mayChange(*m_run.battle, actor) && takeLock()) {
        showPayment(m_run, actor);
        playSkill(m_run, actor, SkillKind::Change);
        return true;
    }
    const struct {
        bool isReady;
        SkillKind kind;
    } kActions[]{{mayExceed(actor) && actor.exceedSkill().exceedSkillStatus == ExceedStatus::Ready,
                  SkillKind::Exceed},
                 {actor.hasVersusSkill && actor.versusSkill.isReady(), SkillKind::Versus},
                 {actor.hasCoopAction && actor.parameter.isCoopFirstLeader &&
                      actor.coopAction.coopActionStatus == CoopActionStatus::Ready,
                  SkillKind::CoopAction}};
    // The first ready kind in the order Exceed, Versus, CoopAction is played. If the change above
    // failed only for the lock, the lock refuses here as well.
    for (const auto& [isReady, kind] : kActions) {
        if (isReady && takeLock()) {
            // Only a Versus skill counts as a used skill here; the other kinds leave the flag as
            // it was.
            m_run.battle->taps.hasUsedSkill |= kind == SkillKind::Versus;
            showPayment(m_run, actor);
            playSkill(m_run, actor, kind);
            return true;
        }
    }
    return false;
}

}  // namespace Quest
