/*
 * Carries out one strike of a character, from aiming to the wait after the last hit. start() picks
 * the targets, starts the motion and reads at which frames it hits; tick() follows the motion,
 * lands one hit at a time and settles it a tick later, so that damage is dealt in strikeTargets()
 * but told in commit(). When the motion is over or cut short, finish() does the scoring and, for
 * the strike that ends the attack, releases the slot and fells the beaten. All of this shares the
 * target list, whose entries add up their damage from hit to hit.
 */
#include "battle/characters/AttackStep.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/characters/Pull.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/SlotEffects.h"
#include "battle/effects/TimingRing.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/partner/PartnerLog.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/Health.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/LastingHarm.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Slots.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Combination.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// The frame at which the player may be asked for the turn's last tap.
constexpr int kFinalTapFrame = 10;
// The wait of an attacker whose turn comes when the party has no health left; it then strikes no
// blow.
constexpr int kTicksAfterDefeat = 20;
// Who has beaten the party stands over it for a while.
constexpr int kTicksAfterVictory = 50;
// So many of the last hits may be left out for the next attacker.
constexpr int kSparedHits = 3;

// Strong and weak blows sound differently.
std::string soundOf(const Actor& attacker, const Actor& target) {
    // Enemies keep this 2 and so use sound 1. For allies slot and attribute shift it: a slot
    // result of 1 with a neutral relation of 0 gives 3, which is sound 2.
    int strength = 2;
    if (attacker.team == Team::Allies) {
        strength +=
            slotResult(attacker) + relation(attacker.attributeInForce(), target.attributeInForce());
    }
    const size_t sound = strength <= 0 ? 0 : strength <= 2 ? 1 : 2;
    // A character without that sound gets an empty name, for which tick() plays nothing.
    return sound < attacker.hitSounds.size() ? attacker.hitSounds[sound] : "";
}

}  // namespace

AttackStep::AttackStep(CharacterScElm& character, const orders::Attack& attack, Motion motion)
    : m_character(character), m_attack(attack), m_motion(motion) {}

// Leaving the queue here also covers a step that found no target or was dropped before its end.
AttackStep::~AttackStep() {
    // Others wait for the last strike of a rush.
    if (endsAttack()) {
        leaveQueue(m_character.battle(), m_character.actor());
    }
}

void AttackStep::start() {
    Battle& battle = m_character.battle();
    Actor& actor = m_character.actor();
    Actor* target = findTarget();
    // The target list stays empty then, which makes the first tick() end the step.
    if (!target) {
        return;
    }
    addTargets(*target);
    m_sound = soundOf(actor, *target);
    actor.status.actionState = ActionState::Attacking;
    actor.status.attackHitIndex = 0;
    actor.motionFrame = 0;
    begin();
    m_character.show(m_motion, m_motion, false);
    // They depend on the motion that is shown.
    m_marks = hitFramesOf(actor);
    showBeginning();
    // The party has already fallen: the waiting time set here keeps tick() from reaching any hit.
    if (battle.field.status.teamHp <= 0) {
        m_ticksLeft = kTicksAfterDefeat;
        letGo(m_character.run(), target);
    }
}

Actor* AttackStep::findTarget() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    // Held by a reference of its own, as aiming anew may replace the actor's target before this
    // one is put back.
    const engine::Ref<Actor> before = actor.target.get();
    const bool mayStrikeOn = m_motion != Motion::Attack && before && before->isStanding();
    // All strikes of a rush are for the same enemy, whom only the last one lets fall.
    const bool hasBegun = battle.evaluators.rushRun.strikes > 1;
    // A rush under way keeps its standing target without aiming. Otherwise a new aim is tried
    // first, and the former target serves only if that finds nobody.
    if (!(mayStrikeOn && hasBegun) && !aimAnew(battle, actor) && mayStrikeOn) {
        actor.target = before.get();
    }
    return actor.target.get();
}

// Only the player's own characters use a slot: always with the plain attack motion, but with other
// motions only while the rush counts no more than one strike. Later strikes of a rush thus leave
// the slot alone.
bool AttackStep::usesSlot() const {
    const Actor& actor = m_character.actor();
    return actor.team == Team::Allies && !actor.isPartners &&
           (m_motion == Motion::Attack || m_character.battle().evaluators.rushRun.strikes <= 1);
}

void AttackStep::begin() {
    Actor& actor = m_character.actor();
    if (usesSlot()) {
        Outcome outcome;
        slotBegins(m_character.battle(), actor, outcome);
        m_character.run().logic->show(outcome);
    }
}

