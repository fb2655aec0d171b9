/*
 * Tells whether a state bears on slots: five kinds are named outright, any other counts if the
 * table of rates has it as up or down.
 */
#include "battle/rules/SlotRates.h"

#include <algorithm>

namespace Quest {

bool changesSlots(StateKind kind) {
    switch (kind) {
    case StateKind::OwnSlotRateUp:
    case StateKind::OwnSlotRateDown:
    case StateKind::LosingSlotRateUp:
    case StateKind::SlotFavour:
    case StateKind::BlankSlots: return true;
    default:
        return std::ranges::any_of(SLOT_RATE_STATES, [kind](const SlotRateStates& states) {
            return kind == states.up || kind == states.down;
        });
    }
}

}  // namespace Quest
