#include "battle/characters/RushStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/AttackStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/HitMarks.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/RushTapButton.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/SpecialMarks.h"
#include "battle/special/Rush.h"
#include "battle/taps/Timing.h"

namespace Quest {

RushStep::RushStep(CharacterScElm& character, const orders::Attack& attack)
    : m_character(character), m_attack(attack) {}

RushStep::~RushStep() {
    if (m_button) {
        m_button->end();
    }
    endRush(m_character.battle());
}

void RushStep::start() {
    Actor& actor = m_character.actor();
    actor.rushHitFrames = {readHitMarks(actor, "_start"), readHitMarks(actor, "_rush"),
                           readHitMarks(actor, "_finish")};
    beginRush(m_character.battle(), actor);
    tellPartner(m_character.run(), actor, SkillKind::Rush);
    m_cutIn = playCutIn(m_character.run(), actor, CutInKind::StartRush);
    m_character.run().elements->add<RushBackdrop>();
}

bool RushStep::tick() {
    if (m_cutIn && !m_cutIn->hasEnded()) {
        return true;
    }
    if (!m_strike) {
        strike();
    }
    if (m_strike->tick()) {
        return true;
    }
    if (m_character.actor().motion == Motion::Rush4 ||
        m_character.battle().field.status.teamHp <= 0) {
        return false;
    }
    m_strike.reset();
    return true;
}

void RushStep::strike() {
    BattleRun& run = m_character.run();
    Actor& actor = m_character.actor();
    Outcome outcome;
    const Motion motion = nextRushStrike(*run.battle, actor, m_timing, outcome);
    run.logic->show(outcome);
    if (m_button) {
        m_button->end();
    }
    m_timing = Timing::None;
    const bool isLast = motion == Motion::Rush4;
    m_strike = std::make_unique<AttackStep>(m_character, m_attack, motion);
    m_strike->start();
    if (isLast) {
        showSpecialMarks(run, actor, actor.rushAttack);
        playBattleSE("se_quest_tap_rush_finish.ogg");
    } else if (run.autoTap->isAutoPlay()) {
        m_timing = Timing::RushPerfect;
    } else {
        m_button = run.elements->add<RushTapButton>([this] { tapped(); });
    }
}

void RushStep::tapped() {
    m_timing = judge(m_character.actor());
    playBattleSE(breaksChain(m_timing) ? "se_quest_tap_bad.ogg" : "se_quest_tap_perfect.ogg");
}

}  // namespace Quest
