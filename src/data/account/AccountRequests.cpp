/*
 * Builds the requests about the player's account and turns the replies into plain values for the
 * callbacks. In the fetching calls, a reader fills a shared value while the reply is read, and the
 * end callback hands it on; it keeps its initial value when no reply was read. The two moves share
 * moveHere(), which also decides whether a failed request may have moved the account after all.
 * Linking and unlinking change the locally stored service in their readers, so a failure leaves it
 * as it was.
 */
#include "data/account/AccountRequests.h"

#include "data/account/DataMigration.h"
#include "db/models/user/SnsSignIn.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

// Sorts a status by whether the server surely did nothing. OK with a readable reply is Yes, and OK
// with an unreadable one is Unknown, since the move may have happened. No needs a status from 400
// to 499 other than the two excepted below; 500, for example, gives Unknown.
MoveAnswer judgeMove(int status, bool isReadable) {
    if (status == HTTP_STATUS_OK) {
        return isReadable ? MoveAnswer::Yes : MoveAnswer::Unknown;
    }
    const bool isNo = status >= 400 && status < 500 && status != HTTP_STATUS_NO_SESSION &&
                      status != HTTP_STATUS_TOO_SLOW;
    return isNo ? MoveAnswer::No : MoveAnswer::Unknown;
}

namespace {

using AccountRequests::Account;

Account readAccount(const ServerObject& reply) {
    return {reply.text("nickname"), reply.text("code"), static_cast<int>(reply.integer("level"))};
}

// It is sent once: whoever sends it again may move an account that isn't there any more.
void moveHere(RZHttpAgent& agent, ServerCall call, AccountRequests::MoveCallback done) {
    struct Outcome {
        MoveAnswer answer = MoveAnswer::Unknown;
        Account account;
    };
    // Shared by the reader, the judge and the end callback, of which the first two write and the
    // last reads. It starts as Unknown, so an end without either of them claims nothing.
    const auto outcome = std::make_shared<Outcome>();
    const auto read = [outcome](const JsonTree& reply) {
        outcome->answer = MoveAnswer::Yes;
        outcome->account = readAccount(ServerObject(reply));
        // Noted while the reply is read and not in "done", so that the move is on record before a
        // screen reacts to it.
        DataMigration::note();
    };
    call.communicationHandling = HTTPERROR_HANDLING_NOTICE;
    call.statusHandling = {{HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_NOTICE}};
    call.judge = [outcome](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        // An error with status OK means here that the reply was of no use, hence "false": it
        // becomes Unknown and never Yes.
        outcome->answer = judgeMove(error.getStatusCode(), false);
        // Unless the answer is "no", the game begins anew and finds out who plays here.
        return outcome->answer == MoveAnswer::No ? std::optional(ASYNC_RESULT_FAILURE)
                                                 : std::nullopt;
    };
    // The ASYNC_RESULT is dropped because the outcome says more: a plain failure couldn't tell No
    // from Unknown.
    callServer(agent, call, read,
               [outcome, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
                   done(same, outcome->answer, outcome->account);
               });
}

}  // namespace

// ---- the link to another service ----------------------------------------------------------------

void AccountRequests::fetchStatus(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [](yajl_val reply) {
        const int64_t type = ServerObject(reply).integer("sns_type");
        // NONE itself is excluded and PUBLISHER included. A number outside the range, as of a
        // service that this application doesn't know, is stored as NONE.
        const bool isKnown =
            type > SnsSignIn::AUTH_SNS_TYPE_NONE && type <= SnsSignIn::AUTH_SNS_TYPE_PUBLISHER;
        SnsSignIn::setAuthenticatedSnsType(isKnown ? static_cast<int>(type)
                                                   : SnsSignIn::AUTH_SNS_TYPE_NONE);
    };
    callServer(agent, {.path = "/user_sns_account/status.json"}, read, std::move(done));
}

void AccountRequests::fetchLinkToken(RZHttpAgent& agent, TokenCallback done) {
    // The callback gets no result, so the string that stays empty is the sign of a failure.
    const auto token = std::make_shared<std::string>();
    callServer(
        agent, {.path = "/user_sns_account/token"},
        [token](yajl_val reply) { *token = ServerObject(reply).text("token"); },
        [token, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) { done(same, *token); });
}

