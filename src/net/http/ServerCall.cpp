/*
 * Turns the description of a call into a request of the agent and takes its answer through a fixed
 * path: check of the player, refusal, reading, storing, end. Reading and each step of storing run
 * in a database transaction of their own, and database errors become results there. The closures
 * for success and failure share "end", which closes the overlay's bracket, and "settle", which
 * ends the update that a call sent only once has begun before.
 */
#include "net/http/ServerCall.h"

#include "db/models/user/UserModel.h"
#include "db/user/KorvelDatabase.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "litesql/Transaction.h"
#include "net/http/HttpStatus.h"
#include "net/http/RefusableCall.h"
#include "net/http/StorageFault.h"

namespace {

// A query may hold a token.
void logFault(const std::string& path, const litesql::Except& fault) {
    // Only what precedes the question mark is logged: "/a?b=1" gives "/a". Without one, find gives
    // npos and the path stays whole.
    logMessage(LogLevel::Error, "ServerCall", "%s: %s", path.substr(0, path.find('?')).c_str(),
               fault.what());
}

ASYNC_RESULT storeTogether(const std::function<ASYNC_RESULT()>& work, const std::string& path) try {
    // Lives outside the "if" so that it spans the work. When the work throws or gives another
    // result than success, it goes out of scope without a commit. With no database open the work
    // runs all the same.
    std::optional<litesql::Transaction> transaction;
    if (auto* const database = korveldb::KorvelDatabase::current.get()) {
        transaction.emplace(database);
    }
    const ASYNC_RESULT result = work();
    if (transaction && result == ASYNC_RESULT_SUCCESS) {
        transaction->commit();
    }
    return result;
} catch (const litesql::Except& fault) {
    logFault(path, fault);
    return resultOf(fault);
}

// What the caller notes of an error may not fit on a full disk.
std::optional<ASYNC_RESULT> judge(const ServerCall& call, const RZHttpError& error) try {
    // An empty answer of the caller's judge is passed on as it is and differs from a failure:
    // "fail" then tries to go back to the title.
    return call.judge ? call.judge(error) : ASYNC_RESULT_FAILURE;
} catch (const litesql::Except& fault) {
    logFault(call.path, fault);
    return resultOf(fault);
}

using End = std::function<void(ASYNC_RESULT)>;

// Each step commits on its own, so what earlier steps stored stays when a later one fails. A step
// that throws leaves hasMore false and gives an error, which ends the call.
void storeOn(RZHttpAgent& agent, int tag, const std::function<bool()>& store,
             const std::string& path, const End& end) {
    bool hasMore = false;
    const auto step = [&] {
        hasMore = store();
        return ASYNC_RESULT_SUCCESS;
    };
    const ASYNC_RESULT result = storeTogether(step, path);
    if (result == ASYNC_RESULT_SUCCESS && hasMore) {
        // The copies of store, path and end are needed, as the references may be gone when the
        // next step runs. Only the agent is held by reference and has to outlive the wait.
        agent.continueLater(tag, [=, &agent] { storeOn(agent, tag, store, path, end); });
    } else {
        end(result);
    }
}

// An account can move here while the reply to that gets lost.
ASYNC_RESULT checkPlayer(const JsonTree& reply, const std::string& path) try {
    // A reply that names no player passes, and so does any while no own id is known. With own id
    // 5, a reply for 7 is another player's; with own id 0 it is accepted.
    const yajl_val player = ServerObject(reply).member("current_user");
    const int64_t id = YAJL_IS_OBJECT(player) ? ServerObject(player).integer("id") : 0;
    const int64_t own = id > 0 ? int64_t{UserModel::getSelf().userId} : 0;
    return own > 0 && own != id ? ASYNC_RESULT_OTHER_PLAYER : ASYNC_RESULT_SUCCESS;
} catch (const litesql::Except& fault) {
    logFault(path, fault);
    return resultOf(fault);
}

int createRequest(RZHttpAgent& agent, const ServerCall& call) {
    const std::string url = KorvelCommon::m_host_app + call.path;
    // A deletion wins over a body. The body is tested for being there, not for its length, so an
    // empty one still makes a POST.
    const int tag = call.isDeletion ? agent.createDeleteRequest(url, call.batchTag)
                    : call.body     ? agent.createPostRequest(url, *call.body, call.batchTag)
                                    : agent.createGetRequest(url, call.batchTag);
    // For a call that is sent only once, both ways that could send it again become a notice. All
    // handling the caller chose goes through here.
    const auto handling = [isOnce = call.isOnce](HTTPERROR_HANDLING_TYPE type) {
        const bool isRepeated =
            type == HTTPERROR_HANDLING_SELECT || type == HTTPERROR_HANDLING_RETRY;
        return isOnce && isRepeated ? HTTPERROR_HANDLING_NOTICE : type;
    };
    agent.setDefaultStatusCodeErrorHandlingType(tag, handling(call.errorHandling));
    agent.setCommunicationErrorHandlingType(tag, handling(call.communicationHandling));
    if (call.isOnce) {
        // Set before the loop below, so that an entry of the call for the same status comes later.
        agent.setStatusCodeErrorHandlingType(tag, HTTP_STATUS_MAINTENANCE,
                                             HTTPERROR_HANDLING_NOTICE);
    }
    if (call.checksWebStoreSession) {
        agent.enableCheckWebStoreSession(tag);
    }
    for (const auto& [status, type] : call.statusHandling) {
        agent.setStatusCodeErrorHandlingType(tag, status, handling(type));
    }
    return tag;
}

}  // namespace

