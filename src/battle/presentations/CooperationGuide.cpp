#include "battle/presentations/CooperationGuide.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"

namespace Quest {

void CooperationGuide::tick() {
    const Battle& battle = *m_run.battle;
    std::vector<GuidedTap> taps;
    if (m_run.logic->mayPlayerAct() &&
        !battle.field.status.isInForce(StateKind::SkillCooperation)) {
        taps = guidedTaps(battle);
    }
    if (taps != m_taps) {
        m_taps = std::move(taps);
        m_next = 0;
        m_ticksLeft = 0;
    }
    if (!m_taps.empty() && --m_ticksLeft <= 0) {
        showNext();
    }
}

void CooperationGuide::showNext() {
    constexpr int kPause = 15;
    const int number = m_taps[m_next].number;
    // After the first tap they don't lead anywhere else any more.
    const std::string ending = m_taps.front().number > 0 ? "_loop.ssd" : ".ssd";
    int frames = 0;
    do {
        const GuidedTap& tap = m_taps[m_next];
        if (const StatusChip* const chip = StatusChip::at(m_run, tap.place)) {
            const auto* const light = m_run.elements->add<Effect>(
                "coop_guide_" + std::to_string(tap.number + 1) + ending, chip->touchPoint(),
                ScreenDepth::CooperationGuide);
            frames = std::max(frames, light->frames());
        }
        m_next = (m_next + 1) % m_taps.size();
    } while (m_next > 0 && m_taps[m_next].number == number);
    // The next one follows halfway, and the first one after a pause.
    m_ticksLeft = m_taps[m_next].number > number ? frames / 2 : frames + kPause;
}

}  // namespace Quest
