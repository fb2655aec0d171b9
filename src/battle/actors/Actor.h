#pragma once

#include "battle/data/Codes.h"
#include "engine/Object.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

struct CharacterStatus {
    ActionState actionState = ActionState::Idle;
    bool actedThisTurn = false;
    bool hasAttacked = false;
};

struct CharacterPlace {
    int column = 1;
    int row = 1;
    float x = 0;
    float y = 0;
    float currentX = 0;
    float currentY = 0;
};

// A character in the battle, ally or enemy. Its party owns it; everybody else points to it weakly.
class Actor : public engine::Object {
public:
    CharacterStatus status;
    CharacterPlace transform;

    Team team = Team::None;
    // The place in its party, for the whole battle.
    int originalSlotIndex = 0;
    // The chip that stands for it now.
    int slotIndex = 0;
    Motion motion = Motion::None;
    int motionFrame = 0;
    WeakPointer<Actor> target;

    // Not dying and not dead.
    bool isStanding() const { return status.actionState < ActionState::Dying; }
};

}  // namespace Quest
