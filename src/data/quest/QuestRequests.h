#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "data/SessionCheck.h"

// Questions to the server about quests that are played.
namespace QuestRequests {

// A lost battle goes on for jewels: first the server names a payment, then it is made. The id is
// -1 when that failed.
using TransactionCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, int64_t transactionId)>;
void confirmContinueQuest(RZHttpAgent& agent, TransactionCallback done);
// Success means that the player has paid, and the battle goes on, even if the reply is damaged.
// ASYNC_RESULT_UNEXPECTED means that nobody knows: the next try has to name the same payment.
void executeContinueQuest(int64_t transactionId, uint64_t userQuestId, RZHttpAgent& agent,
                          AsyncCallback done);

void syncUserQuest(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

// The room is 0 for quests that are played alone.
void checkQuestSessionExpiration(RZHttpAgent& agent, uint64_t userQuestId, uint64_t userCoopRoomId,
                                 SessionCallback done);

// Whom the best players take along.
struct CaptureCharacters {
    std::vector<int64_t> leaderIds;
    std::vector<int64_t> memberIds;
};
void requestEveryesCaptureCharacter(
    int questId, RZHttpAgent& agent,
    std::function<void(RZHttpAgent&, ASYNC_RESULT, const CaptureCharacters&)> done);

}  // namespace QuestRequests
