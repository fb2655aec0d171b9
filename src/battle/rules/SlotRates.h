#pragma once

#include <array>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"

namespace Quest {

// The states that let a slot come more and less often. Others have none.
struct SlotRateStates {
    Slot slot;
    StateKind up;
    StateKind down;
};
inline constexpr std::array SLOT_RATE_STATES{
    SlotRateStates{Slot::Power, StateKind::SlotRateUpPower, StateKind::SlotRateDownPower},
    SlotRateStates{Slot::Technical, StateKind::SlotRateUpTechnical,
                   StateKind::SlotRateDownTechnical},
    SlotRateStates{Slot::Speed, StateKind::SlotRateUpSpeed, StateKind::SlotRateDownSpeed},
    SlotRateStates{Slot::Heart, StateKind::SlotRateUpHeart, StateKind::SlotRateDownHeart},
    SlotRateStates{Slot::Intellect, StateKind::SlotRateUpIntellect,
                   StateKind::SlotRateDownIntellect},
    SlotRateStates{Slot::Wa, StateKind::WaRateUp, StateKind::WaRateDown},
    SlotRateStates{Slot::Sorbel, StateKind::SorbelRateUp, StateKind::SorbelRateDown},
    SlotRateStates{Slot::Rainbow, StateKind::RainbowRateUp, StateKind::RainbowRateDown},
    SlotRateStates{Slot::Giant, StateKind::GiantRateUp, StateKind::GiantRateDown},
    SlotRateStates{Slot::Obstacle, StateKind::ObstacleRateUp, StateKind::ObstacleRateDown},
    SlotRateStates{Slot::Meat, StateKind::MeatRateUp, StateKind::MeatRateDown},
    SlotRateStates{Slot::Cooperation, StateKind::CooperationRateUp, StateKind::CooperationRateDown},
    SlotRateStates{Slot::Bomb, StateKind::BombRateUp, StateKind::BombRateDown},
};

// Whether a state changes which slots come, or whom they suit. Both sides can set those.
bool changesSlots(StateKind kind);

}  // namespace Quest
