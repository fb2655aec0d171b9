/*
 * Takes one modification of a ship from the server's transaction to the player's choice. start
 * gets a transaction id and keeps a record in kKept, roll pays and adds the results to it, and
 * choose writes the choice into it before sendChoice sends it and drops the record. goOn reads
 * from a kept record how far it came and takes up the matching step. The record has to be stored
 * before a request that pays or chooses, because its transaction id is what lets the same request
 * be sent again after a lost reply.
 */
#include "data/ship/ShipModification.h"

#include <algorithm>
#include <numeric>

#include "data/InterruptedWork.h"
#include "data/ship/ShipReplies.h"
#include "db/models/user/UserShipModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using ShipReplies::PaymentTry;

namespace {

constexpr InterruptedWork<ShipModification> kKept(
    RecoverModel::SHIP_MODIFY, InterruptedWork<ShipModification>::Lifetime::AnyVersion);

// Fills the statuses of a result in the order of kStatuses, so index 0 is stamina, 1 attack and 2
// healing, whatever the order in the reply.
std::vector<ShipModification::Result> readResults(const std::string& json) {
    constexpr const char* kStatuses[] = {"stamina", "attack", "healing"};
    const JsonTree list(json);
    std::vector<ShipModification::Result> results;
    for (const yajl_val entry : arrayItems(list)) {
        ShipModification::Result& result = results.emplace_back();
        for (size_t i = 0; i < std::size(kStatuses); ++i) {
            const ServerObject status = ServerObject(entry).object(kStatuses[i]);
            result.status[i] = {static_cast<int>(status.integer("rank")),
                                static_cast<int>(status.integer("buff"))};
        }
    }
    return results;
}

void sendChoice(const ShipModification& open, RZHttpAgent& agent, AsyncCallback done,
                PaymentTry which) {
    // A choice costs nothing. When it is sent again the reply is that of then, with older figures.
    const auto read = [](const JsonTree& reply) {
        // Only the ship is stored here and not the parts and the money as in ShipReplies::take,
        // since older figures would overwrite what the player has now.
        if (const yajl_val ship = ServerObject(reply).member("user_ship")) {
            UserShipModel::updateOrInsertFromJson(ship);
        }
        // Dropped only after the ship is stored. From here on load finds nothing open, so the next
        // start begins a new transaction.
        ShipModification::forget();
        return ASYNC_RESULT_SUCCESS;
    };
    // An index outside the results, CHOICE_NONE among them, is sent as null. With three results a
    // choice of 2 goes out as 2, while -1 and 3 become null.
    const bool isThere = open.choice >= 0 && open.choice < static_cast<int>(open.results.size());
    const JsonMember choice =
        isThere ? JsonMember("buff_index", open.choice) : JsonMember::json("buff_index", "null");
    ShipReplies::callPaying(agent,
                            {.path = "/ships/select_mod_buff",
                             .body = jsonObject({{"transaction_id", open.transactionId}, choice})},
                            read, ShipModification::forget, std::move(done), which);
}

void roll(const ShipModification& kept, RZHttpAgent& agent, const ShipModification::Done& done,
          PaymentTry which) {
    // The reply comes after this function has returned, so both callbacks share a copy that
    // outlives "kept": read fills it and the last callback hands it to done.
    const auto rolled = std::make_shared<ShipModification>(kept);
    const auto read = [rolled](const JsonTree& reply) {
        const ServerObject transaction = ServerObject(reply).object("user_ship_mod_transaction");
        // Checked before anything is stored. The record stays as it was, without results, and goOn
        // can ask for the same transaction again.
        if (!transaction.has("buffs_json")) {
            return ASYNC_RESULT_FAILURE;
        }
        ShipReplies::take(reply);
        rolled->results = readResults(transaction.text("buffs_json"));
        // Kept again with its results, so that goOn can show them later without asking the server.
        kKept.keep(*rolled);
        return ASYNC_RESULT_SUCCESS;
    };
    ShipReplies::callPaying(
        agent,
        {.path = "/ships/modify",
         .body = jsonObject({{"transaction_id", kept.transactionId}, {"free", kept.isFree}})},
        read, ShipModification::forget,
        [rolled, done](RZHttpAgent& same, ASYNC_RESULT result) { done(same, result, *rolled); },
        which);
}

}  // namespace

// ---- the results --------------------------------------------------------------------------------

int ShipModification::Result::getLowestRank() const {
    return std::ranges::min(status, {}, &ShipData::Modification::rank).rank;
}

// Goes by the sum of the three ranks: 4+4+4 = 12 gives 4, 3+3+3 = 9 gives 3, 2+2+2 = 6 gives 2,
// and 5 or less gives 1.
int ShipModification::Result::getQuality() const {
    const int ranks = std::accumulate(
        std::begin(status), std::end(status), 0,
        [](int sum, const ShipData::Modification& each) { return sum + each.rank; });
    return ranks > 11 ? 4 : ranks > 8 ? 3 : ranks > 5 ? 2 : 1;
}