ASYNC_RESULT judgeNews(const RZHttpError& error) {
    return error.getStatusCode() == HTTP_STATUS_NEWS_FIRST ? ASYNC_RESULT_IMPORTANT_NEWS
                                                           : ASYNC_RESULT_FAILURE;
}

void callServer(RZHttpAgent& agent, const ServerCall& call, ReplyReader read, AsyncCallback done) {
    // Without a refusal reader no reply counts as refused, and each goes straight on to "read".
    callRefusable(agent, call, {}, std::move(read), std::move(done));
}

void callRefusable(RZHttpAgent& agent, const ServerCall& call, RefusalReader readRefusal,
                   ReplyReader read, AsyncCallback done) {
    const int tag = createRequest(agent, call);
    // Nobody pays for what could get lost on a full disk.
    if (call.isOnce && !UserModel::beginUpdate()) {
        agent.showUnexpectedErrorPopup(tag, POPUP_BUTTON_OK,
                                       [&agent, done = std::move(done)](POPUP_BUTTON_TYPE) {
                                           done(agent, ASYNC_RESULT_FAILURE);
                                       });
        return;
    }
    // The player's figures are known again.
    const auto settle = [isOnce = call.isOnce] {
        if (isOnce) {
            UserModel::endUpdate();
        }
    };
    // Opened only after the return above, which has nothing to close it. A call of a batch gets an
    // empty bracket here.
    const RZHttpAgent::Bracket bracket =
        call.batchTag == 0 ? agent.beginTransactions() : RZHttpAgent::Bracket();
    const auto end = [&agent, tag, bracket, settle, done = std::move(done)](ASYNC_RESULT result) {
        agent.endTransactions(bracket);
        // After other results the update stays open, unless a refusal has settled it before: the
        // server may have charged the player without our knowing.
        if (result == ASYNC_RESULT_SUCCESS) {
            settle();
        }
        if (done) {
            done(agent, result);
        }
        agent.setMultiRequestAsyncError(tag, result);
    };
    // Holds the call by value, since the caller's own may be gone when the reply comes.
    const auto succeed = [&agent, tag, call, read = std::move(read),
                          readRefusal = std::move(readRefusal), settle,
                          end](const RZHttpResponse& response) {
        const JsonTree& reply = response.json();
        const ASYNC_RESULT player = reply ? checkPlayer(reply, call.path) : ASYNC_RESULT_SUCCESS;
        if (player == ASYNC_RESULT_OTHER_PLAYER) {
            // A login hears of the other player itself. For other calls "end" runs only if the
            // game can't go back to the title.
            if (call.isLogin || !agent.goInitializeScene()) {
                end(ASYNC_RESULT_OTHER_PLAYER);
            }
            return;
        }
        if (const auto refusal = readRefusal && reply ? readRefusal(reply) : std::nullopt) {
            // The server has answered, so the figures are settled although the call fails; "end"
            // would do that for a success only.
            settle();
            agent.showResultPopup(tag, refusal->title, refusal->message, POPUP_BUTTON_OK,
                                  [end](POPUP_BUTTON_TYPE) { end(ASYNC_RESULT_FAILURE); });
            return;
        }
        // An empty body passes with mayBeEmpty, and "read" then gets an empty tree. A text that is
        // no JSON passes only when needsReply is off.
        const bool isReadable =
            reply || !call.needsReply || (call.mayBeEmpty && response.getResponseBody().empty());
        const ASYNC_RESULT result = player != ASYNC_RESULT_SUCCESS ? player
                                    : isReadable
                                        ? storeTogether([&] { return read(reply); }, call.path)
                                        : ASYNC_RESULT_FAILURE;
        // What "read" stored is committed by now, and "end" waits until the last step is through.
        if (result == ASYNC_RESULT_SUCCESS && call.store) {
            storeOn(agent, tag, call.store, call.path, end);
        } else if (result == ASYNC_RESULT_FAILURE && call.offersRetry && !call.isOnce) {
            // On a full disk each retry would be in vain, so the player may give up.
            agent.showUnexpectedErrorPopup(tag, POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY,
                                           [end, result](POPUP_BUTTON_TYPE) { end(result); });
        } else {
            end(result);
        }
    };
    const auto fail = [&agent, call, settle, end](const RZHttpError& error) {
        if (error.isRefusal()) {
            settle();
        }
        const auto result = judge(call, error);
        // Only when the judge gives nothing is the way to the title tried. If that isn't possible,
        // the call ends as a failure.
        if (result || !agent.goInitializeScene()) {
            end(result.value_or(ASYNC_RESULT_FAILURE));
        }
    };
    agent.startRequest(tag, succeed, fail, call.isOnce ? 0 : call.retries);
}
