/*
 * Draws from gachas against a sample server and checks what is paid, who arrives and where the
 * player ends up. The server's player is set up first and synchronise() brings that state to the
 * client; open() then looks up an offer by its id and puts its question on the screen. A draw is
 * followed by watchShow(), which goes on until a given text or condition is met. Prices are read
 * from the server and characters often from both sides, so a difference between the two comes to
 * light.
 */
#include "scenes/gacha/GashaScene.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataFactory.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserCharacterModel.h"
#include "sample/server/World.h"
#include "scenes/gacha/GashaShow.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/character/BoxTest.h"
#include "tests/scenes/gacha/WatchShow.h"
#include "ui/scene/ScreenEntries.h"

namespace {

struct GashaSceneTest : BoxTest {
    GashaSceneTest() : BoxTest(Kinds::OfTheTryOut) {
        // These figures are set on the server only. The client learns of them, and of the five
        // characters, through synchronise() below, which therefore has to come last.
        for (const auto& [name, value] :
             std::map<std::string, int64_t>{{"dpoint", 500}, {"max_character_total", 300}}) {
            server.player()->figures[name] = value;
        }
        addCharacters(5);
        synchronise();
        screen = show(new Screen);
    }
    // The offer is looked up at the present time, so changes to the clock or to the user's data
    // must come before. ASSERT_TRUE leaves only this method: without an offer the calling test
    // goes on with the old screen.
    void open(int64_t gashaId) {
        const auto gasha = GashaOffers::find(gashaId, Clock::wallSeconds());
        ASSERT_TRUE(gasha);
        screen->replaceScene(new GashaScene(*gasha));
        phone.run(1);
    }
    // The server's figure, which shows what was really paid and not what the client believes.
    int64_t jewels() { return server.player()->figure("dpoint"); }
    Screen* screen;
};

TEST_F(GashaSceneTest, drawsTenAndShowsThem) {
    open(2);
    look("gacha-question");
    ASSERT_TRUE(tapText(phone, "1回探す"));
    ASSERT_TRUE(watchShow(phone, "1回探す"));
    // Five characters from the fixture and the one just drawn.
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 6);
    phone.run(1);
    tap(160, 112, 0.5);
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(watchShow(phone, "10連 2回目"));
    phone.run(1);
    look("gacha-result");
    // The draw of ten brings eleven, so 6 become 17. Together the draws cost 5 and 30, which
    // leaves 465 of 500.
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 17);
    EXPECT_EQ(jewels(), 500 - 5 - 30);
}

TEST_F(GashaSceneTest, isFreeOnceADay) {
    // An account made just now counts as a beginner's, and the free draw depends on it. The
    // addition only takes effect with the next synchronise().
    server.world().requests.addToReply("POST /users/mydata.json",
                                       [](sample::Player&, sample::Json& reply) {
                                           reply["user_created_at"] = Clock::wallSeconds();
                                       });
    synchronise();
    open(3);
    look("gacha-free");
    ASSERT_TRUE(tapText(phone, "探す"));
    const auto isAtBar = [] { return RZScene<SelectableBarScene>::current() != nullptr; };
    ASSERT_TRUE(watchShow(phone, isAtBar));
    EXPECT_EQ(jewels(), 500);
    EXPECT_EQ(StoredValue<int64_t>("beginner_execute_gasha_57")(), 1) << "for the advertisers";
    // The same id is looked up again, as the free draw has changed what it offers: now it is a
    // paid gacha with a discount.
    const auto next = GashaOffers::find(3, Clock::wallSeconds());
    ASSERT_TRUE(next);
    EXPECT_EQ(next->type, GashaType::Rare);

    // The next one is a little cheaper, once.
    ASSERT_TRUE(next->discount);
    show(new GashaScene(*next));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "1回探す"));
    // Waits for the payment alone, since the show that follows has no bearing on the price.
    EXPECT_TRUE(phone.runUntil([this] { return jewels() != 500; }, 20));
    EXPECT_EQ(jewels(), 500 - next->discount->requiredPoint);
}

