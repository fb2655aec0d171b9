/*
 * Feeds server objects to the friend models and reads back the rows they are spread over: the
 * friend, its leader characters and its mark as new. The count of new friends joins two sources,
 * the number the server gives and the local marks, and the last synchronisation decides what is
 * old. A new list is therefore imported first, compared by updateNewFriends(), and only then
 * declared Synced.
 */
#include <gtest/gtest.h>

#include "db/models/AccountCache.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/FriendLeaderModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/FriendNewModel.h"
#include "db/models/user/OptionSkills.h"
#include "db/user/AdventureLeader.h"
#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "litesql/DataSource.h"
#include "tests/kit/Json.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

using korveldb::FriendLeader;
using litesql::select;

class FriendsTest : public testing::Test {
protected:
    PlayerDatabase m_player;
};

// The character id is ten times the user id, so friend 7 brings character 70. The text in more
// lands in the outer object and has to begin with a comma.
std::string friendJson(int id, const std::string& more = "") {
    return "{'user_id':" + std::to_string(id) +
           ",'nickname':'Bo','user_character':{'id':" + std::to_string(10 * id) + ",'level':3}" +
           more + "}";
}

TEST_F(FriendsTest, importsAFriendWithItsCharacters) {
    // The same player is stored as an adventurer first. Becoming a friend has to clear both
    // adventurer tables, which the end of the test checks.
    AdventurerModel::insertFromJson(Json(friendJson(7)));
    FriendModel::insertFromJson(
        Json(friendJson(7,
                        ",'bounty':'99','map_game_result':null,'alliance':{'name':'Reef'},"
                        "'fellow_accepted_at':'2024/01/31 12:00:00',"
                        "'sub_user_characters':[null,{'level':'12','option_skill_3_id':5}]")),
        true);

    const auto added = select<FriendModel>().one();
    EXPECT_EQ(added.name, "Bo");
    EXPECT_EQ(added.bounty, "99");
    EXPECT_EQ(added.mapGameResultRank, 0);
    EXPECT_EQ(added.lastPlay->timeStamp(), UtilityForDateTime::getUnsetTime());
    // Server times are read as UTC+9: noon on 31 January is 03:00 UTC, which is 1706670000.
    EXPECT_EQ(added.insertTimestamp->timeStamp(), 1706670000);
    EXPECT_TRUE(FriendNewModel::isNewFriend(7));

    const auto leader = FriendLeaderModel::getFriendLeaderModel(7, true, false, 0);
    EXPECT_EQ(leader.uniqueId, 70u);
    EXPECT_EQ(leader.allianceName, "Reef");
    // The null entry still uses up position 1, so the next one sits at 2. It has no id, which
    // gives the largest unsigned value, and its level is text, which gives -1. Its only skill is
    // in slot 3 and comes first in the unpacked list, since empty slots aren't packed.
    const auto member = FriendLeaderModel::getFriendLeaderModel(7, false, false, 0);
    EXPECT_EQ(member.uniqueId, ~uint64_t{0});
    EXPECT_EQ(member.deckPosition, 2);
    EXPECT_EQ(member.level, -1);
    EXPECT_EQ(unpackOptionSkills(member.teamSkills).at(0).id, 5);

    EXPECT_FALSE(select<AdventurerModel>().isExist());
    EXPECT_FALSE(select<korveldb::AdventureLeader>().isExist());
}

TEST_F(FriendsTest, deletesAFriendWithEverythingOfIt) {
    FriendModel::insertFromJson(Json(friendJson(1)), true);
    FriendModel::insertFromJson(Json(friendJson(2)), true);
    FriendModel::deleteIfExist(1);
    FriendModel::deleteIfExist(9);
    EXPECT_FALSE(FriendModel::isExist(1));
    EXPECT_EQ(select<FriendLeader>().one().friendId, 2);
    EXPECT_FALSE(FriendNewModel::isNewFriend(1));
    EXPECT_TRUE(FriendNewModel::isNewFriend(2));
}

TEST_F(FriendsTest, keepsOneHelperForEachFriendAndPosition) {
    EXPECT_TRUE(FriendModel::isNeedSyncMapGameLeaderCharacter(2));
    // The player arrives twice in both roles. The second import replaces the first, so two rows
    // remain, one for each role, and the level read back is 2.
    for (const char* level : {"1", "2"}) {
        const Json player("{'user_id':4,'user_character':{'level':" + std::string(level) + "}}");
        FriendModel::addToMapGameLeaderCharacterFromJson(player, 2);
        FriendModel::addToVinclaBattleLeaderCharacterFromJson(player, 2);
    }
    EXPECT_EQ(select<FriendLeader>().count(), 2);
    EXPECT_FALSE(FriendModel::isNeedSyncMapGameLeaderCharacter(2));
    EXPECT_TRUE(FriendLeaderModel::hasFriendLeaderModel(4, true, true, 2));
    EXPECT_FALSE(FriendLeaderModel::hasFriendLeaderModel(4, true, true, 1));
    EXPECT_EQ(FriendLeaderModel::getFriendVinclaLeaderModel(4, 2).level, 2);
    EXPECT_THROW(FriendLeaderModel::getFriendVinclaLeaderModel(4, 1), litesql::NotFound);
}

