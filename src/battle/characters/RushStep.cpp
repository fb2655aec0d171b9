/*
 * Runs a chain of strikes within one step. After the opening cut-in, tick() builds an AttackStep
 * through strike(), ticks it to its end and throws it away, so that the next tick builds another,
 * until the run is marked as last or the team has no health. The strikes are linked by
 * rushRun.timing: a tap during one strike fills it, and strike() reads it to choose the next
 * motion and then empties it. If there is nobody to strike, the step ends on its first tick.
 */
#include "battle/characters/RushStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/AttackStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/HitMarks.h"
#include "battle/effects/ChainFactor.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/RushTapButton.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/SpecialMarks.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialSkills.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Chain.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "sound/SoundManager.h"

namespace Quest {
namespace {

constexpr float kLoud = 1.2f;

}  // namespace

RushStep::RushStep(CharacterScElm& character, const orders::Attack& attack)
    : m_character(character), m_attack(attack) {}

// The button's callback holds this step, so the button has to end before the step is gone.
RushStep::~RushStep() {
    if (m_button) {
        m_button->end();
    }
    endRush(m_character.battle());
    leaveQueue(m_character.battle(), m_character.actor());
}

void RushStep::start() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    m_isVain = isStrikeVain(battle);
    if (m_isVain) {
        return;
    }
    actor.rushHitFrames = {readHitMarks(actor, "_start"), readHitMarks(actor, "_rush"),
                           readHitMarks(actor, "_finish")};
    beginRush(battle, actor);
    tellPartner(m_character.run(), actor, SkillKind::Rush);
    m_character.speak(battle.evaluators.rushRun.voices[0]);
    m_cutIn = playCutIn(m_character.run(), actor, CutInKind::StartRush);
    m_character.run().elements->add<RushBackdrop>();
}

bool RushStep::tick() {
    if (m_isVain) {
        return false;
    }
    if (m_cutIn && !m_cutIn->hasEnded()) {
        return true;
    }
    if (!m_strike) {
        strike();
    }
    // While this cut-in plays, tick() returns before m_strike->tick(), so the strike stands still
    // and goes on afterwards.
    if (isCutInDue()) {
        m_hasShownCutIn = true;
        m_cutIn = playCutIn(m_character.run(), m_character.actor(), CutInKind::Rush,
                            [] { SoundManager::playSE("se_quest_tap_rush_finish.ogg", kLoud); });
        return true;
    }
    if (m_strike->tick()) {
        return true;
    }
    const Battle& battle = m_character.battle();
    if (battle.evaluators.rushRun.isLast || battle.field.status.teamHp <= 0) {
        return false;
    }
    if (!battle.evaluators.rushRun.timing) {
        // Nobody has tapped in time.
        m_character.run().taps->rushTap(m_character.actor(), false);
    }
    m_strike.reset();
    return true;
}

void RushStep::strike() {
    BattleRun& run = m_character.run();
    Actor& actor = m_character.actor();
    // Taken before nextRushStrike(), which may change the chain: if it goes from 1.5 to 1.7, a
    // first strike adds 0.2 to the tap's value, while a later one takes 1.7 itself.
    const float chainBefore = shownChain(*run.battle);
    Outcome outcome;
    std::optional<Timing>& timing = run.battle->evaluators.rushRun.timing;
    const Motion motion =
        nextRushStrike(*run.battle, actor, timing.value_or(Timing::None), outcome);
    const RushRun& rush = run.battle->evaluators.rushRun;
    const std::vector<SpecialGain> gains =
        rush.isLast ? useSpecial(*run.battle, actor, actor, Special::Rush, outcome)
                    : std::vector<SpecialGain>();
    run.logic->show(outcome);
    // What the first strike adds to the chain counts at once. Each later one goes by the tap that
    // has called for it.
    if (rush.strikes == 1) {
        m_attack.tap.chainValue += shownChain(*run.battle) - chainBefore;
    } else {
        m_attack.tap.chainValue = shownChain(*run.battle);
        m_attack.tap.tapResults = run.battle->taps.tapResults;
    }
    if (m_button) {
        m_button->end();
    }
    // timing is a reference into the battle, so this empties it for the taps of the strike that
    // now begins. It was read above to choose this one.
    timing.reset();
    actor.status.attackRequested = false;
    actor.lastStopTiming = Timing::None;
    // voices[0] was spoken in start(); here 1 goes with Rush1, 2 with another middle strike and 3
    // with the last.
    m_character.speak(rush.voices[rush.isLast ? 3 : motion == Motion::Rush1 ? 1 : 2]);
    m_strike = std::make_unique<AttackStep>(m_character, m_attack, motion);
    m_strike->start();
    if (rush.isLast) {
        showSpecialMarks(run, actor, gains);
        showChainFactor(run);
    } else if (isLastTap(*run.battle)) {
        // No chip is left to go on with: a tap anywhere does.
        m_button = run.elements->add<RushTapButton>(
            [this] { return m_character.run().taps->goOnRushing(nullptr); });
    }
}

// strike() clears attackRequested, so the request has to come during the current strike, and
// m_hasShownCutIn keeps the cut-in to one for the step.
bool RushStep::isCutInDue() {
    const Actor& actor = m_character.actor();
    return !m_hasShownCutIn && actor.motion == Motion::Rush4 && actor.status.attackRequested &&
           actor.lastTapTiming == Timing::FinishPerfect;
}

}  // namespace Quest
