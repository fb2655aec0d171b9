/*
 * Drives the island scene through a test phone: touches go in, and the checks read the shown
 * texts, the requests that reached the server and the shared data managers. The fixture lays out
 * sample rows, tickets and a grade before each test. Tests of collecting and raising begin with
 * openIsland, which drops the requests of the opening, so that later counts cover what the test
 * itself does. Tests of the lesson set the answer for the tutorial path first and show the scene
 * themselves, since the scene has to find that progress when it starts.
 */
#include "scenes/island/MiningIslandScene.h"

#include <gmock/gmock.h>

#include "data/arena/ArenaPlayer.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/start/StartSync.h"
#include "data/user/HeldTickets.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "scenes/home/MyPageLayer.h"
#include "scenes/home/MyPageScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/layout/mypage.h"

namespace {

using Connection = GameServer::Answer::Connection;

class MiningIslandSceneTest : public FrameTest {
protected:
    MiningIslandSceneTest() {
        addSampleRows();
        // CollectsBeforeItRaises ends with 8 of these, so the raise from level 1 to 2 takes 4. The
        // lesson tests set the count to 0 instead.
        HeldTickets::arenaTickets().set(12);
        ArenaPlayer::getInstance().change().highestGrade = 6;
    }

    void openIsland() {
        scene = open(new MiningIslandScene);
        server.takeRequests();
    }
    // Taking the paths empties the list, so a count reaches back to the previous taking, and two
    // paths of the same stretch can't be counted by two calls. GET requests don't match.
    int64_t asked(const char* path) {
        return std::ranges::count(server.takePaths(), std::string("POST ") + path);
    }

    MiningIslandScene* scene = nullptr;
};

TEST_F(MiningIslandSceneTest, CollectsAllThatIsRipeOnce) {
    openIsland();
    look("island");
    const int64_t money = server.userValue("current_money");
    phone.tap(285, 85);
    // The second tap follows at once, while the first collection is still under way. It must add
    // neither money nor requests to what is checked below.
    phone.tap(285, 85);
    ASSERT_TRUE(phone.runUntil(
        [] {
            return isShown("以下の報酬を獲得しました！") ||
                   isShown("報酬をたくさん獲得できました！");
        },
        20));
    phone.run(1);
    lookTidy("island-collected");
    EXPECT_EQ(server.userValue("current_money"), money + 3000);
    EXPECT_EQ(asked("/facilities/receive"), 2) << "what fills together, and the daily one";
    tap("閉じる");
    EXPECT_EQ(MiningIslandDataManager::getInstance().getFacilityData(1)->getNowStockCount(), 0);
    tap(285, 85);
    EXPECT_EQ(asked("/facilities/receive"), 0) << "nothing is left";
}

// From the home a flick is enough.
TEST_F(MiningIslandSceneTest, AFlickAtHomeCollectsAllThatIsRipe) {
    openIsland();
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE);
    auto* const home = show(new MyPageScene(ScreenEntries::CREATE_FROM_SCREEN));
    ASSERT_TRUE(phone.runUntil([&] { return home->getHome()->getDeck() != nullptr; }, 10));
    phone.run(1);
    const engine::Point place = rzlayout::mypage::HOME_BTN_MININGISLAND.getCenterPoint();
    phone.touchBegan(0, place.x, place.y);
    // The finger rests on the button before it moves; the flick starts from this held state.
    phone.run(0.7);
    look("island-home-held");
    // Five moves of 10 each, with 0.017 between them, carry the finger 50 down in about 0.085.
    // Every position is measured from the centre of the button, and the touch ends where the last
    // move left it.
    for (int y = 10; y <= 50; y += 10) {
        phone.touchMoved(0, place.x, place.y + static_cast<float>(y));
        phone.run(0.017);
    }
    phone.touchEnded(0, place.x, place.y + 50);
    EXPECT_TRUE(comesToShow("閉じる", 1));
    look("island-home-collected");
    EXPECT_EQ(asked("/facilities/receive"), 2);
}

TEST_F(MiningIslandSceneTest, NoPullMovesTheIslandOffTheScreen) {
    openIsland();
    for (int pulls = 0; pulls < 2; ++pulls) {
        // Each pull goes 260 to the left. If the island gave way, the tap at (168, 205) below
        // would miss the facility it has to open.
        drag({300, 120}, {40, 120});
        phone.run(2);
    }
    look("island-pulled");
    phone.tap(168, 205);
    EXPECT_TRUE(comesToShow("釣り場"));
}

