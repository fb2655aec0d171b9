/*
 * Checks who is offered as a helper, how helpers for an event's positions are fetched, and how
 * friends are sorted. The fixture fills the master tables with three characters and two spans of
 * time and makes the player level 20. The tests then store friends or adventurers, or let the
 * server send them, and read the outcome through a new HelperList each time, so only what was
 * stored carries over from one load to the next.
 */
#include "data/social/HelperList.h"

#include "data/social/FriendSort.h"
#include "data/social/FriendSync.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstFriendTime.h"
#include "db/models/user/FriendHistoryModel.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using Kind = FriendData::Kind;

class HelperListTest : public NewPlayer {
protected:
    HelperListTest() {
        addRows<masterdb::MstCharacter>("serverId, name, maxLevel",
                                        "(1, 'Ann', 9), (2, 'Ben', 9), (3, 'Cid', 9)");
        // The ranks are levels ahead of the player: up to 10 ahead a helper stays for an hour,
        // beyond that for two.
        addRows<masterdb9::MstFriendTime>("rankLow, rankHigh, duration",
                                          "(-99, 10, 3600), (10, 99, 7200)");
        UserDataManager::getInstance().saveUserJSON(Json("{'id': 1, 'level': 20}"));
    }

    // The time counts back from the present clock, so a record has to be made right before it is
    // used.
    static std::string player(int id, int level, int minutesAgo, int character) {
        const int64_t time = Clock::wallSeconds() - minutesAgo * 60;
        return "{'user_id':" + std::to_string(id) +
               ",'user_code':'c','nickname':'n','level':" + std::to_string(level) +
               ",'accessed_at':'" + lussetBase::util::LTDateTime(time).toString() +
               "','user_character':{'id':" + std::to_string(id * 10) +
               ",'character_id':" + std::to_string(character) + ",'level':5}}";
    }
    // As the server says it.
    static std::string sent(std::string player) {
        // The records are written with single quotes, which JSON doesn't know. None of their
        // values holds one, so all can be replaced.
        std::ranges::replace(player, '\'', '"');
        return R"({"page_total":1,"fellows":[)" + player + "]}";
    }
    // Runs the phone until the list calls back, for 5 seconds at most. The players are returned by
    // value, since the list itself ends here.
    std::vector<FriendData> load(const HelperList::Wanted& wanted) {
        HelperList list(wanted);
        bool isDone = false;
        Waiter waiter{isDone};
        list.load({&waiter, &Waiter::done});
        EXPECT_TRUE(phone.runUntil([&] { return isDone; }, 5));
        return list.getPlayers();
    }
    // Their ids, friends first.
    std::string helpers() {
        std::string ids;
        for (const FriendData& helper : load({})) {
            ids += (helper.kind == Kind::Friend       ? "f"
                    : helper.kind == Kind::Adventurer ? "a"
                                                      : "o") +
                   std::to_string(helper.userId) + " ";
        }
        return ids;
    }

    // Holds a reference to the caller's flag, so the flag has to be declared before it and live
    // longer.
    struct Waiter : WeakTarget {
        explicit Waiter(bool& flag) : isDone(flag) {}
        void done() { isDone = true; }
        bool& isDone;
    };
    const MasterDatabases masters;
};

// Who is far ahead is there for longer.
TEST_F(HelperListTest, offersWhoHasPlayedLately) {
    // 11 and 12 are of the player's own level and have 3600 seconds: 30 minutes are within that,
    // 90 aren't. 13 is 20 levels ahead and has 7200, so his 90 minutes still count.
    FriendModel::insertFromJson(Json(player(11, 20, 30, 1)));
    FriendModel::insertFromJson(Json(player(12, 20, 90, 1)));
    FriendModel::insertFromJson(Json(player(13, 40, 90, 1)));
    EXPECT_EQ(helpers(), "f11 f13 ");
    // He comes again once he has played again.
    FriendHistoryModel::save(11, true);
    EXPECT_EQ(helpers(), "f13 ");
}

