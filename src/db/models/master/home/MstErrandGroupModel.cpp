/*
 * Works out when groups of errands run and when they end. The period functions turn a moment into
 * the game day, week or month around it, and getPeriod cuts that down to the group's own dates.
 * getLastStartAt builds on getPeriod, whereas the two getAvailable functions go by the stored
 * dates alone.
 */
#include "db/models/master/home/MstErrandGroupModel.h"

#include <algorithm>

#include "db/models/Period.h"
#include "db/models/RZAppConfig.h"
#include "db/models/Rows.h"
#include "db/models/master/home/MstErrandModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"

using lussetBase::util::LTDateTime;
using Model = MstErrandGroupModel;
using UtilityForDateTime::getUnsetTime;

static constexpr int kDay = 86400;

// The beginning of the game's day.
static LTDateTime gameDay(int64_t now) {
    return LTDateTime(UtilityForDateTime::getGameDayStart(now));
}

Model::Period Model::getDailyPeriod(int64_t now) {
    const int64_t start = gameDay(now).timeStamp();
    return {start, start + kDay};
}

Model::Period Model::getWeeklyPeriod(int64_t now) {
    // With Sunday as 0, the shift makes Monday 0 and Sunday 6: Wednesday gives (3 + 6) % 7 = 2
    // days back. The weekday is that of the game day, so the small hours of Monday still belong to
    // the week before.
    const int daysSinceMonday = (gameDay(now).wday() + 6) % 7;
    const int64_t start = getDailyPeriod(now).start - daysSinceMonday * kDay;
    return {start, start + 7 * kDay};
}

Model::Period Model::getMonthlyPeriod(int64_t now) const {
    const LTDateTime today = gameDay(now);
    LTDateTime start = today;
    // In early March the 30th of February is still to come, too.
    for (int monthsAgo = 0; monthsAgo <= 2; ++monthsAgo) {
        // On 1 March with a dayOfMonth of 30, 30 March and the rolled-over 30 February both lie
        // ahead, so 30 January is taken. In January the month goes down to 0 or below, which
        // LTDateTime has to carry into the year before.
        start = LTDateTime(today.year(), today.month() - monthsAgo, dayOfMonth, today.hour(), 0, 0);
        if (start <= today) {
            break;
        }
    }
    const LTDateTime end(start.year(), start.month() + 1, start.day(), start.hour(), 0, 0);
    return {start.timeStamp(), end.timeStamp()};
}

Model::Period Model::getPeriod(int64_t now) const {
    const Period own{startAt->timeStamp(), endAt->timeStamp()};
    Period current;
    if (gloupType == TYPE_DAILY) {
        current = getDailyPeriod(now);
    } else if (gloupType == TYPE_WEEKLY) {
        current = getWeeklyPeriod(now);
    } else if (gloupType == TYPE_PREMIUM && dayOfMonth > 0) {
        current = getMonthlyPeriod(now);
    } else {
        return own;
    }
    // An unset side leaves the current period as it is; otherwise the narrower date wins. A group
    // that lies wholly outside the current period ends up with an end no later than its start, so
    // it never counts as open.
    return {own.start == getUnsetTime() ? current.start : std::max(own.start, current.start),
            own.end == getUnsetTime() ? current.end : std::min(own.end, current.end)};
}

int64_t Model::getLastStartAt(const std::string& groupType, int userRank, int64_t now) {
    if (groupType == TYPE_SPECIAL &&
        userRank < RZAppConfig::getInstance().userRankForSpecialErrand) {
        return -1;
    }
    int64_t last = -1;
    for (const Model& group : findRows<Model>(GloupType == groupType).all()) {
        const Period period = group.getPeriod(now);
        // The errand check is a query for each group, so it comes last and runs only for open
        // groups that would beat the newest so far.
        if (period.start > last && isOpen(now, period.start, period.end) &&
            MstErrandModel::hasErrandGroup(group.serverId)) {
            last = period.start;
        }
    }
    return last;
}

std::string Model::getGroupType(int64_t groupId) {
    return findRows<Model>(ServerId == groupId).first(&Model::gloupType, "");
}

int Model::getErrandGroupCategory(int64_t groupId) {
    return findRows<Model>(ServerId == groupId).first(&Model::category, -1);
}

std::vector<Model> Model::getAvailableModelsOf(const std::vector<int64_t>& groupIds, int64_t now) {
    return findRows<Model>(ServerId.in(groupIds) && isOpen<Model>(now)).all();
}

std::optional<int64_t> Model::getAvailableEarliestEndAtOf(const std::vector<int64_t>& groupIds,
                                                          int64_t now) {
    std::optional<int64_t> earliest;
    for (const Model& group : getAvailableModelsOf(groupIds, now)) {
        const int64_t end = group.endAt->timeStamp();
        // An unset end counts as later than any date, so it stays only until a dated one turns up:
        // ends of unset, 500 and 300 give 300.
        if (!earliest || *earliest == getUnsetTime() ||
            (end != getUnsetTime() && end < *earliest)) {
            earliest = end;
        }
    }
    return earliest;
}
