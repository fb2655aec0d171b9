#include "net/http/ServerCall.h"

#include "db/user/KorvelDatabase.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "litesql/Transaction.h"

namespace {

ASYNC_RESULT take(const ReplyReader& read, const JsonTree& reply, const std::string& path) try {
    if (!reply) {
        return ASYNC_RESULT_FAILURE;
    }
    std::optional<litesql::Transaction> transaction;
    if (auto* const database = korveldb::KorvelDatabase::current.get()) {
        transaction.emplace(database);
    }
    const ASYNC_RESULT result = read(reply);
    if (transaction && result == ASYNC_RESULT_SUCCESS) {
        transaction->commit();
    }
    return result;
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "ServerCall", "%s: %s", path.c_str(), fault.what());
    return ASYNC_RESULT_DATABASE_BROKEN;
}

int createRequest(RZHttpAgent& agent, const ServerCall& call) {
    const std::string url = KorvelCommon::m_host_app + call.path;
    const int tag = call.body ? agent.createPostRequest(url, *call.body, call.batchTag)
                              : agent.createGetRequest(url, call.batchTag);
    agent.setDefaultStatusCodeErrorHandlingType(tag, call.errorHandling);
    agent.setCommunicationErrorHandlingType(tag, call.communicationHandling);
    if (call.checksWebStoreSession) {
        agent.enableCheckWebStoreSession(tag);
    }
    for (const auto& [status, type] : call.statusHandling) {
        agent.setStatusCodeErrorHandlingType(tag, status, type);
    }
    return tag;
}

}  // namespace

void callServer(RZHttpAgent& agent, const ServerCall& call, ReplyReader read, AsyncCallback done) {
    const int tag = createRequest(agent, call);
    const auto end = [&agent, tag, isPart = call.batchTag > 0,
                      done = std::move(done)](ASYNC_RESULT result) {
        if (!isPart) {
            agent.endTransactions();
        }
        if (done) {
            done(agent, result);
        }
        agent.setMultiRequestAsyncError(tag, result);
    };
    const auto succeed = [&agent, tag, path = call.path, offersRetry = call.offersRetry,
                          read = std::move(read), end](const RZHttpResponse& response) {
        const ASYNC_RESULT result = take(read, response.json(), path);
        if (result == ASYNC_RESULT_FAILURE && offersRetry) {
            // Any other answer is none: there is no screen.
            agent.showUnexpectedErrorPopup(tag, POPUP_BUTTON_RETRY,
                                           [end, result](POPUP_BUTTON_TYPE) { end(result); });
        } else {
            end(result);
        }
    };
    const auto fail = [judge = call.judge, end](const RZHttpError& error) {
        end(judge ? judge(error) : ASYNC_RESULT_FAILURE);
    };
    if (call.batchTag == 0) {
        agent.beginTransactions();
    }
    agent.startRequest(tag, succeed, fail, call.retries);
}
