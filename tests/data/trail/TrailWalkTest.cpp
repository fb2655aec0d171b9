/*
 * Walks the trail's map from start to boss against the sample server, with the walk's steps driven
 * by the test instead of a screen. open() reads the map and builds a new walk on it, goTo() and
 * choose() make the player's decisions, and goOn() carries out everything up to the next one,
 * using ask() where the server has to be told. Battles are fought by requests outside the walk, so
 * open() has to follow them, as after a return to the map. The tests break off, lose answers or
 * damage the map in between, and check that costs and gifts count once.
 */
#include "data/trail/TrailWalk.h"

#include <gmock/gmock.h>

#include "data/trail/TrailRequests.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "sample/server/World.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;

// Plays the trail's map against the server as its screen does, but for what is only seen.
struct TrailWalkTest : NewPlayer {
    TrailWalkTest() {
        TutorialProgress::set(TutorialProgress::kAllDone);
        addSampleRows();
        // The run is a singleton and would bring along food and friendship from the test before.
        TrailRun::getInstance().forget();
        // Marks the guides up to BattleLost as shown, as otherwise they would come up as further
        // steps in the walks. The loop relies on BattleLost being the last of them.
        for (int guide = 0; guide <= static_cast<int>(TrailGuide::BattleLost); ++guide) {
            TrailGuides::getInstance().setShown(static_cast<TrailGuide>(guide));
        }
        EXPECT_EQ(ASYNC_RESULT_SUCCESS, syncUserData());
        EXPECT_EQ(ASYNC_RESULT_SUCCESS, fetchTop());
    }

    int fetchTop() {
        return run([](const AsyncCallback& done) {
            TrailTop::getInstance().fetch(RZHttpAgent::getInstance(), done);
        });
    }
    int begin() {
        return run([this](const AsyncCallback& done) {
            TrailRequests::begin(agent, [done](RZHttpAgent& same, TrailRequests::Fault fault) {
                done(same, fault == TrailRequests::Fault::None ? ASYNC_RESULT_SUCCESS
                                                               : ASYNC_RESULT_FAILURE);
            });
        });
    }
    // As after each start of the game.
    int open() {
        // The walk is built on the map and has to go before it. If the map can't be read, both
        // stay empty, and walk must not be used then.
        walk.reset();
        map.reset();
        const int result = run([this](const AsyncCallback& done) {
            TrailRequests::fetchMap(
                agent, [this, done](RZHttpAgent& same, std::shared_ptr<TrailMap> read,
                                    TrailRequests::Fault) {
                    map = std::move(read);
                    done(same, map ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE);
                });
        });
        if (map) {
            walk.emplace(*map, TrailRun::getInstance(), TrailGuides::getInstance());
        }
        return result;
    }
    void ask() {
        TrailRequests::Answer answer;
        run([this, &answer](const AsyncCallback& done) {
            TrailRequests::send(
                agent, *map, walk->step(),
                [&answer, done](RZHttpAgent& same, const TrailRequests::Answer& given) {
                    answer = given;
                    done(same, ASYNC_RESULT_SUCCESS);
                });
        });
        // Three outcomes: a reply moves the walk on, a refusal is handed to it as a failure, and
        // with neither of them it is unknown what the server did, so the map is read again.
        if (answer.isThere) {
            walk->answered(answer.reply, answer.gifts);
        } else if (answer.refusal) {
            walk->failed(*answer.refusal);
        } else {
            open();
        }
    }
    // Until the player has to decide, or the map is left.
    TrailStep::Kind goOn() {
        using Step = TrailStep;
        // A walk that repeats a step for ever would hang the test, so after 50 steps it counts as
        // failed.
        for (int i = 0; i < 50; ++i) {
            switch (const auto kind = walk->step().kind) {
            case Step::Arrive:
            case Step::StartQuest:
            case Step::Report:
            case Step::Finish: ask(); break;
            case Step::Select:
            case Step::Reward:
            case Step::LevelChoice:
            case Step::ArenaCall:
            case Step::CrewEditor:
            case Step::Cleared:
            case Step::Failed: return kind;
            // The remaining kinds are only shown on the screen. Ending them at once stands for the
            // player who has watched them.
            default: walk->end(); break;
            }
        }
        ADD_FAILURE() << "it turns in a circle";
        return Step::Failed;
    }
    TrailStep::Kind goTo(int column, int row) {
        // The walk selects by number, while the tests name column and row. If no grid lies there,
        // nothing is selected, and goOn() returns the step at which the walk stands.
        for (const auto& [number, grid] : map->grids()) {
            if (grid.column == column && grid.row == row) {
                EXPECT_TRUE(walk->select(number)) << column << "," << row;
            }
        }
        return goOn();
    }
    TrailStep::Kind choose(std::vector<int> indices) {
        walk->choose(std::move(indices));
        return goOn();
    }

