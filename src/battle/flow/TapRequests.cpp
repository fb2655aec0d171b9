#include "battle/flow/TapRequests.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/Pull.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/ChainFactor.h"
#include "battle/effects/ComboCount.h"
#include "battle/effects/SkillAlert.h"
#include "battle/effects/TapEffects.h"
#include "battle/effects/TimingRing.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/AttackQueue.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/menus/GearAlert.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/passives/TapAnswers.h"
#include "battle/presentations/CaptainActionPlay.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/presentations/Presentation.h"
#include "battle/rules/Defence.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillEngine.h"
#include "battle/skills/SkillNotes.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/Cooperations.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Hunger.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialActions.h"
#include "battle/taps/Chain.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "text/quest.h"

namespace Quest {
namespace {

constexpr int kLockTicks = 5;
constexpr int kLockTicksOfCombined = 8;

// Attacks on meat heal more the longer they follow each other, but a perfect tap begins anew where
// no skill lets it eat.
void countMeat(Battle& battle, const Actor& tapped, Timing timing) {
    TapTurn& taps = battle.taps;
    const bool hasMeat =
        tapped.status.chanceSlot == Slot::Meat && tapped.abnormalState.slotDisabledTurns <= 0;
    const bool goesOn = timing != Timing::Impossible && timing != Timing::Late &&
                        (timing != Timing::Perfect || keepsMeal(battle, tapped, Slot::Meat)) &&
                        !tapped.isHungry() && tapped.uniqueAbnormalState.toyTurns <= 0;
    taps.meatStreak = !hasMeat ? 0 : goesOn ? taps.meatStreak + 1 : 1;
}

int Progress::*counterOf(Timing timing) {
    switch (timing) {
    case Timing::Good: return &Progress::goodTaps;
    case Timing::Great: return &Progress::greatTaps;
    case Timing::Perfect: return &Progress::perfectTaps;
    default: return nullptr;
    }
}

// Who is paralysed may fail in this turn.
void drawParalysis(Battle& battle, Actor& tapped) {
    CharacterAbnormalState& own = tapped.abnormalState;
    if (own.paralyzeTurns > 0) {
        own.paralyzed = battle.random.happens(static_cast<double>(own.paralyzeChance));
    }
}

// Who is paralysed has spent it, too, though he doesn't strike.
bool canRush(const Battle& battle, const Actor& tapped) {
    return tapped.status.canDemonstrateRushAttack && !usedRushInTurn(battle) &&
           isRushOrder(tapped, tapped.status.tapOrder + 1) && canPayRush(battle, tapped);
}

// His tap completes the blow that his skill lets all strike together.
bool joinsAllBySkill(const Battle& battle, const Actor& tapped) {
    const AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    return state.isInForce() && !battle.taps.hasJoinedBySkill &&
           state.casterIndex == tapped.originalSlotIndex;
}

// Also starts what its attack does besides.
orders::Attack planAttack(Battle& battle, Actor& tapped, const Tap& tap) {
    orders::Attack attack{.tap = tap};
    linkTap(battle, tap.timing);
    if (canRush(battle, tapped) && !joinsAllBySkill(battle, tapped)) {
        planRush(battle);
        attack.kind = orders::AttackKind::Rush;
        return attack;
    }
    if (const std::optional<Joined> joined = completedBy(battle)) {
        strengthenJoined(battle, *joined);
        attack.kind = joined->isBySkill ? orders::AttackKind::SkillCooperation
                      : joined->owner   ? orders::AttackKind::SuperCooperation
                                        : orders::AttackKind::Cooperation;
        attack.cooperation = joined->cooperation;
        attack.member = joined->owner;
        attack.partners.assign(joined->members.begin(), joined->members.end());
    }
    const bool mayBeLast = attack.kind == orders::AttackKind::Plain ||
                           attack.kind == orders::AttackKind::SuperCooperation;
    if (mayBeLast && tapped.status.canDemonstrateLastTapSkill && isLastTap(battle)) {
        tapped.status.lastTapPlanned = tapped.status.lastTapUsed = true;
        if (attack.kind == orders::AttackKind::Plain) {
            attack.kind = orders::AttackKind::LastTap;
        }
    }
    return attack;
}

// The later strikes of a rush were called for by taps that count little.
bool isLaterRush(const Actor* attacking) {
    return attacking && attacking->motion >= Motion::Rush2 && attacking->motion <= Motion::Rush4;
}

void stopRing(const BattleRun& run, const Actor& attacker) {
    for (TimingRing* ring : run.elements->all<TimingRing>()) {
        if (&ring->attacker() == &attacker) {
            ring->stop();
        }
    }
}

}  // namespace

bool TapRequests::takeLock() {
    const Battle& battle = *m_run.battle;
    int& lock = m_run.battle->taps.inputLockTicks;
    return lock == 0 && (lock = battle.field.isCombined() ? kLockTicksOfCombined : kLockTicks);
}

bool TapRequests::attack(Actor& actor, Actor* target) {
    Battle& battle = *m_run.battle;
    TapTurn& taps = battle.taps;
    CharacterScElm* character = m_run.elements->character(actor);
    if (isRushGoingOn(battle) || !takeLock() || !character) {
        return false;
    }
    if (!taps.haveBegun) {
        beginAttacks(battle, actor);
        if (!actor.isHungry()) {
            // Whoever leaves the game now goes on with the enemies' turn.
            saveBattle(m_run);
        }
    }
    if (!target && actor.isHungry()) {
        target = hungryTarget(battle);
    }
    if (!target) {
        target = taps.targetActor.get();
    }
    const engine::Ref<Actor> previous = taps.lastAttacker.get();
    battle.evaluators.healthAtTap = battle.field.status.teamHp;
    taps.alliesAttacks.push_back({&actor, target});
    actor.status.tapOrder = taps.attackCount++;
    taps.lastAttacker = &actor;
    Outcome outcome;
    slotTapped(battle, actor, outcome);
    m_run.logic->show(outcome);
    showPayment(m_run, actor);
    drawParalysis(battle, actor);

    Actor* const attacking = taps.currentAttacker.get();
    const JudgedTap tap = judgeTap(&actor, attacking, target);
    const bool isOverkill = target && this->isOverkill(tap, *target);
    countMeat(battle, actor, tap.timing);
    if (const StatusChip* chip = StatusChip::at(m_run, actor.slotIndex)) {
        showTapOnChip(m_run, *chip, tap.timing);
    }
    const bool isAfterRush = isLaterRush(attacking);
    if (actor.status.tapOrder > 0) {
        if (tap.timing != Timing::Impossible && tap.timing != Timing::Late) {
            m_run.elements->shakeScreen(ScreenShake::Tap);
        }
        showJudgement(m_run, tap);
        if (!isAfterRush) {
            taps.tapResults.push_back(tap.timing);
        }
        taps.tapAttributes.push_back(attacking ? attacking->attributeInForce()
                                               : actor.attributeInForce());
        Outcome ofChain;
        const bool hasRisen =
            moveChain(battle, previous, tap.timing,
                      isAfterRush ? ChainTap::AfterRush : ChainTap::OfAttack, ofChain);
        m_run.logic->show(ofChain);
        showChainFactor(m_run, hasRisen);
    }
    showComboCount(m_run);
    for (size_t i = 0; i + 1 < taps.alliesAttacks.size(); ++i) {
        if (Actor* earlier = taps.alliesAttacks[i].attacker.get(); earlier->isStanding()) {
            earlier->status.attackRequested = true;
            letGo(m_run, earlier->target.get());
        }
    }

    actor.status.attackRequested = false;
    taps.attackOrder.push_back(&actor);
    const Tap judged{&actor,
                     target,
                     tap.timing,
                     taps.chainCount,
                     shownChain(battle),
                     taps.tapResults,
                     taps.tapAttributes,
                     taps.meatStreak,
                     isOverkill};
    taps.alliesAttacks.back().timing =
        isAfterRush ? battle.evaluators.rushRun.firstTiming : tap.timing;
    orders::Attack attack = planAttack(battle, actor, judged);
    // A cut-in would cover the blows of those before him.
    const bool isLastTap = actor.status.lastTapPlanned;
    const bool mustWait = tap.timing == Timing::None || tap.timing == Timing::Early ||
                          (attacking && isParalysed(*attacking)) || isLastTap ||
                          attack.kind == orders::AttackKind::Rush;
    actor.status.waitMark = mustWait ? static_cast<int>(taps.alliesAttacks.size()) : -1;
    attack.tap.isOverkill &= !isLastTap;
    character->order(std::move(attack));
    makeRoom(actor);
    return true;
}

// The fortress steps back for the first of its crew who strikes.
void TapRequests::makeRoom(const Actor& tapped) {
    Battle& battle = *m_run.battle;
    const Actor* const fortress = battle.field.fortressActor();
    const auto isOfCrew = [fortress](const QueuedAttack& attack) {
        return attack.attacker.get() != fortress;
    };
    CharacterScElm* const character = fortress ? m_run.elements->character(*fortress) : nullptr;
    if (character && &tapped != fortress &&
        std::ranges::count_if(battle.taps.alliesAttacks, isOfCrew) == 1) {
        character->order(orders::FortressMove{.isBack = true});
    }
}

JudgedTap TapRequests::judgeTap(Actor* tapped, Actor* attacking, Actor* target, bool isMade) {
    Battle& battle = *m_run.battle;
    JudgedTap tap{.attacker = attacking, .target = target, .isLast = !tapped};
    if (attacking) {
        // Toys strike at the best moment of whoever carries them.
        const bool isToys = attacking->uniqueAbnormalState.toyTurns > 0 ||
                            (tapped && hasToys(battle, *attacking) && !isParalysed(*attacking));
        tap.timing = attacking->isHungry() ? Timing::HungryPerfect
                     : isToys              ? Timing::ToyPerfect
                                           : judge(*attacking);
        const Timing plain = judge(*attacking, true);
        tap.wasLowered =
            plain == Timing::Perfect && (tap.timing == Timing::Great || tap.timing == Timing::Late);
        tap.wasRaised = plain == Timing::Great && tap.timing == Timing::Perfect;
        // The one that strikes may have turned to another.
        tap.target = attacking->target ? attacking->target.get() : target;
        attacking->lastStopTiming = tap.timing;
        if (attacking->motion != Motion::Rush2 && attacking->motion != Motion::Rush3) {
            attacking->lastTapTiming = tap.timing;
        }
    }
    if (tapped && !isLaterRush(attacking)) {
        tapped->lastTapTiming = tap.timing;
    }
    tap.chainCount = battle.taps.chainCount;
    battle.taps.latestTapTiming = tap.timing;

    const auto barrierOf = [&tap] {
        return tap.target ? tap.target->abnormalState.barrier.count : 0;
    };
    const int64_t barrier = barrierOf();
    Outcome outcome;
    if (tap.wasRaised || tap.wasLowered) {
        noteTimingLevel(battle, tap.wasLowered, outcome);
    }
    // Nobody answers how the later strikes of a rush were timed; the tapped slot counts all the
    // same.
    const bool isTimed = !isLaterRush(attacking);
    if (isTimed) {
        noteTiming(battle, tap.timing, outcome);
    }
    answerTap(battle, tapped, isTimed ? attacking : nullptr, tap.timing, outcome);
    tap.hasBrokenBarrier = barrierOf() < barrier;
    if (attacking) {
        attacking->lastTapBrokeBarrier = tap.hasBrokenBarrier;
    }
    m_run.logic->show(outcome);
    if (isMade) {
        book(tap);
    }
    // Who is paralysed can only be followed too late.
    if (attacking && (tap.timing != Timing::Late || isParalysed(*attacking))) {
        stopRing(m_run, *attacking);
    }
    return tap;
}

void TapRequests::book(const JudgedTap& tap) {
    Progress& progress = m_run.battle->progress;
    if (int Progress::*counter = counterOf(tap.timing)) {
        ++(progress.*counter);
    }
    const bool isFirst = m_run.battle->taps.attackCount <= 1 && !tap.isLast;
    playTapSound(tap, isFirst);
}

bool TapRequests::isOverkill(const JudgedTap& tap, Actor& target) const {
    if (!tap.attacker || breaksChain(tap.timing) || tap.timing == Timing::None) {
        return false;
    }
    Battle& battle = *m_run.battle;
    Actor& attacker = *battle.taps.currentAttacker.get();
    const int count = attacker.attackHitFrames.count();
    const Barrier& barrier = target.abnormalState.barrier;
    const bool isBarred = barrier.isUp() && !hitsPassBarrier(battle, target, attacker);
    const bool isWorn = isBarred && barrier.kind == Barrier::Kind::Durability;
    if ((isBarred && !isWorn) || target.abnormalState.gutsTurns > 0 || count == 0) {
        return false;
    }
    const Tap running{&attacker, &target, tap.timing, tap.chainCount, shownChain(battle)};
    const Hit hit{.attacker = attacker,
                  .target = target,
                  .tap = running,
                  .index = std::max(0, static_cast<int>(attacker.status.attackHitIndex) - 1),
                  .count = count};
    // Only a question: nothing of it is shown.
    Outcome unseen;
    const int64_t damage = feltBy(battle, target, attacker, damageOf(battle, hit, unseen));
    return afterParry(battle, target, attacker, damage) - (isWorn ? barrier.count : 0) >=
           target.parameter.health;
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
    TapTurn& taps = m_run.battle->taps;
    const JudgedTap tap = judgeTap(nullptr, &attacker, target);
    if (!isLaterRush(&attacker)) {
        taps.tapResults.push_back(tap.timing);
    }
    if (taps.attackCount > 0) {
        showJudgement(m_run, tap);
    }
    if (tap.timing != Timing::Impossible && tap.timing != Timing::Late) {
        m_run.elements->shakeScreen(ScreenShake::FinalTap);
    }
    cutAttacksShort(*m_run.battle);
    taps.isFinalTapMade = true;
}

bool TapRequests::goOnRushing(Actor* member) {
    RushRun& rush = m_run.battle->evaluators.rushRun;
    Actor* const rushing = m_run.battle->taps.currentAttacker.get();
    if (!rushing || rush.strikes == 0 || rush.timing || !takeLock()) {
        return false;
    }
    rush.next = member;
    const Timing timing = rushTap(*rushing, true);
    const StatusChip* const chip = member ? StatusChip::at(m_run, member->slotIndex) : nullptr;
    if (chip) {
        showTapOnChip(m_run, *chip, timing);
    }
    return true;
}

Timing TapRequests::rushTap(Actor& rushing, bool isMade) {
    Battle& battle = *m_run.battle;
    TapTurn& taps = battle.taps;
    const bool isFirst = rushing.motion == Motion::Rush1;
    JudgedTap tap = judgeTap(nullptr, &rushing, rushing.target.get(), isMade);
    tap.isOfRush = true;
    if (isFirst) {
        battle.evaluators.rushRun.firstTiming = tap.timing;
        taps.tapResults.push_back(tap.timing);
    }
    if (isMade) {
        showJudgement(m_run, tap);
    }
    if (isMade && tap.timing != Timing::Impossible && tap.timing != Timing::Late) {
        m_run.elements->shakeScreen(ScreenShake::FinalTap);
    }
    Outcome ofChain;
    const bool hasRisen =
        moveChain(battle, taps.lastAttacker.get(), tap.timing,
                  isFirst ? ChainTap::OfFirstRush : ChainTap::OfLaterRush, ofChain);
    m_run.logic->show(ofChain);
    showChainFactor(m_run, hasRisen);
    cutAttacksShort(battle);
    battle.evaluators.rushRun.timing = tap.timing;
    return tap.timing;
}

bool TapRequests::target(Actor& enemy) {
    const Actor* const striking = m_run.battle->taps.currentAttacker.get();
    // Who is hungry chooses for himself.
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
    const int stage = nextStageOf(actor.skill);
    const bool hasUses = !areUsesGone(battle, actor, conditionsOf(actor.skill, stage),
                                      effectsOf(actor.skill, stage).size());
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
    if (!party.hasShipSkill || party.shipTurnsLeft > 0 || !captain ||
        party.isInForce(StateKind::ShipBind) || !m_run.logic->mayPlayerAct() ||
        !battle.allStopped(Team::Allies)) {
        return false;
    }
    const SkillData& skill = battle.quest.shipAbility;
    const bool hasUses = !areUsesGone(battle, *captain, skill.conditions, skill.effects.size());
    if (!hasUses || !wouldAct(battle, *captain, skill.conditions, skill.effects)) {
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
    for (const auto& [isReady, kind] : kActions) {
        if (isReady && takeLock()) {
            m_run.battle->taps.hasUsedSkill |= kind == SkillKind::Versus;
            showPayment(m_run, actor);
            playSkill(m_run, actor, kind);
            return true;
        }
    }
    return false;
}

}  // namespace Quest
