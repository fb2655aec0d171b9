#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/CharacterRecord.h"

namespace Quest {

struct Wave {
    int number = 1;
    bool isBoss = false;
    std::vector<CharacterRecord> characters;
};

// What the server has told about the quest that is played.
struct QuestData {
    int areaId = 0;
    int questId = 0;
    uint64_t userQuestId = 0;
    std::string title;
    std::vector<CharacterRecord> allyDeck;
    std::vector<Wave> waves;

    // Takes over the reply to the quest's start.
    void read(const ServerObject& reply);
};

}  // namespace Quest
