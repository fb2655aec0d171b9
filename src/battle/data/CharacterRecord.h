#pragma once

#include <cstdint>
#include <string>

#include "framework/json/ServerObject.h"

namespace Quest {

// A character as the server describes it for one battle.
struct CharacterRecord {
    bool isEmpty = true;
    int column = 1;
    int row = 1;
    float x = 0;
    float y = 0;
    float scale = 1;
    bool reverse = false;
    uint64_t userCharacterId = 0;
    int characterId = -1;
    int level = 1;
    int64_t health = 500;
    int64_t attack = 80;
    int attribute = 1;
    int characterType = 0;
    int unitSize = 2;
    int movementSpeed = 15;
    int combo = 0;
    std::string tapDifficulty;
    std::string motionSsdPrefix;
    int attackDestination = 1;
    float attackDestinationOffset = 0;
    // Friend or guest.
    bool isFellow = false;
    // Of an enemy.
    int attackInterval = 1;
    int startAt = 1;

    static CharacterRecord read(const ServerObject& json);
};

}  // namespace Quest
