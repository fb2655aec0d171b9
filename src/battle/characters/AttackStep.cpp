#include "battle/characters/AttackStep.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/rules/Damage.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/Missions.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Slots.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// The frame at which the player may be asked for the turn's last tap.
constexpr int kFinalTapFrame = 10;
constexpr int kTicksAfterFinalTap = 15;
constexpr int kTicksAfterFall = 5;
// Hits that a well timed tap may spare.
constexpr int kSparedHits = 3;

}  // namespace

AttackStep::AttackStep(CharacterScElm& character, const orders::Attack& attack)
    : m_character(character), m_attack(attack) {}

AttackStep::~AttackStep() {
    const Actor* self = &m_character.actor();
    std::erase_if(m_character.battle().taps.attackOrder,
                  [self](const auto& waiting) { return waiting.get() == self; });
}

void AttackStep::start() {
    Actor& actor = m_character.actor();
    Actor* target = aimAnew(m_character.battle(), actor);
    if (!target) {
        return;
    }
    m_target = target;
    actor.status.actionState = ActionState::Attacking;
    actor.motionFrame = 0;
    if (actor.team == Team::Allies) {
        Outcome outcome;
        slotBegins(m_character.battle(), actor, outcome);
        m_character.run().logic->show(outcome);
    }
    m_character.show(Motion::Attack, Motion::Attack, false);
}

bool AttackStep::tick() {
    Actor& actor = m_character.actor();
    if (!m_target) {
        return false;
    }
    if (m_ticksLeft >= 0) {
        return --m_ticksLeft > 0;
    }
    if (m_character.battle().field.status.teamHp <= 0) {
        actor.status.attackRequested = true;
    }
    const HitFrames& marks = actor.attackHitFrames;
    const int frame = actor.motionFrame;
    if (frame == kFinalTapFrame) {
        offerFinalTap();
    }
    if (m_isCommitDue) {
        commit();
    }
    if (m_hits < marks.count() && frame >= marks.frames[m_hits]) {
        strike();
    }
    ++actor.motionFrame;
    const bool isCutShort = actor.status.attackRequested && !m_isCommitDue && m_hits > 0 &&
                            m_hits >= marks.count() - kSparedHits;
    const bool isPlayed =
        m_hits == marks.count() && !m_isCommitDue && m_character.motions().isOver();
    if (!isCutShort && !isPlayed) {
        return true;
    }
    finish();
    return m_ticksLeft > 0;
}

void AttackStep::offerFinalTap() {
    const Actor& actor = m_character.actor();
    if (actor.team == Team::Allies && !actor.status.attackRequested &&
        isLastTap(m_character.battle())) {
        m_character.run().elements->add<FinalTapButton>(&m_character.actor(), m_target);
    }
}

void AttackStep::strike() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    Outcome outcome;
    const int64_t damage = dealtBy(battle,
                                   {.attacker = actor,
                                    .target = *m_target,
                                    .tap = m_attack.tap,
                                    .index = m_hits,
                                    .count = actor.attackHitFrames.count(),
                                    .damageBefore = m_damage},
                                   outcome)
                               .damage;
    hurt(battle, {.attacker = &actor, .target = m_target, .amount = damage});
    outcome.entries.push_back(Order{m_target, orders::KnockBack{&actor}});
    m_character.run().logic->show(outcome);

    ++m_hits;
    m_damage += damage;
    m_isCommitDue = true;
    actor.status.hasAttacked = true;
    if (actor.team == Team::Allies) {
        ++battle.taps.attackCounter;
        ++battle.taps.comboCount;
        battle.taps.damage.total += damage;
    } else {
        m_character.run().elements->shakeScreen(ScreenShake::EnemyHit);
    }
}

void AttackStep::commit() {
    m_isCommitDue = false;
    Outcome outcome;
    showBlow(m_character.battle(),
             {.attacker = &m_character.actor(),
              .target = m_target,
              .amount = m_damage,
              .extra = std::exchange(m_shownDamage, m_damage)},
             outcome);
    m_character.run().logic->show(outcome);
}

void AttackStep::finish() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    if (actor.team == Team::Allies) {
        scoreAttack(battle, m_damage);
        countMissionAttack(battle, *m_target, m_damage);
        Outcome outcome;
        slotEnds(battle, actor, m_attack.tap, outcome);
        m_character.run().logic->show(outcome);
    }
    actor.lastTapTiming = Timing::None;
    actor.enemyAI.isCharging = false;
    useSlot(actor);
    fellTheBeaten(m_character.run(), &actor);
    m_ticksLeft = m_character.battle().taps.isFinalTapMade ? kTicksAfterFinalTap
                  : !m_target->isStanding()                ? kTicksAfterFall
                                                           : 0;
}

}  // namespace Quest
