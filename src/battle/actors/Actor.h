#pragma once

#include <cstdint>
#include <string>

#include "battle/actors/HitFrames.h"
#include "battle/data/Codes.h"
#include "engine/Object.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

struct CharacterParameter {
    uint64_t userCharacterId = 0;
    int characterId = -1;
    Attribute attribute = Attribute::Power;
    Attribute changedAttribute = Attribute::None;
    CharacterType characterType = CharacterType::None;
    int unitSize = 2;  // 1 to 5
    int64_t health = 500;
    int64_t maxHealth = 500;
    int64_t attack = 80;
    int defense = 60;
    // How near it goes to its target, and how far beside that point it stands.
    int attackDestination = 1;
    float attackDestinationOffset = 0;
    int movementSpeed = 15;
    // Both are part of the name of its hit marks.
    int combo = 0;
    std::string tapDifficulty;
    std::string motionSsdPrefix;
    bool isLeader = false;
    bool isFriendLeader = false;
    bool isGuestLeader = false;

    int unitWidth() const;
    int unitHeight() const;
};

struct CharacterStatus {
    ActionState actionState = ActionState::Idle;
    bool actedThisTurn = false;
    bool hasAttacked = false;
    // The rest of its attack is cut short.
    bool attackRequested = false;
    // How many attackers went before it when it was tapped; -1 waits for none.
    int waitMark = 0;
    int tapOrder = -1;
    Slot chanceSlot = Slot::Blank;
};

struct CharacterAbnormalState {
    int blownTurns = 0;
    int bindTurns = 0;
    bool fainted = false;
};

struct CharacterPlace {
    int column = 1;
    int row = 1;
    float x = 0;
    float y = 0;
    float scale = 1;
    float currentX = 0;
    float currentY = 0;
    float currentScale = 1;
    bool reverse = false;
};

struct EnemyAI {
    int attackInterval = 1;
    // 0: it attacks in this turn; below that never.
    int attackTurns = 1;
};

// A character in the battle, ally or enemy. Its party owns it; everybody else points to it weakly.
class Actor : public engine::Object {
public:
    CharacterParameter parameter;
    CharacterStatus status;
    CharacterAbnormalState abnormalState;
    CharacterPlace transform;
    EnemyAI enemyAI;

    Team team = Team::None;
    // The place in its party, for the whole battle.
    int originalSlotIndex = 0;
    // The chip that stands for it now.
    int slotIndex = 0;
    Motion motion = Motion::None;
    int motionFrame = 0;
    HitFrames attackHitFrames;
    Timing lastTapTiming = Timing::None;
    WeakPointer<Actor> target;

    // Not dying and not dead.
    bool isStanding() const { return status.actionState < ActionState::Dying; }
    bool isDead() const { return status.actionState == ActionState::Dead; }
    bool isAlive() const { return parameter.health > 0; }
    bool isBlownAway() const { return abnormalState.blownTurns > 0; }
    bool isBound() const { return abnormalState.bindTurns > 0; }
    // The number in the names of its files.
    std::string fileKey() const;
};

}  // namespace Quest
