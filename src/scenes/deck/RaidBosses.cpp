/*
 * Goes once through the table of raid quests and turns the fitting rows of one event into bosses,
 * in the table's order. A chosen boss first settles the difficulty that the rows are compared
 * with; without one, a fixed lower bound decides.
 */
#include "scenes/deck/RaidBosses.h"

#include "db/models/MasterTable.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/raid/MstVinclaBattleEventQuestModel.h"

using Quest::RaidQuest;
using Row = MstVinclaBattleEventQuestModel;

namespace {

constexpr int kSuperBossDifficulty = 10;

bool isSuper(const Row& row) {
    return row.questType.value() == "VinclaBattleEventQuest::SuperBoss";
}

// A quest that can't be found counts as difficulty 0.
int difficultyOf(int64_t questId) {
    const auto quest = MstQuestModel::getQuestModel(static_cast<int>(questId));
    return quest ? quest->difficulty.value() : 0;
}

}  // namespace

std::vector<CrewBoss> listRaidBosses(int eventId, const RaidQuest* raid) {
    const bool isChosen = raid && raid->questType != RaidQuest::Type::Normal;
    int difficulty = 0;
    if (isChosen) {
        // If a friend has called for help, the player may not know the boss's quest yet.
        const auto* const chosen = masterRow<Row>(raid->eventQuestId);
        // An unknown row is treated like a super boss, so the difficulty becomes 10 and the lookup
        // through the null row is avoided.
        difficulty =
            !chosen || isSuper(*chosen) ? kSuperBossDifficulty : difficultyOf(chosen->questId);
    }
    std::vector<CrewBoss> bosses;
    for (const Row& row : masterTable<Row>().all()) {
        if (row.vinclaBattleEventId != eventId) {
            continue;
        }
        const auto quest = MstQuestModel::getQuestModel(static_cast<int>(row.questId));
        const bool isNormal = row.questType.value() == "VinclaBattleEventQuest::Normal";
        // If the chosen boss has difficulty 7, the super bosses stay, and so do other rows of
        // exactly 7 that aren't normal. Without a choice, any row from 10 upwards stays, even a
        // normal one. The quest is tested first because its values are read here and below.
        const bool isShown =
            quest && (isChosen ? isSuper(row) || (!isNormal && quest->difficulty == difficulty)
                               : quest->difficulty >= kSuperBossDifficulty);
        if (isShown) {
            bosses.push_back({.kind = isSuper(row) ? CrewBoss::SuperBoss : CrewBoss::Boss,
                              .characterId = static_cast<int>(quest->bossCharacterId),
                              .attribute = row.bossTrademark,
                              .questId = static_cast<int>(row.questId)});
        }
    }
    return bosses;
}
