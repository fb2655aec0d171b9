/*
 * Plays an animation in the middle of the quest frame until the player's tap is accepted or the
 * attack is over. Touches come in through message(), the end of the attack through hear(), and
 * tick() turns both into what is seen: a closing animation, a fade-out or both.
 */
#include "battle/menus/FinalTapButton.h"

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleRun.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

constexpr int kFadeTicks = 15;

bool endsRush(const BattleRun& run) {
    return run.battle->evaluators.rushRun.isRunning;
}

}  // namespace

FinalTapButton::FinalTapButton(BattleRun& run, engine::Ref<Actor> attacker,
                               engine::Ref<Actor> target)
    : Effect(run,
             endsRush(run) ? "effect_tap_Rushtapfinish_start.ssd" : "effect_tap_final_start.ssd",
             rzlayout::quest_ui::QUEST_FRAME_BG.getCenterPoint(), ScreenDepth::FinalTap),
      m_attacker(std::move(attacker)),
      m_target(std::move(target)) {
    run.events->addListener<FinishAttack>(this);
    if (player()) {
        player()->setLoop(0);
    }
    playBattleSE("se_skill_ginskill_b.ogg");
}

void FinalTapButton::tick() {
    // hear() lifts the counter from -1 to 0, and from then on it runs here even without a player.
    // Ticks 1 to 15 fade, and the 16th ends the element.
    if (m_faded >= 0 && ++m_faded > kFadeTicks) {
        end();
        return;
    }
    if (player()) {
        // The tap may be accepted some ticks before it is made, so the closing animation waits for
        // the battle's flag.
        if (m_isTapped && !m_hasBurst && m_run.battle->taps.isFinalTapMade) {
            m_hasBurst = true;
            player()->setAnimation(
                endsRush(m_run) ? "effect_tap_Rushtapfinish.ssd" : "effect_tap_final.ssd", 1);
        }
        // While the attack runs, max() turns -1 into 0 and the opacity stays at 255. At 5 it is
        // 255 - 85 = 170, at 15 it is 0.
        player()->setOpacity(255 - 255 * std::max(0, m_faded) / kFadeTicks);
        player()->next();
        if (m_hasBurst && player()->isEndOfAnimation()) {
            end();
        }
    }
}

// lastTap() stands at the end of the condition so that it is called only when the rest holds. If
// it refuses, m_isTapped stays false and the next touch may try again.
bool FinalTapButton::message(const Message& message) {
    // Where a lesson lets chips rest, this does, too. A toy ends the turn by itself.
    if (message.kind == Message::Kind::Began && !m_isTapped && m_faded < 0 &&
        m_attacker->uniqueAbnormalState.toyTurns <= 0 && m_run.restingChips.empty() &&
        m_run.taps->lastTap(*m_attacker, m_target)) {
        m_isTapped = true;
    }
    return false;
}

// Only the first end of this attacker's attack counts; a second one would start the fade anew.
void FinalTapButton::hear(const FinishAttack& event) {
    if (event.attacker == m_attacker && m_faded < 0) {
        m_faded = 0;
    }
}

}  // namespace Quest
