/*
 * Works out when an event starts and ends for this player. The schedule's own dates are combined
 * with the time limit in the row's JSON and the moment at which the player started, which
 * UserTimeLimitEventModel keeps by the schedule's server id, not by the event id.
 */
#include "db/models/master/event/MstEventScheduleModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/user/UserTimeLimitEventModel.h"
#include "framework/core/PackedDate.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstEventScheduleModel;

int Model::timeLimit() const {
    const JsonTree tree(conditionJson);
    // Negative limits become 0, so the callers can take any other value as a real limit.
    return std::max(static_cast<int>(ServerObject(tree).integer("time_limit")), 0);
}

int64_t Model::calculateTimeLimit() const {
    const int limit = timeLimit();
    const int64_t started = limit ? UserTimeLimitEventModel::getStartedTime(serverId) : 0;
    // A start at 1000 with a limit of 3600 ends at 4600. A start of 0 means not started yet.
    return started ? started + limit : 0;
}

int64_t Model::getStartTime() const {
    const int64_t started = timeLimit() ? UserTimeLimitEventModel::getStartedTime(serverId) : 0;
    return started ? started : scheduleStart(startDate, startTime, dayOfWeek);
}

int64_t Model::shortened(int64_t finish) const {
    const int64_t limit = calculateTimeLimit();
    // The earlier end wins, and a finish of 0 or below counts as open. With a limit of 4600, a
    // finish of -1 gives 4600 and one of 4000 stays 4000.
    return limit > 0 && (finish <= 0 || limit < finish) ? limit : finish;
}

int64_t Model::getFinishTime() const {
    return shortened(scheduleFinish(finishDate, finishTime, dayOfWeek));
}

int64_t Model::getAttentionFinishTime() const {
    if (attentionTabDisplayFinishDate < 0 || attentionTabDisplayFinishTime < 0) {
        return -1;
    }
    const int64_t finish =
        scheduleFinish(attentionTabDisplayFinishDate, attentionTabDisplayFinishTime, dayOfWeek);
    // A finish that isn't positive is kept as it is, since shortened would replace it with the
    // player's own end.
    return finish > 0 ? shortened(finish) : finish;
}

std::optional<Model> Model::getModel(int64_t eventId) {
    return findRows<Model>(EventId == eventId).first();
}

std::vector<Model> Model::getAvailableEventSchedule(std::vector<Model> schedules, int64_t now) {
    std::erase_if(schedules, [&](const Model& schedule) {
        const int64_t limit = schedule.calculateTimeLimit();
        // A limit of 0 stays in the list, as those events have no limit or haven't been started.
        return limit > 0 && limit < now;
    });
    return schedules;
}

int Model::getTimeLimitToMinutes(int scheduleId) {
    const auto schedule = findRows<Model>(ServerId == scheduleId).first();
    return schedule ? schedule->timeLimit() : 0;
}

bool Model::isNeedTimeLimitPopup(int scheduleId) {
    return getTimeLimitToMinutes(scheduleId) > 0 &&
           !UserTimeLimitEventModel::isAlreadyStarted(scheduleId);
}