TEST_F(HelperListTest, offersThreeOthersAtMost) {
    // 21 has character 99, which isn't in the master table. That leaves five who could be offered,
    // for three places.
    for (int id = 21; id <= 26; ++id) {
        AdventurerModel::insertFromJson(Json(player(id, 20, 5, id == 21 ? 99 : 2)));
    }
    const std::string found = helpers();
    EXPECT_EQ(std::ranges::count(found, 'a'), 3) << found;
    EXPECT_EQ(found.find("a21"), std::string::npos) << "nobody knows his character";
}

// They are asked for as often as they can have changed.
TEST_F(HelperListTest, friendsPutUpHelpersForEachPositionOfAnEvent) {
    // In the common list the friend's leader is character 1. Another leader found below must come
    // from the answer for the position.
    server.answer("/fellows.json", {.body = sent(player(11, 20, 5, 1))});
    const struct {
        const char* path;
        DECK_TYPE crews;
        int position;
        // What the first and the second answer bring. Position 21 is asked for once and then
        // served from what is known, 41 is asked for both times, and 19 not at all, so there he
        // keeps his character 1.
        int character, again;  // whom he has put up there
        size_t requests;
    } cases[] = {{"/fellows/map_game_helper.json", DECK_TYPE_MAP_GAME, 21, 2, 2, 1},
                 {"/fellows/vincla_helper.json", DECK_TYPE_VINCLA, 41, 3, 2, 2},
                 {"/fellows/map_game_helper.json", DECK_TYPE_MAP_GAME, 19, 1, 1, 0}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.position);
        // Empties the record, so that the count below covers this position only.
        server.takePaths();
        for (const int character : {each.character, each.again}) {
            server.answer(each.path, {.body = sent(player(11, 20, 5, character))});
            EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                          FriendSync::bringHelpersUpToDate(agent, each.crews, each.position, done);
                      }),
                      ASYNC_RESULT_SUCCESS);
            const auto players = load({.deckType = each.crews, .position = each.position});
            // Has to stop the test here, as the next line reads the first player.
            ASSERT_FALSE(players.empty());
            EXPECT_EQ(players[0].getLeaderId(), character);
        }
        const std::string request =
            "GET " + std::string(each.path) + "?position=" + std::to_string(each.position);
        EXPECT_EQ(std::ranges::count(server.takePaths(), request), each.requests);
    }
}

TEST(FriendSort, putsEqualOnesInTheOrderOfTheirCharacters) {
    const auto make = [](int64_t id, int character, int leaderLevel, int level, bool isFavorite) {
        auto leader = std::make_shared<CharacterDataDetail>();
        leader->characterId = character;
        leader->level = leaderLevel;
        return FriendData{
            .userId = id, .level = level, .isFavorite = isFavorite, .leader = std::move(leader)};
    };
    // The player without a leader has to be bearable to every order, and comes last in each.
    std::vector<FriendData> friends{
        make(1, 7, 10, 3, false), make(2, 5, 30, 3, true), make(3, 5, 30, 9, false), {.userId = 4}};
    const struct {
        FRIEND_SORT_ORDER order;
        const char* ids;
    } cases[] = {{FRIEND_SORT_FAVORITE, "2314"},
                 {FRIEND_SORT_LEVEL, "2314"},
                 {FRIEND_SORT_RANK, "3214"},
                 {FRIEND_SORT_ATTRIBUTE, "2314"}};
    // The list isn't put back between the orders. The last one starts from 3214 and still has to
    // bring 2 before 3, though both have character 5 at level 30, so equal ones don't just stay as
    // they were.
    for (const auto& [order, ids] : cases) {
        sortFriends(friends, order);
        std::string sorted;
        for (const FriendData& player : friends) {
            sorted += std::to_string(player.userId);
        }
        EXPECT_EQ(sorted, ids) << order;
    }
}

}  // namespace
