/*
 * Carries a player's runs to the server and keeps what it answers. fetch reads event, stage and
 * rights, which begin then sends; begin makes two calls, start for the id of the run and execute
 * to set it going, and finish reports the result under that id. recover trades items for rights.
 * Failures leave their consequence in m_way, which begin hands to its callback and recover leaves
 * for getWay. A stored mark of the running stage outlives the process, so that wasLost can tell of
 * a run that never came to its end.
 */
#include "data/rungame/RunPlay.h"

#include <algorithm>

#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// The stage of the run under way; -1 for none.
constexpr StoredValue<int> kRunning{"v15.1.0_RunGamePlayDestruction", -1, Store::Main};
// The best score as last known: fetch overwrites it with the server's, and finish raises it.
constexpr StoredValue<int> kBest{"v15.1.0_RunGameHighScore", 0};

// The server's words for what the player has seen being out of date.
constexpr int kStageOver = 205;
constexpr int kOtherRights = 206;
constexpr int kEventOver = 207;

}  // namespace

RunPlay& RunPlay::getInstance() {
    static RunPlay play;
    return play;
}

// m_way needs no reset, since fetch, begin and recover each set it before they call the server.
void RunPlay::empty() {
    eventId = 0;
    stage = -1;
    rights = 0;
    m_play = 0;
    m_gifts.clear();
    m_rank = {};
}

void RunPlay::fetch(RZHttpAgent& agent, AsyncCallback done) {
    m_way = Way::On;
    const auto read = [this](const JsonTree& reply) {
        const ServerObject event(reply);
        eventId = event.integer("run_game_event_id");
        // A missing stage becomes -1, for which wasLost is false.
        stage = event.integer("run_game_event_stage_num", -1);
        rights = static_cast<int>(event.integer("stamina"));
        // Raised to at least 0 before it is cast and stored: a max_score of -1 becomes 0.
        kBest.set(static_cast<int>(std::max<int64_t>(event.integer("max_score"), 0)));
        // The leading colons are needed, because the member takeGifts would hide the free
        // function. The member hands the list out once and leaves it empty.
        m_gifts = ::takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(agent, {.path = "/run_game_events/current"}, read, std::move(done));
}

// Turns an error into the way to go, which it leaves in m_way; the result itself is a failure in
// each case.
std::optional<ASYNC_RESULT> RunPlay::judge(const RZHttpError& error) {
    const int code = RZHttpAgent::getErrorCode(error);
    const bool isOld = code == kStageOver || code == kOtherRights || code == kEventOver;
    // The closed status comes first: even with one of the three codes it leads home. Otherwise
    // those codes mean starting anew, and any other error leads home too.
    m_way = error.getStatusCode() != HTTP_STATUS_CLOSED && isOld ? Way::Anew : Way::Home;
    return ASYNC_RESULT_FAILURE;
}

void RunPlay::begin(RZHttpAgent& agent, Decided decided) {
    // From here on both outcomes have to go through done, as decided has been moved away.
    const Decided done = inOneBracket(agent, std::move(decided));
    // Home is the way unless something better is learned, so a failure that judge doesn't see also
    // ends there.
    m_way = Way::Home;
    m_play = 0;
    const auto read = [this](const JsonTree& reply) {
        m_play = ServerObject(reply).id("user_run_game_id");
        // An id of 0 counts as a failure, so execute isn't sent for a run without an id.
        return m_play != 0 ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    callServer(agent,
               {.path = "/run_games/start",
                .body = jsonObject({{"stamina", rights},
                                    {"run_game_event_id", eventId},
                                    {"run_game_event_stage_num", stage}}),
                .judge = [this](const RZHttpError& error) { return judge(error); }},
               ReplyReader(read), [this, done](RZHttpAgent& same, ASYNC_RESULT result) {
                   // After a successful start m_way is still Home; execute sets it to On when its
                   // reply is read.
                   result == ASYNC_RESULT_SUCCESS ? execute(same, done) : done(same, m_way);
               });
}

void RunPlay::execute(RZHttpAgent& agent, Decided done) {
    const auto read = [this](yajl_val reply) {
        // If the reply leaves the stamina out, one right is counted off here, but not below 0: 3
        // becomes 2, and 0 stays 0.
        rights = static_cast<int>(ServerObject(reply).integer("stamina", std::max(rights - 1, 0)));
        // The mark is set here and not after start, so a run that was started but not executed
        // isn't told as lost.
        kRunning.set(static_cast<int>(stage));
        m_way = Way::On;
    };
    // The callback can ignore the result, because m_way already says it: On if the reply was read,
    // otherwise what begin or judge has set.
    callServer(agent,
               {.path = "/run_games/execute",
                .body = jsonObject({{"user_run_game_id", m_play}}),
                .needsReply = false,
                .judge = [this](const RZHttpError& error) { return judge(error); }},
               read, [this, done](RZHttpAgent& same, ASYNC_RESULT) { done(same, m_way); });
}

void RunPlay::finish(RZHttpAgent& agent, const RunResult& result,
                     std::function<void(RZHttpAgent&, const Verdict&)> done) {
    // Shared by the three lambdas below, since the answer may come after this method has returned.
    const auto verdict = std::make_shared<Verdict>();
    const auto read = [verdict](yajl_val reply) {
        const ServerObject json(reply);
        *verdict = {.isAccepted = true,
                    .isCheated = json.flag("cheated"),
                    .invitation = json.integer("free_invitee_count", -1) >= 1
                                      ? json.text("invitation_code")
                                      : ""};
    };
    // A refusal after a try whose answer was lost means that this one has counted.
    const auto judgeRefusal = [verdict](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        const int status = error.getStatusCode();
        // A status from 400 to 499 that is no refusal by isRefusal is taken as accepted. The other
        // fields then keep their defaults: not cheated, and no invitation.
        verdict->isAccepted = status >= 400 && status < 500 && !error.isRefusal();
        return ASYNC_RESULT_FAILURE;
    };
    const auto end = [=, this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
        // Without acceptance the mark of the run stays, so wasLost can still report it.
        if (verdict->isAccepted) {
            forgetRun();
            // Has to be compared before the new score is stored. An equal score is no new best:
            // with 5000 stored, 5000 gives false and 5001 true.
            verdict->isBest = result.score > getBest();
            if (verdict->isBest) {
                kBest.set(result.score);
            }
        }
        done(same, *verdict);
    };
    const std::string log =
        jsonObject({JsonMember::json("placement_ids", rizud::alt_json::writeIds(result.patterns))});
    callServer(agent,
               {.path = "/run_games/finish",
                .body = jsonObject({{"user_run_game_id", m_play},
                                    {"score", result.score},
                                    {"combo", result.combo},
                                    JsonMember::json("play_log", log)}),
                .errorHandling = HTTPERROR_HANDLING_SELECT,
                .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_NOTICE}},
                .needsReply = false,
                .judge = judgeRefusal},
               read, end);
}

