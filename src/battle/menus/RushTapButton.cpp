/*
 * Shows a sign until a tap is accepted, then plays a closing animation and ends when that is over.
 * An empty m_tap marks that the tap has been taken.
 */
#include "battle/menus/RushTapButton.h"

#include <utility>

#include "battle/effects/BattleSound.h"
#include "ui/layout/quest_ui.h"

namespace Quest {

RushTapButton::RushTapButton(BattleRun& run, std::function<bool()> tap)
    : Effect(run, "effect_tap_Rushtap_start.ssd",
             rzlayout::quest_ui::QUEST_FRAME_BG.getCenterPoint(), ScreenDepth::FinalTap),
      m_tap(std::move(tap)) {
    if (player()) {
        player()->setLoop(0);
    }
    playBattleSE("se_skill_ginskill_b.ogg");
}

void RushTapButton::tick() {
    if (player()) {
        player()->next();
        if (!m_tap && player()->isEndOfAnimation()) {
            end();
        }
    } else if (!m_tap) {
        // Without a player there is no animation to wait for, so the accepted tap alone ends it.
        end();
    }
}

bool RushTapButton::message(const Message& message) {
    // A refused tap leaves m_tap in place, and the next touch tries again.
    if (message.kind == Message::Kind::Began && m_tap && m_tap()) {
        m_tap = nullptr;
        if (player()) {
            player()->setAnimation("effect_tap_Rushtap.ssd", 1);
        }
    }
    return false;
}

}  // namespace Quest