TEST_F(MiningIslandSceneTest, ADailyOneIsSeenAtWorkUntilATap) {
    openIsland();
    tap(288, 205);
    look("island-daily");
    ASSERT_TRUE(isShown("釣り場"));
    tap(205, 139, 2);
    look("island-daily-work");
    // The result has to be held back while the work is shown; the tap that follows brings it.
    EXPECT_FALSE(isShown("報酬をたくさん獲得できました！"));
    phone.tap(160, 240);
    EXPECT_TRUE(comesToShow("報酬をたくさん獲得できました！", 1));
    look("island-daily-result");
}

TEST_F(MiningIslandSceneTest, ExplainsItselfOnTheFirstVisit) {
    server.answer("/pirates_tutorial", {200, R"({"progress":"2","facility_progress":"2"})"});
    HeldTickets::arenaTickets().set(0);
    scene = show(new MiningIslandScene);
    ASSERT_TRUE(comesToShow("これが採集島ね！"));
    look("island-lesson");
    const auto lastWords = [] { return isShown("今すぐあいつらを"); };
    int pictures = 0;
    // Each round answers whatever the lesson shows at that moment. The limit of 60 ends a lesson
    // that hangs, which is why the last words are checked once more after the loop.
    for (int taps = 0; taps < 60 && !lastWords(); ++taps) {
        phone.run(1);
        // These two steps want one certain button: x 205 receives and x 112 raises, both at y 139.
        // A tap elsewhere wouldn't bring the lesson on.
        if (isShown("早速受け取ってみて！") || isShown("獲得までの時間を短く")) {
            look("island-lesson-" + std::to_string(++pictures));
            phone.tap(isShown("早速受け取ってみて！") ? 205 : 112, 139);
        } else if (!tapText(phone, "はい") && !tapText(phone, "ＯＫ")) {
            phone.tap(160, 240);
            // This is (40, 280), the place where CollectsBeforeItRaises opens the gold mine. A
            // window that the taps have opened is closed again right after.
            phone.tap(160 - 120, 240 + 40);
            tapText(phone, "閉じる");
        }
    }
    phone.run(1);
    look("island-lesson-end");
    EXPECT_TRUE(lastWords());
    EXPECT_EQ(asked("/facilities/receive"), 1);
    // The arena does that.
    tap(252, 421, 2);
    // The count above has emptied the list, so this one covers the last tap alone.
    EXPECT_EQ(asked("/pirates_tutorial/update"), 0);
}

// Whoever comes back for the second lesson finds his facility full.
TEST_F(MiningIslandSceneTest, TheLessonCollectsWhatIsRipeBeforeItRaises) {
    server.answer("/pirates_tutorial", {200, R"({"progress":"3-1","facility_progress":"3-1"})"});
    HeldTickets::arenaTickets().set(0);
    scene = show(new MiningIslandScene);
    const auto question = [] { return isShown("全て受け取って強化しますか？"); };
    for (int taps = 0; taps < 20; ++taps) {
        phone.run(1);
        // Looked for before any tap, because this question offers はい as well and the loop would
        // answer it.
        if (question()) {
            break;
        }
        if (!tapText(phone, "はい")) {
            phone.tap(112, 139);
        }
    }
    phone.run(1);
    look("island-lesson-alert");
    ASSERT_TRUE(question());
    tap("いいえ");
    EXPECT_TRUE(question()) << "the lesson has one way on";
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([&] { return !question(); }, 10));
}

// They come before whatever the server is asked for, and he can't leave the lesson by himself.
TEST_F(MiningIslandSceneTest, TheLessonGoesOnAfterImportantNews) {
    struct News : RZNormalScene {
        explicit News(const FastDelegate0&) {}
        void initAppearance() override { setDimBackground(); }
        void end() { popScene(); }
    };
    ScreenEntries::importantNews.leadTo<News>();
    server.answer("/pirates_tutorial", {200, R"({"progress":"3-1","facility_progress":"3-1"})"});
    // Each path answers 450 once and then as usual. Two paths make two pieces of news, one at the
    // collection and one at the raise, which is the number expected below.
    for (const char* const path : {"/facilities/receive", "/facilities/level_up"}) {
        server.answer(path, {.status = 450, .times = 1});
    }
    scene = show(new MiningIslandScene);
    int news = 0;
    const auto isOver = [] { return isShown("今すぐあいつらを"); };
    for (int taps = 0; taps < 60 && !isOver(); ++taps) {
        phone.run(1);
        // The news lies over the lesson, so it is closed before anything beneath it is tapped.
        if (News* const open = RZScene<News>::current()) {
            ++news;
            open->end();
        } else if (!tapText(phone, "はい") && !tapText(phone, "ＯＫ")) {
            phone.tap(112, 139);
        }
    }
    look("island-lesson-after-news");
    EXPECT_EQ(news, 2);
    EXPECT_TRUE(isOver());
}

