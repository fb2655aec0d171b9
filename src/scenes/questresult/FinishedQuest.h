#pragma once

#include <map>

#include "battle/data/CoopBattle.h"
#include "battle/data/QuestData.h"
#include "battle/data/RaidQuest.h"

namespace Quest {
struct Battle;
}

// What the result needs to know of a battle for two.
struct FinishedCoop {
    bool isCoop = false;
    bool isRandomMatching = false;
    uint64_t roomId = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.isCoop, self.isRandomMatching, self.roomId);
    }
};

// A won quest, as the battle hands it over.
struct FinishedQuest {
    FinishedQuest() = default;
    FinishedQuest(const Quest::Battle& battle, bool isAutoUsed);

    // The same quest, with the same crew and helper.
    Quest::QuestChoice asChoice() const;

    int areaId = -1;
    int questId = -1;
    uint64_t userQuestId = 0;
    int clearTurn = 0;
    Quest::ColosseumFloor colosseum;
    int voyageQuestMissionLevel = 0;
    int previousAreaId = -1;
    int previousQuestId = -1;
    // Of the crew, by character, before the quest raised it.
    std::map<int, int> proficiencies;
    Quest::Helper helper;
    Quest::RaidQuest raid;
    int deckType = 0;
    int deckNumber = -1;
    FinishedCoop coop;

    // Told to the server only.
    Quest::QuestResult record;
    std::vector<Quest::FellowRank> fellowRanks;
    std::vector<int> scenarioIds;  // that the player has seen
    bool isAutoUsed = false;

    // As it is kept for the next start, behind the server's reply.
    template <class Self, class Field>
    static void keptFields(Self& self, Field&& field) {
        listFields(field, self.areaId, self.questId, self.userQuestId, self.clearTurn,
                   self.colosseum.colosseumId, self.colosseum.colosseumBossCharacterId,
                   self.colosseum.isEventOpenColosseum, self.previousAreaId, self.previousQuestId,
                   self.proficiencies, self.helper, self.raid, self.deckType, self.deckNumber,
                   self.coop);
    }
};
