#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "db/master/MstEventSchedule.h"

// When events run. Some give each player a limited time from the first visit on.
class MstEventScheduleModel : public masterdb4::MstEventSchedule {
public:
    using MstEventSchedule::MstEventSchedule;

    // The end of the player's own time; 0 without a limit or before the first visit.
    int64_t calculateTimeLimit() const;
    // Both for this player. A finish of -1 stands for no end.
    int64_t getStartTime() const;
    int64_t getFinishTime() const;
    // Until when the list draws attention to the event; -1 for not at all.
    int64_t getAttentionFinishTime() const;

    static std::optional<MstEventScheduleModel> getModel(int64_t eventId);
    // Without those whose time has run out for the player.
    static std::vector<MstEventScheduleModel> getAvailableEventSchedule(
        std::vector<MstEventScheduleModel> schedules, int64_t now);
    // In seconds, whatever its name; 0 for no limit.
    static int getTimeLimitToMinutes(int scheduleId);
    // Whether the player must first be told of the limit.
    static bool isNeedTimeLimitPopup(int scheduleId);

private:
    int timeLimit() const;
    int64_t shortened(int64_t finish) const;
};
