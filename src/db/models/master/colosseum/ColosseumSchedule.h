#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct ColosseumBossData {
    int64_t id = 0;
    int64_t groupId = 0;
    int64_t characterId = 0;
    std::string title;
    int sequence = 0;
    // Where it stands; -1 for a boss that the player opened.
    int x = -1;
    int y = -1;
    double scale = -1;

    // How far the player is with its quests.
    bool isUntried = false;
    int questCount = 0;
    int clearedCount = 0;

    // The bonus of its quests, and until when the player has opened it.
    std::string bonusIconFileName;
    std::string bonusMiniIconFileName;
    int64_t bonusFinishTime = 0;
    int64_t openFinishTime = 0;
};

// A floor of the colosseum.
struct ColosseumGroup {
    int64_t id;
    int64_t eventId;
    int64_t areaId;
    int sequence;
    std::string title;
    std::vector<ColosseumBossData> bosses;
};

// A time for which the colosseum is open.
struct ColosseumSchedule {
    int64_t id;
    int64_t startTime;
    int64_t endTime;
    std::vector<ColosseumGroup> groups;
};