TEST_F(FriendsTest, countsNewFriendsSinceTheLastSynchronisation) {
    FriendNewModel::setNewFriendNumOnServer(3);
    EXPECT_EQ(FriendNewModel::getNewFriendNum(), 3);
    const std::string accepted = ",'fellow_accepted_at':'2024/01/31 12:00:0";
    FriendModel::insertFromJson(Json(friendJson(1, accepted + "1'")));
    // Declaring the list synced settles the server's count of 3 and leaves 12:00:01 as the time to
    // compare with. Friend 2, accepted one second later, is then the only new one.
    FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
    EXPECT_EQ(FriendModel::getLatestFriendTimestamp(), 1706670001);
    EXPECT_EQ(FriendNewModel::getNewFriendNum(), 0);

    FriendModel::insertFromJson(Json(friendJson(2, accepted + "2'")));
    FriendModel::updateNewFriends();
    EXPECT_FALSE(FriendNewModel::isNewFriend(1));
    EXPECT_TRUE(FriendNewModel::isNewFriend(2));
    EXPECT_EQ(FriendNewModel::getNewFriendNum(), 1);
}

// The server tells of those since the last list, the marks also of others. Some are in both.
TEST_F(FriendsTest, countsEachNewFriendOnceAfterARestart) {
    const auto add = [](int id, bool isNew) {
        const std::string second = std::to_string(id);
        FriendModel::insertFromJson(
            Json(friendJson(id, ",'fellow_accepted_at':'2024/01/31 12:00:0" + second + "'")),
            isNew);
    };
    add(1, true);
    FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
    add(2, true);
    AccountCache::emptyAll();
    // Home asks at each visit. Meanwhile somebody else accepts the player.
    for (const int sinceList : {1, 1, 2, 2}) {
        // Friend 2 is marked and also in the server's number, while friend 1 is marked but older
        // than the list. So 1 and 2 from the server make 2 and 3, and hearing the same number
        // again adds nothing.
        FriendNewModel::setNewFriendNumOnServer(sinceList);
        EXPECT_EQ(FriendNewModel::getNewFriendNum(), 1 + sinceList);
    }
    FriendModel::deleteIfExist(1);
    EXPECT_EQ(FriendNewModel::getNewFriendNum(), 2);

    // The new list lacks one who has ended the friendship.
    FriendModel::deleteAll();
    // Stored without a mark, so updateNewFriends() has to find it by its time.
    add(3, false);
    FriendModel::updateNewFriends();
    FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
    EXPECT_EQ(FriendNewModel::getNewFriendNum(), 1);
    EXPECT_TRUE(FriendNewModel::isNewFriend(3));
}

TEST_F(FriendsTest, remembersFavouritesAndHistory) {
    EXPECT_FALSE(FriendFavoriteModel::isExistsByFriendId(5));
    FriendFavoriteModel::insertIfNotExist(5);
    EXPECT_TRUE(FriendFavoriteModel::isExistsByFriendId(5));
    FriendFavoriteModel::deleteIfExist(5);
    EXPECT_FALSE(FriendFavoriteModel::isExistsByFriendId(5));

    EXPECT_EQ(FriendHistoryModel::getLastTakeAlongTime(5, false), -1);
    for (const int second : {1000, 2000}) {
        // The clock takes microseconds while the history gives seconds. The second save replaces
        // the time of the first.
        Clock::hold(second * 1'000'000ll);
        FriendHistoryModel::save(5, false);
    }
    Clock::release();
    EXPECT_EQ(FriendHistoryModel::getLastTakeAlongTime(5, false), 2000);
    EXPECT_EQ(FriendHistoryModel::getLastTakeAlongTime(5, true), -1);
    EXPECT_TRUE(FriendHistoryModel::isExistsFriendHistory(5));
}

TEST(OptionSkillsTest, packsThemAsStoredRowsHoldThem) {
    // The exact text is compared because stored rows hold it: another format would make them
    // unreadable.
    EXPECT_EQ(packOptionSkills({}), "kA==");
    EXPECT_EQ(packOptionSkills({{3, 2}}), "kZIDAg==");
    // Text that can't be unpacked gives an empty list and no exception, so one bad row doesn't
    // stop its reader.
    for (const char* broken : {"", "no base", "kw==", "kpA="}) {
        EXPECT_TRUE(unpackOptionSkills(broken).empty()) << broken;
    }
}

}  // namespace
