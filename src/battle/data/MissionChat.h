#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/FieldLists.h"

namespace Quest {

struct MissionMessage {
    std::string message;
    bool isAlly = true;
    // The id is that of a group of characters.
    bool isGroup = false;
    int64_t id = 0;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.message, "message");
        field(self.isAlly);
        field(self.isGroup);
        field(self.id);
    }
};

// What characters say to each other when certain ones meet.
struct MissionChat {
    std::vector<MissionMessage> talk;
    std::vector<int> characterIds;
    std::vector<int> characterGroupIds;
    std::vector<uint64_t> enemyIds;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.talk, "talk");
        field(self.characterIds, "character_ids");
        field(self.characterGroupIds, "character_group_ids");
        field(self.enemyIds, "enemy_ids");
    }
};

}  // namespace Quest
