/*
 * Keeps the last known standing in the event and works out from the clock what it means now.
 * fetch() replaces the standing and stamps the time at which the challenges were counted, and
 * buyChallenges() sets both anew after a purchase. getState() and getChallengesLeft() compare
 * Login's server time with the event's dates and with that stamp, so their answers can change
 * without another call.
 */
#include "data/arena/RumbleEvent.h"

#include <algorithm>
#include <utility>

#include "data/user/ConfirmAndExecute.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstAssaultRumbleEventEnemyLevelModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

RumbleEvent& RumbleEvent::getInstance() {
    static RumbleEvent event;
    return event;
}

void RumbleEvent::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](const JsonTree& reply) {
        const ServerObject root(reply);
        const ServerObject own = root.object("user_assault_rumble_event");
        const ServerObject boss = root.object("user_assault_rumble_event_boss");
        const auto number = [](const ServerObject& object, const char* name, int fallback = 0) {
            return static_cast<int>(object.integer(name, fallback));
        };
        // Done first, because the stamp below is read from the same clock.
        Login::takeServerTime(root);
        // A missing score or rank becomes -1, which keeps it apart from a real score of 0. The
        // challenges are held at 0 or more, as a negative count would leave more than CHALLENGES.
        m_standing = {.eventId = root.integer("assault_rumble_event_id"),
                      .bestScore = own.integer("total_max_score", -1),
                      .rank = number(own, "rank", -1),
                      .challengesToday = std::max(0, number(own, "daily_challenge_count")),
                      .level = number(own, "level"),
                      .bossId = boss.integer("assault_rumble_boss_id"),
                      .bossLevel = number(boss, "level"),
                      .bossScore = boss.integer("max_score", -1)};
        m_challengesCountedAt = Login::getServerTime();
        return ASYNC_RESULT_SUCCESS;
    };
    // Gone is the server's way to say that there is no event. The standing is emptied and the call
    // succeeds, while any other error fails and leaves the old standing in place.
    const auto judge = [this](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        if (error.getStatusCode() != HTTP_STATUS_GONE) {
            return ASYNC_RESULT_FAILURE;
        }
        m_standing = {};
        return ASYNC_RESULT_SUCCESS;
    };
    callServer(agent,
               {.path = "/assault_rumble_event",
                .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_NOTICE}},
                .judge = judge},
               ReplyReader(read), std::move(done));
}

void RumbleEvent::buyChallenges(RZHttpAgent& agent, AsyncCallback done) {
    // Used for both steps, since the event may close between the question and the purchase.
    const auto judge = [](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        return error.getStatusCode() == HTTP_STATUS_CLOSED ? ASYNC_RESULT_EVENT_ENDED
                                                           : judgeNews(error);
    };
    confirmAndExecute(agent,
                      {.confirm = {.path = "/assault_rumble_event/recover_challenge_count/confirm",
                                   .judge = judge},
                       .execute = {.path = "/assault_rumble_event/recover_challenge_count/execute",
                                   .judge = judge},
                       .read =
                           [](const JsonTree&) {
                               // The stamp moves along with the count, so that the next change of
                               // day is measured from the purchase.
                               getInstance().m_standing.challengesToday = 0;
                               getInstance().m_challengesCountedAt = Login::getServerTime();
                           }},
                      std::move(done));
}

std::optional<MstAssaultRumbleEventModel> RumbleEvent::getEvent() const {
    return MstAssaultRumbleEventModel::loadAssaultRumbleEvent(m_standing.eventId);
}

// The limits themselves still belong to the earlier state. With an end at 100 and a count until
// 200, 100 is Open, 101 to 200 are Counting and 201 is Ranking. Before the start, or without
// master data, it is None.
RumbleEvent::State RumbleEvent::getState() const {
    const auto event = getEvent();
    const int64_t now = Login::getServerTime();
    if (!event || now < event->startAt) {
        return State::None;
    }
    // An end that was never set doesn't come.
    const bool isEndless = event->endAt == UtilityForDateTime::getUnsetTime();
    return isEndless || now <= event->endAt ? State::Open
           : now <= event->aggregationEndAt ? State::Counting
                                            : State::Ranking;
}

bool RumbleEvent::isAtHighestLevel() const {
    return m_standing.level ==
           MstAssaultRumbleEventEnemyLevelModel::loadAssaultRumbleEventMaxLevel(m_standing.eventId);
}

// The stored count isn't changed by a new day, only passed over. With 2 challenges taken, 3 - 2 =
// 1 is left today and 3 after the day has changed. After empty() the old stamp does no harm, as
// the count is 0 and both cases give 3.
int RumbleEvent::getChallengesLeft() const {
    const bool isNewDay =
        UtilityForDateTime::isDayChanged(m_challengesCountedAt, Login::getServerTime());
    return std::max(0, CHALLENGES - (isNewDay ? 0 : m_standing.challengesToday));
}
