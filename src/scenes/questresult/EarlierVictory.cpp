/*
 * Sends a stored report of a victory to the server and, if that counts as a success, renews the
 * user data before the caller goes on. With nothing to send, done is called at once, before the
 * function returns; otherwise it is called from the callbacks of the requests.
 */
#include "scenes/questresult/EarlierVictory.h"

#include "battle/actors/BattleSave.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/QuestRecoverModel.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"

void reportEarlierVictory(RZHttpAgent& agent, std::function<void(RZHttpAgent&, bool)> done) {
    // A battle that is still kept leaves its report alone, as if there were none.
    const std::string report = Quest::isBattleKept() ? "" : QuestRecoverModel::load().report;
    if (report.empty()) {
        done(agent, false);
        return;
    }
    // A refusal may mean that the server has heard an earlier try.
    const auto judge = [](const RZHttpError& error) {
        // Success for these two statuses sends control on to renew, which fetches whatever the
        // earlier try has changed. Other errors, HTTP_STATUS_CLOSED among them, end in done with
        // false.
        const int status = error.getStatusCode();
        return status == HTTP_STATUS_WRONG || status == HTTP_STATUS_GONE ? ASYNC_RESULT_SUCCESS
                                                                         : ASYNC_RESULT_FAILURE;
    };
    // This moves done away, so from here on only the captured one may be called.
    const auto renew = [done = inOneBracket(agent, std::move(done))](RZHttpAgent& same,
                                                                     ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, false);  // the next start tries again
            return;
        }
        UserDataManager::renewUserData(
            same, [done](RZHttpAgent& last, ASYNC_RESULT) { done(last, true); });
    };
    tellServer(agent,
               {.path = "/quests/finish",
                .body = report,
                .errorHandling = HTTPERROR_HANDLING_SELECT,
                // The title would only lead here again.
                .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK},
                                   // Its event may open again, and no answer would change that.
                                   {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_OPEN_PURCHASE, HTTPERROR_HANDLING_SELECT}},
                .communicationHandling = HTTPERROR_HANDLING_SELECT,
                .checksWebStoreSession = true,
                .judge = judge},
               renew);
}
