/*
 * Plays a festival through its three periods against a sample server: drawing stocks, choosing
 * which to keep and receiving their characters. The fixture makes a single festival placed around
 * the present moment, and tests reach a later period by advancing the clock just past a boundary.
 * giveStocks() writes stocks straight into the server's notes and getStockIds() reads them back,
 * so results are judged by what the server holds as well as by what is on the screen.
 */
#include <gmock/gmock.h>

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/StartOfPlay.h"
#include "data/festival/FestivalStocks.h"
#include "db/master/MstGreatFeast.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "sample/server/Player.h"
#include "scenes/festival/FestivalStocksScene.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "scenes/greetings/Greetings.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/gacha/WatchShow.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

constexpr int64_t kHour = 3600;

// A festival that is open for an hour, tallied for another, and gives out for a third.
struct FestivalTest : FrameTest {
    FestivalTest() {
        addSampleRows();
        // Festivals among the sample rows are removed, so the one added below is the only one
        // there can be.
        litesql::deleteFrom<masterdb8::MstGreatFeast>();
        const int64_t now = Clock::wallSeconds();
        std::string row = "(1, ";
        // The start is an hour ago, drawing ends in one hour and the tally in two. The fourth
        // time, three hours ahead, is appended when the row is closed. Tests that advance the
        // clock count from here.
        for (const int64_t hours : {-1, 1, 2}) {
            row += std::to_string(now + hours * kHour) + ", ";
        }
        addRows<masterdb8::MstGreatFeast>(
            "serverId, startAt, endAt, aggregationEndAt, stockReceivingEndAt",
            row + std::to_string(now + 3 * kHour) + ")");
        saveUser({{"max_character_total", 300}, {"allowable_max_character_total_upper_limit", 20}});
        server.player()->figures["great_feast_stones"] = 50;
        screen = show(new Screen);
    }
    // Gives stocks with ids from 1 to count, each with eleven characters of one kind. Points fall
    // as ids rise: of six stocks the first has 500 and the sixth, the latest, has 0. The next id
    // follows on from them. Only the server knows of these until the client fetches them.
    void giveStocks(int count) {
        auto stocks = sample::Json::array();
        for (int id = 1; id <= count; ++id) {
            stocks.push_back({{"id", id},
                              {"great_feast_point", 100 * (count - id)},
                              {"is_received", false},
                              {"character_ids", std::vector<int>(11, id)}});
        }
        server.player()->notes["festival"] = {
            {"draws", count}, {"next", count + 1}, {"points", 0}, {"stocks", stocks}};
    }
    // Reads the server's own list, received stocks included. Where giveStocks() wasn't called, it
    // is empty.
    std::vector<int> getStockIds() {
        std::vector<int> ids;
        for (const auto& stock : server.player()->notes["festival"]["stocks"]) {
            ids.push_back(stock.at("id"));
        }
        return ids;
    }
    Screen* screen;
};

TEST_F(FestivalTest, drawsASixthStockAndLeadsToTheChoice) {
    giveStocks(5);
    screen->replaceScene(new GreatFeastsZandorBarScene);
    phone.run(3);
    look("festival-bar");
    phone.tap(275, 240);
    EXPECT_TRUE(comesToShow("TOP100", 1));
    phone.backKey();
    // The draw lies under the ranking, so the test waits until that has closed before it taps.
    EXPECT_TRUE(phone.runUntil([] { return !isShown("TOP100"); }, 20));
    phone.run(1);
    tap(160, 110, 1.5);
    look("festival-question");
    phone.tap(160, 170);
    ASSERT_TRUE(watchShow(phone, "10連 1回目 "));
    phone.run(1);
    look("festival-result");
    EXPECT_EQ(getStockIds().size(), 6U);
    // Six are held where five may be kept. The draw itself still goes through; the next tap brings
    // the warning, which leads to the choice.
    EXPECT_TRUE(comesToShow("6/5"));
    tap(160, 60);
    look("festival-too-many");
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(comesToShow("更新する"));
}

