/*
 * Keeps the one step that is shown now together with what follows it, and runs the requests that
 * change the play. The follow-up runs once that same step is reported as ended. A request puts the
 * asking step in place of the shown one, and its reply is read and saved before the voyage goes
 * on. A failure leads to asking again where the play stands, or off the board.
 */
#include "data/boardgame/BoardTable.h"

#include <algorithm>

#include "data/errand/GiftCall.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/json/JsonText.h"

void BoardTable::show(BoardStep step, Next next) {
    step.id = ++m_lastId;
    m_step = std::move(step);
    m_next = std::move(next);
}

// The follow-up is taken out before it runs, because it may show another step and so fill m_next
// anew. A late or repeated report, say for step 4 while 5 is shown, does nothing.
void BoardTable::shown(int stepId) {
    if (stepId == m_step.id && m_next) {
        const Next next = std::exchange(m_next, nullptr);
        next();
    }
}

void BoardTable::ask(const Request& request, std::function<void(ASYNC_RESULT)> done) {
    show({.kind = BoardStep::Kind::Asks});
    m_ask(request, std::move(done));
}

// The play is saved as unsure before anything is sent, and needsSync is cleared only when the
// reply has been read with success.
void BoardTable::askUnsure(const ServerCall& call, ReplyReader read, Next next) {
    record.saveUnsure();
    const auto readAndKeep = [this, read = std::move(read)](const JsonTree& reply) {
        const ASYNC_RESULT result = read(reply);
        if (result == ASYNC_RESULT_SUCCESS) {
            play().needsSync = false;
            record.save();
        }
        return result;
    };
    ServerCall judged = call;
    judged.judge = judgeNews;
    ask(
        [judged, readAndKeep](RZHttpAgent& agent, AsyncCallback done) {
            callServerForGifts(agent, judged, readAndKeep, std::move(done));
        },
        [this, next = std::move(next)](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                m_hasFailed = false;
                // News is tested first and so leaves m_hasFailed as it was. A first failure
                // renews; a second without a success in between leaves for home, so the asking
                // can't go round forever.
                next();
            } else if (result != ASYNC_RESULT_IMPORTANT_NEWS && std::exchange(m_hasFailed, true)) {
                leave(BoardStep::Exit::Home);
            } else {
                fail(result);
            }
        });
}

void BoardTable::fail(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
        leave(BoardStep::Exit::Home, true);
    } else {
        // renew must have been set before a request can fail.
        renew();
    }
}

void BoardTable::leave(BoardStep::Exit exit, bool isForNews) {
    record.leaveBoard();
    show({.kind = BoardStep::Kind::Leaves, .exit = exit, .isForNews = isForNews});
}

bool BoardTable::hasBoss(const BoardSpot& spot) const {
    if (spot.kind != SpotKind::BossOnTheWay) {
        return spot.kind == SpotKind::LastBoss;
    }
    const BoardBoss boss = BoardAreas::findBoss(spot.questId, spot.enemyCharacterId);
    const auto beaten = UserMapGameModel::getSelf().getKnockoutBossOnTheWayIds();
    return std::ranges::count(beaten, boss.characterId) == 0;
}

BoardTable::Boost BoardTable::getBoost(int64_t bossCharacterId) const {
    const auto boost = boosts.find(bossCharacterId);
    return boost == boosts.end() ? Boost() : boost->second;
}

int64_t BoardTable::getPoints(const BoardBoss& boss) const {
    return BoardNumbers::getPoints(boss.points, play().lapLevel, play().pointFactor);
}

// Unlike leave, this doesn't call leaveBoard on the record.
void BoardTable::fight(const BoardBoss& boss) {
    show({.kind = BoardStep::Kind::Leaves, .boss = boss, .exit = BoardStep::Exit::Crew});
}

std::string BoardTable::body() {
    return rizud::alt_json::jsonObject({{"user_map_game_id", play().userMapGameId}});
}
