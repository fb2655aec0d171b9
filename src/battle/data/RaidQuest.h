/*
 * Holds what is known of a raid: the boss, another player's call for help against one, and the
 * raid quest chosen. They nest, as a RaidQuest contains a RaidRescue and that contains a RaidBoss,
 * so listing the fields of the outermost walks through all three. The lists give no names, so they
 * rely on the order of the members. QuestChoice carries a RaidQuest, but QuestData::fields leaves
 * it out, so it has to be stored by a list of its own.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/CharacterRecord.h"
#include "battle/data/FieldLists.h"

namespace Quest {

// A boss of a raid, as the server reports it for a player.
struct RaidBoss {
    int64_t spareValue = 0;
    // Unsigned, so it starts at 0 where the signed ids start at -1.
    uint64_t userBossId = 0;
    int eventId = -1;
    int eventQuestId = -1;
    int64_t bossId = -1;
    int level = 1;
    int64_t health = 0;
    // Starts at 1, so that a share of health worked out from an unfilled record doesn't divide by
    // zero.
    int64_t maxHealth = 1;
    int64_t requestExpiredAt = 0;
    int64_t requestedAt = 0;
    bool allRequestsExpired = false;
    bool allRequestsLost = false;
    int rewardSuperBossTicketCount = 0;
    int additionalLevel = 0;
    int trademarkAfterLevelUp = 0;
    std::vector<StaminaTrademark> staminaTrademarks;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.spareValue, self.userBossId, self.eventId, self.eventQuestId,
                   self.bossId, self.level, self.health, self.maxHealth, self.requestExpiredAt,
                   self.requestedAt, self.allRequestsExpired, self.allRequestsLost,
                   self.rewardSuperBossTicketCount, self.additionalLevel,
                   self.trademarkAfterLevelUp, self.staminaTrademarks);
    }
};

// Another player has asked for help against his boss.
struct RaidRescue {
    std::string userName;
    bool isFromFellow = false;
    int64_t expiredAt = 0;
    // Filled with its own starting values even when nobody has asked for help.
    RaidBoss boss;
    int questId = -1;
    int bossCharacterId = -1;
    std::string difficultyIcon;
    int bossTrademark = 1;
    int64_t requestId = -1;
    bool isFromAllianceMember = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.userName, self.isFromFellow, self.expiredAt, self.boss, self.questId,
                   self.bossCharacterId, self.difficultyIcon, self.bossTrademark, self.requestId,
                   self.isFromAllianceMember);
    }
};

// The raid's quest that the player has chosen, as far as it outlives an interruption.
struct RaidQuest {
    // The numbers follow from the order, None 0 to Rescue 4; a new type put in between would shift
    // those after it.
    enum class Type : int32_t { None = 0, Normal, Boss, SuperBoss, Rescue };

    bool isVinclaBattle = false;
    Type questType = Type::None;
    // An int, while RaidBoss has 64 bits for its bossId; copying from there narrows the number.
    int bossId = -1;
    // The boss's userCharacterId in the quest.
    int bossQuestEnemyId = -1;
    int bossLevel = 1;
    int bossTrademark = 0;
    int rewardSuperBossTicketCount = 0;
    int64_t bossHp = 0;
    int64_t bossHpAfterLose = 0;
    // At least 1 from the start, like maxHealth of a RaidBoss.
    int64_t bossMaxHp = 1;
    int eventId = -1;
    int eventQuestId = -1;
    RaidRescue rescueRequest;
    int64_t bossDamageAtLose = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.isVinclaBattle, self.questType, self.bossId, self.bossQuestEnemyId,
                   self.bossLevel, self.bossTrademark, self.rewardSuperBossTicketCount, self.bossHp,
                   self.bossHpAfterLose, self.bossMaxHp, self.eventId, self.eventQuestId,
                   self.rescueRequest, self.bossDamageAtLose);
    }
};

}  // namespace Quest
