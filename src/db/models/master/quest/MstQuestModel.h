#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "db/master/MstQuest.h"

// The quests of all areas, events, colosseum floors and co-op rooms. Lists offer the enabled ones.
class MstQuestModel : public masterdb3::MstQuest {
public:
    using MstQuest::MstQuest;

    // The event whose quests cost adventure keys.
    static constexpr int ADVENTURE_KEY_QUEST_ID = 320001;
    // The episode type by which an island's challenge is told from its story.
    static constexpr int CHALLENGE_EPISODE = 3;

    static int getQuestCountInArea(int areaId);
    static std::optional<MstQuestModel> getQuestModel(int questId);
    static std::vector<MstQuestModel> getQuestModels(int areaId);
    // By the boss of a colosseum group; a boss without quests has no entry.
    static std::map<int64_t, std::vector<int64_t>> getBossQuestIds(
        const std::vector<int64_t>& colosseumGroupBossIds);
};
