/*
 * Plays the binding of a ship's skill over its chip, one stage after another. update() reads the
 * party's state: a new bind brings up an aura, after which the shutter closes, and at its closed
 * frame the seal and the number of turns appear. When the bind ends, open() clears these away, and
 * the same shutter animation runs on to open again.
 */
#include "battle/bars/ShipBind.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actors/TeamStatus.h"
#include "battle/bars/PartyPanel.h"
#include "battle/bars/ShipChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/AtlasLabel.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr engine::Point kCover{-123.3f, 12.3f};
constexpr engine::Point kSeal{35, 34};
constexpr engine::Point kNumber{-27, 17};

}  // namespace

// The shutter isn't removed here: moveShutter() plays the rest of it and then takes it away. A
// "tell" that still waits is dropped without a call.
void ShipBind::open() {
    m_stage = Stage::Open;
    removePart(m_aura);
    removePart(m_seal);
    removePart(m_number);
    m_shownTurns = m_resisted = 0;
    m_tell = nullptr;
}

void ShipBind::close() {
    m_stage = Stage::Closing;
    removePart(m_aura);
    removePart(m_shutter);
    m_shutter = addAnimation(m_chip, "ship_attack_bind.ssd", 1, kCover, 14);
}

void ShipBind::seal() {
    m_stage = Stage::Sealed;
    m_seal = addAnimation(m_chip, "special_attack_seal.ssd", 1, kSeal, 15);
    if (m_seal) {
        m_seal->tail();
    }
    m_number = engine::AtlasLabel::create("", "font_number_16.png", 8, 13, '*');
    m_number->setAnchorPoint({0.5f, 0.5f});
    m_number->setPosition(kNumber);
    m_chip.addChild(m_number, 16);
}

void ShipBind::moveShutter() {
    if (!m_shutter) {
        // Without a shutter there is nothing to wait for, so the seal comes at once and the stages
        // still reach their end.
        if (m_stage == Stage::Closing) {
            seal();
        }
        return;
    }
    // Without the tag the number is negative, and the shutter counts as closed at its last frame.
    // Otherwise it is held at the tagged frame while the bind lasts.
    const int closed = m_shutter->getFrameNoOfTag("shutter_closed");
    const bool isClosed =
        closed < 0 ? m_shutter->isEndOfAnimation() : m_shutter->getCurrentFrame() >= closed;
    // The shutter finishes opening before a new bind closes it once more.
    const bool opens = m_stage == Stage::Open || m_stage == Stage::Threatened;
    if (opens || !isClosed) {
        m_shutter->next();
    } else if (m_stage == Stage::Closing) {
        seal();
    }
    // The ship is out of sight long before the shutter has closed.
    const int last = closed < 0 ? m_shutter->getTotalFrame() - 1 : closed;
    // If the closed frame is 60, the ship is hidden from frame 20 on; once the shutter may open,
    // it is seen again at once.
    m_ship.setVisible(opens || 3 * m_shutter->getCurrentFrame() < last);
    // In the frames after the closed one the shutter opens again.
    if (opens && m_shutter->isEndOfAnimation()) {
        removePart(m_shutter);
    }
}

void ShipBind::keepShowing(int resisted, std::function<void()> tell) {
    m_resisted = resisted;
    m_ticksSealed = 0;
    m_tell = std::move(tell);
}

void ShipBind::update(const TeamStatus& party) {
    const bool isBound = party.isInForce(StateKind::ShipBind);
    if (isBound && m_stage == Stage::Open) {
        m_stage = Stage::Threatened;
        m_aura = addAnimation(m_chip, "ship_attack_bind_aura.ssd", 1, kCover, 15);
    } else if (!isBound && m_stage != Stage::Open) {
        open();
    }
    if (m_aura) {
        m_aura->next();
    }
    if (m_stage == Stage::Threatened && (!m_aura || m_aura->isEndOfAnimation())) {
        close();
    }
    moveShutter();
    constexpr int kTicksWhole = 30;
    // The ticks count only while sealed and with somebody to tell, so the 30 begin in the tick
    // that brings the seal.
    if (m_stage == Stage::Sealed && m_tell && ++m_ticksSealed == kTicksWhole) {
        m_resisted = 0;
        // The function is taken out before it is called, so it runs once and may call
        // keepShowing() itself.
        std::exchange(m_tell, nullptr)();
    }
    // With 2 turns left and 3 resisted this shows 5, and 2 after "tell". A bind with none left
    // still shows 1, so the 0 from open() differs and a new label gets its text.
    const int turns = std::max(1, party.state(StateKind::ShipBind).left()) + m_resisted;
    if (m_number && std::exchange(m_shownTurns, turns) != turns) {
        m_number->setString(std::to_string(turns));
    }
}

ShipBind* findShipBind(const BattleRun& run) {
    for (ShipChip* const chip : run.elements->all<ShipChip>()) {
        if (ShipBind* const bind = chip->bind()) {
            return bind;
        }
    }
    // The panel is asked only if no ship chip has a bind.
    auto* const panel = run.elements->find<PartyPanel>();
    return panel ? panel->bind() : nullptr;
}

}  // namespace Quest