// His bar tells when there will be more. What fails may not work there either.
TEST_F(GashaSceneTest, leadsABeginnerToHisBarUnlessItHasFailed) {
    // A type of its own lets the test tell home from any other Screen. The constructor takes what
    // the entry passes when it creates a scene.
    struct Home : Screen {
        explicit Home(ScreenEntries::CREATE_FROM) {}
    };
    ScreenEntries::home.leadTo<Home>();
    // Gacha 70 is found through schedule 7, which the reply below names as the current term with
    // one draw left.
    addRows<MstGashaModel>("uniqueId, gashaType, pointName, enable, startAt, endAt",
                           "(70, 'Gacha::Emulation::BeginnerFree', 'DPOINT', 1, 1, 253402214400)");
    addRows<MstFreeGashaScheduleModel>("uniqueId, gashaId, tryCount", "(7, 70, 1)");
    server.world().requests.addToReply(
        "POST /users/mydata.json", [](sample::Player&, sample::Json& reply) {
            reply["beginner_free_gacha_schedules"] =
                R"({"current_term":{"gacha_free_schedule_id":7,"remain_draw_count":1}})";
        });
    synchronise();
    const auto offers = GashaOffers::getForBeginners(Clock::wallSeconds());
    ASSERT_EQ(offers.size(), 1u);
    // Generic, because the scenes asked for are of different types.
    const auto isAt = [](auto* screen) { return screen != nullptr; };
    // The failure comes first. It brings no character, and the same offer is then used for the
    // round that succeeds.
    for (const bool isDrawn : {false, true}) {
        SCOPED_TRACE(isDrawn);
        show(new GashaScene(offers.front()));
        phone.run(1);
        server.answer("/emulation_beginner_free_gachas/execute.json",
                      isDrawn ? GameServer::Answer{.body = R"({"user_characters":
                                    [{"id":77,"character_id":5,"quantity":1,"level":1}]})"}
                              : GameServer::Answer{.status = 500});
        ASSERT_TRUE(tapText(phone, "探す"));
        const auto hasLeft = [&] {
            return isAt(RZScene<SelectableBarScene>::current()) || isAt(RZScene<Home>::current());
        };
        // A successful draw has a show to watch. A failed one has messages instead, so they are
        // confirmed as they come until the scene is left.
        ASSERT_TRUE(isDrawn ? watchShow(phone, hasLeft)
                            : phone.runUntil(
                                  [&] {
                                      tapText(phone, "ＯＫ");
                                      return hasLeft();
                                  },
                                  20));
        // After a draw he must be at the bar, and after a failure at home, as hasLeft allows no
        // third place.
        EXPECT_EQ(isAt(RZScene<SelectableBarScene>::current()), isDrawn);
    }
}

TEST_F(GashaSceneTest, countsManyOfAKindInAList) {
    // Fifteen draws gave one kind of character, so there is one character to present and one line
    // in the list with a quantity of 15.
    const auto drawn = std::make_shared<Drawn>();
    drawn->count = 15;
    drawn->characters.push_back(
        {.character = CharacterDataFactory::createCharacterDataFromMasterData(5)});
    drawn->list.push_back({.characterId = 5, .quantity = 15});
    HeldResources pictures;
    bool hasEnded = false;
    screen->addLayerAboveAllFront(
        GashaShow::create({.drawn = drawn,
                           .type = GashaType::Friends,
                           .resources = pictures,
                           .showDetail = [](const CharacterDataDetail&,
                                            const std::function<void()>& then) { then(); },
                           .finished = [&] { hasEnded = true; }}));
    const auto isCounted = [] { return isShown("× 15"); };
    // The end of the show also stops the watching. Should the count never appear, the check below
    // fails at once and nothing waits in vain.
    EXPECT_TRUE(watchShow(phone, [&] { return isCounted() || hasEnded; }));
    look("gacha-list-of-one");
    EXPECT_TRUE(isCounted());
}

