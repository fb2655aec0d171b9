#pragma once

#include <optional>
#include <string>
#include <vector>

#include "db/master/MstBonusEventSchedule.h"

// What the quests of an area give or cost less for a time.
struct BonusInfo {
    int bonusId = -1;
    int64_t finishTime = 0;  // below 1 for no end
    std::string iconFileName;
    std::string miniIconFileName;
    std::string linkUrl;
    double heightRate = 0;
};

// The bonuses that run now in an area; of several the one that began last.
class QuestBonuses {
public:
    explicit QuestBonuses(int areaId);

    // One for the event that the quest belongs to goes before one for all.
    std::optional<BonusInfo> find(int questId, const std::string& eventType) const;
    // For any quest, as the world map shows it.
    std::optional<BonusInfo> findAny() const;

private:
    using Schedule = masterdb4::MstBonusEventSchedule;

    std::vector<Schedule> m_schedules;
};

// The bonus that runs now in an event of the board game.
std::optional<BonusInfo> findBoardGameBonus(int64_t eventId);
