/*
 * Drives the arena's home page against the sample server, whose player keeps tickets, battles used
 * and their day in the "arena" notes. A test first sets these notes, then opens the page, taps,
 * and compares the notes and the jewels with what the phone believes. Time is part of the state:
 * useUpBattles stamps the current game day, and moveTo changes the clock and the server time
 * together and waits for the restart that a new day brings. So a test that travels must do so
 * before it uses up battles.
 */
#include "scenes/arena/ArenaHomeScene.h"

#include <gmock/gmock.h>

#include "data/arena/ArenaPlayer.h"
#include "data/user/HeldTickets.h"
#include "db/models/MasterTable.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/World.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/news/ArenaNewsScene.h"
#include "tests/kit/BootWatch.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/zurovez_eraro_top.h"
#include "ui/frame/FooterMenu.h"

namespace {

namespace text = rzresource::zurovez_eraro_top;
using sample::Json;

struct ArenaHomeTest : CrewTest {
    ArenaHomeTest() {
        server.player()->notes["arena"] = {
            {"tickets", 12}, {"points", 120}, {"ranking", 345}, {"wins", 4},
            {"grade", 6},    {"used", 0},     {"day", 0},       {"crews", Json::object()}};
    }
    // This body runs before the base class is taken down, so the phone and the server can still be
    // used for the way back. The cache is emptied last, after the screen that moveTo runs.
    ~ArenaHomeTest() override {
        // The next test is on the usual day again.
        moveTo(kNoonInJapan);
        AccountCache::emptyAll();
    }

