/*
 * Describes four recoveries as pairs of calls, confirm and execute, and leaves running them to
 * confirmAndExecute(). The variants differ in their paths, in how refusals are handled and in the
 * judges, functions that turn certain errors into a result for the caller. The two for the board
 * game share one description and differ only in the id they send.
 */
#include "data/user/StaminaRecovery.h"

#include "data/user/ConfirmAndExecute.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;

namespace {

constexpr int kEventEnded = 128;
constexpr int kNoRecovery = 139;

std::optional<ASYNC_RESULT> judgeBoardGameConfirm(const RZHttpError& error) {
    // The status and the code must both fit; the code alone under another status goes to
    // judgeNews() like any other error.
    const bool hasEnded = error.getStatusCode() == HTTP_STATUS_WRONG &&
                          RZHttpAgent::getErrorCode(error) == kEventEnded;
    return hasEnded ? ASYNC_RESULT_EVENT_ENDED : judgeNews(error);
}

// Gives one of three answers. The end of the event and a plain failure are results of their own,
// while no value means that this function doesn't decide, and those are the cases listed in
// kFinalRefusals.
std::optional<ASYNC_RESULT> judgeBoardGameExecute(const RZHttpError& error) {
    const int code = RZHttpAgent::getErrorCode(error);
    if (error.getStatusCode() == HTTP_STATUS_WRONG) {
        // With this status, code 128 becomes the result that the event has ended, and any other
        // code stays undecided.
        return code == kEventEnded ? std::optional(ASYNC_RESULT_EVENT_ENDED) : std::nullopt;
    }
    // With this status only code 139 goes on to the failure below. Any other code is left
    // undecided.
    if (error.getStatusCode() == HTTP_STATUS_GONE && code != kNoRecovery) {
        return std::nullopt;
    }
    // Reached by code 139 with the status above, and by every status other than the two tested.
    return ASYNC_RESULT_FAILURE;
}

// Other refusals may pass, and the jewel may be spent already: the player can only try again.
const std::map<int, HTTPERROR_HANDLING_TYPE> kFinalRefusals{
    {HTTP_STATUS_WRONG, HTTPERROR_HANDLING_NOTICE}, {HTTP_STATUS_GONE, HTTPERROR_HANDLING_NOTICE}};

// The id comes in twice, as target for the members and as query for the path of the confirm call.
// Both must name the same thing, or one would be confirmed and another one filled up.
void recoverForBoardGame(RZHttpAgent& agent, const JsonMember& target, const std::string& query,
                         AsyncCallback done) {
    // The event can end between the two calls, so confirm and execute each have a judge that knows
    // that case.
    confirmAndExecute(agent,
                      {.confirm = {.path = "/map_game_stamina_recoveries/confirm?" + query,
                                   .judge = judgeBoardGameConfirm},
                       .execute = {.path = "/map_game_stamina_recoveries/execute",
                                   .errorHandling = HTTPERROR_HANDLING_RETRY,
                                   .statusHandling = kFinalRefusals,
                                   .judge = judgeBoardGameExecute},
                       .members = {target}},
                      std::move(done));
}

}  // namespace

void StaminaRecovery::staminaRecoveryWhenUseMagicStone(RZHttpAgent& agent, AsyncCallback done) {
    // Here execute has no judge, and its two statuses lead to the title or end the application,
    // where the other recoveries show a notice. Important news are looked for in the confirm call
    // only.
    confirmAndExecute(
        agent,
        {.confirm = {.path = "/stamina_recoveries/confirm", .judge = judgeNews},
         .execute = {.path = "/stamina_recoveries/execute",
                     .errorHandling = HTTPERROR_HANDLING_RETRY,
                     .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE},
                                        {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}}}},
        std::move(done));
}

void StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStone(RZHttpAgent& agent,
                                                              uint64_t userMapGameId,
                                                              AsyncCallback done) {
    // The member and the query are built from the same id, and the name of the member tells the
    // server what kind of target it is.
    recoverForBoardGame(agent, {"user_map_game_id", userMapGameId},
                        "user_map_game_id=" + std::to_string(userMapGameId), std::move(done));
}

void StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStoneForExpedition(RZHttpAgent& agent,
                                                                           int64_t expeditionId,
                                                                           AsyncCallback done) {
    // Same paths as for the player's own board game; only the name of the member says that an
    // expedition is meant.
    recoverForBoardGame(agent, {"map_game_expedition_id", expeditionId},
                        "map_game_expedition_id=" + std::to_string(expeditionId), std::move(done));
}

void StaminaRecovery::vinclaStaminaRecovery(RZHttpAgent& agent, AsyncCallback done) {
    // Both calls are judged for important news here, unlike the recovery of the usual stamina,
    // which asks judgeNews() for the confirm call only.
    confirmAndExecute(agent,
                      {.confirm = {.path = "/vincla_battle_stamina_recoveries/confirm",
                                   .body = "",
                                   .judge = judgeNews},
                       .execute = {.path = "/vincla_battle_stamina_recoveries/execute",
                                   .errorHandling = HTTPERROR_HANDLING_RETRY,
                                   .statusHandling = kFinalRefusals,
                                   .judge = judgeNews}},
                      std::move(done));
}
