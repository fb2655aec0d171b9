/*
 * Starts a run, loads its map and sends the steps on its grids, turning what comes back into a
 * fault or an answer. Each operation shares a slot for a refusal between the judge of the call,
 * which fills it, and the closing callback, which reads it. A failure with an empty slot leaves
 * open whether the server acted: begin() settles that through TrailTop, send() leaves it to its
 * caller. fetchMap() chains pages, figures and the building of the map, and each stage needs the
 * one before.
 */
#include "data/trail/TrailRequests.h"

#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "data/user/Goods.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/PagedCall.h"

namespace {

using TrailRequests::Fault;

// The server's word for the lesson's battle that wasn't won.
constexpr int kLessonLost = 193;

// Refused requests tell why; those without an answer don't.
std::function<std::optional<ASYNC_RESULT>(const RZHttpError&)> keepError(
    const std::shared_ptr<std::shared_ptr<RZHttpError>>& kept) {
    // The judge runs after this function has returned, so it writes through a shared pointer to
    // the slot that the caller reads later. Other errors leave the slot null, and the result is a
    // failure either way.
    return [kept](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        if (error.isRefusal() || error.getStatusCode() == HTTP_STATUS_CLOSED ||
            TrailRequests::isLessonLost(error)) {
            *kept = std::make_shared<RZHttpError>(error);
        }
        return ASYNC_RESULT_FAILURE;
    };
}

ServerCall callOnce(std::string path, std::string body,
                    const std::shared_ptr<std::shared_ptr<RZHttpError>>& refusal) {
    return {.path = std::move(path),
            .body = std::move(body),
            .errorHandling = HTTPERROR_HANDLING_CALLBACK,
            .communicationHandling = HTTPERROR_HANDLING_CALLBACK,
            .judge = keepError(refusal)};
}

// A lost answer may hide a run that has begun and been paid for, so the top is asked before
// another try. With triesLeft at 1 the map is requested twice at most. If the top can't be fetched
// either, it ends in Failed without a second try.
void tryBegin(RZHttpAgent& agent, int triesLeft, TrailRequests::Begun done) {
    const auto refusal = std::make_shared<std::shared_ptr<RZHttpError>>();
    const auto ask = [=](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS || *refusal) {
            done(same, *refusal ? TrailRequests::faultOf(**refusal) : Fault::None);
            return;
        }
        TrailTop::getInstance().fetch(same, [=](RZHttpAgent& asked, ASYNC_RESULT answer) {
            if (answer == ASYNC_RESULT_SUCCESS && TrailTop::getInstance().isOnTheWay) {
                done(asked, Fault::None);
            } else if (answer == ASYNC_RESULT_SUCCESS && triesLeft > 0) {
                tryBegin(asked, triesLeft - 1, done);
            } else {
                done(asked, Fault::Failed);
            }
        });
    };
    callServer(
        agent, callOnce("/trail_event/map", "", refusal), [](yajl_val) {}, ask);
}

// Page i of the list has to call itself i + 1 and state a total of at least 1. Pages numbered 1,
// 2, 4 fail at the third, where 3 is expected, and an empty list fails too.
bool isWhole(const std::vector<JsonTree>& pages) {
    for (size_t i = 0; i < pages.size(); ++i) {
        const ServerObject page(pages[i]);
        if (page.integer("page_total", -1) < 1 ||
            page.integer("page", -1) != static_cast<int64_t>(i) + 1) {
            return false;
        }
    }
    return !pages.empty();
}

// The grid matters only for a step that is none of the first three kinds.
constexpr const char* nameOf(const TrailStep& step, const TrailGrid& grid) {
    return step.kind == TrailStep::Arrive       ? "arrive"
           : step.kind == TrailStep::StartQuest ? "start_quest"
           : step.kind == TrailStep::Finish     ? "finish"
           : grid.kind == TrailGrid::Quest      ? "finish_quest"
                                                : "finish_zurovez_eraro";
}

// A quest's start reads the front of the choice, which therefore must not be empty. For other
// steps an empty choice gives an empty body.
std::string bodyOf(const TrailStep& step) {
    using namespace rizud::alt_json;
    if (step.kind == TrailStep::StartQuest) {
        return jsonObject({{"quest_level_index", step.choice.front()}});
    }
    return step.choice.empty()
               ? ""
               : jsonObject({JsonMember::json("reward_indices", writeIds(step.choice))});
}

// What the player keeps beyond the run.
std::vector<QuestResult::Bonus> storeGains(const JsonTree& reply, const TrailGrid& grid) {
    const ServerObject json(reply);
    for (const yajl_val bonus : json.items("bonus_results")) {
        if (ServerObject(bonus).text("user_asset_type") == "user_character") {
            for (const yajl_val character : ServerObject(bonus).items("sync_data")) {
                BonusParser::creditCharacter(character);
            }
        }
    }
    auto gifts = takeGifts(reply);
    // The boss's rewards came with the battle.
    if (!grid.isGoal()) {
        for (const auto& [type, id, quantity] : readTrailRewards(json.member("rewards"))) {
            Goods::add(type, id, quantity, json.has("current_user"));
        }
    }
    return gifts;
}

}  // namespace