    // The server does what it was asked for.
    void loseReply(const std::string& path) {
        server.answer(path,
                      {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    }
    // Sends what another screen would send, past the walk. After a failure the reply is an empty
    // tree.
    JsonTree post(const std::string& path, const std::string& body) {
        JsonTree reply;
        run([&](const AsyncCallback& done) {
            callServer(
                agent, {.path = path, .body = body},
                [&reply](const JsonTree& read) {
                    reply = read;
                    return ASYNC_RESULT_SUCCESS;
                },
                done);
        });
        return reply;
    }
    void fightQuest(int quest, bool isWon) {
        const std::string id =
            std::to_string(ServerObject(post("/quests/start.json",
                                             formatText(R"({"id":%d,"deck_position":1})", quest)))
                               .integer("user_quest_id"));
        const std::string body = R"({"user_quest_id":)" + id + "}";
        post("/quests/execute.json", body);
        // A lost battle is started and executed but not finished here; the walk reports it to the
        // server afterwards.
        if (isWon) {
            post("/quests/finish", body);
        }
    }
    void fightInArena(bool isWon) {
        const std::string path = "/trail_event_zurovez_eraro_battles/";
        const std::string id =
            std::to_string(ServerObject(post(path + "start",
                                             R"({"user_code":"trail","activate_deck_position":1})"))
                               .integer("user_zurovez_eraro_battle_id"));
        // Unlike a quest, an arena battle is finished in either case, with result type 1 for a
        // victory and 2 for a defeat.
        post(path + "execute", R"({"user_zurovez_eraro_battle_id":)" + id + "}");
        post(path + "finish", R"({"user_zurovez_eraro_battle_id":)" + id + R"(,"result_type":)" +
                                  (isWon ? "1}" : "2}"));
    }

    MasterDatabases databases;
    std::shared_ptr<TrailMap> map;
    // Declared after the map, so that it is destroyed before it.
    std::optional<TrailWalk> walk;
    TrailRun& trail = TrailRun::getInstance();
};

}  // namespace

TEST_F(TrailWalkTest, leadsFromTheStartToTheBeatenBoss) {
    const int stamina = TrailTop::getInstance().stamina;
    ASSERT_EQ(ASYNC_RESULT_SUCCESS, begin());
    ASSERT_EQ(ASYNC_RESULT_SUCCESS, open());
    EXPECT_EQ(TrailStep::Boss, walk->step().kind) << "once for each event";
    EXPECT_EQ(TrailStep::Select, goOn());

    EXPECT_EQ(TrailStep::Reward, goTo(2, 1));
    EXPECT_EQ(TrailStep::Select, choose({0}));
    EXPECT_EQ(5, trail.getFriendship(1));
    EXPECT_EQ(5, walk->getGains().friendship);
    EXPECT_THAT(walk->getGains().flying, ElementsAre(0));

    EXPECT_EQ(TrailStep::LevelChoice, goTo(3, 1));
    EXPECT_EQ(TrailStep::CrewEditor, choose({0}));
    EXPECT_TRUE(trail.isUnderWay());
    ASSERT_EQ(ASYNC_RESULT_SUCCESS, open()) << "killed before the battle";
    // The level was chosen before the game was killed and must not be asked for again. The walk
    // goes straight back to the crew.
    EXPECT_EQ(TrailStep::CrewEditor, goOn());
    fightQuest(11001, true);
    open();
    EXPECT_EQ(TrailStep::Reward, goOn());
    // Read before the choice: the victory has only offered the jewel, and choosing it is what pays
    // it out.
    const int jewels = UserDataManager::getInstance().createUserData().getMagicStone();
    EXPECT_EQ(TrailStep::Select, choose({0}));
    EXPECT_EQ(jewels + 1, UserDataManager::getInstance().createUserData().getMagicStone());

    EXPECT_EQ(TrailStep::ArenaCall, goTo(4, 1));
    fightInArena(true);
    open();
    EXPECT_EQ(TrailStep::Reward, goOn());
    EXPECT_EQ(TrailStep::Select, choose({0}));
    EXPECT_EQ(17, trail.getFriendship(1));
    EXPECT_TRUE(walk->getGains().isLevelUp);

    EXPECT_EQ(TrailStep::Reward, goTo(5, 1));
    ASSERT_EQ(ASYNC_RESULT_SUCCESS, open()) << "killed before the choice";
    // Nothing was chosen yet, so the same offer has to come back instead of being lost with the
    // old walk.
    EXPECT_EQ(TrailStep::Reward, goOn());
    EXPECT_EQ(TrailStep::Select, choose({1}));
    EXPECT_EQ(1, trail.getFood(2));
    EXPECT_EQ(TrailStep::Reward, goTo(6, 1));
    EXPECT_EQ(TrailStep::Select, choose({2}));

    EXPECT_EQ(TrailStep::LevelChoice, goTo(7, 1));
    EXPECT_EQ(TrailStep::CrewEditor, choose({0}));
    fightQuest(11003, true);
    open();
    EXPECT_EQ(TrailStep::Cleared, goOn());
    fetchTop();
    EXPECT_FALSE(TrailTop::getInstance().isOnTheWay);
    EXPECT_EQ(1, TrailTop::getInstance().defeatLevel);
    // The whole way costs one point of stamina, however often the map was opened anew.
    EXPECT_EQ(stamina - 1, TrailTop::getInstance().stamina);
}

TEST_F(TrailWalkTest, whoLosesGoesOnWithoutGifts) {
    begin();
    open();
    goOn();
    goTo(2, 1);
    choose({0});
    goTo(3, 1);
    choose({1});
    fightQuest(11001, false);
    for (const int status : {400, 500}) {
        SCOPED_TRACE(status);
        // Refuses the report of the battle once in each round, so both kinds of status are seen to
        // lead back to the crew.
        server.answer("/user_trail_event_grids/3,1/finish_quest",
                      {.status = status, .body = R"({"error":{"code":193}})", .times = 1});
        open();
        ask();
        EXPECT_EQ(TrailStep::Guide, walk->step().kind) << "in the lesson he fights again";
        EXPECT_EQ(TrailStep::CrewEditor, goOn());
    }
    // The scripted refusals are used up, and the server now takes the report itself.
    open();
    EXPECT_EQ(TrailStep::Report, walk->step().kind);
    ask();
    EXPECT_EQ(TrailStep::Finish, walk->step().kind);
    ask();
    // Two steps that are only shown lie between the answer and the one that tells of the defeat.
    walk->end();
    walk->end();
    EXPECT_EQ(TrailStep::Lost, walk->step().kind);
    EXPECT_EQ(TrailStep::Select, goOn());
    // The grid counts as done in spite of the defeat, and the next column is open.
    EXPECT_EQ(TrailStep::ArenaCall, goTo(4, 1));
}

// Whether the request or its answer was lost, each is paid and given once.
TEST_F(TrailWalkTest, lostAnswersCostAndGiveNothingTwice) {
    const int stamina = TrailTop::getInstance().stamina;
    // The server has begun the trail and taken the stamina, but the phone doesn't hear of it. If
    // the request were simply carried out twice, two points would be gone.
    loseReply("/trail_event/map");
    EXPECT_EQ(ASYNC_RESULT_SUCCESS, begin());
    EXPECT_TRUE(TrailTop::getInstance().isOnTheWay);
    EXPECT_EQ(stamina - 1, TrailTop::getInstance().stamina);

    open();
    goOn();
    loseReply("/user_trail_event_grids/2,1/arrive");
    EXPECT_EQ(TrailStep::Reward, goTo(2, 1));
    loseReply("/user_trail_event_grids/2,1/finish");
    EXPECT_EQ(TrailStep::Select, choose({0}));
    // The same 5 as in the walk without lost answers; a gift given twice would make 10.
    EXPECT_EQ(5, trail.getFriendship(1));
    EXPECT_TRUE(map->find(map->getCrewsGrid())->isFinished);
}

TEST_F(TrailWalkTest, whomAFullDiskDoesNotTakeIsFetchedLater) {
    const ExpectedErrors errors;
    begin();
    open();
    goOn();
    goTo(2, 1);
    server.answer("/user_trail_event_grids/2,1/finish",
                  {200, R"({"rewards":[],"bonus_results":[{"user_asset_type":"user_character",
                       "sync_data":[{"id":900,"character_id":1}]}]})"});
    // Makes the table count as clean, so that the mark found later can come only from the failed
    // insert.
    UserCharacterModel::setLastSyncTimestamp(1);
    ASSERT_TRUE(UserCharacterModel::isClean());
    // Stands in for the full disk, but for this one table: each insert of a character is aborted,
    // while other tables can be written.
    korveldb::KorvelDatabase::current->execute(
        "CREATE TRIGGER full BEFORE INSERT ON UserCharacter_ BEGIN SELECT RAISE(ABORT, ''); END");
    walk->choose({0});
    ask();
    // The gift was answered and won't be sent again. The mark is what remains of it, and it makes
    // a later synchronisation fetch the list.
    EXPECT_FALSE(UserCharacterModel::isClean());
    korveldb::KorvelDatabase::current->execute("DROP TRIGGER full");
}

