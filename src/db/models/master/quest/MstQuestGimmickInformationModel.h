#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "db/master/MstQuestGimmickInformation.h"

// What the enemies of a quest do that the player should know, battle by battle, and who is good
// against them.
class MstQuestGimmickInformationModel : public masterdb3::MstQuestGimmickInformation {
public:
    using MstQuestGimmickInformation::MstQuestGimmickInformation;

    struct Gimmick {
        std::vector<int64_t> iconIds;
        std::vector<std::string> texts;
        std::vector<std::string> conditionTexts;
    };
    // What sets a gimmick off; the other three have a picture only.
    enum TRIGGER {
        TRIGGER_PREEMPTIVE = 1,
        TRIGGER_DEATH = 4,
        TRIGGER_SKILL_BREAKING = 5,
        TRIGGER_NONE = 7,
        TRIGGERS = 7,
    };
    struct Wave {
        const std::vector<Gimmick>& gimmicksOf(int trigger) const { return gimmicks[trigger - 1]; }

        std::string name;  // of the battle: "A"
        int pattern = 0;   // from 1, where a battle can go several ways
        int number = 0;    // in co-op quests, which put their battles in order
        std::string levelConditionText;
        std::string layout;
        std::vector<std::string> enemyStatuses;
        int minTrailLevel = 0;
        int maxTrailLevel = 0;
        std::array<std::vector<Gimmick>, TRIGGERS> gimmicks;
    };
    struct Information {
        int questId = 0;  // when there is something to tell
        std::vector<int64_t> recommendCharacterIds;
        std::vector<Wave> waves;
    };

    static Information getGimmickInformationFromQuestId(int questId, bool isCoop);
    static std::vector<int64_t> getRecommendCharacterIdsFromQuestId(int questId);
};
