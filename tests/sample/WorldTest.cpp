/*
 * Exercises the sample server's World from the player's side: a test adds or logs in a player,
 * sends requests through ask() and compares replies with the figures, characters and notes that
 * the player then has. Some tests give the World a file and open a second one on it, to show what
 * outlives a restart. Others hold the Clock, which is shared by the whole process, to step over
 * days and weeks.
 */
#include "sample/server/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/core/Clock.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/sample/Ask.h"

using sample::Json;
using sample::Player;
using sample::World;

namespace {

// Takes ids and quantities unchecked, so that sales of what isn't there and of negative numbers
// can be put together as well.
Json sale(std::initializer_list<std::pair<int, int>> characters) {
    Json list = Json::array();
    for (const auto& [id, quantity] : characters) {
        list.push_back({{"id", id}, {"quantity", quantity}});
    }
    return {{"user_characters", list}};
}

TEST(WorldTest, SellsCharactersTogetherOrNotAtAll) {
    World world;
    Player& player = world.addPlayer();
    // One entry that stands for three characters; its id is what a sale names.
    const int64_t stack = player.addCharacter(6, {{"quantity", 3}, {"price", 10}});
    const size_t count = player.characters().size();
    const int64_t money = player.figure("current_money");
    const std::string path = "/user_characters/sell/";
    // Character 1 could be sold and comes first, so a server that sold while still checking would
    // be caught by the count and the money below.
    ask(player, "POST", path, sale({{1, 1}, {99, 1}}), 404);
    // Each 2 fits into the stack of 3, but together they ask for 4.
    ask(player, "POST", path, sale({{1, 1}, {stack, 2}, {stack, 2}}), 404);
    ask(player, "POST", path, sale({{1, -1}, {stack, 1}}), 404);
    EXPECT_EQ(player.characters().size(), count);
    EXPECT_EQ(player.figure("current_money"), money);

    // Two of the stack at 10 make 20, so character 1 brings the other 100.
    EXPECT_EQ(ask(player, "POST", path, sale({{1, 1}, {stack, 2}})).at("gain_money"), 120);
    EXPECT_EQ(player.figure("current_money"), money + 120);
    // An entry disappears with its last character, while a stack that is sold in part stays.
    EXPECT_FALSE(player.characters().contains(1));
    EXPECT_EQ(player.character(stack).at("quantity"), 1);
}

TEST(WorldTest, CarriesOutWhatIsRepeatedOnce) {
    World world;
    Player& player = world.addPlayer();
    const auto confirm = [&]() -> int64_t {
        return ask(player, "GET", "/increase_max_character_totals/confirm").at("transaction_id");
    };
    const auto enlarge = [&](int64_t transaction, int status = 200) {
        return ask(player, "POST", "/increase_max_character_totals/execute.json",
                   {{"transaction_id", transaction}}, status);
    };
    const int64_t jewels = player.figure("dpoint");
    const int64_t transaction = confirm();
    const Json first = enlarge(transaction);
    // Also much later, after a start for one.
    ask(player, "GET", "/users/mydata.json");
    // The same transaction gives the stored reply again, and the next line shows that it took no
    // second jewel.
    EXPECT_EQ(enlarge(transaction), first);
    EXPECT_EQ(player.figure("dpoint"), jewels - 1);
    // A new transaction is a new purchase, so its reply must differ.
    EXPECT_NE(enlarge(confirm()), first);
    // Nobody gets a larger box for a transaction of his own making.
    enlarge(1000, 404);

    // Without a transaction only what follows at once is a repetition.
    world.requests.add("POST /gain", [](Player& who, const sample::Request&) {
        // Each time this really runs the money grows by 1, which makes the runs countable.
        who.gain("current_money", 1);
        return Json::object();
    });
    const int64_t money = player.figure("current_money");
    ask(player, "POST", "/gain");
    ask(player, "POST", "/gain");
    ask(player, "GET", "/users/mydata.json");
    ask(player, "POST", "/gain");
    // The second request repeats the first and isn't run. The third comes after another request
    // and is, hence 2.
    EXPECT_EQ(player.figure("current_money"), money + 2);

    // Who was refused may ask again.
    player.figures["dpoint"] = 0;
    // A transaction is handed out even without jewels; only carrying it out needs one.
    const int64_t later = confirm();
    enlarge(later, 400);
    player.figures["dpoint"] = 1;
    // The refusal must not have been stored as this transaction's reply, or the same 400 would
    // come back.
    enlarge(later);
    EXPECT_EQ(player.figure("dpoint"), 0);
}

TEST(WorldTest, WhoPlaysFindsTheOthersAmongTheHelpers) {
    World world;
    Player* const players[] = {&world.login("first phone", nullptr),
                               &world.login("second phone", nullptr)};
    for (Player* const player : players) {
        Player* const other = player == players[0] ? players[1] : players[0];
        const Json offered = ask(*player, "GET", "/adventurers.json").at("adventurers");
        // Exactly one card, so the other player is neither missing nor offered twice.
        EXPECT_EQ(std::ranges::count(offered, Json(other->id()),
                                     [](const Json& card) { return card.at("user_id"); }),
                  1);
        const Json quest = ask(*player, "POST", "/quests/start.json",
                               {{"id", 101}, {"friend_user", {{"id", other->id()}}}});
        // Only allies marked as fellows count; those without the mark are read as false.
        EXPECT_EQ(std::ranges::count(quest.at("allies"), true,
                                     [](const Json& ally) { return ally.value("fellow", false); }),
                  1);
        const Json id{{"user_quest_id", quest.at("user_quest_id")}};
        ask(*player, "POST", "/quests/execute.json", id);
        EXPECT_EQ(ask(*player, "POST", "/quests/finish", id).at("friend").at("user_id"),
                  other->id());
    }
}

// Each part of the answer that tells his figures tells all of them.
TEST(WorldTest, WhatErrandsGaveAfterABoardsBattleStaysHis) {
    World world("", "veteran");
    Player& player = world.login("first phone", nullptr);
    ask(player, "GET", "/map_game_events/903");
    ask(player, "POST", "/map_games/start", {{"id", 31}});
    const int64_t before = player.figure("dpoint");
    const Json reply = playQuest(player, 8003);
    // Unless the errands gave jewels, the comparison below would hold even if the answer told the
    // figures from before them.
    ASSERT_GT(player.figure("dpoint"), before);
    EXPECT_EQ(reply.at("map_game").at("total_point_bonuses").at("current_user").at("dpoint"),
              player.figure("dpoint"));
}

TEST(WorldTest, WhoGivesAVoyageUpLosesALapLevelButNotTheFirst) {
    World world("", "veteran");
    Player& player = world.login("first phone", nullptr);
    // A reference into the notes, so it shows what the requests below change.
    Json& progress = player.notes["board progress"];
    progress = {{"31", {{"tries", 2}, {"clears", 2}, {"lap", 2}}}};
    for (int i = 0; i < 2; ++i) {
        ask(player, "POST", "/map_games/start", {{"id", 31}});
        ask(player, "POST", "/map_games/give_up",
            {{"user_map_game_id", player.notes.at("board voyage").at("id")}});
        // The first round takes the lap from 2 to 1, the second finds it at 1 and has to leave it
        // there.
        EXPECT_EQ(progress.at("31").at("lap"), 1);
    }
}

TEST(WorldTest, ARaisedFacilityIsQuickerFromThenOn) {
    constexpr int kFacility = 1;
    World world("", "veteran");
    Player& player = world.login("first phone", nullptr);
    const auto collect = [&] {
        const Json reply =
            ask(player, "POST", "/facilities/receive", {{"facility_ids", {kFacility}}});
        return reply.at("user_facilities").at(0).at("receive_stock_count").get<int>();
    };
    const int64_t now = Clock::wallSeconds();
    // Holds the time, so that nothing builds up between collecting and raising. The clock counts
    // microseconds, hence the factor.
    Clock::hold(now * 1'000'000);
    // Empties the stock, so that what is collected later has grown since the raise.
    EXPECT_GT(collect(), 0);
    ask(player, "POST", "/facilities/level_up", {{"user_facility_id", 1000 + kFacility}});
    Clock::hold((now + 301) * 1'000'000);
    // Exactly one is ready 301 seconds after the raise.
    EXPECT_EQ(collect(), 1);
    // The held time isn't the World's but the process's, and would stay for the tests that follow.
    Clock::release();
}

TEST(WorldTest, AHelperBringsFriendshipOnceADay) {
    World world;
    Player& player = world.login("first phone", nullptr);
    const Player& other = world.login("second phone", nullptr);
    const int64_t before = player.figure("current_fellowship_point");
    for (const int count : {1, 2}) {
        const Json result = playQuest(player, 101, {{"friend_user", {{"id", other.id()}}}});
        // The first quest with this helper brings the points. The second on the same day brings
        // none, so the total stays at 5 above the start both times.
        EXPECT_EQ(result.at("quest_support_point"), count == 1 ? 1 : 0);
        EXPECT_EQ(result.at("user").back().at("current_fellowship_point"), before + 5);
    }
}

TEST(WorldTest, TellsWhatThePlayerHasBought) {
    World world;
    Player& player = world.addPlayer();
    // Gives the free and the paid jewels as a pair, so that both are compared at once.
    const auto tellJewels = [&] {
        const Json told = ask(player, "GET", "/dpoint/user_point_details/android");
        return std::pair(told.at("free_point"), told.at("paid_point"));
    };
    const auto list = [&] {
        return ask(player, "GET", "/dpoint/user_currencies/monthly.json").at("user_currencies");
    };
    const int64_t given = player.figure("dpoint");
    EXPECT_EQ(list(), Json::array());
    // What a player has from the beginning counts as given, not bought.
    EXPECT_EQ(tellJewels(), std::pair(Json(given), Json(0)));
    ask(player, "POST", "/dpoint/points/6/android/purchase_transactions/9/completion");
    ASSERT_EQ(list().size(), 1u);
    EXPECT_EQ(list()[0].at("price"), 980);
    // The purchase adds 90 paid jewels and leaves the given ones alone.
    EXPECT_EQ(tellJewels(), std::pair(Json(given), Json(90)));
    // Costs ten more than were given: the given ones drop to 0 and the paid ones from 90 to 80.
    player.pay("dpoint", given + 10);
    EXPECT_EQ(tellJewels(), std::pair(Json(0), Json(80))) << "those that were given go first";
}

TEST(WorldTest, ARepeatableQuestIsFreeOnceADay) {
    World world;
    Player& player = world.addPlayer();
    const int64_t noon = Clock::wallMicroseconds();
    for (const int day : {0, 1}) {
        // A day is 86,400,000,000 microseconds, so the second round falls on the next day and the
        // first quest must be free again.
        Clock::hold(noon + day * 86'400'000'000);
        for (const bool isFree : {true, false}) {
            // Filled up before each quest, so that anything below the maximum afterwards is this
            // quest's cost.
            player.figures["stamina"] = player.figure("max_stamina");
            const Json quest = ask(player, "POST", "/quests/start.json", {{"id", 101}});
            const Json id{{"user_quest_id", quest.at("user_quest_id")}};
            ask(player, "POST", "/quests/execute.json", id);
            EXPECT_EQ(player.figure("stamina") == player.figure("max_stamina"), isFree);
            ask(player, "POST", "/quests/finish", id);
        }
    }
    Clock::release();
}

TEST(WorldTest, WhoEvolvesKeepsTheSameSkillAsItIs) {
    World world;
    Player& player = world.addPlayer();
    const int64_t material = player.addCharacter(82);
    const int64_t id = player.addCharacter(14435, {{"skill_level", 4}});
    // Evolving costs money, and a refusal for lack of it would hide what is tested.
    player.gain("current_money", 100'000);
    ask(player, "POST", "/compositions/evolution_execute.json",
        {{"master_user_character_id", id},
         {"evolution_recipe_id", 14435},
         {"slave_user_character_ids", {material}}});
    EXPECT_EQ(player.character(id).at("skill_level"), 4);
}

// As the question before it says.
TEST(WorldTest, WhoEvolvesGetsTheMaterialsPlusPointsAndKeepsWhatCellsGave) {
    World world;
    Player& player = world.addPlayer();
    player.gain("current_money", 1'000'000);
    // Evolves a fresh character 51 each time with the same three materials, of which only the
    // first takes the given values. Results can therefore be compared with one another.
    const auto evolve = [&player](const Json& values, const Json& material) {
        const int64_t id = player.addCharacter(51, values);
        const int64_t before = player.figure("current_money");
        ask(player, "POST", "/compositions/evolution_execute.json",
            {{"master_user_character_id", id},
             {"evolution_recipe_id", 51},
             {"slave_user_character_ids",
              {player.addCharacter(41, material), player.addCharacter(41),
               player.addCharacter(5)}}});
        Json evolved = player.character(id);
        // Not a figure of the character's: the price is put in with them so that one value carries
        // all that the test needs.
        evolved["paid"] = before - player.figure("current_money");
        return evolved;
    };
    constexpr int kPrice = 20'000;
    // The measure for the others: nothing added to the character or to the material.
    const Json plain = evolve(Json::object(), Json::object());
    EXPECT_EQ(plain.at("paid"), kPrice);
    // Takes differences from the plain one, so that the character's own base figures needn't be
    // known here.
    const auto gain = [&plain](const Json& evolved, const char* figure) {
        return evolved.at(figure).get<int64_t>() - plain.at(figure).get<int64_t>();
    };

    const Json richer = evolve({{"plus_stamina", 90}}, {{"plus_stamina", 20}, {"plus_attack", 20}});
    // 90 + 20 would be 110, but 100 is the most. The attack takes the material's 20 in full.
    EXPECT_EQ(richer.at("plus_stamina"), 100);
    EXPECT_EQ(richer.at("plus_attack"), 20);
    // The 100 points are worth 5 stamina each.
    EXPECT_EQ(gain(richer, "stamina"), 500);
    // The surcharge fits 1,000 for each of the 100 + 20 points that the character ends up with.
    EXPECT_EQ(richer.at("paid"), kPrice + 120'000);

    const Json opened = evolve({{"limit_break_sequence", 10},
                                {"limit_break_plus_stamina", 130},
                                {"limit_break_healing", 10}},
                               Json::object());
    // What cells gave is carried over one to one: 130 stamina and 10 healing.
    EXPECT_EQ(gain(opened, "stamina"), 130);
    EXPECT_EQ(gain(opened, "healing"), 10);
}

// The game keeps the figures that it is told last.
TEST(WorldTest, AQuestsResultTellsAllThatErrandsGave) {
    World world;
    Player& player = world.addPlayer();
    const int64_t jewels = player.figure("dpoint");
    const Json result = playQuest(player, 101);
    // Makes sure that errands did give something; otherwise old and new figures would be the same.
    ASSERT_GT(player.figure("dpoint"), jewels);
    // Earlier states count too: each must already tell the final sums.
    for (const Json& state : result.at("user")) {
        EXPECT_EQ(state.at("dpoint"), player.figure("dpoint"));
        EXPECT_EQ(state.at("current_money"), player.figure("current_money"));
    }
}

// The phone marks as new what came with the errand that it is told of.
TEST(WorldTest, TellsWhichErrandAnotherHasOpened) {
    constexpr int kOpenedByTheFirst = 103;
    World world;
    Player& player = world.addPlayer();
    // Nothing is opened yet, so the value after the quest can only come from it.
    EXPECT_EQ(ask(player, "GET", "/user_errands").at("errand_group_progress"), 0);
    const Json result = playQuest(player, 101);
    EXPECT_EQ(result.at("errand_group_progress"), kOpenedByTheFirst);
    EXPECT_EQ(ask(player, "GET", "/user_errands").at("errand_group_progress"), kOpenedByTheFirst);
}

// The same errand comes each week.
TEST(WorldTest, ErrandsOfTheDayBeginAnewWithIt) {
    World world;
    Player& player = world.addPlayer();
    const int64_t noon = Clock::wallMicroseconds();
    // Looks at all seven errands from 110 to 116, so the test doesn't depend on the weekday on
    // which it runs.
    const auto isDone = [&] {
        const Json errands = ask(player, "GET", "/user_errands").at("user_errands");
        return std::ranges::any_of(errands, [](const Json& errand) {
            const int64_t id = errand.at("errand_id");
            return 110 <= id && id <= 116 && errand.at("finished") == true;
        });
    };
    for (const int week : {0, 1}) {
        // Exactly seven days on, the same errand is due. If being done were remembered by errand
        // alone, it would still count as done.
        Clock::hold(noon + week * 7 * 86'400'000'000);
        EXPECT_FALSE(isDone());
        playQuest(player, 101);
        EXPECT_TRUE(isDone());
    }
    Clock::hold(noon);
}

TEST(WorldTest, WhatAnAllianceSaysOutlivesTheServer) {
    const DeviceFolder folder;
    const std::string file = folder.path() + "/world";
    const std::string chat = "host/posts/1";
    {
        World world(file);
        world.login("phone", nullptr);
        world.database.post(chat, R"({"text":"www"})");
        world.database.post("host/posts/battle-7", R"({"text":"tap"})");
        // Chats are written to the file by this call, so it has to come after the posts and before
        // the World goes.
        world.keepChats();
    }
    World world(file);
    EXPECT_THAT(world.database.read(chat).json, testing::HasSubstr("www"));
    // The posts of a battle aren't kept, unlike those of the alliance.
    EXPECT_EQ(world.database.read("host/posts/battle-7").json, "");
    // New ones get keys of their own.
    world.database.post(chat, R"({"text":"later"})");
    // A key used again would overwrite the kept post and leave only one.
    EXPECT_EQ(Json::parse(world.database.read(chat).json).size(), 2);
}

TEST(WorldTest, PowersUpOnceAlsoAfterAKill) {
    const DeviceFolder folder;
    const std::string file = folder.path() + "/world";
    // Both are declared outside the block so that the same request can be sent to the second World
    // and its reply compared.
    Json first;
    Json body;
    {
        World world(file);
        Player& player = world.login("phone", nullptr);
        const int64_t book = player.addCharacter(7002);
        const int64_t barrels = player.addCharacter(20001, {{"quantity", 3}});
        const int64_t money = player.figure("current_money");
        body = {{"transaction_id",
                 ask(player, "POST", "/compositions/start.json").at("transaction_id")},
                {"master_user_character_id", 1},
                {"slave_user_character_ids", {barrels, barrels, barrels, barrels}}};
        const std::string path = "/compositions/execute_with_transaction.json";
        ask(player, "POST", path, body, 404);  // so many there aren't
        EXPECT_EQ(player.figure("current_money"), money);
        // The refused attempt didn't use up the transaction, so the same one carries this request.
        // Two of the three barrels go, and the book.
        body["slave_user_character_ids"] = {barrels, barrels, book};
        first = ask(player, "POST", path, body);
        EXPECT_EQ(player.character(barrels).at("quantity"), 1);
        EXPECT_FALSE(player.characters().contains(book));
        EXPECT_GT(first.at("master_user_character").at("level"), 1);
    }
    World world(file);
    Player& player = world.login("phone", nullptr);
    // Only the stored reply can answer this: the book is gone, and one barrel is left where two
    // are named.
    EXPECT_EQ(ask(player, "POST", "/compositions/execute_with_transaction.json", body), first);
    const Json id{{"id", body.at("transaction_id")}};
    const auto show = [&] {
        return ask(player, "POST", "/composition_transactions/show", id)
            .at("composition_transaction");
    };
    EXPECT_EQ(show().at("available_option_skill_values").at(0).at("option_skill_id"), 1);
    // Powering up leaves the transaction open until an option skill is chosen; finishing it sets
    // the time.
    EXPECT_TRUE(show().at("finished_at").is_null());
    ask(player, "POST", "/compositions/finish",
        {{"transaction_id", body.at("transaction_id")},
         {"option_skills", {{"1", 1}}},
         {"zurovez_eraro_points", Json::object()}});
    EXPECT_EQ(player.character(1).at("option_skill_1_id"), 1);
    EXPECT_FALSE(show().at("finished_at").is_null());
}

TEST(WorldTest, LetsABeginnerFightWithHisFirstFriends) {
    World world{"", "beginner"};
    Player& player = world.login("phone", nullptr);
    const Json battle = ask(player, "POST", "/quests/start.json", {{"id", 90003}});
    // Three stand beside him although the request names no friend.
    EXPECT_EQ(battle.at("allies").size(), 3u);
    EXPECT_EQ(battle.at("enemies").size(), 5u);
}

TEST(WorldTest, IsThereAgainAfterAKill) {
    const DeviceFolder folder;
    const std::string file = folder.path() + "/world";
    int64_t id = 0;
    int64_t won = 0;
    {
        World world(file);
        Player& player = world.login("phone", nullptr);
        id = player.id();
        won = player.addCharacter(7);
        player.gain("current_money", 5);
        // Character 1 brings 100, which with the 5 above has to be found again after the restart.
        ask(player, "POST", "/user_characters/sell", sale({{1, 1}}));
    }
    // The kill came while something was written.
    const auto size = std::filesystem::file_size(file);
    // Appends a record that breaks off in the middle of a name, without its closing braces.
    std::ofstream(file, std::ios::app) << R"({"player 1/figures":{"current_mo)";
    World world(file);
    // Opening the file drops the broken record, so it is no longer than before.
    EXPECT_LE(std::filesystem::file_size(file), size);
    Player& player = world.login("phone", nullptr);
    EXPECT_EQ(player.id(), id);
    // The 5 gained and the 100 from the sale, on top of the 1,000 from the beginning.
    EXPECT_EQ(player.figure("current_money"), 1105);
    EXPECT_EQ(player.character(won).at("character_id"), 7);
    EXPECT_FALSE(player.characters().contains(1));
    // Numbering goes on after the restart, so a new character can't take the place of an old one.
    EXPECT_GT(player.addCharacter(7), won);
    EXPECT_NE(world.login("another phone", nullptr).id(), id);
}

// The game counts each level up from the state before it.
TEST(WorldTest, TellsOfEachLevelThatAQuestBrings) {
    World world("", "beginner");
    Player& player = world.addPlayer();
    // Returns the level in each of the states that the quest's result lists, in their order.
    const auto levelsOf = [&](int64_t quest) {
        std::vector<int64_t> levels;
        const Json result = playQuest(player, quest, {{"deck_position", 1}});
        for (const Json& state : result.at("user")) {
            levels.push_back(state.at("level"));
        }
        return levels;
    };
    // With a level gained there are three states, and the last shows level 2. The quest after it
    // brings no level and has two.
    EXPECT_THAT(levelsOf(90003), testing::ElementsAre(1, 1, 2));
    EXPECT_THAT(levelsOf(101), testing::ElementsAre(2, 2));
}

// The game tells of what opens as soon as it knows, and holds who is refused.
TEST(WorldTest, WhatOpensByDeedsNeedsNoLevel) {
    World world("", "beginner");
    Player& player = world.addPlayer();
    const auto isRivalMatchOpen = [&]() -> bool {
        return ask(player, "GET", "/adventure_menu")
            .at("pirates_record")
            .at("rival_match_unlocked");
    };
    const auto open = [&](int64_t id, int status) {
        ask(player, "POST", "/user_unlock_levels/update", {{"unlock_level_ids", {id}}}, status);
    };
    EXPECT_FALSE(isRivalMatchOpen());
    // A beginner is refused 4 for his level, but 11 is accepted from the same player.
    open(4, 400);
    open(11, 200);
    // Set directly in the notes, in place of playing for it.
    player.notes["arena"]["is_locked"] = false;
    EXPECT_TRUE(isRivalMatchOpen());
}

TEST(WorldTest, ANewPlayerIsStampedOnceADayAfterHisLessons) {
    World world("", "beginner");
    Player& player = world.addPlayer();
    // The request for his data keeps the next execute from being taken for a repetition of this
    // one, which would be answered with the same stamps.
    const auto isStamped = [&] {
        const Json reply = ask(player, "POST", "/user_login_stamp_campaigns/execute");
        ask(player, "GET", "/users/mydata.json");
        return reply.contains("user_login_stamp_campaigns");
    };
    // Before the lessons are finished there is no stamp, and asking must not use up the day's.
    EXPECT_FALSE(isStamped());
    ask(player, "POST", "/tutorials/finish");
    const int64_t before = player.figure("dpoint");
    EXPECT_TRUE(isStamped());
    // The stamp brings three jewels, and the second attempt on the same day brings no further
    // stamp.
    EXPECT_EQ(player.figure("dpoint"), before + 3);
    EXPECT_FALSE(isStamped());
}

}  // namespace