TEST_F(TrailWalkTest, aMealCountsAlsoWhenItsAnswerIsLost) {
    constexpr int64_t kSmallMeat = 1012;
    server.player()->gainItem(kSmallMeat, 6);
    const auto syncMeat = [this](const AsyncCallback& done) {
        UserDataManager::getInstance().syncUserStaminaRecoveryMeatItems(agent, done);
    };
    // The server has given the meat behind the phone's back, so the phone has to fetch the count
    // first.
    ASSERT_EQ(ASYNC_RESULT_SUCCESS, run(syncMeat));
    const TrailTop& top = TrailTop::getInstance();
    const int before = top.stamina;
    const int meat = UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(kSmallMeat);
    loseReply("/trail_event_stamina_recoveries/execute");
    EXPECT_EQ(ASYNC_RESULT_SUCCESS, run([this, kSmallMeat](const AsyncCallback& done) {
                  TrailTop::executeUseTrailStaminaRecoveryMeatItem(agent, {{kSmallMeat, 4}}, done);
              }));
    // Four pieces make two points. If the lost answer led to a second meal, the stamina would rise
    // further and more than four pieces would be gone.
    EXPECT_EQ(before + 2, top.stamina);
    EXPECT_EQ(2, top.recoveredToday);
    EXPECT_EQ(meat - 4, UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(kSmallMeat));
}

