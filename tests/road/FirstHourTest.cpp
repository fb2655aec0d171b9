/*
 * Plays the first hour of the game as a new player would, by looking at the screen and tapping
 * what it offers. Beginner::playsUntil drives it: it lets a little time pass, has act choose one
 * step, and repeats this until a mark given by the test holds. Tests that end the game and start
 * it again use one process for each life and hand on the device folder between them. The refused
 * end is tested with a plain Player, who comes home first and is then put before the download
 * scene.
 */
#include <gmock/gmock.h>

#include "app/boot/InitializeScene.h"
#include "app/tutorial/ResourceDLScene.h"
#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Strength.h"
#include "battle/run/BattleRun.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/InitialDownloadModel.h"
#include "phone/Screen.h"
#include "resources/InTutorialResourceDownloader.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/quest/QuestScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/LessonTaps.h"
#include "tests/kit/Stage.h"
#include "tests/road/Player.h"
#include "text/bar.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/misc_menu.h"

namespace {

// Somebody who plays for the first time: does what he is shown, by taps alone.
struct Beginner : Player {
    static constexpr int kRejected = 1;
    int rejected = 0;

    explicit Beginner(const std::string& device) : Player(device, 160, 240, "beginner") {}

    // Before there is a user the progress counts as 0, so marks can ask for it from the first
    // moment on.
    static int progress() { return UserDataManager::getUserId() > 0 ? TutorialProgress::get() : 0; }

    // Gives up after 1800 rounds of 0.15 seconds, 270 seconds besides what the taps take. The mark
    // is asked before a round and again after the loop, with no time passing in between, so it may
    // gather or check things but must not use up what it finds.
    bool playsUntil(const std::function<bool()>& mark) {
        constexpr int kTaps = 1800;
        for (int i = 0; i < kTaps && !mark(); ++i) {
            phone.run(0.15);
            act();
        }
        if (!mark()) {
            phone.savePicture(picturePath("first-hour-lost"));
        }
        return mark();
    }

    // The order matters: a lesson on the screen goes first, then an ally in battle, and answer
    // takes what is left. Questions during a battle are thus answered only when no ally could be
    // tapped.
    void act() {
        if (followLesson(phone)) {
            // It may have led to a question.
            tapText(phone, rzresource::common::OK_STR);
        } else if (auto* const battle = Quest::QuestScene::current()) {
            if (!tapNextAlly(phone, battle->run())) {
                answer();
            }
        } else {
            // followLesson has done nothing, yet a lesson is there: that tells the draw from other
            // screens.
            if (findLesson()) {
                // The draw, beside which he may look at whom he can get.
                phone.tap(160, 137);
            }
            answer();
        }
    }

    void answer() {
        // The first draw doesn't please him.
        const std::string choice = rejected < kRejected ? rzresource::bar::GASHA_REDO_REDO
                                                        : rzresource::bar::GASHA_REDO_DECISION;
        // Counts the question whether to draw again, not the tap that led to it. choice was taken
        // before, so the change works from the next call on. The question may be seen in several
        // rounds; rejected then passes kRejected, which does no harm, as it is only compared with
        // less-than.
        rejected += isShown(rzresource::bar::GASHA_REDO_CONFIRM_REDO_POPUP);
        const std::string answers[] = {rzresource::misc_menu::BEGINNING_OF_USE,
                                       rzresource::common::OK_STR,
                                       "OK",
                                       rzresource::common::YES_STR,
                                       rzresource::common::CLOSE,
                                       choice};
        // Stops at the first text that could be tapped, so a call gives one answer. The choice
        // about the draw stands last, so that questions are answered before it.
        if (!std::ranges::any_of(
                answers, [this](const std::string& text) { return tapText(phone, text); })) {
            phone.tap(160, 200);
            drag({160, 200}, {160, 20});  // the cannon
        }
    }
};

// The scene alone isn't enough: the progress must be past kFinished and a lesson must be found
// there too.
bool isHome() {
    return Beginner::progress() > TutorialProgress::kFinished && MyPageScene::current() &&
           findLesson();
}

// The crew that the server lends him, once its first enemies are beaten.
bool winsWithHisFriends() {
    constexpr int kFriends = 3;
    auto* const battle = Quest::QuestScene::current();
    // Waves count from 0, so above 0 means that the first is beaten. The chips stand for the crew:
    // there must be exactly three.
    return battle && battle->run().battle->progress.wave > 0 &&
           battle->run().elements->all<Quest::StatusChip>().size() == kFriends;
}

TEST(FirstHour, BeginsWithABattleThatCanBeWon) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Beginner player(device.path());
        int64_t hardest = 0;
        // The mark is asked in every round, so it also serves to watch the battle: hardest keeps
        // the greatest attack among the allies so far, even if it falls again later.
        EXPECT_TRUE(player.playsUntil([&hardest] {
            if (auto* const scene = Quest::QuestScene::current()) {
                const Quest::Battle& battle = *scene->run().battle;
                battle.field.allies.each([&](const Quest::Actor& ally) {
                    hardest = std::max(hardest, Quest::attackWithoutStates(battle, ally));
                });
            }
            return winsWithHisFriends();
        })) << Beginner::progress();
        // The last tap that he is shown lands hard.
        EXPECT_GE(hardest, 500);
        // He has heard all that the first wave is for.
        std::vector<std::string> heard;
        for (const auto& request : player.server.takeRequests()) {
            if (request.path == "/tutorials/log") {
                heard.push_back(request.body);
            }
        }
        for (const char* const lesson : {"6", "14", "22", "31", "38"}) {
            // The body must match to the letter, for the first lesson {"progress":6}; order and
            // further entries don't matter.
            EXPECT_THAT(heard, testing::Contains(std::string(R"({"progress":)") + lesson + "}"));
        }
    });
}

