/*
 * Works the bar on which the player picks a gacha: swiping through the offers, opening what
 * belongs to each, and leaving again. The fixture saves a user with enough of each currency, shows
 * a bare Screen and sets which gacha was seen last, as that decides where the bar opens. Tests
 * then put the bar in the Screen's place and let it run before they touch it. The beginners' bar
 * needs rows and a server reply of its own first.
 */
#include <gmock/gmock.h>

#include "db/master/MasterDatabase6.h"
#include "phone/Screen.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/RZScene.h"

namespace {

struct GashaBarTest : FrameTest {
    GashaBarTest() {
        addSampleRows();
        saveUser({{"dpoint", 500},
                  {"limited_gacha_medal", 12},
                  {"current_fellowship_point", 5000},
                  {"current_super_jewel", 30},
                  {"max_character_total", 300},
                  {"allowable_max_character_total_upper_limit", 20}});
        screen = show(new Screen);
        GashaOffers::setLastSeen(2);
    }
    Screen* screen;
};

TEST_F(GashaBarTest, isSwipedRoundAllGachas) {
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    // Four gachas take four swipes to come round, so five pages are recorded: the fifth must equal
    // the first, and the set of them holds four.
    std::vector<int64_t> seen;
    for (int page = 0; page < 5; ++page) {
        look("gacha-bar-" + std::to_string(page));
        seen.push_back(GashaOffers::getLastSeen());
        drag({260, 200}, {60, 200});
        phone.run(1.5);
    }
    EXPECT_EQ(seen.front(), seen.back());
    EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), 4U);
}

// The question that a tap opens has a button for a hundred draws where the second tap falls.
TEST_F(GashaBarTest, asksWhateverComesTooSoon) {
    for (const double between : {0.0, 0.1, 0.25}) {
        SCOPED_TRACE(between);
        // Swipes and earlier rounds can change the last one seen, so each round sets it again and
        // shows a new bar.
        GashaOffers::setLastSeen(1);
        show(new SelectableBarScene);
        phone.run(4);
        // Empties the list of requests made while the bar opened. Whatever is found in it
        // afterwards was caused by the two taps, and a draw would be among it.
        server.takePaths();
        tapTwice({160, 110}, between);
        phone.run(2);
        look("gacha-friends-question");
        EXPECT_TRUE(isScreenFree());
        EXPECT_THAT(server.takePaths(), testing::IsEmpty());
    }
}

TEST_F(GashaBarTest, tellsAllOfAGacha) {
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    const struct {
        const char* name;
        float x;
        float y;
    } buttons[] = {{"steps", 292, 408}, {"recommended", 66, 146}, {"information", 66, 118}};
    for (const auto& [name, x, y] : buttons) {
        tap(x, y, 1.5);
        look(std::string("gacha-") + name);
        goBack();
    }
    // Each of the three was closed by one step back, so the bar itself must still be there.
    EXPECT_TRUE(RZScene<SelectableBarScene>::current());
    tap(245, 118, 1.5);
    look("gacha-rates");
    EXPECT_TRUE(isShown("提供割合一覧"));
    // The list of all rates leads on to those of a single draw.
    tap(160, 330, 2);
    look("gacha-rates-of-draw");
    EXPECT_TRUE(isShown("提供割合"));
}

TEST_F(GashaBarTest, recommendsOnlyWhomTheMasterDataKnow) {
    // Without a condition this changes every recommendation to an id that no character has. It
    // comes before the bar is built, so the bar meets only such rows.
    litesql::openDatabase(masterdb6::MasterDatabase6::current.get())
        .execute("UPDATE MstRecommendedGachaCharacter_ SET characterId_ = 999999");
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    tap(66, 146, 1.5);
    look("gacha-nobody-recommended");
    EXPECT_TRUE(isScreenFree());
}

TEST_F(GashaBarTest, closesTheStepsAndThenLeadsBackToWhereThePlayerWas) {
    // Gives the bar a place to return to. The first step back only closes the steps; the next one
    // leaves the bar and builds this Screen.
    LastPlace::set([] { return new Screen; });
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    tap(292, 408);
    goBack();
    EXPECT_TRUE(RZScene<SelectableBarScene>::current());
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Screen>::current() != nullptr; }, 5));
    // The place is kept outside the fixture, so it is cleared lest a later test be led here.
    LastPlace::set({});
}

TEST_F(GashaBarTest, exchangesCoinsOfTheBeginnersGacha) {
    addRows<MstGashaModel>(
        "uniqueId, gashaType, name, pointName, enable, startAt, endAt, coinType, coinQuantity",
        "(70, 'Gacha::Emulation::BeginnerFree', '門出の募集', 'DPOINT', 1, 1, 253402214400, 1, 1)");
    // Schedule 7 ties the reply below to gacha 70: the current term names the schedule, and the
    // schedule names the gacha.
    addRows<MstFreeGashaScheduleModel>("uniqueId, gashaId, tryCount", "(7, 70, 10)");
    // The schedules are a string that itself holds JSON, hence the escaped quotes. The reply must
    // be in place before syncUserData() asks for it, and the bar is built only after that.
    server.answer("/users/mydata.json",
                  {.body = R"({"current_user":{"id":1,"level":20},"beginner_free_gacha_schedules":
        "{\"current_term\":{\"gacha_free_schedule_id\":7,\"remain_draw_count\":1}}"})"});
    syncUserData();
    screen->replaceScene(new BeginnerFreeGashaBarScene);
    phone.run(4);
    look("gacha-beginners");
    tap(250, 146, 2);
    look("gacha-beginners-exchange");
    EXPECT_FALSE(isScreenFree());
}

}  // namespace
