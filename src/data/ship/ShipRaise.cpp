/*
 * Raises a ship's level in two requests: start has the server confirm the raise and keeps a record
 * with the transaction id, then pay carries it out and marks the record as done. A record that
 * isn't done means that the outcome is unknown, and goOn and finish send the same payment again
 * with its id. A record that is done stays until forget is called.
 */
#include "data/ship/ShipRaise.h"

#include "data/InterruptedWork.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::jsonObject;
using ShipReplies::PaymentTry;

namespace {

constexpr InterruptedWork<ShipRaise> kKeptRaise(RecoverModel::DOCKYARD_REINFORCE,
                                                InterruptedWork<ShipRaise>::Lifetime::AnyVersion);

}  // namespace

void ShipRaise::start(uint64_t shipId, int afterLevel, int levels, RZHttpAgent& agent, Done done) {
    // Only a raise that isn't done comes first, and it keeps its own ship and level instead of
    // those passed in. One that is done doesn't hold up a new one.
    if (const auto open = load(); open && !open->isDone) {
        goOn(*open, agent, std::move(done));
        return;
    }
    // isDone is true by default and has to be set to false here; otherwise goOn would take the
    // record for a finished raise and never pay.
    const auto raise = std::make_shared<ShipRaise>(
        ShipRaise{.levels = levels, .shipId = shipId, .afterLevel = afterLevel, .isDone = false});
    const auto end = inOneBracket(agent, std::move(done));
    const auto read = [raise](yajl_val reply) {
        raise->transactionId = ServerObject(reply).integer("transaction_id");
        // pay runs only when there is an id other than 0 and the record is stored, as both are
        // needed to repeat the payment.
        return raise->transactionId && kKeptRaise.keepForPayment(*raise) ? ASYNC_RESULT_SUCCESS
                                                                         : ASYNC_RESULT_FAILURE;
    };
    callServer(agent,
               {.path = "/ships/confirm",
                .body = jsonObject({{"id", shipId}, {"after_level", afterLevel}}),
                .offersRetry = true},
               ReplyReader(read), [raise, end](RZHttpAgent& same, ASYNC_RESULT result) {
                   result == ASYNC_RESULT_SUCCESS ? pay(*raise, same, end, PaymentTry::First)
                                                  : end(same, result, *raise);
               });
}

void ShipRaise::goOn(const ShipRaise& kept, RZHttpAgent& agent, Done done) {
    kept.isDone ? done(agent, ASYNC_RESULT_SUCCESS, kept)
                : pay(kept, agent, std::move(done), PaymentTry::Again);
}

// Without a record the answer is Gone, and with one that is done it is Exists, both without a
// request.
void ShipRaise::finish(RZHttpAgent& agent, SessionCallback done) {
    const std::optional<ShipRaise> kept = load();
    if (!kept || kept->isDone) {
        done(agent, kept ? SessionState::Exists : SessionState::Gone);
        return;
    }
    const auto end = [done](RZHttpAgent& same, ASYNC_RESULT result, const ShipRaise&) {
        // After a failure the record itself gives the answer: callPaying has dropped it if the
        // server refused the transaction, which means Gone. If it is still there the outcome is
        // open, hence Unknown.
        done(same, result == ASYNC_RESULT_SUCCESS ? SessionState::Exists
                   : exists()                     ? SessionState::Unknown
                                                  : SessionState::Gone);
    };
    pay(*kept, agent, end, PaymentTry::AgainQuietly);
}

void ShipRaise::pay(const ShipRaise& kept, RZHttpAgent& agent, Done done, PaymentTry which) {
    const auto raise = std::make_shared<ShipRaise>(kept);
    const auto read = [raise](const JsonTree& reply) {
        ShipReplies::take(reply);
        raise->description = ServerObject(reply).text("levelup_description");
        raise->isDone = true;
        // Marked as done only after the ship and the balances are stored. Were it the other way
        // round, an interruption in between would leave old figures that no repeated request
        // corrects.
        kKeptRaise.keep(*raise);
        return ASYNC_RESULT_SUCCESS;
    };
    // One that is kept can wait, and must not shut the dockyard meanwhile.
    const auto handling =
        which == PaymentTry::First ? HTTPERROR_HANDLING_RETRY : HTTPERROR_HANDLING_SELECT;
    // With AgainQuietly the handling given here is replaced by callPaying, so it counts only for
    // First and Again.
    ShipReplies::callPaying(
        agent,
        {.path = "/ships/enhance",
         .body = jsonObject({{"id", kept.shipId},
                             {"after_level", kept.afterLevel},
                             {"transaction_id", kept.transactionId}}),
         .errorHandling = handling,
         .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE},
                            {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
         .communicationHandling = handling},
        read, forget,
        [raise, done](RZHttpAgent& same, ASYNC_RESULT result) { done(same, result, *raise); },
        which);
}

bool ShipRaise::exists() {
    return kKeptRaise.exists();
}

std::optional<ShipRaise> ShipRaise::load() {
    return kKeptRaise.load();
}

void ShipRaise::forget() {
    kKeptRaise.clear();
}