// The front entry serves as the main target from here on, for the ring, the effects and the wait
// at the end, so struckBy() has to yield at least one.
void AttackStep::addTargets(Actor& first) {
    for (const Struck& struck : struckBy(m_character.battle(), m_character.actor(), first)) {
        m_targets.push_back({.actor = struck.enemy, .share = struck.share});
    }
}

void AttackStep::showBeginning() {
    BattleRun& run = m_character.run();
    Actor& actor = m_character.actor();
    if (m_motion == Motion::Attack) {
        m_character.speakAtAttack();
    }
    run.elements->add<TimingRing>(&actor, m_targets.front().actor);
    if (usesSlot()) {
        showSlotStart(run, actor);
    }
    if (actor.uniqueAbnormalState.toyTurns <= 0) {
        run.elements->add<Effect>(m_character.motions().fileOf("attack_bg"), standOf(actor),
                                  FieldDepth::AttackBackdrop);
    }
    if (isFortress(m_character.battle(), actor)) {
        run.elements->add<Effect>(m_character.motions().fileOf("attack_effect"),
                                  overOf(*m_targets.front().actor), FieldDepth::Hit);
    }
}

void AttackStep::markWeakness() {
    const Actor& actor = m_character.actor();
    for (const Target& target : m_targets) {
        if (relation(m_character.battle(), actor, *target.actor) < 0) {
            // The animation comes with a purple shield, which is swapped for one in the colour of
            // the target's attribute.
            const std::string shield = std::string("compatibility_shield_") +
                                       colourOf(target.actor->attributeInForce()) + ".png";
            m_character.run().elements->add<Effect>(
                "compatibility_receiver_plus.ssd", standOf(*target.actor),
                FieldDepth::TapResult + 2,
                RZSSTextureChangeData{{"compatibility_shield_purple.png", shield}});
        }
    }
}

bool AttackStep::tick() {
    Actor& actor = m_character.actor();
    if (m_targets.empty()) {
        return false;
    }
    // While the motion stands still neither its frame nor the final wait advances, so a stop
    // lengthens the step.
    if (m_ticksStopped > 0) {
        --m_ticksStopped;
        m_character.motions().stay();
        return true;
    }
    // From 0 upwards the blows are over and only waiting remains: a value of 20 ends the step on
    // the 20th tick from here.
    if (m_ticksLeft >= 0) {
        return --m_ticksLeft > 0;
    }
    // Counts as a request so that an enemy's motion may be cut short and finish() grants it the
    // wait after a victory.
    if (m_character.battle().field.status.teamHp <= 0) {
        actor.status.attackRequested = true;
    }
    if (!m_sound.empty() && m_character.motions().hasMark("se")) {
        playBattleSE(m_sound);
    }
    const int frame = actor.motionFrame;
    // The frame grows by one in each tick that gets this far, and stopped ticks return earlier, so
    // this value is met once.
    if (frame == kFinalTapFrame) {
        offerFinalTap();
    }
    // Settles the hit of the tick before, ahead of any new one, so that two hits never share a
    // commit.
    if (std::exchange(m_isCommitDue, false)) {
        settleHit();
    }
    // At most one hit lands in a tick. If two marks lie on the same frame, the second follows a
    // tick later, which is why the frame is compared with >=.
    if (m_hits < m_marks.count() && frame >= m_marks.frames[static_cast<size_t>(m_hits)]) {
        strike();
    }
    ++actor.motionFrame;
    // An ally may stop early only with at most three hits to go: of 8 hits, 5 must have landed. An
    // enemy may stop after any settled hit. A hit that is still to be settled prevents both.
    const bool isCutShort =
        mayBeCutShort() && actor.status.attackRequested && !m_isCommitDue && m_isRoundedOff &&
        (actor.team == Team::Enemies || m_hits >= m_marks.count() - kSparedHits);
    const bool isPlayed =
        m_hits == m_marks.count() && !m_isCommitDue && m_character.motions().isOver();
    if (!isCutShort && !isPlayed) {
        return true;
    }
    letGo(m_character.run(), m_targets.front().actor.get());
    // Finishing comes before the check for the fallen, as it may fell targets that the check then
    // counts.
    m_ticksLeft = finish();
    stopForFallen();
    return m_ticksLeft > 0;
}

void AttackStep::settleHit() {
    commit();
    stopForFallen();
    if (m_hits == m_marks.count()) {
        letGo(m_character.run(), m_targets.front().actor.get());
    }
    // Once set this stays set. For an ally it takes the last hit, a well timed one or an early
    // one; any hit of an enemy is enough.
    m_isRoundedOff |= m_hits == m_marks.count() || isWellTimed() ||
                      m_timingOfHit == Timing::Early || m_character.actor().team == Team::Enemies;
}

