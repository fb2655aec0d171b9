/*
 * Asks the server about unconfirmed purchases, remembers the answer until someone takes it, and
 * saves the user data that comes in the same reply.
 */
#include "data/user/WebStorePurchaseManager.h"

#include "data/user/UserDataManager.h"
#include "framework/json/ServerObject.h"

WebStorePurchaseManager& WebStorePurchaseManager::getInstance() {
    static WebStorePurchaseManager manager;
    return manager;
}

void WebStorePurchaseManager::checkWebStorePurchaseUnconfirmed(RZHttpAgent& agent,
                                                               AsyncCallback done) {
    const auto read = [this](yajl_val reply) {
        const ServerObject answer(reply);
        // Each answer replaces the last, so one that was never taken can also be withdrawn.
        m_isUnconfirmedExists = answer.flag("unconfirmed_exists");
        UserDataManager::getInstance().saveUserJSON(answer.member("current_user"));
    };
    callServer(agent, {.path = "/web_store/purchases/unconfirmed", .judge = judgeNews}, read,
               std::move(done));
}
