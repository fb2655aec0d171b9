#include "data/user/ConfirmAndExecute.h"

#include "data/user/UserDataManager.h"
#include "framework/json/ServerObject.h"
#include "net/http/MarkedCall.h"

using rizud::alt_json::jsonObject;

namespace {

void execute(RZHttpAgent& agent, Purchase& purchase, int64_t transactionId, AsyncCallback done) {
    purchase.members.emplace(purchase.members.begin(), "transaction_id", transactionId);
    purchase.execute.body = jsonObject(purchase.members);
    callServerMarking<UserModel>(
        agent, purchase.execute,
        [read = purchase.read](const JsonTree& reply) {
            UserDataManager::getInstance().saveUserJSON(
                ServerObject(reply).member("current_user"));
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
    const auto transactionId = std::make_shared<int64_t>();
    const auto readId = [transactionId](yajl_val reply) {
        *transactionId = ServerObject(reply).integer("transaction_id", -1);
        return *transactionId < 0 ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    const ServerCall confirm = purchase.confirm;
    callServer(agent, confirm, readId,
               [=, purchase = std::move(purchase)](RZHttpAgent& same, ASYNC_RESULT result) mutable {
                   if (result == ASYNC_RESULT_SUCCESS) {
                       execute(same, purchase, *transactionId, end);
                   } else {
                       end(same, result);
                   }
               });
}
