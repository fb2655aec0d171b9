/*
 * Stores what the replies of the dockyard bring and sends its requests that pay, in a way that
 * allows them to be repeated. callPaying sets the retries and the handling of faults, drops the
 * caller's record when the server refuses the transaction, and fetches the player's data after a
 * repeated payment.
 */
#include "data/ship/ShipReplies.h"

#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserShipModel.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/MarkedCall.h"

void ShipReplies::take(yajl_val reply) {
    const ServerObject json(reply);
    if (const yajl_val ship = json.member("user_ship")) {
        UserShipModel::updateOrInsertFromJson(ship);
    }
    if (json.has("ship_parts")) {
        UserCurrencies::saveNormalShipParts(static_cast<int>(json.integer("ship_parts")));
    }
    if (json.has("ship_parts_2")) {
        UserCurrencies::saveSuperShipParts(static_cast<int>(json.integer("ship_parts_2")));
    }
    if (json.has("user_money")) {
        UserCurrencies::saveCoin(json.integer("user_money"));
    }
}

void ShipReplies::callPaying(RZHttpAgent& agent, ServerCall call, ReplyReader read,
                             void (*forget)(), AsyncCallback done, PaymentTry which) {
    constexpr int kRetries = 5;
    call.retries = kRetries;
    if (which == PaymentTry::AgainQuietly) {
        // The caller's rules for single statuses have to go as well, or one of them could still
        // show a fault or lead to the title.
        call.statusHandling.clear();
        call.errorHandling = HTTPERROR_HANDLING_CALLBACK;
        call.communicationHandling = HTTPERROR_HANDLING_CALLBACK;
    }
    call.judge = [forget](const RZHttpError& error) {
        if (error.getStatusCode() == HTTP_STATUS_WRONG ||
            error.getStatusCode() == HTTP_STATUS_GONE) {
            forget();
        }
        return ASYNC_RESULT_FAILURE;
    };
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    const auto renew = [end, which](RZHttpAgent& same, ASYNC_RESULT result) {
        // A first payment brings current figures, and a failed one changed nothing here, so
        // neither needs the player's data.
        if (result != ASYNC_RESULT_SUCCESS || which == PaymentTry::First) {
            end(same, result);
            return;
        }
        // The payment has succeeded by now, so done gets a success even if this fetch fails.
        UserDataManager::renewUserData(
            same, [end](RZHttpAgent& last, ASYNC_RESULT) { end(last, ASYNC_RESULT_SUCCESS); });
    };
    callServerMarking<UserShipModel>(agent, call, std::move(read), renew);
}