// One result is enough, but its weakest status has to reach rank 4: 4, 4, 5 counts and 5, 5, 3
// doesn't.
bool ShipModification::hasHighRankResult() const {
    constexpr int kHigh = 4;
    return std::ranges::any_of(
        results, [](const Result& result) { return result.getLowestRank() >= kHigh; });
}

// The result with the best weakest rank decides. A lowest rank of 4 gives film 3; ranks up to 2,
// or no results at all, give film 1.
int ShipModification::getFilmNumber() const {
    int best = 1;
    for (const Result& result : results) {
        best = std::max(best, result.getLowestRank() - 1);
    }
    return best;
}

// ---- requests -----------------------------------------------------------------------------------

void ShipModification::start(uint64_t shipId, bool isFree, RZHttpAgent& agent, Done done) {
    // An open modification goes first, with the ship and the isFree of its own record; the
    // arguments of this call are then ignored.
    if (const auto open = load()) {
        goOn(*open, agent, std::move(done));
        return;
    }
    const auto begun =
        std::make_shared<ShipModification>(ShipModification{.shipId = shipId, .isFree = isFree});
    const auto end = inOneBracket(agent, std::move(done));
    const auto read = [begun](yajl_val reply) {
        begun->transactionId = ServerObject(reply).object("user_ship_mod_transaction").id("id");
        // Without a transaction id, or when the record couldn't be kept, this counts as a failure.
        // roll is then not reached, so nothing is paid that couldn't be asked for again.
        return begun->transactionId && kKept.keepForPayment(*begun) ? ASYNC_RESULT_SUCCESS
                                                                    : ASYNC_RESULT_FAILURE;
    };
    callServer(agent,
               {.path = "/ships/start_mod_transaction",
                .body = jsonObject({{"id", shipId}}),
                .offersRetry = true},
               ReplyReader(read), [begun, end](RZHttpAgent& same, ASYNC_RESULT result) {
                   result == ASYNC_RESULT_SUCCESS ? roll(*begun, same, end, PaymentTry::First)
                                                  : end(same, result, *begun);
               });
}

// A choice that was made is sent again, results that are there are handed over at once, and
// otherwise the paying request is repeated. The choice has to be looked at first, because a record
// with a choice still has its results.
void ShipModification::goOn(const ShipModification& kept, RZHttpAgent& agent, Done done) {
    if (kept.choice != CHOICE_OPEN) {
        // The caller gets an empty modification, which tells him that there is nothing left to
        // choose.
        sendChoice(
            kept, agent, [done](RZHttpAgent& same, ASYNC_RESULT result) { done(same, result, {}); },
            PaymentTry::Again);
        return;
    }
    if (!kept.results.empty()) {
        done(agent, ASYNC_RESULT_SUCCESS, kept);
        return;
    }
    roll(kept, agent, done, PaymentTry::Again);
}

void ShipModification::choose(int choice, RZHttpAgent& agent, AsyncCallback done) {
    std::optional<ShipModification> open = load();
    if (!open) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // Written down before it is sent: if the reply is lost, finishChoice and goOn find the choice
    // and send the same one.
    open->choice = choice;
    kKept.keep(*open);
    sendChoice(*open, agent, std::move(done), PaymentTry::First);
}

// A record whose choice is still open is left alone and reported as a success, since only the
// player can decide it.
void ShipModification::finishChoice(RZHttpAgent& agent, AsyncCallback done) {
    const std::optional<ShipModification> open = load();
    open && open->choice != CHOICE_OPEN
        ? sendChoice(*open, agent, std::move(done), PaymentTry::AgainQuietly)
        : done(agent, ASYNC_RESULT_SUCCESS);
}

void ShipModification::askForFree(RZHttpAgent& agent, FreeCallback done) {
    // Stays false unless a reply says otherwise, so after a failure the caller is told that the
    // next one has its price.
    const auto isFree = std::make_shared<bool>(false);
    callServer(
        agent,
        {.path = "/user_info/free_ship_mod",
         .errorHandling = HTTPERROR_HANDLING_SELECT,
         .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK},
                            {HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK}},
         .communicationHandling = HTTPERROR_HANDLING_SELECT,
         .judge = judgeNews},
        [isFree](yajl_val reply) { *isFree = ServerObject(reply).flag("available"); },
        [isFree, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *isFree);
        });
}

// ---- what is kept -------------------------------------------------------------------------------

bool ShipModification::exists() {
    return kKept.exists();
}

std::optional<ShipModification> ShipModification::load() {
    return kKept.load();
}

void ShipModification::forget() {
    kKept.clear();
}