void RunPlay::recover(RZHttpAgent& agent, const UserItems::Meal& meal, AsyncCallback done) {
    std::vector<std::string> items;
    for (const auto& [id, count] : meal) {
        items.push_back(jsonObject({{"item_id", id}, {"quantity", count}}));
    }
    m_way = Way::On;
    // Kept to find out after an unclear failure whether the meal has counted.
    const int before = rights;
    const auto isRefused = std::make_shared<bool>(false);
    const auto judgeMeal = [this, isRefused](const RZHttpError& error) {
        *isRefused = error.isRefusal() || error.getStatusCode() == HTTP_STATUS_CLOSED;
        return *isRefused ? judge(error) : ASYNC_RESULT_FAILURE;
    };
    const auto read = [this](yajl_val reply) {
        rights = static_cast<int>(ServerObject(reply).integer("stamina", rights));
    };
    // Who asks for the meal counts the meat that is left, but not after a failure. If it can't be
    // fetched the next login does.
    const auto count = [done](RZHttpAgent& same, ASYNC_RESULT result) {
        UserDataManager::getInstance().syncUserStaminaRecoveryMeatItems(
            same, [done, result](RZHttpAgent& last, ASYNC_RESULT) { done(last, result); });
    };
    // There are three ends: success is passed on, a refusal drops the mark of the run and counts
    // the meat, and anything else asks the server for the rights again.
    const auto end = [=, this](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            done(same, result);
        } else if (*isRefused) {
            forgetRun();
            count(same, result);
        } else {
            // It may have been eaten all the same.
            fetch(same, [=, this](RZHttpAgent& asked, ASYNC_RESULT) {
                // With 1 right before, 3 after the fetch mean that the meal went through and count
                // as success; still 1 means failure. If the fetch fails too, rights is unchanged
                // and the failure stands.
                rights > before ? done(asked, ASYNC_RESULT_SUCCESS)
                                : count(asked, ASYNC_RESULT_FAILURE);
            });
        }
    };
    callServer(agent,
               {.path = "/run_game_events/recover_stamina",
                .body = jsonObject({{"run_game_event_id", eventId},
                                    {"run_game_event_stage_num", stage},
                                    JsonMember::json("items", rizud::alt_json::jsonArray(items))}),
                .communicationHandling = HTTPERROR_HANDLING_CALLBACK,
                .judge = judgeMeal},
               read, end);
}

void RunPlay::takeRank(const ServerObject& ranking) {
    // A ranking without a rank of the player's leaves the earlier rank as it was.
    if (!ranking.has("current_rank_id")) {
        return;
    }
    // Assigning a whole new Rank also empties the borders, so none of an earlier ranking linger.
    m_rank = {.id = ranking.integer("current_rank_id"), .rate = ranking.text("current_rank_rate")};
    for (const yajl_val each : ranking.items("rank_border_scores")) {
        const ServerObject border(each);
        m_rank.borders[border.integer("rank_id")] = border.integer("score");
    }
}

// The check for 0 or more is needed because -1 stands both for no stage and for no run, and the
// two would match. A mark from another stage isn't reported.
bool RunPlay::wasLost() const {
    return stage >= 0 && kRunning() == stage;
}

void RunPlay::forgetRun() {
    kRunning.set(-1);
}

int RunPlay::getBest() const {
    return kBest();
}
