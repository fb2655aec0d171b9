/*
 * Checks how messages come from the server into the stored inbox, and how the pages of the fellow
 * rankings are asked for. A test lays out answers by path, runs one of the synchronisers to its
 * end through synchronise, and then looks at the stored messages and at the requests the server
 * has noted. Taking the requests or paths also empties that record, so each look covers only what
 * came since the last one.
 */
#include <gmock/gmock.h>

#include "data/social/FellowRankDataSynchronizer.h"
#include "data/social/FriendRequests.h"
#include "data/social/MessageDataManager.h"
#include "db/models/user/MessageModel.h"
#include "framework/core/Clock.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

struct InboxTest : NewPlayer {
    // The synchronisers are static functions of the same shape, so one helper can run them all and
    // return their result code.
    int synchronise(void (*request)(RZHttpAgent&, AsyncCallback)) {
        return run([&](const AsyncCallback& done) { request(agent, done); });
    }
    // Makes one page of messages with consecutive ids. The gift_id equals the message's own id,
    // which lets a test name a message by its gift.
    static std::string messages(int first, int count, int type, int pages) {
        std::string json;
        for (int id = first; id < first + count; ++id) {
            json += (json.empty() ? "" : ",") + std::string(R"({"id":)") + std::to_string(id) +
                    R"(,"received_at":null,"user":null,"gift_id":)" + std::to_string(id) +
                    R"(,"type":)" + std::to_string(type) + "}";
        }
        return R"({"page_total":)" + std::to_string(pages) + R"(,"messagings":[)" + json + "]}";
    }
};

TEST_F(InboxTest, TakesPageAfterPageAndSaysSo) {
    server.answer("/messagings.json?page=1", {200, messages(1, 2, 1, 2)});
    server.answer("/messagings.json?page=2", {200, messages(3, 1, 1, 2)});
    EXPECT_EQ(synchronise(MessageDataManager::syncMessages), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(MessageModel::getCount(), 3);
    // Two pages and then one confirmation for both: the ids are gathered over the pages and sent
    // together at the end.
    const auto requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[2].path, "/messagings/received.json");
    EXPECT_EQ(requests[2].body, R"({"messaging_ids":[1,2,3]})");

    // A gift that was taken back goes, and what isn't important doesn't come.
    server.answer("/messagings.json?page=1",
                  {200, R"({"messagings":[{"id":9,"type":1}],"delete_gift_ids":[2]})"});
    EXPECT_EQ(synchronise(MessageDataManager::syncImportantMessages), ASYNC_RESULT_SUCCESS);
    // Of the three, message 2 goes because its gift_id is in delete_gift_ids, and message 9 isn't
    // stored.
    EXPECT_EQ(MessageModel::getCount(), 2);
    // As nothing new was stored, nothing is confirmed either.
    EXPECT_THAT(server.takePaths(), ElementsAre("GET /messagings.json?page=1"));
    EXPECT_FALSE(MessageDataManager::isMessageBoxFull());
}

TEST_F(InboxTest, StopsWhenItIsFull) {
    // The first of five pages alone holds 850. 800 are kept, and since there is no room left the
    // second page is never asked for.
    server.answer("/messagings.json?page=1", {200, messages(1, 850, 1, 5)});
    EXPECT_EQ(synchronise(MessageDataManager::syncMessages), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(MessageModel::getCount(), 800);
    EXPECT_TRUE(MessageDataManager::isMessageBoxFull());
    // The chat of an earlier test may ask for its own things meanwhile.
    EXPECT_THAT(server.takePaths(), AllOf(Contains("GET /messagings.json?page=1"),
                                          Contains("POST /messagings/received.json"),
                                          Not(Contains("GET /messagings.json?page=2"))));
    // The same page comes again, but a full box takes nothing from it and so has nothing to
    // confirm.
    EXPECT_EQ(synchronise(MessageDataManager::syncMessages), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), Not(Contains("POST /messagings/received.json")));
}

TEST_F(InboxTest, ShowsFirstWhatWaits) {
    // Each message comes in a synchronisation of its own, with a pause after it, so that they
    // differ in when they arrived; received_at is null and can't tell them apart.
    const auto receive = [this](int id, int type) {
        server.answer("/messagings.json?page=1", {200, messages(id, 1, type, 1)});
        synchronise(MessageDataManager::syncMessages);
        phone.run(1.5);
    };
    receive(1, MessageModel::MESSAGE_TYPE_GIFT);
    receive(2, MessageModel::MESSAGE_TYPE_GIFT);
    receive(3, MessageModel::MESSAGE_TYPE_FRIEND_REQUEST);
    receive(5, MessageModel::MESSAGE_TYPE_FRIEND_REQUEST);
    // Falls between the arrivals, so 4 is newer than the last look at the list while the others
    // are older.
    MessageModel::updateMessageListShownTime(Clock::wallSeconds());
    receive(4, MessageModel::MESSAGE_TYPE_FRIEND_REQUEST);
    MessageModel::setReadState(1, true);
    MessageModel::setReadState(5, true);
    const auto ids = [](MessageModel::List list) {
        std::vector<uint64_t> found;
        for (const MessageModel& message : MessageModel::getList(list)) {
            found.push_back(message.messageId.value());
        }
        return found;
    };
    // Unread ones come first and the newer before the older. 5 came after 3 but has been read, so
    // it goes to the end, as does mail 1.
    EXPECT_THAT(ids(MessageModel::List::Mails), ElementsAre(2, 1));
    EXPECT_THAT(ids(MessageModel::List::FriendRequests), ElementsAre(4, 3, 5));
}

// The request came without a number, as mails do, and the server knows it no longer.
TEST_F(InboxTest, KeepsTheMailsWhenAFriendRequestIsAnswered) {
    server.answer("/messagings.json?page=1",
                  {200, R"({"messagings":[{"id":1,"received_at":null,"user":null,"type":)" +
                            std::to_string(MessageModel::MESSAGE_TYPE_GIFT) +
                            R"(},{"id":2,"received_at":null,"user":null,"type":)" +
                            std::to_string(MessageModel::MESSAGE_TYPE_FRIEND_REQUEST) + "}]}"});
    ASSERT_EQ(synchronise(MessageDataManager::syncMessages), ASYNC_RESULT_SUCCESS);
    ASSERT_EQ(MessageModel::getUnapprovedFriendRequestCount(), 1);
    // The server refuses with a 404, and the request has to leave the inbox all the same.
    server.answer("/fellow_requests/0/refuse", {.status = 404, .body = "{}"});
    runToEnd([this](const AsyncCallback& done) { FriendRequests::refuse(0, agent, done); });
    EXPECT_EQ(MessageModel::getUnapprovedFriendRequestCount(), 0);
    // The gift has no number either. Deleting by the number 0 alone, without looking at the type,
    // would take it along.
    EXPECT_EQ(MessageModel::getUnreadMailCount(), 1);
}

TEST_F(InboxTest, AsksForEachPageOfTheRankings) {
    const MasterDatabases masters;
    // The page number is sent in the body and not in the path, so this one answer serves both
    // pages. Its page_total of 2 is what leads to the second request, although the list is empty.
    server.answer("/fellows/ranks", {200, R"({"page_total":2,"user_fellow_ranks":[]})"});
    EXPECT_TRUE(FellowRankDataSynchronizer::isNeedSync());
    EXPECT_EQ(synchronise(FellowRankDataSynchronizer::syncUserFellowRanks), ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(FellowRankDataSynchronizer::isNeedSync());
    const auto requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[1].body, R"({"fellow_rank_ids":[],"page":2})");
}

}  // namespace
