/*
 * Plays voyages on small boards against the sample server and checks the steps the game shows, the
 * header and the record it keeps. A test lays out what the server knows, such as the numbers of
 * the wheel, sets sail with a board as JSON, and then takes turns between answering a question and
 * sailing on to the next one. Some tests hand single replies to BoardReplies instead, to look at
 * one rule without a whole voyage. The last part goes through all kinds of spots, breaks off the
 * game or the connection at each point, and demands the same board as without trouble.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "battle/actors/BattleSave.h"
#include "data/boardgame/BoardCards.h"
#include "data/boardgame/BoardReplies.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/core/KorvelCommon.h"
#include "sample/server/Player.h"
#include "sample/server/features/BoardVoyages.h"
#include "scenes/quest/BoardQuest.h"
#include "tests/data/boardgame/Sailor.h"

namespace {

using testing::ElementsAre;
using Answer = BoardAnswer::Kind;
using Kind = BoardStep::Kind;

// A treasure, then a branch: a chest, or a boss; behind both a buff and the last boss.
constexpr const char* kSmallBoard = R"({"start_node_id": 1, "boss_node_id": 7, "nodes": [
    {"id": 1, "resource_type": 12}, {"id": 2, "resource_type": 2}, {"id": 3, "resource_type": 12},
    {"id": 4, "resource_type": 9}, {"id": 5, "resource_type": 5, "quest_id": 8001},
    {"id": 6, "resource_type": 7, "effects_json": "{\"status_id\": 5, \"value\": 2}"},
    {"id": 7, "resource_type": 6}],
    "edges": [{"from_node_id": 1, "to_node_id": 2}, {"from_node_id": 2, "to_node_id": 3},
    {"from_node_id": 3, "to_node_id": 4}, {"from_node_id": 3, "to_node_id": 5},
    {"from_node_id": 4, "to_node_id": 6}, {"from_node_id": 5, "to_node_id": 6},
    {"from_node_id": 6, "to_node_id": 7}]})";

struct BoardGameTest : BoardGameFixture {
    void setWheel(const std::vector<int>& numbers) {
        // The numbers lie with the server, not the game, and have to be there before the wheel is
        // turned.
        server.player()->notes["board wheel"] = numbers;
    }
    // Who fights a boss of the board wins, and comes back.
    void win(int quest) {
        nlohmann::json reply = nlohmann::json::object();
        // The server's part writes the reply, so the reward is the one it would really give.
        sample::BoardVoyages::addResult(*server.player(), quest, reply);
        const JsonTree tree(reply.dump());
        auto& record = BoardRecord::getInstance();
        BoardReplies::takeBattle(tree, ServerObject(tree).member("map_game"), record.isAtIntruder(),
                                 record.play());
        // The result must be saved before the restart, since the game that opens next goes on from
        // the record.
        record.save();
        restart();
        game->open();
        wait();
    }
};

TEST_F(BoardGameTest, sailsAWholeVoyage) {
    // These lead from spot 1 to the branch at 3 and over the boss at 5, then to the buff at 6,
    // then to the last boss at 7.
    setWheel({3, 1, 4});
    setSail(31, kSmallBoard);
    EXPECT_EQ(step().kind, Kind::SetsSail);
    EXPECT_TRUE(step().isFresh);
    sail();
    EXPECT_EQ(header(), "0 points, 5 jewels, 10 stamina");

    // Two spots on the ship comes to the branch, with a step left.
    answer(Answer::Spin);
    EXPECT_EQ(step().kind, Kind::Rolls);
    // The roll of 3 uses up two steps on the spots 2 and 3, which leaves 1 for the way that is
    // chosen.
    EXPECT_EQ(step().number, 3);
    sail();
    ASSERT_EQ(step().kind, Kind::Branch);
    EXPECT_EQ(step().number, 1);
    EXPECT_THAT(step().routes, ElementsAre(0, 1));

    // Killed here, he chooses when he is back, even if the game was updated meanwhile.
    const std::string version = KorvelCommon::m_application_version;
    // The first round is a plain restart, the second one after an update. Both must bring back the
    // one step that is left, not the full roll of 3.
    for (const std::string& now : {version, version + ".1"}) {
        KorvelCommon::m_application_version = now;
        restart();
        game->open();
        wait();
        sail();
        ASSERT_EQ(step().kind, Kind::Branch) << now;
        EXPECT_EQ(step().number, 1);
    }
    // The version is shared by the whole program, so the real one is put back, and the record is
    // saved under it again.
    KorvelCommon::m_application_version = version;
    BoardRecord::getInstance().save();

    // The header keeps still until the player has seen the boss fall.
    answer(Answer::Way, 1);
    EXPECT_EQ(header(), "0 points, 5 jewels, 9 stamina");
    sailTo(Kind::CutScene);
    EXPECT_EQ(step().boss.characterId, 101);
    EXPECT_EQ(step().points, 300);
    goOn();
    ASSERT_EQ(step().kind, Kind::Points);
    // The boss gives 300, and the treasure passed on the way 30 more.
    EXPECT_EQ(step().sum, 330);
    goOn();
    ASSERT_EQ(step().kind, Kind::WheelFree);
    EXPECT_EQ(header(), "330 points, 5 jewels, 9 stamina");
    EXPECT_EQ(play().spot, 5);

    // The next spot makes the ship faster from then on.
    answer(Answer::Spin);
    sail();
    ASSERT_EQ(step().kind, Kind::WheelFree);
    EXPECT_EQ(play().effects.buff.status, BoardEffect::SHIP);
    answer(Answer::Spin);
    // Only the steps of this roll are to be compared, so those before it are thrown away.
    steps.clear();
    sail();
    // The list must match exactly. The roll is 4 but the board ends after one spot, so the ship
    // sails once.
    EXPECT_THAT(steps, ElementsAre(Kind::Rolls, Kind::Counts, Kind::Counts, Kind::Sails));

    // The last boss waits until he is beaten; only then the voyage ends well.
    ASSERT_EQ(step().kind, Kind::BossAsks);
    EXPECT_EQ(step().boss.characterId, 111);
    answer(Answer::Fight);
    ASSERT_EQ(step().kind, Kind::Leaves);
    EXPECT_EQ(step().exit, BoardStep::Exit::Crew);
    // Spot 7 names no quest in the JSON, so its number is given here.
    win(8003);
    steps.clear();
    sail();
    EXPECT_THAT(steps, testing::Contains(Kind::Clear));
    ASSERT_EQ(step().kind, Kind::Leaves);
    EXPECT_EQ(step().exit, BoardStep::Exit::AreasAfterClear);
    // 330 points and 1000 for the last boss; three turns of the wheel have cost 3 of the 10
    // stamina.
    EXPECT_EQ(header(), "1330 points, 5 jewels, 7 stamina");
    EXPECT_TRUE(UserMapGameLibraryModel::isClearMapGame(903, 31));
    EXPECT_TRUE(UserMapGameLibraryModel::isOpenMapGame(903, 32));
    // A finished voyage must leave no record, or the next start would take it up again.
    EXPECT_FALSE(BoardRecord::getInstance().exists());
}

// He uses two of them, each from the same place of his hand.
TEST_F(BoardGameTest, theSeaCatTakesNothingOfWhatASpotGives) {
    // With 3 stamina, two rolls for the two cards leave 1, which is just enough for the roll onto
    // the food at spot 4. The restart comes after the change, so that the game starts with the new
    // figure.
    server.player()->figures["map_game_stamina"] = 3;
    setWheel({1, 1, 1});
    restart();
    setSail(31, R"({"start_node_id": 1, "boss_node_id": 9, "nodes": [{"id": 1, "resource_type": 12},
        {"id": 2, "resource_type": 18}, {"id": 3, "resource_type": 18},
        {"id": 4, "resource_type": 3}, {"id": 9, "resource_type": 6}],
        "edges": [{"from_node_id": 1, "to_node_id": 2}, {"from_node_id": 2, "to_node_id": 3},
        {"from_node_id": 3, "to_node_id": 4}, {"from_node_id": 4, "to_node_id": 9}]})");
    sail();
    for (int i = 0; i < 2; ++i) {
        answer(Answer::Spin);
        sail();
    }
    // The hand must shrink by one each time, from two cards to 1 and then to 0.
    for (const size_t left : {1, 0}) {
        answer(Answer::UseCard);
        sail();
        EXPECT_EQ(play().hand.size(), left);
    }
    EXPECT_EQ(header(), "0 points, 5 jewels, 1 stamina");
    answer(Answer::Spin);
    sail();
    // The roll costs the last stamina, so all the 3 here have come from the spot, after both cards
    // were used up.
    EXPECT_EQ(header(), "50 points, 5 jewels, 3 stamina");
}

// Only the server knows then whether the card has worked; it is asked once.
TEST_F(BoardGameTest, aCardWhoseAnswerIsLostStillTurnsTheWheel) {
    for (const bool hasWorked : {true, false}) {
        SCOPED_TRACE(hasWorked);
        {
            // Both rounds need the same start: one stamina, counted from now, and no voyage left
            // over with the server. The handle on the player is given back at the end of the
            // block, before the game asks the server again.
            const auto player = server.player();
            player->figures["map_game_stamina"] = 1;
            player->figures["map_game_stamina_recovered_at_sec"] = Clock::wallSeconds();
            player->notes["board voyage"] = nullptr;
        }
        // The game's own record has to go as well, or it would take up the voyage of the round
        // before.
        BoardRecord::getInstance().end();
        restart();
        setWheel({1});
        setSail(31, R"({"start_node_id": 1, "boss_node_id": 9, "nodes": [
            {"id": 1, "resource_type": 12}, {"id": 2, "resource_type": 16},
            {"id": 3, "resource_type": 12}, {"id": 9, "resource_type": 6}],
            "edges": [{"from_node_id": 1, "to_node_id": 2}, {"from_node_id": 2, "to_node_id": 3},
            {"from_node_id": 3, "to_node_id": 9}]})");
        sail();
        answer(Answer::Spin);
        sail();
        // Without stamina only the card can turn the wheel, so canRoll further down speaks for the
        // card alone.
        ASSERT_EQ(header(), "0 points, 5 jewels, 0 stamina");
        // Only one reply is lost. The game is restarted right after it and so can't know how the
        // card has ended.
        server.answer("/map_game_cards/activate",
                      {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
        answer(Answer::UseCard);
        restart();
        game->open();
        wait();
        sail();
        ASSERT_TRUE(play().hand.empty());
        // In doubt the card counts as working: it is gone from the hand, and the player may try to
        // roll.
        EXPECT_TRUE(game->canRoll());
        if (!hasWorked) {
            // This answer says that the card hasn't worked. Then there is no roll, and the wheel
            // stands free again.
            server.answer("/map_game_roulettes/confirm", {.status = 460, .body = "{}", .times = 1});
        }
        answer(Answer::Spin);
        EXPECT_EQ(step().kind, hasWorked ? Kind::Rolls : Kind::WheelFree);
        sail();
        // The doubt is settled either way: the card has been used for the roll or has come to
        // nothing, and there is still no stamina.
        EXPECT_FALSE(game->canRoll());
    }
}

// A battle of the map waits for a server that can be asked about it, also when the voyage had one
// of its own before.
TEST_F(BoardGameTest, aVoyageTakesOnlyItsOwnBattleWithIt) {
    for (const bool isItsOwn : {false, true}) {
        restart();
        setSail(31, kSmallBoard);
        sail();
        // The voyage has had a battle in both rounds; only the area tells whether the kept one is
        // its own.
        Quest::Board::begins({});
        Quest::Battle battle;
        battle.quest.areaId = isItsOwn ? MstAreaModel::MAPGAME_QUEST_AREA_ID : 1;
        Quest::keepBattle(battle, true);
        answer(Answer::Quit);
        sail();
        ASSERT_EQ(step().exit, BoardStep::Exit::AreasAfterGivingUp);
        // After the first round the battle of area 1 is still kept. The second round puts one of
        // the board in its place, and giving up must remove that.
        EXPECT_EQ(Quest::isBattleKept(), !isItsOwn);
    }
}

// They are seen to come before the header has them.
TEST_F(BoardGameTest, aCardAgainstBossesNeverTakesPointsAway) {
    setSail(31, kSmallBoard);
    const std::string before = header();
    // The points are held back as long as a move is being shown, and the test sets that up by
    // hand.
    play().isOnBoard = true;
    const JsonTree reply(R"({"activation_result": {"activation_result": true, "boss_result": [],
        "available_treasure_point": 1050}})");
    BoardReplies::takeCard(reply, {.type = CardType::Boss, .multiple = 1.5}, play());
    BoardRecord::getInstance().holdBack();
    EXPECT_EQ(header(), before);
    // With the move cleared nothing is left to show, and the next holdBack lets the header have
    // the 1050.
    play().clearMove();
    BoardRecord::getInstance().holdBack();
    EXPECT_EQ(header(), "1050 points, 5 jewels, 10 stamina");
}

// The fight comes first, and tells a factor of its own.
TEST_F(BoardGameTest, aFoodSpotKeepsItsShareBehindTheIntruder) {
    setSail(31, kSmallBoard);
    BoardReplies::Move move{.isRoll = true};
    const JsonTree roll(R"({"roulette": 1, "node_effects": [{"type": 3, "coefficient": 0.3}]})");
    // The map that is read here lives only until the end of this statement, which is enough as
    // takeMove is done by then.
    ASSERT_TRUE(BoardReplies::takeMove(roll, *BoardMap::read(play().map), play(), move));
    const JsonTree fight(R"({"map_game": {"available_treasure_point": 90,
        "treasure_point_coefficient": 1.5}})");
    BoardReplies::takeBattle(fight, ServerObject(fight).member("map_game"), true, play());
    // Had the fight's factor been taken, 1.5 would stand here instead of the 0.3 of the spot. The
    // points of the fight do count.
    EXPECT_EQ(play().pointCoefficient, 0.3);
    EXPECT_EQ(play().points, 90);
}

// It is shown as one, too.
TEST_F(BoardGameTest, anItemWithoutANumberIsOne) {
    const JsonTree reply(R"({"12": [{"map_game_total_point_bonus":
        {"content_type": "item_limit_break", "content_id": 5}}]})");
    std::vector<BoardReward> rewards;
    BoardReplies::takePointGifts(reply, reply, rewards);
    ASSERT_EQ(rewards.size(), 1u);
    // Without a quantity in the reply both the shown reward and the stock must say 1; a default of
    // 0 would show nothing and give nothing.
    EXPECT_EQ(rewards[0].quantity, 1);
    EXPECT_EQ(UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(5), 1);
}

TEST_F(BoardGameTest, anIntruderNeverSetsOutForASpotThatIsNotThere) {
    setSail(31, kSmallBoard);
    BoardReplies::Move move{.isRoll = true};
    const auto map = BoardMap::read(play().map);
    ASSERT_TRUE(map);
    const JsonTree reply(R"({"roulette": 1, "intrusion_enemy_to_node_id": 99})");
    // The roll itself is still good and must be taken; only the intruder's way to 99 is dropped,
    // which leaves 0.
    ASSERT_TRUE(BoardReplies::takeMove(reply, *map, play(), move));
    EXPECT_EQ(play().intruder.to, 0);
}

// What stands behind one spot, for each kind: wherever the game ends or a reply gets lost, the same
// board stands there again, with all that the spot gave, and given once.
struct Spot {
    // Becomes part of the test's name, so it must be unique and made of letters and digits only.
    const char* name;
    int kind;
    // Put right behind the kind inside the JSON of the spot, so it is either empty or starts with
    // a comma.
    const char* members = "";
};

std::ostream& operator<<(std::ostream& out, const Spot& spot) {
    // GoogleTest prints the parameter with this when a test fails.
    return out << spot.name;
}

struct InterruptedBoardTest : BoardGameFixture, testing::WithParamInterface<Spot> {
    // The board as one line of text, so that two runs can be compared at once and a difference can
    // be read in the message, and the number of steps it took.
    struct End {
        std::string board;
        size_t steps = 0;
    };
    // Killed is a restart at a step of the game, the next two happen to a request. What at means
    // depends on it: the step, or how many replies get lost.
    enum class Trouble { None, Killed, ReplyLost, Refused };

    // One roll onto the spot. The trouble comes at that step, or with that request.
    End sailOn(Trouble trouble, size_t at, const std::string& path = "") {
        {
            // The texts of the runs are compared, so each must start from the same jewels,
            // stamina, points and wheel, whatever the run before has left.
            const auto player = server.player();
            player->figures["dpoint"] = 5;
            player->figures["map_game_stamina"] = 6;
            player->figures["map_game_stamina_recovered_at_sec"] = Clock::wallSeconds();
            player->notes["board event"]["points"] = 0;
            player->notes["board wheel"] = {1};
            player->notes["board voyage"] = nullptr;
            player->lastRequest.clear();
        }
        BoardRecord::getInstance().end();
        restart();
        setSail(31, std::string(R"({"start_node_id": 1, "boss_node_id": 9, "intruder_node_id": 3,
            "nodes": [{"id": 1, "resource_type": 12}, {"id": 2, "resource_type": )") +
                        std::to_string(GetParam().kind) + GetParam().members +
                        R"(}, {"id": 3, "resource_type": 12}, {"id": 9, "resource_type": 6}],
            "edges": [{"from_node_id": 1, "to_node_id": 2}, {"from_node_id": 2, "to_node_id": 3},
                      {"from_node_id": 3, "to_node_id": 9}]})");
        sail();
        if (trouble == Trouble::ReplyLost) {
            // The server has carried it out; the game asks for it once more by itself.
            server.answer(path, {.connection = GameServer::Answer::Connection::BreaksHalfway,
                                 .times = static_cast<int>(at)});
        } else if (trouble == Trouble::Refused) {
            // Just one refusal, so the next try gets through.
            server.answer(path, {.status = 500, .body = "{}", .times = 1});
        }
        answer(Answer::Spin);
        size_t count = 0;
        // Where the only way is closed, a roll just costs stamina.
        const auto hasSailed = [this] {
            // Tells the free wheel before the roll from the one after it. Both look alike to the
            // loop, and without this it would end at the start.
            return play().spot != 1 ||
                   UserDataManager::getInstance().createUserData().getCurrentMapStamina() != 6;
        };
        // The 40 is far more than a roll needs and only stops a game that never comes to rest.
        while (!(step().kind == Kind::WheelFree && hasSailed()) && count < 40) {
            // The count goes up right after this, so the game is killed once in a run and not
            // again when it has come back.
            if (trouble == Trouble::Killed && count == at) {
                restart();
                game->open();
                wait();
            }
            ++count;
            if (step().kind == Kind::WheelFree) {
                // Killed before it was saved that he had spun: he spins again.
                answer(Answer::Spin);
            } else if (step().kind == Kind::IntruderAsks) {
                answer(Answer::Flee);
            } else if (step().kind == Kind::BossAsks || step().kind == Kind::Leaves) {
                // A question about a fight is the end of what the roll has brought, so the boards
                // are compared there, with the fight still open. The step is already counted and
                // gets its own restart.
                break;
            } else {
                goOn();
            }
        }
        const BoardPlay& now = play();
        std::ostringstream board;
        board << header() << "; at " << now.spot << " phase " << static_cast<int>(now.phase)
              << ", cards " << testing::PrintToString(now.hand) << ", buff "
              << now.effects.buff.status << " debuff " << now.effects.debuff.status << ", trigger "
              << now.intruder.trigger << ", intruder " << now.intruder.at << ", growth "
              << now.shownGrowth << ", waiting "
              << now.countPoints() + std::ssize(now.spotRewards) + std::ssize(now.pointRewards)
              << ", asks " << static_cast<int>(step().kind);
        return {board.str(), count};
    }
};

TEST_P(InterruptedBoardTest, standsAsBefore) {
    const End usual = sailOn(Trouble::None, 0);
    // With no steps the loop below would try nothing and still pass.
    EXPECT_GT(usual.steps, 0u);
    for (size_t at = 0; at < usual.steps; ++at) {
        // A run of 5 steps is repeated 5 times, killed at 0 to 4, and each has to end like the one
        // without trouble.
        EXPECT_EQ(sailOn(Trouble::Killed, at).board, usual.board) << "killed at step " << at;
    }
    const std::string path = "/map_game_roulettes/execute";
    // If the server carried out the repeated request as a second roll, spot, stamina or rewards
    // would differ.
    EXPECT_EQ(sailOn(Trouble::ReplyLost, 1, path).board, usual.board) << "reply lost";
    EXPECT_EQ(sailOn(Trouble::Refused, 1, path).board, usual.board) << "refused";
}

// Each kind from 1 to 19 comes once, and a new kind needs a line here. effects_json is JSON within
// a string, hence the escaped quotes. The debuff has the same status as the buff of kSmallBoard,
// only with a value below zero.
INSTANTIATE_TEST_SUITE_P(
    Spots, InterruptedBoardTest,
    testing::Values(Spot{"plain", 1}, Spot{"treasure", 2}, Spot{"food", 3}, Spot{"chest", 4},
                    Spot{"boss", 5, R"(, "quest_id": 8001)"}, Spot{"lastBoss", 6},
                    Spot{"buff", 7,
                         R"(, "effects_json": "{\"status_id\": 1, \"coefficient\": 1.5}")"},
                    Spot{"debuff", 8, R"(, "effects_json": "{\"status_id\": 5, \"value\": -1}")"},
                    Spot{"jewels", 9}, Spot{"treasureWithFactor", 10}, Spot{"intruder", 11},
                    Spot{"harbour", 12}, Spot{"brokenBlock", 13}, Spot{"character", 14},
                    Spot{"manyTreasures", 15}, Spot{"cardForTheWheel", 16},
                    Spot{"cardAgainstBosses", 17}, Spot{"cardWithCat", 18},
                    Spot{"growing", 19, R"(, "map_game_square_growth_group_id": 1)"}),
    [](const auto& info) { return info.param.name; });

}  // namespace