    void open() { show(new Screen)->pushScene(new ArenaHomeScene); }
    // Three is the full number for a day, so none is left. The count is stored with the start of
    // its game day, taken from the clock at the time of the call.
    void useUpBattles() {
        server.player()->notes["arena"]["used"] = 3;
        server.player()->notes["arena"]["day"] =
            UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    }
    // A tap brings the offer, at the latest when the screen stands still.
    bool offersBattles() {
        const auto isOffered = [] { return isShown(text::RECOVER_STAMINA_LINE_1); };
        return repeatUntil(phone, isOffered, [this] { phone.tap(211, 183); });
    }
    // Another day begins with another start of the game.
    void moveTo(int64_t time) {
        const BootWatch boot;
        // Compared before the clock is moved; afterwards both times would be the same and the
        // restart wouldn't be waited for.
        const bool isChanged = UtilityForDateTime::isDayChanged(Clock::wallSeconds(), time);
        // Only a screen that has seen the old day notices the new one.
        show(new Screen)->getCommonMenu()->setDayChangeChecked(true);
        phone.run(2);
        // The clock counts in microseconds and the server in seconds, hence the factor here and
        // not in the next line.
        Clock::hold(time * 1'000'000);
        Login::setServerTime(time);
        // Within one game day no restart comes, and the wait ends at once.
        EXPECT_TRUE(phone.runUntil([&] { return boot.hasBegun() || !isChanged; }, 5));
        phone.run(2);
    }
    int getTickets() { return server.player()->notes["arena"].at("tickets").get<int>(); }
};

TEST_F(ArenaHomeTest, creditsDefencesOnceWhenAReplyIsLost) {
    // The server does its work and just the reply is lost, once, so the retry asks for something
    // that is done already.
    server.answer("/zurovez_eraro/add_defense_battle_win_pirates_ticket",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    open();
    ASSERT_TRUE(press(text::DEFENSE_SUCCESS_POPUP_BUTTON, 2));
    look("arena-home-offline");
    EXPECT_TRUE(press(rzresource::initialize::RETRY, 2));
    EXPECT_TRUE(press(rzresource::common::OK_STR, 2));
    look("arena-home-after");
    // From 12 tickets the credit leads to 14; counting it again on the retry would give 16.
    EXPECT_EQ(getTickets(), 14);
    EXPECT_EQ(HeldTickets::arenaTickets().count(), 14);
}

// Above the end of its button lies a corner of the round one for rivals.
TEST_F(ArenaHomeTest, leadsToTheRulesByAllOfTheirButton) {
    // With no battle left the rivals' button makes an offer and stays on the page, so a tap that
    // leaves it has hit the rules.
    useUpBattles();
    open();
    ASSERT_TRUE(phone.runUntil([] { return RZScene<ArenaHomeScene>::current(); }, 20));
    ASSERT_TRUE(repeatUntil(
        phone, [] { return !RZScene<ArenaHomeScene>::current(); },
        [this] { phone.tap(154, 175); }));
    EXPECT_TRUE(RZScene<ArenaNewsScene>::current());
}

TEST_F(ArenaHomeTest, leadsABeginnerOnlyToTheComputers) {
    // update merges these two into the notes and leaves the others as the constructor set them.
    server.player()->notes["arena"].update({{"is_locked", true}, {"ranking", 9000}});
    open();
    ASSERT_TRUE(phone.runUntil([] { return RZScene<ArenaHomeScene>::current(); }, 20));
    phone.run(5);
    lookTidy("arena-home-locked");
    for (const engine::Point& place :
         {engine::Point{211, 183}, {45, 205}, {50, 83}, {130, 83}}) {  // rivals, store, board
        tap(place, 2);
        // Staying isn't enough: no popup may have opened either. The x coordinate tells which of
        // the four places failed.
        EXPECT_TRUE(RZScene<ArenaHomeScene>::current() && isScreenFree()) << place.x;
    }
    tap(221, 97, 4);
    EXPECT_TRUE(RZScene<OpponentsScene>::current());
}

TEST_F(ArenaHomeTest, sellsBattlesForAJewelOnce) {
    useUpBattles();
    const double jewels = server.userValue("dpoint");
    ASSERT_GT(jewels, 0);
    open();
    ASSERT_TRUE(offersBattles());
    look("arena-home-offer");
    ASSERT_TRUE(press(rzresource::common::YES_STR, 2));
    EXPECT_TRUE(comesToShow(text::COMPLETE_RECOVERY_LINE_1));
    look("arena-home-bought");
    EXPECT_EQ(server.userValue("dpoint"), jewels - 1);
    // The phone's own count has to be reset as well, not just the server's.
    EXPECT_EQ(ArenaPlayer::getInstance().get().battlesToday, 0);
}

// The jewel is taken, but the answer can't be read, or doesn't say how many there are.
TEST_F(ArenaHomeTest, countsBattlesThatMayBePaidFor) {
    using Answer = GameServer::Answer;
    // The first answer spoils the reply after the server has done its work, the second replaces
    // that work by an empty object.
    for (const Answer& answer :
         {Answer{.connection = Answer::Connection::Garbles}, Answer{.body = "{}"}}) {
        SCOPED_TRACE(answer.body.value_or("unreadable"));
        useUpBattles();
        const double jewels = server.userValue("dpoint");
        server.answer("/pirates_daily_battle_count_recoveries/execute", answer);
        open();
        ASSERT_TRUE(offersBattles());
        // Just the second answer has a body. For it the effects of a purchase are entered by hand:
        // no battles used and one jewel less.
        if (answer.body) {
            // The server's usual work isn't done for such an answer.
            server.player()->notes["arena"]["used"] = 0;
            server.setUserValue("dpoint", jewels - 1);
        }
        ASSERT_TRUE(press(rzresource::common::YES_STR, 2));
        // The reply told nothing usable, so three battles left means that the phone has found out
        // in another way.
        ASSERT_TRUE(
            phone.runUntil([] { return ArenaPlayer::getInstance().getBattlesLeft() == 3; }, 20));
        phone.run(1);
        // The spot that made the offer before now leads to the opponents, and the jewel is paid
        // once.
        phone.tap(211, 183);
        EXPECT_TRUE(phone.runUntil([] { return RZScene<OpponentsScene>::current(); }, 20));
        EXPECT_EQ(server.userValue("dpoint"), jewels - 1);
    }
}

TEST_F(ArenaHomeTest, sellsNothingOnceTheNewDayHasGivenItBack) {
    useUpBattles();
    const double jewels = server.userValue("dpoint");
    const BootWatch boot;
    open();
    ASSERT_TRUE(offersBattles());
    constexpr int64_t kDay = 24 * 3600;
    // A whole day passes while the offer is open. Saying yes must then start the game anew and
    // leave the jewels alone.
    Clock::advance(kDay * 1'000'000);
    ASSERT_TRUE(press(rzresource::common::YES_STR, 2));
    EXPECT_TRUE(phone.runUntil([&boot] { return boot.hasBegun(); }, 20));
    EXPECT_EQ(server.userValue("dpoint"), jewels);
}

// While results are counted, between two phases and between two seasons.
TEST_F(ArenaHomeTest, sellsNothingWhileNobodyFights) {
    for (int category = 1; category <= 11; ++category) {
        TutorialContentLockUtility::setUnlockContentCategory(
            MstUnlockLevelModel::UNLOCK_CATEGORY(category));
    }
    const auto stages = masterTable<MstZurovezEraroStageModel>().all();
    // Needs a stage of that number that begins after the present time. The clock moves on with the
    // moments, so "counting" finds a later stage 1 than "matches", whose own has begun by then.
    const auto findStage = [&stages](int number) {
        return *std::ranges::find_if(stages, [number](const MstZurovezEraroStageModel& stage) {
            return stage.stageNum == number && stage.startAt > Clock::wallSeconds();
        });
    };
    // The two flags differ between seasons: the menu still leads to the rivals, but nothing is
    // sold there.
    const struct {
        const char* name;
        int stage;
        bool isAfterCounting;
        bool isOpen;
        bool isMenuOpen;
    } moments[] = {{"matches", 1, false, true, true},
                   {"counting", 1, false, false, false},
                   {"between phases", 2, true, false, false},
                   {"between seasons", 4, true, false, true}};
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        const MstZurovezEraroStageModel stage = findStage(moment.stage);
        const int64_t end = moment.isAfterCounting ? stage.aggregationEndAt->timeStamp()
                                                   : stage.rivalMatchEndAt->timeStamp();
        // Ten minutes before the end of the matches for the open moment, and ten minutes after the
        // chosen end for the others. "counting" is thus measured from the end of the matches, the
        // last two from the end of the counting.
        moveTo(end + (moment.isOpen ? -600 : 600));
        // Comes after the move, since the battles are stamped with the day that the clock shows.
        useUpBattles();
        // Nothing to be told first.
        server.player()->notes["arena"].erase("stage");
        server.player()->notes["arena"].erase("defences");
        const FooterOverlays& menus =
            RZScene<Screen>::current()->getCommonMenu()->getFooter().getOverlays();
        phone.tap(288, 24);
        ASSERT_TRUE(phone.runUntil([&] { return menus.isOpen(FOOTER_OVERLAY_ARENA); }, 20));
        phone.run(3);
        look(std::string("arena-menu-") + moment.name);
        tap(55, 311, 2);
        EXPECT_EQ(RZScene<ArenaRivalsScene>::current() != nullptr, moment.isMenuOpen);
        // Whoever was on his way meanwhile.
        if (!moment.isOpen) {
            // Pushed directly, so the rivals' page is also tried where the menu refuses to open
            // it.
            show(new Screen)->pushScene(new ArenaRivalsScene);
            phone.run(6);
        }
        // While matches run, taps are repeated until the offer comes. Otherwise nothing is tapped,
        // and the offer must not have appeared by itself.
        EXPECT_EQ(moment.isOpen ? offersBattles() : isShown(text::RECOVER_STAMINA_LINE_1),
                  moment.isOpen);
        look(std::string("arena-rivals-") + moment.name);
    }
}

}  // namespace