// All came during the first start: whoever begins again isn't asked for room for nothing.
TEST(FirstHour, ASecondStartSaysNothingOfADownloadThatIsOver) {
    const DeviceFolder device;
    const auto isFighting = [] { return Quest::QuestScene::current() != nullptr; };
    inOwnProcess([&] {
        Beginner player(device.path());
        // The battle would end it.
        const auto& downloader = InTutorialResourceDownloader::getInstance();
        EXPECT_TRUE(player.playsUntil(Player::isLoggedIn));
        // From here on waitFor takes the place of playsUntil, whose taps would lead on into the
        // battle.
        EXPECT_TRUE(player.waitFor([&] {
            if (isShown(rzresource::initialize::DOWNLOAD_CONFIRM)) {
                tapText(player.phone, rzresource::common::OK_STR);
            }
            return downloader.isStart();
        }));
        EXPECT_TRUE(player.waitFor([&] { return downloader.isWorkerStop(); }));
        EXPECT_EQ(downloader.updatedCount, downloader.totalCount);
    });
    // A new process has nothing in memory from the first start, so what it knows of the download
    // must come from outside it.
    inOwnProcess([&] {
        Beginner player(device.path());
        EXPECT_TRUE(player.playsUntil([&] {
            // Checked in every round up to the battle, so even a message that passes quickly has
            // to slip between two looks to be missed.
            EXPECT_FALSE(isShown("チュートリアルを終了すると"));
            return isFighting();
        }));
    });
}

// The server may have heard it before: then only the login can tell.
TEST(FirstHour, ARefusedEndLeadsToTheStartOfTheGame) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path(), 160, 240);
        ASSERT_TRUE(player.comesHome());
        InitialDownloadModel::updateFirstDownloadState(
            InitialDownloadModel::FIRST_DOWNLOAD_FINISHED);
        // Set before the scene opens, so that its report of the end meets the 400.
        player.server.answer("/tutorials/finish", {.status = 400});
        RZNormalScene::thisInstance->topScene(new ResourceDLScene);
        ASSERT_TRUE(player.waitFor([&] {
            player.phone.tap(160, 200);
            return tapText(player.phone, rzresource::initialize::SKIP_DIGEST);
        }));
        EXPECT_TRUE(player.waitFor([&] {
            tapText(player.phone, rzresource::common::OK_STR);
            return RZScene<InitializeScene>::current();
        }));
    });
}

// Takes minutes: for whoever changes the road.
// He ends the game on the way, and finds himself where he was.
TEST(FirstHour, DISABLED_LeadsFromAnEmptyDeviceHomeByTapsAlone) {
    // The progress at which he ends the game. The marks ask for at least so much, since it may
    // jump past a number between two rounds. Each life has its own 1800 rounds.
    constexpr int kEnds[] = {87, 88, 97};
    const DeviceFolder device;
    for (const int end : kEnds) {
        inOwnProcess([&] {
            Beginner player(device.path());
            EXPECT_TRUE(player.playsUntil([=] { return Beginner::progress() >= end; }))
                << Beginner::progress();
        });
    }
    inOwnProcess([&] {
        Beginner player(device.path());
        EXPECT_TRUE(player.playsUntil(isHome)) << Beginner::progress();
        player.phone.run(1);
        player.look("first-hour-home");
    });
}

}  // namespace