// Closed is tested first, so it wins even when the event has ended as well. An event that ends in
// this very second, or that can't be found, still gives Failed.
Fault TrailRequests::faultOf(const RZHttpError& error) {
    const auto event = TrailTop::getInstance().findEvent();
    return error.getStatusCode() == HTTP_STATUS_CLOSED            ? Fault::Closed
           : event && event->endAt.value() < Clock::wallSeconds() ? Fault::Over
                                                                  : Fault::Failed;
}

bool TrailRequests::isLessonLost(const RZHttpError& error) {
    return RZHttpAgent::getErrorCode(error) == kLessonLost;
}

void TrailRequests::begin(RZHttpAgent& agent, Begun done) {
    tryBegin(agent, 1, inOneBracket(agent, std::move(done)));
}

void TrailRequests::fetchMap(RZHttpAgent& agent, Opened opened) {
    const Opened done = inOneBracket(agent, std::move(opened));
    const auto refusal = std::make_shared<std::shared_ptr<RZHttpError>>();
    const auto pages = std::make_shared<std::vector<JsonTree>>();
    // Both calls of the chain write to the same slot, so a refusal at either stage tells its cause
    // here. A list that arrives but can't be played leaves it empty and becomes Failed.
    const auto fail = [=](RZHttpAgent& same) {
        done(same, nullptr, *refusal ? faultOf(**refusal) : Fault::Failed);
    };
    // Runs last, since create() needs the beaten levels and compare() the effects, and take() sets
    // both from the reply about the figures.
    const auto build = [=](RZHttpAgent& same, ASYNC_RESULT result) {
        TrailRun& run = TrailRun::getInstance();
        auto map = result == ASYNC_RESULT_SUCCESS ? TrailMap::create(*pages, run.getBeatenLevels())
                                                  : std::nullopt;
        if (!map) {
            fail(same);
            return;
        }
        run.compare(*map);
        done(same, std::make_shared<TrailMap>(std::move(*map)), Fault::None);
    };
    // The figures are asked only for a whole list, so a broken one leaves those in TrailRun as
    // they were.
    const auto askFigures = [=](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS || !isWhole(*pages)) {
            fail(same);
            return;
        }
        callServer(
            same,
            {.path = "/trail_event/map/bonuses",
             .errorHandling = HTTPERROR_HANDLING_CALLBACK,
             .judge = keepError(refusal)},
            [](yajl_val reply) { TrailRun::getInstance().take(reply); }, build);
    };
    callPages(agent,
              {.path = "/user_trail_event_grids",
               .listName = "user_trail_event_grids",
               .errorHandling = HTTPERROR_HANDLING_CALLBACK,
               .statusHandling = {{HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_CALLBACK},
                                  {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK},
                                  {HTTP_STATUS_WRONG, HTTPERROR_HANDLING_CALLBACK}},
               .judge = keepError(refusal)},
              {[] {}, [](yajl_val) {}, [pages](const std::vector<JsonTree>& all) { *pages = all; }},
              askFigures);
}

void TrailRequests::send(RZHttpAgent& agent, const TrailMap& map, const TrailStep& step,
                         Answered done) {
    // The step's grid has to be on this map. The lambdas below capture by value, which copies the
    // grid itself and not the reference, so they don't depend on the map when the reply comes.
    const TrailGrid& grid = *map.find(step.grid);
    const auto refusal = std::make_shared<std::shared_ptr<RZHttpError>>();
    const auto answer = std::make_shared<Answer>();
    const bool isFinish = step.kind == TrailStep::Finish;
    const ServerCall call = callOnce(
        formatText("/user_trail_event_grids/%d,%d/%s", grid.column, grid.row, nameOf(step, grid)),
        bodyOf(step), refusal);
    const auto read = [=](const JsonTree& reply) {
        answer->reply = reply;
        if (isFinish) {
            answer->gifts = storeGains(reply, grid);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [=](RZHttpAgent& same, ASYNC_RESULT result) {
        // An earlier one, whose answer was lost, may be what the server refuses to do again.
        if (isFinish && *refusal) {
            UserCharacterModel::beginUpdate();
        }
        answer->isThere = result == ASYNC_RESULT_SUCCESS;
        answer->refusal = *refusal;
        done(same, *answer);
    };
    if (isFinish) {
        callServerForGifts(agent, call, ReplyReader(read), end);
    } else {
        callServer(agent, call, ReplyReader(read), end);
    }
}
