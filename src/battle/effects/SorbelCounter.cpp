/*
 * Shows the count of Sorbels in a small frame that fades in and out. Each tick() reads the count
 * from the field's status, moves the opacity one step towards shown or hidden, and lets dim()
 * match the brightness while the frame can be seen. The fields remember what was last set, so
 * tick() and dim() touch the sprites only on a change.
 */
#include "battle/effects/SorbelCounter.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr int kStep = 24;

}  // namespace

SorbelCounter::SorbelCounter(BattleRun& run)
    : BaseScreenElement(run),
      m_frame(UtilityForLayout::safeCreateForCCSprite("quest_ui_frame_sorbel.png")),
      m_number(RZLabelAtlas::create("0", RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20)) {
    m_frame->setPosition(PLACE);
    if (m_number) {
        m_number->setPosition({22.5f, 9.5f});
        m_frame->addChild(m_number, 20);
    }
    place(m_frame, ScreenDepth::ShipChip);
    m_frame->setVisible(false);
}

void SorbelCounter::tick() {
    const int count = m_run.battle->field.status.sorbelCount;
    // A Sorbel item still on the screen keeps the frame up even at a count of 0.
    const bool isShown =
        count > 0 || std::ranges::count(m_run.elements->all<RecoveryItem>(),
                                        RecoveryItem::Kind::Sorbel, &RecoveryItem::kind) > 0;
    // From 0 it takes 11 ticks to be opaque: ten reach 240, the last is cut to 255.
    const int opacity = std::clamp(m_opacity + (isShown ? kStep : -kStep), 0, 255);
    if (opacity != m_opacity) {
        m_opacity = opacity;
        m_frame->setVisible(opacity > 0);
        m_frame->setOpacity(static_cast<uint8_t>(opacity));
        if (m_number) {
            m_number->setOpacity(static_cast<uint8_t>(opacity));
        }
    }
    if (opacity > 0) {
        dim();
    }
    // Until it has faded, the last count stays.
    if (m_number && isShown && count != m_shown) {
        m_shown = count;
        m_number->setString(std::to_string(count));
    }
}

void SorbelCounter::dim() {
    constexpr int kDim = 128;
    // Without a chip on the screen none_of() is true as well, so the counter is dim.
    const bool isDim =
        std::ranges::none_of(m_run.elements->all<StatusChip>(), &StatusChip::mayBeTapped);
    // Darkens at once but brightens in steps: 128, 152 and so on to 248, then 255.
    const int brightness = isDim ? kDim : std::min(255, m_brightness + kStep);
    if (brightness != m_brightness) {
        m_brightness = brightness;
        const auto level = static_cast<uint8_t>(brightness);
        m_frame->setColor({level, level, level});
        if (m_number) {
            m_number->setColor({level, level, level});
        }
    }
}

}  // namespace Quest