void AttackStep::stopForFallen() {
    constexpr int kTicks = 10;
    const auto fallen = static_cast<int>(std::ranges::count_if(m_targets, [](const Target& target) {
        const ActionState state = target.actor->status.actionState;
        return state == ActionState::Dying || state == ActionState::Dead;
    }));
    // Stops only when more targets have fallen than at the last check, so one that lies there
    // already causes no second stop.
    if (std::exchange(m_fallen, fallen) < fallen) {
        m_ticksStopped = kTicks;
    }
}

bool AttackStep::isTargetFalling() const {
    return m_targets.front().actor->status.actionState == ActionState::Dying;
}

void AttackStep::offerFinalTap() {
    Actor& actor = m_character.actor();
    // Offered only in the strike that ends the attack, and not if the next attack has already been
    // asked for.
    if (endsAttack() && actor.team == Team::Allies && !actor.status.attackRequested &&
        !actor.isHungry() && isLastTap(m_character.battle())) {
        m_character.run().elements->add<FinalTapButton>(&actor, m_targets.front().actor);
    }
}

void AttackStep::strike() {
    Actor& actor = m_character.actor();
    strikeTargets();
    ++m_hits;
    // With 8 hits the sign appears after the first and the sixth. With 3 both conditions name the
    // first hit, and it appears once.
    if (actor.team == Team::Allies && (m_hits == 1 || m_hits == m_marks.count() - 2)) {
        markWeakness();
    }
    // Kept with the hit, because settleHit() judges it a tick later.
    m_timingOfHit = actor.lastStopTiming;
    actor.status.attackHitIndex = static_cast<uint32_t>(m_hits);
    m_isCommitDue = true;
    actor.status.hasAttacked = true;
    if (actor.team == Team::Enemies) {
        m_character.run().elements->shakeScreen(ScreenShake::EnemyHit);
        // The battle is kept as the party falls: with the whole blow that has felled it.
        if (m_character.battle().field.status.teamHp <= 0) {
            // Cleared first, or the next tick would settle the same hit again.
            m_isCommitDue = false;
            settleHit();
        }
    }
}

void AttackStep::strikeTargets() {
    // m_hits has not yet been raised here, so of 8 hits this sounds with the sixth, the third from
    // the end.
    if (m_motion != Motion::Attack && m_hits == m_marks.count() - kSparedHits) {
        SoundManager::playOverlapSE("se_quest_coopshock.ogg");
    }
    if (m_hits == 0 && usesSlot()) {
        showSlotItem(m_character.run(), m_character.actor(), *m_targets.front().actor,
                     m_attack.tap);
    }
    Outcome outcome;
    hitTargets(outcome);
    m_character.run().logic->show(outcome);
    const Actor& actor = m_character.actor();
    // The combo grows by one for each hit, however many targets it strikes.
    if (actor.team == Team::Allies && !actor.isHungry()) {
        ++m_character.battle().taps.comboCount;
    }
}

void AttackStep::hitTargets(Outcome& outcome) {
    for (Target& target : m_targets) {
        strike(target, outcome);
    }
}

void AttackStep::strike(Target& target, Outcome& outcome) {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    const Dealt dealt = dealtBy(battle,
                                {.attacker = actor,
                                 .target = *target.actor,
                                 .tap = m_attack.tap,
                                 .index = m_hits,
                                 .count = m_marks.count(),
                                 .share = target.share,
                                 .damageBefore = target.damage + target.fended,
                                 .wearsLocks = isOwnStrike() || m_hits == 0,
                                 .isTimed = !m_wasTimed},
                                outcome);
    // A plain attack of the character's own may be timed at each hit. In a rush or a joint attack
    // the first timed hit uses this up, and the later ones are passed on as not timed.
    m_wasTimed |= dealt.wasTimed && (m_motion != Motion::Attack || !isOwnStrike());
    // Read before hurt() so that a rise can be told afterwards. If a blow of 60 that is shown as
    // 100 raises it by 10, the missing 40 are added, which makes 50.
    const int64_t overkill = battle.taps.overkill;
    hurt(battle, {.attacker = &actor,
                  .target = target.actor,
                  .amount = dealt.damage,
                  .sparesBarrier = dealt.sparesBarrier});
    if (battle.taps.overkill > overkill) {
        // The overkill counts as it is shown, however much the blow was eased.
        battle.taps.overkill += dealt.shown - dealt.damage;
    }
    outcome.entries.push_back(Order{target.actor, orders::KnockBack{&actor}});
    // Running sums over all hits of this strike: commit() and finish() read them, and the next hit
    // gets damage and fended together as damageBefore.
    target.damage += dealt.damage;
    target.shown += dealt.shown;
    target.fended += dealt.fended;
    if (actor.team == Team::Allies) {
        // No special skill takes its share of what others have struck along.
        const bool isJoint = m_attack.kind == orders::AttackKind::Cooperation ||
                             m_attack.kind == orders::AttackKind::SkillCooperation;
        countTurnDamage(battle, actor, dealt.damage, isJoint ? 0 : dealt.shown);
        // Only a blow to the marked enemy is repeated; the mark moves on as soon as he falls.
        if (isOwnStrike() && target.actor == battle.taps.targetActor.get()) {
            // Gets the sum of all hits so far, not the damage of this one, so it has to follow the
            // addition above.
            repeatAfterAttacks(battle, actor, target.damage);
        }
    }
}

