#pragma once

#include <cstdint>
#include <string>

#include "battle/data/CoopBattle.h"
#include "battle/data/FieldLists.h"
#include "battle/data/Helper.h"
#include "battle/data/RaidQuest.h"

namespace Quest {

struct ColosseumFloor {
    bool isColosseum = false;
    int colosseumId = -1;
    int64_t colosseumBossCharacterId = -1;
    bool isEventOpenColosseum = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.isColosseum, self.colosseumId, self.colosseumBossCharacterId,
                   self.isEventOpenColosseum);
    }
};

// The quest before, which an extra quest continues.
struct PreviousQuest {
    int questId = -1;
    int areaId = -1;
    int deckType = 0;
    int deckPosition = 0;
    Helper helper;
    uint64_t userQuestId = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.questId, self.areaId, self.deckType, self.deckPosition, self.helper,
                   self.userQuestId);
    }
};

// What is settled before the battle: which quest, and who goes. It begins where the player chooses
// the quest; each screen on the way adds what is chosen there and hands it on. It stays when the
// server's reply is read.
struct QuestChoice {
    int questId = 1;
    int areaId = -1;
    // How often the player has cleared the quest before.
    int clearCount = 0;
    bool hasQuestConditionType4 = false;
    // The main crews, or those of the board game, the raid and the co-op event.
    int deckType = 0;
    // Counts from 1.
    int deckPosition = 0;
    // The quest brings crew and helper.
    bool isDeckLent = false;
    int mapGameBossPosition = -1;
    ColosseumFloor colosseumData;
    RaidQuest raid;
    // One without a user id stands for nobody.
    Helper helper;
    int increasedResultCoefficient = 1;
    int voyageQuestMissionLevel = 0;
    int trailBeginnerTutorial = 0;
    bool retry = false;
    PreviousQuest prevQuestData;
    // Whoever met his partner before names the room and him; the others are matched as the battle
    // opens.
    CoopBattle multiBattleData;
    std::string title;

    bool isMultiBattle() const { return multiBattleData.isMultiBattle; }
};

}  // namespace Quest