void AccountRequests::link(const std::string& token, int service, RZHttpAgent& agent,
                           AsyncCallback done) {
    callServer(
        agent,
        {.path = "/user_sns_account/register",
         .body = jsonObject({{"token", token}}),
         .needsReply = false},
        [service](yajl_val) { SnsSignIn::setAuthenticatedSnsType(service); }, std::move(done));
}

void AccountRequests::unlink(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/user_sns_account", .isDeletion = true, .needsReply = false},
        [](yajl_val) { SnsSignIn::removeAuthenticatedSnsType(); }, std::move(done));
}

// ---- the move to this device --------------------------------------------------------------------

void AccountRequests::findLinked(const std::string& token, RZHttpAgent& agent,
                                 AccountCallback done) {
    // The optional tells an account that was read from no answer at all; an Account with empty
    // fields couldn't. The token enters the address unescaped, which relies on the character check
    // in SignIn.cpp.
    const auto account = std::make_shared<std::optional<Account>>();
    callServer(
        agent, {.path = "/user_sns_account/migration_user?token=" + token},
        [account](yajl_val reply) { *account = readAccount(ServerObject(reply)); },
        [account, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
            done(same, *account);
        });
}

void AccountRequests::move(const std::string& token, RZHttpAgent& agent, MoveCallback done) {
    // An empty reply is accepted for this path, unlike for the sign-in by password. The account
    // given to "done" may then have nothing to show, though the answer is Yes.
    moveHere(agent,
             {.path = "/user_sns_account/migrate",
              .body = jsonObject({{"token", token}}),
              .mayBeEmpty = true},
             std::move(done));
}

void AccountRequests::moveByPassword(const std::string& code, const std::string& password,
                                     RZHttpAgent& agent, MoveCallback done) {
    // The same password fills both fields. The result is JSON text already, so it goes into the
    // outer object through JsonMember::json; as a plain member, like the token above, it would
    // become a quoted string.
    const std::string account = jsonObject(
        {{"password", password}, {"password_confirmation", password}, {"user_code", code}});
    moveHere(
        agent,
        {.path = "/accounts/sign_in", .body = jsonObject({JsonMember::json("account", account)})},
        std::move(done));
}

// ---- settings that the server keeps -------------------------------------------------------------

void AccountRequests::fetchNotifications(RZHttpAgent& agent, SwitchCallback done) {
    // Three outcomes reach the callback: on, off, or empty when there was no reply to read. As a
    // reply isn't needed, empty can come together with a success.
    const auto isOn = std::make_shared<std::optional<bool>>();
    callServer(
        agent, {.path = "/push_notice_settings", .needsReply = false},
        [isOn](const JsonTree& reply) {
            if (reply) {
                *isOn = ServerObject(reply).flag("base", true);
            }
        },
        [isOn, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *isOn);
        });
}

void AccountRequests::saveNotifications(bool isOn, RZHttpAgent& agent, AsyncCallback done) {
    tellServer(agent,
               {.path = "/push_notice_settings",
                .body = jsonObject({JsonMember::json("setting", jsonObject({{"base", isOn}}))})},
               std::move(done));
}

void AccountRequests::useCode(const std::string& code, RZHttpAgent& agent, CodeCallback done) {
    const auto message = std::make_shared<std::string>();
    // Without a refusal the server may have taken the code, and then its gift lies among the mails.
    const auto judge = [](const RZHttpError& error) {
        // Errors other than a refusal or a closure, such as a lost connection, end as a success.
        // No reply was read then, so the message is empty and the caller has to do without the
        // server's words.
        return error.isRefusal() || error.isClosure() ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    callServer(
        agent,
        {.path = "/serial_campaigns/use.json",
         .body = jsonObject({{"code", code}}),
         .judge = judge},
        [message](yajl_val reply) { *message = ServerObject(reply).text("message"); },
        [message, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *message);
        });
}