bool AttackStep::isWellTimed() const {
    const Actor& actor = m_character.actor();
    // The request alone is not enough: the timing must also keep the chain and be better than
    // Early.
    return actor.team == Team::Allies && actor.status.attackRequested &&
           !breaksChain(m_timingOfHit) && m_timingOfHit > Timing::Early;
}

void AttackStep::commit() {
    Outcome outcome;
    for (Target& target : m_targets) {
        // Only the last target at the last hit of the whole attack asks who died, so that this
        // happens once and after all damage.
        const bool isLast =
            endsAttack() && m_hits == m_marks.count() && &target == &m_targets.back();
        // Amount and told are running totals. Hits of 100 and 150 are passed as 100 after 0, then
        // as 250 after 100, and the difference is what is new.
        showBlow(m_character.battle(),
                 {.attacker = &m_character.actor(),
                  .target = target.actor,
                  .amount = target.shown,
                  .told = std::exchange(target.told, target.shown),
                  .asksWhoDied = isLast,
                  .isCommitted = isWellTimed()},
                 outcome);
    }
    m_character.run().logic->show(outcome);
}

int AttackStep::finish() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    // Scored by the damage really dealt, while the partner is told the damage shown.
    if (actor.team == Team::Allies && isOwnStrike()) {
        for (const Target& target : m_targets) {
            scoreAttack(battle, target.damage);
        }
    }
    // goesOn turns false only for the last target of the strike that ends the attack, which marks
    // the end of the messages.
    for (const Target& target : m_targets) {
        tellPartner(m_character.run(), actor,
                    {.target = target.actor,
                     .damage = target.shown,
                     .timing = actor.lastStopTiming,
                     .isLastTap = battle.taps.isFinalTapMade,
                     .isRush = m_motion != Motion::Attack,
                     .goesOn = !endsAttack() || &target != &m_targets.back()});
    }
    if (endsAttack() && isOwnStrike() && actor.team == Team::Allies && !actor.isPartners) {
        Outcome outcome;
        // For a rush the timing of its first tap counts.
        burnByTap(battle, actor,
                  usesSlot() ? actor.lastStopTiming : battle.evaluators.rushRun.firstTiming,
                  outcome);
        m_character.run().logic->show(outcome);
    }
    // Closes what begin() has opened, under the same condition.
    if (usesSlot()) {
        Outcome outcome;
        slotEnds(battle, actor, m_attack.tap, outcome);
        m_character.run().logic->show(outcome);
    }
    // Further strikes of this attack are to come: no wait, and the slot and the beaten are left to
    // the last one.
    if (!endsAttack()) {
        return 0;
    }
    closeCombinedAttack(battle);
    actor.enemyAI.isCharging = false;
    releaseSlot(actor);
    fellTheBeaten(m_character.run(), &actor);
    // A critical hit is answered now, so that the next attacker already gains by it.
    Outcome answer;
    answerCritical(battle, actor, answer);
    m_character.run().logic->show(answer);
    // The first case that applies decides, so the final tap outranks a falling target. This has to
    // follow fellTheBeaten(), since the target's state is read here.
    return battle.taps.isFinalTapMade                                    ? TICKS_AFTER_FINAL_TAP
           : isTargetFalling()                                           ? TICKS_AFTER_FALL
           : actor.team == Team::Enemies && actor.status.attackRequested ? kTicksAfterVictory
                                                                         : 0;
}

}  // namespace Quest