TEST_F(FestivalTest, keepsFiveOfSix) {
    giveStocks(6);
    screen->replaceScene(new FestivalStocksScene(StockUse::Choose));
    phone.run(1.5f);
    look("festival-six");
    // Tapping the sixth stock takes it out of the choice and leaves exactly five, so the update
    // can go on.
    tap(35, 300, 0.3);  // the latest one
    look("festival-five");
    tap("更新する", 0.5);
    look("festival-discard");
    tap(118, 183);
    EXPECT_EQ(getStockIds(), (std::vector{1, 2, 3, 4, 5}));
    look("festival-back");
}

TEST_F(FestivalTest, drawsThoughReceivedStocksAreStillListed) {
    giveStocks(6);
    // Index 0 is the stock with id 1. Once it is received, only five of the six listed are still
    // waiting.
    server.player()->notes["festival"]["stocks"][0]["is_received"] = true;
    screen->replaceScene(new GreatFeastsZandorBarScene);
    phone.run(3);
    tap(160, 110, 1.5);
    tap(160, 170, 0.5);
    tap("ＯＫ", 2);  // there might be too many
    phone.tap(160, 170);
    // The seventh stock is looked for on the server, so the show of the draw needn't be watched to
    // its end.
    EXPECT_TRUE(phone.runUntil([this] { return getStockIds().size() == 7; }, 5));
}

TEST_F(FestivalTest, drawsNothingAfterItsEnd) {
    screen->replaceScene(new GreatFeastsZandorBarScene);
    phone.run(3);
    tap(160, 110, 1.5);
    // The question is already open when the clock passes the end of drawing by one microsecond, so
    // the answer to it comes too late.
    Clock::advance(kHour * 1'000'000 + 1);
    tap(160, 170);
    look("festival-over");
    EXPECT_TRUE(tapText(phone, "共闘冒険へ"));
    EXPECT_TRUE(getStockIds().empty());
}

TEST_F(FestivalTest, givesTheCharactersAfterItsEnd) {
    giveStocks(2);
    // One microsecond past the tally, and nearly an hour before the receiving ends.
    Clock::advance(2 * kHour * 1'000'000 + 1);
    screen->replaceScene(new FestivalStocksScene(StockUse::Receive));
    phone.run(1.5f);
    look("festival-receive");
    phone.tap(285, 410);
    EXPECT_TRUE(comesToShow("TOP100", 1));
    goBack(2);
    tap("受け取る");
    look("festival-received");
    // Two stocks of eleven characters each make the 22 in the message.
    EXPECT_TRUE(comesToShow("2ストック22体のキャラを受け取りました"));
    tap("閉じる");
    look("festival-all-received");
}

TEST_F(FestivalTest, tellsOfStocksAtTheStartAndAtHome) {
    // The stocks were put on the server only, so the client has to fetch them before the start can
    // tell of them.
    const auto sync = [this] {
        run([this](const AsyncCallback& done) {
            FestivalStocks::getInstance().sync(agent, done, 0);
        });
    };
    giveStocks(6);
    sync();
    AttentionCommunicationLayer::overwrapLayer(screen, false);
    const std::function<void(ASYNC_RESULT)> beginAgain = [](ASYNC_RESULT) {};
    StartOfPlay start(*screen, beginAgain);
    start.start([] {});
    phone.run(1);
    look("festival-start");
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(comesToShow("更新する"));

    // The same stocks are now past the tally, so the greeting at home leads to receiving them,
    // where the start led to choosing among them.
    Clock::advance(2 * kHour * 1'000'000 + 1);
    screen = show(new Screen);
    Greetings::start(*screen, GREET_HOME, [] {});
    phone.run(1);
    look("festival-home");
    ASSERT_TRUE(tapText(phone, "受け取りへ"));
    EXPECT_TRUE(comesToShow("ストック受け取り"));
}

}  // namespace
