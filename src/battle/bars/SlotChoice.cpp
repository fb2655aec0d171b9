/*
 * Lets the player drag slots from one party member to another for a limited number of exchanges. A
 * touch that begins on the slot end of a chip lifts an orb, later events of that finger move it,
 * and a release over another eligible member swaps the two slots and takes one off the count. The
 * tick repaints the count and ends the choice once no exchange is left or possible. The hold on
 * Wait::Choice lasts as long as the element itself, and its destructor closes the panel.
 */
#include "battle/bars/SlotChoice.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/CountPanel.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Slots.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/Answers.h"
#include "battle/special/Readiness.h"
#include "ui/util/NodeTree.h"

namespace Quest {
namespace {

constexpr int kMostSlots = 9;
// A slot that a finger has picked up.
constexpr float kLifted = 1.6f;
constexpr uint8_t kThin = 192;

}  // namespace

// The count is held between 0 and 9, so 12 becomes 9 and -1 becomes 0. With 0 the first tick ends
// the choice.
SlotChoice::SlotChoice(BattleRun& run, const SkillEffect& effect)
    : BaseScreenElement(run),
      m_left(std::clamp(static_cast<int>(effect.args.integer("count")), 0, kMostSlots)),
      m_wait(run.waits->hold(Wait::Choice)) {
    if (run.hasPlayer) {
        m_panel = run.elements->add<CountPanel>(
            CountPanel::Look{"quset_ui_slotchange.png", 211, 210}, m_left);
    }
}

SlotChoice::~SlotChoice() {
    letGo();
    if (m_panel) {
        m_panel->close();
    }
}

// Answers null when no chip lies there or its owner fails the test. StatusChip::at() passes over
// the partner's chips, so the members found are on the own field.
Actor* SlotChoice::memberAt(const engine::Point& position,
                            bool (*isMeant)(const Actor& ally)) const {
    return m_run.battle->field.allies.find([&](const Actor& ally) {
        const StatusChip* const chip = StatusChip::at(m_run, ally.slotIndex);
        return chip && chip->covers(position) && isMeant(ally);
    });
}

void SlotChoice::tick() {
    const BattleField& field = m_run.battle->field;
    if (m_panel) {
        m_panel->show(m_left);
    }
    // A menu that opens takes the finger away, so the slot is let go.
    if (m_run.waits->any({Wait::Menu})) {
        letGo();
    }
    if (m_left <= 0 || !m_run.hasPlayer || field.status.teamHp <= 0 || !canMoveSlots(field)) {
        // What depends on slots may be ready now.
        m_run.logic->apply(refreshReadiness);
        end();
    }
}

bool SlotChoice::message(const Message& message) {
    Actor* const dragged = m_dragged.get();
    // The menu may be opened meanwhile.
    if (m_run.waits->any({Wait::Menu})) {
        // A release that comes now is not seen here; tick() drops the slot instead.
        return false;
    }
    switch (message.kind) {
    case Message::Kind::Began: {
        // While a slot is up, a second finger finds no member and so cannot pick up another.
        Actor* const member = dragged ? nullptr : memberAt(message.position, mayGiveSlot);
        const StatusChip* const chip = member ? StatusChip::at(m_run, member->slotIndex) : nullptr;
        if (chip && chip->coversSlot(message.position)) {
            m_dragged = member;
            m_finger = message.finger;
            m_orb = chip->createSlotOrb();
            m_orb->setPosition(message.position);
            m_orb->setScale(kLifted);
            UtilityForKorvel::setOpacity(m_orb.get(), kThin);
            m_run.elements->screenLayer().addChild(m_orb,
                                                   static_cast<int>(ScreenDepth::Choice + 2));
        }
        break;
    }
    case Message::Kind::Moved:
        if (dragged && message.finger == m_finger) {
            m_orb->setPosition(message.position);
        }
        break;
    case Message::Kind::Ended:
    case Message::Kind::Cancelled:
        if (dragged && message.finger == m_finger) {
            Actor* const other = memberAt(message.position, mayTakeSlot);
            // The local pointer was taken from m_dragged at the top, so it outlasts this call,
            // which clears the field.
            letGo();
            if (message.kind == Message::Kind::Ended && other && other != dragged) {
                swap(*dragged, *other);
            }
        }
        break;
    case Message::Kind::BackKey: break;
    }
    // One is the state before the event, the other the state after it, so both picking a slot up
    // and dropping it count as handled.
    return dragged || m_dragged;
}

// May be called with nothing picked up, as tick() and the destructor do.
void SlotChoice::letGo() {
    m_dragged = nullptr;
    if (m_orb) {
        m_orb->removeFromParent();
        m_orb = nullptr;
    }
}

void SlotChoice::swap(Actor& one, Actor& other) {
    // Copied first, because the next call overwrites it.
    const Slot slot = one.status.chanceSlot;
    Outcome outcome;
    setSlot(one, other.status.chanceSlot, outcome);
    setSlot(other, slot, outcome);
    m_run.logic->show(outcome);
    playBattleSE("se_quest_combo_success.ogg");
    --m_left;
}

}  // namespace Quest
