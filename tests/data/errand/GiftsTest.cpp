/*
 * Checks what becomes of gifts that arrive in server replies. They are credited to the player when
 * the reply is taken, and the same kind of goods may come under several names. Where a reply is
 * lost after the server may have given something, the local tables of characters, dictionary and
 * ships have to be marked for fetching again.
 */
#include "data/errand/Gifts.h"

#include <gtest/gtest.h>

#include "data/character/HomeCharacters.h"
#include "data/event/EventOpenDataManager.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/rungame/RunPlay.h"
#include "data/social/Invitations.h"
#include "data/user/Goods.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserShipModel.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct GiftsTest : NewPlayer {
    MasterDatabases master;
    UserLimitBreakItemManager& items = UserLimitBreakItemManager::getInstance();
};

TEST_F(GiftsTest, belongToThePlayerOnceWithTheReply) {
    const Json reply(
        "{'errand_bonuses':{'7':[{'dpoint/present':{'quantity':3}},"
        "{'errand_bonus':{'content_type':'item_limit_break','content_id':5,'quantity':2}}]}}");
    // Gifts come in two shapes here, one keyed by its path and one wrapped in errand_bonus; both
    // are listed.
    ASSERT_EQ(takeGifts(reply).size(), 2u);
    EXPECT_EQ(items.getLimitBreakItemQuantity(5), 2);
    // With true the gifts are only listed, not credited: the quantity stays 2 and doesn't become
    // 4.
    EXPECT_EQ(takeGifts(reply, true).size(), 2u);
    EXPECT_EQ(items.getLimitBreakItemQuantity(5), 2);
}

// An errand that any of these ends may give somebody new or a ship: without the answer only the
// server knows.
TEST_F(GiftsTest, areFetchedWhenTheirAnswerIsLost) {
    RunPlay& run = RunPlay::getInstance();
    auto& island = MiningIslandDataManager::getInstance();
    // Pairs each path with the call that asks it, so that one loop can put them through the same
    // two answers.
    const struct {
        const char* path;
        std::function<void(AsyncCallback)> send;
    } requests[] = {
        {"/users",
         [&](AsyncCallback done) {
             UserDataManager::getInstance().sendChangeNameRequest("A", agent, done);
         }},
        {"/user_mypage_characters/update",
         [&](AsyncCallback done) { saveHomePlaces(agent, {}, done); }},
        {"/invitations/accept",
         [&](AsyncCallback done) {
             Invitations::getInstance().accept("1", agent, withoutAnswer(done));
         }},
        {"/event_opens/0/execute",
         [&](AsyncCallback done) {
             EventOpenDataManager::getInstance().reprintEventOpen({}, agent, done);
         }},
        {"/facilities", [&](AsyncCallback done) { island.syncUserFacilities(agent, false, done); }},
        {"/run_game_events/current", [&](AsyncCallback done) { run.fetch(agent, done); }},
    };
    const auto areClean = [] {
        return std::array{UserCharacterModel::isClean(), UserCharacterDictionaryModel::isClean(),
                          UserShipModel::isClean()};
    };
    for (const auto& [path, send] : requests) {
        SCOPED_TRACE(path);
        // Makes the three tables clean again. The round before ended with a lost answer and left
        // them unclean.
        UserCharacterModel::setLastSyncTimestamp(1);
        UserCharacterDictionaryModel::setLastSyncTimestamp(1);
        UserShipModel::setLastSyncTimestamp(1);
        // A refusal is a clear answer: the request did nothing, so the tables may stay as they
        // are.
        server.answer(path, {.status = 400});
        EXPECT_NE(runToEnd(send), ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(areClean(), (std::array{true, true, true})) << "nothing was given";
        // This body can't be read, so the server may have done its work and given a character or a
        // ship.
        server.answer(path, {.body = "<html>"});
        EXPECT_NE(runToEnd(send), ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(areClean(), (std::array{false, false, false}));
    }
}

TEST_F(GiftsTest, areKnownByAllTheirNames) {
    for (const char* name :
         {"item_limit_break", "Item::LimitBreak", "GiftItem::ItemLimitBreak", "GiftItem::Money"}) {
        Goods::add(name, 6, 1);
    }
    Goods::add("item_limit_break", 6, -5);
    // Three of the names mean the item and add 1 each, while money goes elsewhere. Taking away 5
    // from these 3 changes nothing.
    EXPECT_EQ(items.getLimitBreakItemQuantity(6), 3);
}

}  // namespace
