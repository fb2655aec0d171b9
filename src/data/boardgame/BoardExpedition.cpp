/*
 * Keeps the state of one voyage that the server runs, and works out its times and points for
 * display. Replies pass through take(), which replaces the whole state; the getters then compare
 * it with the server's clock and with the terms found for the current event and league. start()
 * needs two calls in a row, since the second sends the id that the first one brought. finish()
 * sends the kept id and leaves points, message and rewards to be read until clearResult().
 */
#include "data/boardgame/BoardExpedition.h"

#include <algorithm>

#include "data/boardgame/BoardReplies.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/errand/GiftCall.h"
#include "data/notification/UtilityForLocalPush.h"
#include "data/user/Login.h"
#include "db/master/MstMapGameExpedition.h"
#include "db/models/Rows.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using masterdb5::MstMapGameExpedition;
using rizud::alt_json::jsonObject;

namespace {

// Looks the row up anew on each call, by event and league together. Without a match the result is
// empty, which the callers turn into "not offered" or 0.
std::optional<MstMapGameExpedition> findTerms() {
    const auto& event = MapGameEventDataManager::getInstance();
    return findRows<MstMapGameExpedition>(
               MstMapGameExpedition::MapGameEventId == event.getEventId() &&
               MstMapGameExpedition::MapGameLeagueId == event.getMapGameEventUserLeagueId())
        .first();
}

// One stamina lasts this long and brings baseTreasurePoint points. The floor of 1 matters because
// getPointsSoFar() divides by it.
int64_t secondsPerPoint(const MstMapGameExpedition& terms) {
    return std::max(terms.baseExpeditionSecond.value(), 1);
}

std::string bodyFor(uint64_t expedition) {
    return jsonObject({{"map_game_event_id", MapGameEventDataManager::getInstance().getEventId()},
                       {"user_map_game_expedition_id", expedition}});
}

}  // namespace

BoardExpedition& BoardExpedition::getInstance() {
    static BoardExpedition instance;
    return instance;
}

void BoardExpedition::empty() {
    m_id = 0;
    m_stamina = m_staminaBack = 0;
    m_startedAt = m_endAt = m_points = 0;
    m_message.clear();
    m_rewards.clear();
}

// Empties everything first, so a reply without an expedition leaves no points, message or rewards
// of the former one.
void BoardExpedition::take(const ServerObject& root) {
    empty();
    const ServerObject voyage = root.object("user_map_game_expedition");
    m_id = voyage.id("id");
    m_stamina = static_cast<int>(voyage.integer("had_stamina"));
    m_startedAt = voyage.time("started_at");
    m_points = voyage.integer("treasure_point");
    m_staminaBack = static_cast<int>(voyage.integer("recovery_stamina"));
    m_message = root.text("bad_user_message");
    // Without an id the end stays 0, and then the voyage counts neither as under way nor as done.
    if (m_id != 0 && root.has("user_expedition_end_at")) {
        m_endAt = root.time("user_expedition_end_at");
    }
}

bool BoardExpedition::isOffered() {
    return findTerms().has_value();
}

int64_t BoardExpedition::getExpeditionId() {
    const auto terms = findTerms();
    return terms ? terms->serverId.value() : 0;
}

// With 300 seconds in the terms, 10 stamina give 3000 seconds.
int64_t BoardExpedition::getSeconds(int stamina) {
    const auto terms = findTerms();
    return terms ? stamina * secondsPerPoint(*terms) : 0;
}

bool BoardExpedition::isUnderWay() const {
    return m_endAt > 0 && Login::getServerTime() < m_endAt;
}

bool BoardExpedition::isDone() const {
    return m_endAt > 0 && Login::getServerTime() >= m_endAt;
}

std::string BoardExpedition::getTimeLeft() const {
    const int64_t seconds = m_endAt - Login::getServerTime();
    // Counts the minute that has begun as a whole one: 59 seconds show as "00:01", 60 as "00:02",
    // and 0 or less as "00:00".
    const int64_t minutes = seconds > 0 ? seconds / 60 + 1 : 0;
    return formatText("%02d:%02d", minutes / 60, minutes % 60);
}

int64_t BoardExpedition::getPointsSoFar() const {
    const auto terms = findTerms();
    // Divides before it multiplies, so that only full stretches count. With 300 seconds and 5
    // points a stretch, 1000 seconds make 3 stretches and 15 points. The upper bound stops the
    // count once the stamina is used up.
    return terms ? std::clamp<int64_t>((Login::getServerTime() - m_startedAt) /
                                           secondsPerPoint(*terms) * terms->baseTreasurePoint,
                                       0, getPointsInAll())
                 : 0;
}

int64_t BoardExpedition::getPointsInAll() const {
    const auto terms = findTerms();
    return terms ? int64_t{m_stamina} * terms->baseTreasurePoint : 0;
}

// The id lives in a shared pointer because both callbacks run on it after this method may have
// returned.
void BoardExpedition::start(RZHttpAgent& agent, AsyncCallback done) {
    const auto id = std::make_shared<uint64_t>(0);
    const auto readId = [id](const JsonTree& reply) {
        *id = ServerObject(reply).id("user_map_game_expedition_id");
    };
    const auto execute = [this, id, done = inOneBracket(agent, std::move(done))](
                             RZHttpAgent& same, ASYNC_RESULT result) {
        // If the first call fails, there is no id to send, so the caller gets that result at once.
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, result);
            return;
        }
        const auto read = [this](const JsonTree& reply) {
            // Has to come before the notification is reserved, which uses the m_endAt set here.
            take(ServerObject(reply));
            UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
            if (const auto event =
                    MapGameEventDataManager::getInstance().displayableEvents.current()) {
                UtilityForLocalPush::reserveMapGameAutoVoyageDone(m_endAt,
                                                                  event->endAt->timeStamp());
            }
        };
        callServer(
            same,
            {.path = "/map_game_expeditions/execute", .body = bodyFor(*id), .judge = judgeNews},
            read, done);
    };
    callServer(agent,
               {.path = "/map_game_expeditions/start",
                .body = jsonObject(
                    {{"map_game_event_id", MapGameEventDataManager::getInstance().getEventId()}}),
                .judge = judgeNews},
               readId, execute);
}

void BoardExpedition::finish(RZHttpAgent& agent, AsyncCallback done) {
    // With no voyage known, the caller is told of a failure without a request.
    if (m_id == 0) {
        done(agent, ASYNC_RESULT_FAILURE);
        return;
    }
    const auto read = [this](const JsonTree& reply) {
        UtilityForLocalPush::cancelMapGameAutoVoyageDone();
        const ServerObject root(reply);
        take(root);
        // Drops any end time that take() has just read, so the voyage no longer counts as done
        // while its result waits to be seen.
        m_endAt = 0;
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
        // Comes after take(), which would clear the rewards again.
        BoardReplies::takePointGifts(reply, root.member("total_point_bonuses"), m_rewards);
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(
        agent, {.path = "/map_game_expeditions/finish", .body = bodyFor(m_id), .judge = judgeNews},
        read, std::move(done));
}