TEST_F(GashaSceneTest, tellsThatItsDrawsAreUsedUp) {
    addRows<MstGashaModel>(
        "uniqueId, pointName, enable, startAt, endAt, continuousTryCount, drawLimit",
        "(77, 'SUPERJEWEL', 1, 1, 253402214400, 10, 1)");
    const auto gasha = GashaOffers::find(77, Clock::wallSeconds());
    ASSERT_TRUE(gasha);
    // One draw is used of a limit of one, so none is left. This is set before the scene is built,
    // which is given a result as if it came back from a draw.
    UserDataManager::getInstance().setUserLimitedCountGachaData(77, 1);
    screen->replaceScene(new GashaScene(*gasha, std::make_shared<Drawn>()));
    phone.run(1);
    look("gacha-used-up");
    EXPECT_TRUE(comesToShow("探せる回数：残り0回"));
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectableBarScene>::current(); }, 5));
}

TEST_F(GashaSceneTest, drawsOnceForTwoTaps) {
    size_t characters = 5;
    // With no gap and with a short one, the second tap must find nothing more to draw: each round
    // costs 5 and adds one character, from 5 to 6 and then to 7.
    for (const double between : {0.0, 0.25}) {
        SCOPED_TRACE(between);
        const int64_t before = jewels();
        open(2);
        tapTwice({160, 288}, between);
        phone.run(2);
        EXPECT_EQ(jewels(), before - 5);
        EXPECT_EQ(server.player()->characters().size(), ++characters);
        screen = show(new Screen);
    }
}

// Its gift is told over the screen as the player knows it, and leads back to the question.
TEST_F(GashaSceneTest, goesOnAfterTheGiftOfAStep) {
    // One step is already done, so the second is drawn next. Its gift is told before the question
    // for the third appears.
    server.player()->notes["gachas"]["steps"]["2"] = {{"draws", 1}, {"loops", 0}};
    synchronise();
    open(2);
    tap(160, 123);
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(watchShow(phone, "2回目のおまけ"));
    phone.run(1);
    look("gacha-gift");
    EXPECT_TRUE(RZScene<RZNormalScene>::current()->getCommonMenu()->isVisible());
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(comesToShow("10連 3回目"));
}

// It is paid, but the answer is lost on its way, or is whole but for the characters.
TEST_F(GashaSceneTest, fetchesWhomAnAnswerLeavesOut) {
    using Answer = GameServer::Answer;
    size_t characters = 5;
    for (const Answer& answer :
         {Answer{.connection = Answer::Connection::BreaksHalfway, .times = 1},
          Answer{.body = R"({"current_user":{"id":1,"dpoint":490}})", .times = 1}}) {
        SCOPED_TRACE(answer.body.value_or("lost"));
        open(2);
        // Only the second answer has a body. For the lost one the server has done its work, and
        // adding a character there would count one too many.
        if (answer.body) {
            // The server's usual work isn't done for such an answer.
            addCharacter(7);
        }
        server.answer("/payment_gachas/2/execute.json", answer);
        ASSERT_TRUE(tapText(phone, "1回探す"));
        // Confirms whatever message is in the way, then looks for the one that says the characters
        // have been found.
        const auto isTold = [this] {
            tapText(phone, "ＯＫ");
            return isShown("仲間は見つかっています。");
        };
        EXPECT_TRUE(phone.runUntil(isTold, 20));
        look("gacha-lost-reply");
        // The server and the client must agree after each round: six characters after the first,
        // seven after the second.
        EXPECT_EQ(server.player()->characters().size(), ++characters);
        EXPECT_EQ(findRows<UserCharacterModel>().count(), static_cast<int>(characters));
        screen = show(new Screen);
    }
    // Only the lost draw was really charged, 5 of 500. The 490 in the other answer is just what
    // that reply claims and never reaches the server's figure.
    EXPECT_EQ(jewels(), 495);
}

}  // namespace
