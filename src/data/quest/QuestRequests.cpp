/*
 * Sends the server calls around a played quest and turns their outcome into one result for the
 * caller. A continue takes two calls in order: confirmContinueQuest() gets a transaction id and
 * stores the jewel count, then executeContinueQuest() pays and compares with that count when the
 * outcome is unclear. What a reader takes from a reply reaches the final callback through shared
 * pointers, because the closures may outlive the function that made them.
 */
#include "data/quest/QuestRequests.h"

#include "data/user/UserDataManager.h"
#include "db/master/MasterDatabase3.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/PagedCall.h"

using rizud::alt_json::jsonObject;
using rizud::alt_json::readIds;

namespace {

// What the player had when the latest payment was named: also a new start of the game can tell by
// it whether that payment was made.
constexpr StoredValue<int64_t> kJewelsBeforePayment{"quest_continue_jewels"};

int64_t countJewels() {
    return UserDataManager::getInstance().createUserData().getMagicStone();
}

}  // namespace

void QuestRequests::confirmContinueQuest(RZHttpAgent& agent, TransactionCallback done) {
    // Stays -1 if the reply is never read, so the caller gets no usable id after a failed call.
    const auto id = std::make_shared<int64_t>(-1);
    const auto read = [id](yajl_val reply) {
        *id = ServerObject(reply).integer("transaction_id", -1);
        // Has to be stored before the payment is made, or executeContinueQuest() would compare
        // with a count that already lacks the price.
        kJewelsBeforePayment.set(countJewels());
        return *id < 0 ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    const ServerCall call{.path = "/quest_continues/confirm",
                          .errorHandling = HTTPERROR_HANDLING_SELECT,
                          .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_NOTICE}},
                          .judge = judgeNews};
    callServer(agent, call, read,
               [id, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *id);
               });
}

void QuestRequests::executeContinueQuest(int64_t transactionId, uint64_t userQuestId,
                                         RZHttpAgent& agent, AsyncCallback done) {
    // Set by the judge of HTTP errors, the flag keeps a refusal apart from a reply that came but
    // couldn't be read.
    const auto hasFailed = std::make_shared<bool>(false);
    const ServerCall call{
        .path = "/quest_continues/execute",
        .body = jsonObject({{"transaction_id", transactionId}, {"user_quest_id", userQuestId}}),
        .errorHandling = HTTPERROR_HANDLING_RETRY,
        .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_NOTICE},
                           {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
        .judge = [hasFailed](const RZHttpError&) {
            *hasFailed = true;
            return ASYNC_RESULT_FAILURE;
        }};
    const auto read = [](yajl_val reply) {
        UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
    };
    const auto end = [hasFailed, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            done(same, result);
            return;
        }
        // An unreadable reply doesn't tell what he has left. A refusal may only mean that an
        // earlier try has paid, whose answer got lost.
        UserDataManager::renewUserData(
            same, [hasFailed, done](RZHttpAgent& last, ASYNC_RESULT renewal) {
                // Without a refusal the payment stands, whatever the renewal gave. After one, a
                // failed renewal leaves the question open; otherwise the counts decide: with 10
                // jewels stored, 9 now means paid and 10 means not paid.
                done(last, !*hasFailed                              ? ASYNC_RESULT_SUCCESS
                           : renewal != ASYNC_RESULT_SUCCESS        ? ASYNC_RESULT_UNEXPECTED
                           : countJewels() < kJewelsBeforePayment() ? ASYNC_RESULT_SUCCESS
                                                                    : ASYNC_RESULT_FAILURE);
            });
    };
    callServer(agent, call, read, end);
}

void QuestRequests::syncUserQuest(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    downloadTable<UserQuestModel>(agent,
                                  {"/user_quest_libraries.json", "user_quest_libraries", batchTag},
                                  std::move(done), [](const std::vector<JsonTree>&) {
                                      UserQuestModel::removeRepeated();
                                      // Without the master data no entry was taken over.
                                      if (!masterdb3::MasterDatabase3::current) {
                                          UserQuestModel::setDirty();
                                      }
                                  });
}

void QuestRequests::checkQuestSessionExpiration(RZHttpAgent& agent, uint64_t userQuestId,
                                                uint64_t userCoopRoomId, SessionCallback done) {
    std::string path = "/quests/exist.json?user_quest_id=" + std::to_string(userQuestId);
    // A room adds a parameter: quest 12 in room 5 asks with user_quest_id=12&user_coop_room_id=5,
    // while room 0 leaves the second one out.
    if (userCoopRoomId != 0) {
        path += "&user_coop_room_id=" + std::to_string(userCoopRoomId);
    }
    // GONE is handed over as the status that tells of an ended session. The body isn't examined: a
    // reply that gets as far as the lambda counts as success.
    checkSession(
        agent, {.path = path}, {HTTP_STATUS_GONE},
        [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; }, std::move(done));
}

void QuestRequests::requestEveryesCaptureCharacter(
    int questId, RZHttpAgent& agent,
    std::function<void(RZHttpAgent&, ASYNC_RESULT, const CaptureCharacters&)> done) {
    // Both lists stay empty when the call fails before the reply is read. The callback gets a
    // reference into this shared object, so it has to copy what it wants to keep after returning.
    const auto characters = std::make_shared<CaptureCharacters>();
    const auto read = [characters](yajl_val reply) {
        const ServerObject answer(reply);
        characters->leaderIds = readIds(answer.member("top_rank_used_leader_character_ids"));
        characters->memberIds = readIds(answer.member("top_rank_used_member_character_ids"));
    };
    const ServerCall call{
        .path = "/quests/" + std::to_string(questId) + "/top_rank_used_characters",
        .errorHandling = HTTPERROR_HANDLING_CALLBACK};
    callServer(agent, call, read,
               [characters, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *characters);
               });
}
