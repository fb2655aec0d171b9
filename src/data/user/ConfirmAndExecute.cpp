/*
 * Carries out a purchase as two requests, the second of which starts only when the first has
 * brought a transaction id. That id is added to the members of the second body, and its reply
 * updates the player before the purchase's own reader runs. Either way the caller's callback gets
 * the result through the same bracket.
 */
#include "data/user/ConfirmAndExecute.h"

#include "data/errand/GiftCall.h"
#include "data/user/UserDataManager.h"
#include "framework/json/ServerObject.h"
#include "net/http/MarkedCall.h"

using rizud::alt_json::jsonObject;

namespace {

struct Confirmation {
    int64_t id = -1;
    int64_t type = 0;  // of those that say one
};

void execute(RZHttpAgent& agent, Purchase& purchase, const Confirmation& confirmation,
             AsyncCallback done) {
    purchase.members.emplace(purchase.members.begin(), "transaction_id", confirmation.id);
    if (purchase.tellsType && confirmation.type > 0) {
        purchase.members.emplace_back("transaction_type", confirmation.type);
    }
    purchase.execute.body = jsonObject(purchase.members);
    const auto call =
        purchase.bringsCharacters ? callServerForGifts<UserModel> : callServerMarking<UserModel>;
    call(
        agent, purchase.execute,
        [read = purchase.read, needed = purchase.needed](const JsonTree& reply) {
            // Checked before anything is stored, so a reply that lacks the member changes no
            // figures.
            if (needed && !ServerObject(reply).member(needed)) {
                return ASYNC_RESULT_FAILURE;
            }
            UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
            if (read) {
                read(reply);
            }
            return ASYNC_RESULT_SUCCESS;
        },
        std::move(done));
}

}  // namespace

void confirmAndExecute(RZHttpAgent& agent, Purchase purchase, AsyncCallback done) {
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    // Shared by two callbacks: readId fills it, and the one after the answer takes the id from it.
    const auto confirmation = std::make_shared<Confirmation>();
    const auto readId = [confirmation](yajl_val json) {
        const ServerObject reply(json);
        *confirmation = {reply.integer("transaction_id", -1), reply.integer("transaction_type")};
        // A missing id reads as -1 and fails here, so the second request is never sent.
        return confirmation->id < 0 ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    // A copy, because purchase is moved into the lambda within the same call, and the order in
    // which arguments are evaluated isn't fixed.
    const ServerCall confirm = purchase.confirm;
    callServer(agent, confirm, readId,
               [=, purchase = std::move(purchase)](RZHttpAgent& same, ASYNC_RESULT result) mutable {
                   if (result == ASYNC_RESULT_SUCCESS) {
                       execute(same, purchase, *confirmation, end);
                   } else {
                       end(same, result);
                   }
               });
}
