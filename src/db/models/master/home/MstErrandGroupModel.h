#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstErrandGroup.h"

// Timed missions that are offered together. Some groups begin anew each day, week or month.
class MstErrandGroupModel : public masterdb7::MstErrandGroup {
public:
    using MstErrandGroup::MstErrandGroup;

    static constexpr const char* TYPE_DAILY = "ErrandGroup::Daily";
    static constexpr const char* TYPE_WEEKLY = "ErrandGroup::Weekly";
    static constexpr const char* TYPE_PREMIUM = "ErrandGroup::Premium";
    static constexpr const char* TYPE_SPECIAL = "ErrandGroup::Special";
    static constexpr const char* TYPE_ROOKIE_NORMAL = "ErrandGroup::Rookie::Normal";
    static constexpr const char* TYPE_ROOKIE_STEADY = "ErrandGroup::Rookie::Steady";
    static constexpr const char* TYPE_MIDDLE = "ErrandGroup::Middle";
    static constexpr const char* TYPE_MASTER = "ErrandGroup::Master";
    static constexpr const char* TYPE_CHALLENGE = "ErrandGroup::Challenge";
    static constexpr const char* TYPE_PANEL = "ErrandGroup::Panel";
    static constexpr const char* TYPE_FRIEND = "ErrandGroup::Friend";

    struct Period {
        int64_t start;
        int64_t end;
    };

    // The game's day and week begin at four o'clock.
    static Period getDailyPeriod(int64_t now);
    static Period getWeeklyPeriod(int64_t now);
    // The current one of this group; a side may be unset.
    Period getPeriod(int64_t now) const;

    // When the newest of the open groups of a type has begun, of those that have errands; -1 for
    // none. Special errands are only for players of a certain rank.
    static int64_t getLastStartAt(const std::string& groupType, int userRank, int64_t now);
    // Empty, or -1, for an unknown group.
    static std::string getGroupType(int64_t groupId);
    static int getErrandGroupCategory(int64_t groupId);

    // By their own dates alone.
    static std::vector<MstErrandGroupModel> getAvailableModelsOf(
        const std::vector<int64_t>& groupIds, int64_t now);
    // When the first of them ends: the unset time when none does; nothing when none is open.
    static std::optional<int64_t> getAvailableEarliestEndAtOf(const std::vector<int64_t>& groupIds,
                                                              int64_t now);

private:
    Period getMonthlyPeriod(int64_t now) const;
};
