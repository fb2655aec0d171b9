#include "data/user/StaminaRecovery.h"

#include "data/user/UserDataManager.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

constexpr int kEventEnded = 128;
constexpr int kNoRecovery = 139;

void recover(RZHttpAgent& agent, ServerCall confirm, ServerCall execute,
             std::vector<JsonMember> members, AsyncCallback done) {
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    const auto transactionId = std::make_shared<int64_t>();
    const auto readId = [transactionId](yajl_val reply) {
        *transactionId = ServerObject(reply).integer("transaction_id", -1);
        return *transactionId < 0 ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    const auto pay = [=, execute = std::move(execute), members = std::move(members)](
                         RZHttpAgent& same, ASYNC_RESULT result) mutable {
        if (result != ASYNC_RESULT_SUCCESS) {
            end(same, result);
            return;
        }
        members.emplace(members.begin(), "transaction_id", *transactionId);
        // The server takes the jewel once for a transaction, however often it is asked for.
        execute.offersRetry = true;
        execute.body = jsonObject(members);
        callServer(
            same, execute,
            [](yajl_val reply) {
                UserDataManager::getInstance().saveUserJSON(
                    ServerObject(reply).member("current_user"));
            },
            end);
    };
    callServer(agent, confirm, readId, pay);
}

std::optional<ASYNC_RESULT> judgeBoardGameConfirm(const RZHttpError& error) {
    const bool hasEnded = error.getStatusCode() == HTTP_STATUS_WRONG &&
                          RZHttpAgent::getErrorCode(error) == kEventEnded;
    return hasEnded ? ASYNC_RESULT_EVENT_ENDED : judgeNews(error);
}

std::optional<ASYNC_RESULT> judgeBoardGameExecute(const RZHttpError& error) {
    const int code = RZHttpAgent::getErrorCode(error);
    if (error.getStatusCode() == HTTP_STATUS_WRONG) {
        return code == kEventEnded ? std::optional(ASYNC_RESULT_EVENT_ENDED) : std::nullopt;
    }
    if (error.getStatusCode() == HTTP_STATUS_GONE && code != kNoRecovery) {
        return std::nullopt;
    }
    return ASYNC_RESULT_FAILURE;
}

// Other refusals may pass, and the jewel may be spent already: the player can only try again.
const std::map<int, HTTPERROR_HANDLING_TYPE> kFinalRefusals{
    {HTTP_STATUS_WRONG, HTTPERROR_HANDLING_NOTICE}, {HTTP_STATUS_GONE, HTTPERROR_HANDLING_NOTICE}};

void recoverForBoardGame(RZHttpAgent& agent, const JsonMember& target, const std::string& query,
                         AsyncCallback done) {
    recover(
        agent,
        {.path = "/map_game_stamina_recoveries/confirm?" + query, .judge = judgeBoardGameConfirm},
        {.path = "/map_game_stamina_recoveries/execute",
         .errorHandling = HTTPERROR_HANDLING_RETRY,
         .statusHandling = kFinalRefusals,
         .judge = judgeBoardGameExecute},
        {target}, std::move(done));
}

}  // namespace

void StaminaRecovery::staminaRecoveryWhenUseMagicStone(RZHttpAgent& agent, AsyncCallback done) {
    recover(agent, {.path = "/stamina_recoveries/confirm", .judge = judgeNews},
            {.path = "/stamina_recoveries/execute",
             .errorHandling = HTTPERROR_HANDLING_RETRY,
             .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE},
                                {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}}},
            {}, std::move(done));
}

void StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStone(RZHttpAgent& agent,
                                                              uint64_t userMapGameId,
                                                              AsyncCallback done) {
    recoverForBoardGame(agent, {"user_map_game_id", userMapGameId},
                        "user_map_game_id=" + std::to_string(userMapGameId), std::move(done));
}

void StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStoneForExpedition(RZHttpAgent& agent,
                                                                           int64_t expeditionId,
                                                                           AsyncCallback done) {
    recoverForBoardGame(agent, {"map_game_expedition_id", expeditionId},
                        "map_game_expedition_id=" + std::to_string(expeditionId), std::move(done));
}

void StaminaRecovery::vinclaStaminaRecovery(RZHttpAgent& agent, AsyncCallback done) {
    recover(agent,
            {.path = "/vincla_battle_stamina_recoveries/confirm", .body = "", .judge = judgeNews},
            {.path = "/vincla_battle_stamina_recoveries/execute",
             .errorHandling = HTTPERROR_HANDLING_RETRY,
             .statusHandling = kFinalRefusals,
             .judge = judgeNews},
            {}, std::move(done));
}