TEST_F(TrailWalkTest, effectsChangeWhatCanBeTaken) {
    begin();
    open();
    goOn();
    goTo(2, 2);
    choose({0});
    EXPECT_EQ(1, trail.getFood(1));
    EXPECT_EQ(TrailStep::Reward, goTo(3, 2));
    const TrailGrid& friendly = *map->find(map->getCrewsGrid());
    // The player has one piece of food. It is enough for the first offer, which takes it, but not
    // for the second.
    EXPECT_THAT(trail.getChoice(friendly).canTake, ElementsAre(true, false)) << "too dear";
    EXPECT_EQ(TrailStep::Select, choose({0}));
    EXPECT_EQ(0, trail.getFood(1));

    // Built by hand and not taken from the map, so that the number of rewards can be changed
    // below.
    TrailGrid treasure{.kind = TrailGrid::Treasure,
                       .rewards = {{"Jewel", 0, 1}, {"TrailStatue", 11, 1}, {"Jewel", 0, 2}}};
    // Two of the three may be taken under the effect now in force. With a single reward left, that
    // number is cut down to 1.
    EXPECT_EQ(2, trail.getChoice(treasure).most);
    treasure.rewards.resize(1);
    EXPECT_EQ(1, trail.getChoice(treasure).most) << "never more than there are";
    // The effect is spent with this grid, so nothing is left to announce for the next.
    trail.useUp(treasure);
    EXPECT_TRUE(trail.getChoice(treasure).announcements.empty());
}

TEST_F(TrailWalkTest, aDamagedMapIsNone) {
    begin();
    // Each reply is valid JSON, so it is the check of the contents that has to refuse it. The row
    // 77 is missing in the master data, the column 2000000000 still fits into an int but into no
    // map, and column 3 can't be reached with nothing in column 2.
    const std::pair<const char*, const char*> kFaults[] = {
        {"empty", "{}"},
        {"no grids", R"({"page":1,"page_total":1,"user_trail_event_grids":[]})"},
        {"unknown row",
         R"({"page":1,"page_total":1,"user_trail_event_grids":[{"trail_grid_type":"TrailGridQuest",
             "trail_grid_id":77,"position_x":2,"position_y":1}]})"},
        {"far away",
         R"({"page":1,"page_total":1,"user_trail_event_grids":[{"trail_grid_type":"TrailGridTreasure",
             "trail_grid_id":1,"position_x":2000000000,"position_y":1}]})"},
        {"a gap",
         R"({"page":1,"page_total":1,"user_trail_event_grids":[{"trail_grid_type":"TrailGridTreasure",
             "trail_grid_id":1,"position_x":3,"position_y":1}]})"},
    };
    for (const auto& [name, reply] : kFaults) {
        server.answer("/user_trail_event_grids", {200, reply});
        EXPECT_EQ(ASYNC_RESULT_FAILURE, open()) << name;
    }
    // The crew may go another way than to a battle without levels.
    server.answer(
        "/user_trail_event_grids",
        {200,
         R"({"page":1,"page_total":1,"user_trail_event_grids":[{"trail_grid_type":"TrailGridQuest",
             "trail_grid_id":1,"position_x":2,"position_y":1}]})"});
    // A quest without levels is no damage to the map as a whole, so it opens.
    EXPECT_EQ(ASYNC_RESULT_SUCCESS, open());
}