// Nothing else leads away from it.
TEST_F(MiningIslandSceneTest, TheLessonCanBeLeftWhereTheServerRefusesToRaise) {
    server.answer("/pirates_tutorial", {200, R"({"progress":"3-1","facility_progress":"3-1"})"});
    server.answer("/facilities/level_up", {.status = 400, .body = "{}"});
    scene = show(new MiningIslandScene);
    const auto canLeave = [] { return isShown("タイトルへ戻る"); };
    for (int taps = 0; taps < 30 && !canLeave(); ++taps) {
        phone.run(1);
        // Prompts go first; with none in sight, the button that raises is pressed again.
        if (!tapText(phone, "はい") && !tapText(phone, "ＯＫ")) {
            phone.tap(112, 139);
        }
    }
    look("island-lesson-refused");
    EXPECT_TRUE(canLeave());
}

TEST_F(MiningIslandSceneTest, LearnsWhatBecameOfALostCollection) {
    openIsland();
    // What was never fetched isn't fetched again.
    EXPECT_EQ(
        runToEnd([this](const AsyncCallback& done) { StartSync::syncUserData(agent, done, true); }),
        ASYNC_RESULT_SUCCESS);
    const int64_t money = server.userValue("current_money");
    // The server books the collection, but its answer gets lost on the way. The phone has to find
    // out by itself that it owns 3000 more and that the stock is empty.
    server.answer("/facilities/receive", {.connection = Connection::BreaksHalfway, .times = 1});
    tap(285, 85, 2);
    look("island-lost");
    phone.backKey();
    EXPECT_TRUE(phone.runUntil(
        [&] { return UserDataManager::getInstance().createUserData().getCoin() == money + 3000; },
        5));
    EXPECT_EQ(server.userValue("current_money"), money + 3000);
    EXPECT_TRUE(phone.runUntil(
        [] {
            return MiningIslandDataManager::getInstance().getFacilityData(1)->getNowStockCount() ==
                   0;
        },
        10));
}

TEST_F(MiningIslandSceneTest, LooksAgainAfterAnAnswerThatTellsOfNoCollection) {
    openIsland();
    server.answer("/facilities/receive", {.body = "{}", .times = 1});
    tap(285, 85, 4);
    look("island-empty-answer");
    // The request made by the opening was dropped in openIsland, so a GET found here was sent
    // after the empty answer.
    EXPECT_THAT(server.takePaths(), testing::Contains(testing::StartsWith("GET /facilities")));
}

TEST_F(MiningIslandSceneTest, CollectsBeforeItRaises) {
    openIsland();
    const int64_t money = server.userValue("current_money");
    tap(215, 85);
    look("island-list");
    EXPECT_TRUE(comesToShow("肉の燻製小屋"));
    goBack();
    tap(160 - 120, 240 + 40);
    look("island-facility");
    ASSERT_TRUE(isShown("金の鉱山"));
    phone.tap(279, 372);
    EXPECT_TRUE(comesToShow("金の鉱山 (Lv.1)", 1));
    look("island-levels");
    goBack();
    EXPECT_THAT(untidyTexts(scene), testing::IsEmpty());
    tap(112, 139);
    look("island-raise");
    ASSERT_TRUE(isShown("強化しますか？"));
    tap("はい");
    look("island-raise-warning");
    EXPECT_TRUE(comesToShow("全て受け取って強化しますか？"));
    tapText(phone, "はい");
    ASSERT_TRUE(comesToShow("金の鉱山の受け取りが完了しました。", 4));
    look("island-gift");
    // More ripens while he reads that.
    Clock::advance(int64_t{11 * 60} * 1'000'000);
    phone.backKey();
    ASSERT_TRUE(comesToShow("全て受け取って強化しますか？", 1));
    tapText(phone, "はい");
    ASSERT_TRUE(comesToShow("金の鉱山の受け取りが完了しました。", 4));
    phone.backKey();
    const auto level = [] {
        return MiningIslandDataManager::getInstance().getFacilityData(1)->level;
    };
    EXPECT_TRUE(phone.runUntil([&] { return level() == 2; }, 10));
    EXPECT_TRUE(comesToShow("金の鉱山 (Lv.2)", 1));
    look("island-raised");
    // Both collections together, the one before the clock moved and the one after it.
    EXPECT_EQ(server.userValue("current_money"), money + 3500);
    EXPECT_EQ(HeldTickets::arenaTickets().count(), 8);
    // The raise was put off twice by ripe stock, and the server must hear of it only when nothing
    // is left to collect.
    EXPECT_EQ(asked("/facilities/level_up"), 1);
}

}  // namespace
