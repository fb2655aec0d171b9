/*
 * Plays a quest from the home screen to the map and checks that what was won is there exactly
 * once, even if the game is killed or the server answers badly. beginQuest(), win() and
 * leaveForTheMap() each start on the screen where the one before stops, and belongings() puts what
 * the phone has stored into a short text to compare. The game runs in child processes. A second
 * Player on the same folder finds both the phone's data and the server's world again, which is how
 * a restart is played.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <set>
#include <thread>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/KorvelCommon.h"
#include "phone/Screen.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/road/Player.h"
#include "text/colosseum.h"
#include "text/common.h"
#include "text/helper_result.h"
#include "text/initialize.h"

namespace {

using rzresource::helper_result::EXIT_BUTTON;
using testing::AllOf;
using testing::Contains;
using testing::Not;

// The scene may be current before its menu is there, and a tap would come too early.
bool isMapOpen() {
    const auto* map = RZScene<AreaMapScene>::current();
    return map && map->getMenu();
}

bool isResultShown() {
    return RZScene<QuestResultScene>::current();
}

// Unlike PhoneOwner's method of this name it has no fixed place to hit: it closes what shows an OK
// and otherwise taps the middle. It waits a second per round, 400 at most.
bool tapUntil(Player& player, const std::function<bool()>& mark) {
    for (int i = 0; i < 400 && !mark(); ++i) {
        player.phone.run(1);
        if (!tapText(player.phone, rzresource::common::OK_STR)) {  // of an advice, for one
            player.phone.tap(160, 200);
        }
    }
    return mark();
}

// From the home screen over the map and the helpers into the first battle.
void beginQuest(Player& player) {
    // ASSERT_ leaves only this function, not the test, so callers wrap it in
    // ASSERT_NO_FATAL_FAILURE. The same goes for the helpers below.
    ASSERT_TRUE(player.comesHome());
    player.phone.run(3);
    player.tap(160, 240);  // who says what is open now
    // Drops the requests of the login, so that the check at the end is about this quest.
    player.takeRequests();
    ASSERT_TRUE(player.goesToHelpers());
    const auto tap = [&](const char* picture, float x, float y) {
        // The picture comes before the tap and shows what the tap is meant for.
        player.look(std::string("battle-") + picture);
        player.tap(x, y, 1.5);
    };
    tap("4-helpers", 200, 350);
    tap("5-helper", 156, 217);
    tap("5-crew", 160, 68);
    ASSERT_TRUE(player.waitFor([] { return Quest::QuestScene::current(); }));
    player.phone.run(8);
    player.look("battle-6-fight");
    // The start has to be reported at least once, the execution exactly once.
    EXPECT_THAT(player.takeRequests(), AllOf(Contains("POST /quests/start.json"),
                                             Contains("POST /quests/execute.json").Times(1)));
}

// Needs the quest's scene to be current. The battle plays itself, and runUntil() gets a limit of
// its own because waitFor() gives up after 20 seconds.
void beatAll(Player& player) {
    const Quest::BattleRun& battle = Quest::QuestScene::current()->run();
    battle.autoTap->setAutoPlay(true);
    // A finger among the chips would end it.
    constexpr double kLongestBattle = 120;
    ASSERT_TRUE(
        player.phone.runUntil([&battle] { return battle.logic->isCleared(); }, kLongestBattle));
}

void win(Player& player) {
    ASSERT_NO_FATAL_FAILURE(beatAll(player));
    ASSERT_TRUE(tapUntil(player, isResultShown));
}

// Also works when the exit button is already there, since tapUntil() asks its mark before it taps.
void leaveForTheMap(Player& player) {
    ASSERT_TRUE(tapUntil(player, [] { return isShown(EXIT_BUTTON); }));
    player.phone.run(1);
    player.look("battle-8-helper");
    EXPECT_TRUE(tapText(player.phone, EXIT_BUTTON));
    ASSERT_TRUE(tapUntil(player, isMapOpen));  // a story comes first
    player.phone.run(1.5);
    player.look("battle-9-map");
}

// What the player has won, as the phone shows it.
std::string belongings() {
    // The middle number is how many of this character he holds.
    constexpr int kCompanion = 6;
    return std::to_string(UserModel::getSelf().currentMoney) + ", " +
           std::to_string(UserCharacterModel::getSameHoldCharacterCount(kCompanion)) +
           (UserQuestModel::isClearQuest({1, 101}) ? ", won" : ", not won");
}
// One victory brings 400 money and one more of the companion: from "1000, 1" to "1400, 2". A
// reward that was booked twice would read "1800, 3", so comparing the whole text finds that, too.
constexpr const char* kWon = "1400, 2, won";
constexpr const char* kNotWon = "1000, 1, not won";

TEST(QuestRoad, LeadsFromHomeThroughABattleAndBackToTheMap) {
    const DeviceFolder device;
    // A string can't come back from the child process, so the belongings go through a file on the
    // device.
    const std::string note = device.path() + "/belongings";
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_NO_FATAL_FAILURE(beginQuest(player));
        EXPECT_EQ(belongings(), kNotWon);
        ASSERT_NO_FATAL_FAILURE(win(player));
        player.phone.run(3);
        player.look("battle-7-result");
        ASSERT_NO_FATAL_FAILURE(leaveForTheMap(player));
        // beginQuest() has emptied the list, so this counts the reports since the battle began.
        EXPECT_THAT(player.takeRequests(), Contains("POST /quests/finish").Times(1));
        EXPECT_EQ(belongings(), kWon);
        std::ofstream(note) << belongings();
    });
    // It is all there when he comes back.
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.comesHome());
        // Read in a new process, so it's what the device and the server have stored, not what was
        // still in memory.
        EXPECT_EQ(belongings(), readFile(note));
    });
}

// The next champion waits where the first one was beaten.
TEST(QuestRoad, LeadsIntoAColosseumAndBackToItsFights) {
    using namespace rzresource::colosseum;
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.comesHome());
        player.phone.run(3);
        // The two seconds after each tap let the next screen arrive before it is tapped.
        const auto tap = [&player](float x, float y) { player.tap(x, y, 2); };
        tap(160, 240);  // who says what is open now
        tap(35, 24);
        tap(90, 265);
        ASSERT_TRUE(player.waitFor(isMapOpen));
        player.phone.run(2);
        tap(160, 240);  // what the tabs are for
        tap(280, 225);
        tap(215, 100);
        tap(160, 105);
        for (const std::string title :
             {COLOSSEUM_CHAMPION_SELECT_TITLE.get(), COLOSSEUM_FLOOR_SELECT_TITLE.get()}) {
            // Both lists belong to the map's scene, so isMapOpen() alone can't tell them apart;
            // the title does.
            ASSERT_TRUE(player.waitFor([&title] { return isMapOpen() && isShown(title); }));
            player.phone.run(2);
            tap(160, 105);
        }
        ASSERT_TRUE(player.waitFor([] {
            const auto* helpers = RZScene<SelectHelperScene>::current();
            return helpers && helpers->getList();
        }));
        player.phone.run(1);
        tap(200, 350);
        tap(156, 217);
        tap(160, 68);
        ASSERT_TRUE(player.waitFor([] { return Quest::QuestScene::current(); }));
        player.phone.run(8);
        ASSERT_NO_FATAL_FAILURE(win(player));
        ASSERT_NO_FATAL_FAILURE(leaveForTheMap(player));
        player.look("colosseum-after");
        // This is the second of the two titles, so he is back at the list he set out from and not
        // at the one before it.
        EXPECT_TRUE(isShown(COLOSSEUM_FLOOR_SELECT_TITLE));
    });
}

// The game is killed before the server has closed the quest, or while its result is shown.
TEST(QuestRoad, GoesOnWhereItWasBrokenOff) {
    // isClosed says whether the server dealt with the report before the game was killed, and
    // "offer" is the question that the next start has to ask.
    const struct {
        const char* name;
        bool isClosed;
        const rzresource::StringResource& offer;
    } cases[] = {{"before the answer", false, rzresource::initialize::BATTLE_DATA_FOUND},
                 {"at the result", true, rzresource::initialize::UNREAD_REWARD_FOUND}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const DeviceFolder device;
        // If the quest isn't closed, the process dies inside win() and the rest isn't reached.
        // Otherwise it plays on to the result, and inKilledProcess() kills it there.
        inKilledProcess<Player>(device.path(), [&](Player& player) {
            player.server.setObserver([&](const GameServer::Request& request) {
                // The server runs in the same process as the game, so the kill takes both.
                if (!row.isClosed && request.path == "/quests/finish") {
                    ::kill(::getpid(), SIGKILL);
                }
            });
            ASSERT_NO_FATAL_FAILURE(beginQuest(player));
            ASSERT_NO_FATAL_FAILURE(win(player));
            player.phone.run(3);
        });

        inOwnProcess([&] {
            Player player(device.path());
            // comesHome() would go on past the offer that is looked for here.
            player.tapThroughTitle();
            // Kept in a variable, so that the picture is taken even when the offer hasn't come.
            const bool isOffered = tapUntil(player, [&] { return isShown(row.offer); });
            player.phone.run(0.5);
            player.look(row.isClosed ? "resumed-result" : "resumed-battle");
            ASSERT_TRUE(isOffered) << testing::PrintToString(player.takeRequests());
            // Nobody drops it by mistake.
            player.goBack(0.5);
            // Neither going back nor a No may drop the offer: the Yes has to be there to tap
            // afterwards.
            player.tap(rzresource::common::NO_STR, 0.5);
            ASSERT_TRUE(tapText(player.phone, rzresource::common::YES_STR));
            // Without the server's answer the battle is offered again and has to be won. With it
            // the result comes at once.
            if (!row.isClosed) {
                ASSERT_TRUE(player.waitFor([] { return Quest::QuestScene::current(); }));
                ASSERT_NO_FATAL_FAILURE(win(player));
            }
            ASSERT_TRUE(player.waitFor(isResultShown));
            ASSERT_NO_FATAL_FAILURE(leaveForTheMap(player));
            // A report that the server has closed may not be sent again, hence 0; the battle that
            // was taken up again is reported once.
            EXPECT_THAT(player.takeRequests(),
                        Contains("POST /quests/finish").Times(row.isClosed ? 0 : 1));
        });
    }
}

// "answer" is what the server gives to the report, and "belongings" is what the player has to own
// at the end.
struct BadAnswer {
    const char* name;
    GameServer::Answer answer;
    const char* belongings = kWon;
};

class BadlyAnsweredReport : public testing::TestWithParam<BadAnswer> {};

// Whether the server has heard the report or not, and however it answers: what the player has won
// is his, and once. Only where it never makes sense he is let go at last.
TEST_P(BadlyAnsweredReport, LosesNothing) {
    // Made before the fork, so the child process that meets the errors has it, too.
    const ExpectedErrors errors("FinishReply");
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_NO_FATAL_FAILURE(beginQuest(player));
        // Has to be set before the battle ends, because the report goes out then.
        player.server.answer("/quests/finish", GetParam().answer);
        // win() would insist on the result, but after a bad answer the game may also go home or
        // offer the battle again.
        ASSERT_NO_FATAL_FAILURE(beatAll(player));
        const auto isOffered = [] { return isShown(rzresource::initialize::BATTLE_DATA_FOUND); };
        // These are the three places where the game may come to rest. goesOnUntil() taps through
        // what lies between, such as a question whether to try again.
        const auto isSettled = [&] {
            return Player::isHome() || isOffered() || isShown(EXIT_BUTTON);
        };
        ASSERT_TRUE(player.goesOnUntil(isSettled));
        // A row with one bad answer has used it up with the first report, so the repeated battle
        // can be booked. With two, the next report fails as well, and the last row expects
        // kNotWon.
        if (isOffered()) {
            player.phone.run(0.5);
            ASSERT_TRUE(tapText(player.phone, rzresource::common::YES_STR));
            ASSERT_TRUE(player.waitFor([] { return Quest::QuestScene::current(); }));
            ASSERT_NO_FATAL_FAILURE(beatAll(player));
            ASSERT_TRUE(player.goesOnUntil(isSettled));
        }
        // Somebody who was let go is home already; otherwise the exit button is still to be
        // pressed.
        if (!Player::isHome()) {
            ASSERT_NO_FATAL_FAILURE(leaveForTheMap(player));
        }
        EXPECT_EQ(belongings(), GetParam().belongings);
        // The phone and the server have to agree, so that money which only one of them has booked
        // is found.
        EXPECT_EQ(player.server.userValue("current_money"), UserModel::getSelf().currentMoney);
    });
}

const BadAnswer kBadAnswers[] = {
    {"faultOfTheServer", {.status = 500, .body = "", .times = 1}},
    {"nothing", {.body = "", .times = 1}},
    {"anEmptyObject", {.body = "{}", .times = 1}},
    {"halfAJson", {.body = R"({"user":{"current_mon)", .times = 1}},
    {"cutLine", {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1}},
    {"damaged", {.connection = GameServer::Answer::Connection::Garbles, .times = 1}},
    {"nothingTwice", {.body = "", .times = 2}, kNotWon},
};
// The rows' names become part of the tests' names, so they have to differ and may hold only
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(QuestRoad, BadlyAnsweredReport, testing::ValuesIn(kBadAnswers),
                         [](const auto& info) { return info.param.name; });

// Maintenance begins during his battle, and brings a new version of the game.
TEST(QuestRoad, AVictoryOutlivesAnUpdateOfTheGame) {
    const DeviceFolder device;
    inKilledProcess<Player>(device.path(), [&](Player& player) {
        ASSERT_NO_FATAL_FAILURE(beginQuest(player));
        player.server.answer("/quests/finish", {.status = 503});
        // The result is shown although the server answers 503, so this passes while the report is
        // still open.
        ASSERT_NO_FATAL_FAILURE(win(player));
        // Makes sure that the failure has reached the game before it is killed.
        ASSERT_TRUE(player.comesToShow(rzresource::initialize::RETRY));
    });
    inOwnProcess([&] {
        Player player(device.path());
        // Belongs to this process only and is set before the game goes on to the login. The 503
        // went with the killed process, whose server it was; the new server has just the stored
        // world.
        KorvelCommon::m_application_version = "99.0";
        ASSERT_TRUE(player.comesHome());
        EXPECT_EQ(belongings(), kWon);
        EXPECT_EQ(player.server.userValue("current_money"), UserModel::getSelf().currentMoney);
    });
}

// A newcomer knows nothing of chains; and his phone rings whenever it hurts.
TEST(QuestRoad, IsWonWithOneTapATurnWhileThePhoneRings) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_NO_FATAL_FAILURE(beginQuest(player));
        // Valid as long as the quest's scene lives, so it isn't used after the result has come.
        Quest::BattleRun& run = Quest::QuestScene::current()->run();
        // The phone sleeps through 300 milliseconds of real time and then draws one frame. The
        // battle may move on by one tick at most: with 500 before, 501 is the limit. More would
        // mean that it catches up on the time it was paused.
        const auto answerCall = [&](const char* name) {
            const int ticks = run.elements->tickCount();
            player.phone.pause();
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            player.phone.resume();
            player.phone.frame();
            EXPECT_LE(run.elements->tickCount(), ticks + 1) << name;
            player.look(std::string("battle-call-") + name);
        };
        const auto isStriking = [&run](Quest::Team team) {
            return run.battle->field.party(team).find([](const Quest::Actor& actor) {
                return actor.status.actionState == Quest::ActionState::Attacking;
            });
        };
        const auto isOver = [&run] { return run.logic->isOver() || run.logic->isCleared(); };
        // insert() tells whether a name is new, so each kind of call comes once.
        std::set<std::string> calls;
        int turns = 0;
        while (!isOver()) {
            // The calls are answered inside the mark, since it is asked while the phone runs and
            // so catches an enemy in the middle of his blow. After waitFor() that moment would be
            // gone.
            ASSERT_TRUE(player.waitFor([&] {
                if (isStriking(Quest::Team::Enemies) && calls.insert("enemy").second) {
                    answerCall("enemy");
                }
                if (Quest::areEnemiesBeaten(run) && calls.insert("won").second) {
                    answerCall("won");
                }
                return isOver() || run.logic->mayPlayerAct();
            })) << "in turn "
                << turns;
            // The battle can also end while he waits for his turn, and then there's nothing to
            // tap.
            if (isOver()) {
                break;
            }
            // Lets a battle that nobody wins fail after 99 turns instead of going on for good.
            ASSERT_LT(++turns, 100);
            // One tap on the first place and no second one, so no chain arises.
            const engine::Point chip = Quest::StatusChip::at(run, 0)->touchPoint();
            player.phone.tap(chip.x, chip.y);
            ASSERT_TRUE(player.waitFor([&] { return isStriking(Quest::Team::Allies); }));
            if (calls.insert("ally").second) {
                answerCall("ally");
            }
            // Without this the next round could find mayPlayerAct() still true and tap twice in
            // one turn.
            ASSERT_TRUE(player.waitFor([&] { return isOver() || !run.logic->mayPlayerAct(); }));
        }
        // All three moments have to have come, or the test would pass without a call in one of
        // them.
        EXPECT_EQ(calls.size(), 3u);
        EXPECT_GT(turns, 2);
        // The loop also ends when the battle is lost, so the victory is asked for separately.
        ASSERT_TRUE(run.logic->isCleared());
        EXPECT_TRUE(tapUntil(player, isResultShown));
    });
}

}  // namespace
