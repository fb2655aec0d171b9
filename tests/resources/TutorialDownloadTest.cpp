/*
 * Runs the download that goes on in the background of the tutorial. The fixture finishes an update
 * check first, because the downloader works from its result, and then starts the downloader. The
 * tests do not step the controller themselves: the frames of the stage do it in play(), together
 * with the held clock.
 */
#include <gtest/gtest.h>

#include "framework/core/Clock.h"
#include "resources/InTutorialResourceDownloader.h"
#include "tests/kit/Stage.h"
#include "tests/resources/ResourceServer.h"

namespace {

struct TutorialDownload : testing::Test {
    TutorialDownload() {
        Clock::hold(0);
        whole = server.offer("ui/a.nty", {{"a.png", "a"}});
        server.offer("ui/b.nty", {{"b.png", "b"}});
        server.offer("character/c.nty", {{"c.png", "c"}});
        // The list is right but the file behind it is not, so the first attempt at a.nty fails.
        server.answer("/a.nty", {"damaged"});
        device.controller.startUpdateCheck({}, false);
        EXPECT_TRUE(device.wait([&] { return !device.controller.continueUpdateCheck(); }));
        downloader.start();
    }
    ~TutorialDownload() override {
        // The controller and the downloader outlive the test, so an unfinished update would reach
        // into the next one.
        ResourceController::getInstance().abandonUpdate();
        Clock::release();
    }

    template <class Test>
    bool play(const Test& test) {
        return device.wait([&] {
            Clock::advance(100'000);
            stage.frames();
            return test();
        });
    }

    Stage stage;
    ResourceDevice device;
    ResourceServer server{device};
    std::string whole;
    InTutorialResourceDownloader& downloader = InTutorialResourceDownloader::getInstance();
};

TEST_F(TutorialDownload, TriesAgainAndLeavesOutWhatOtherScreensFetch) {
    std::string requests;
    // Waits for the report about a.nty, with "%2e" for its dot, so the failure has certainly
    // happened before the good file is served.
    EXPECT_TRUE(play([&] { return (requests += server.takeRequests()).ends_with("=a%2enty "); }))
        << requests;
    server.answer("/a.nty", {whole});
    EXPECT_TRUE(play([&] { return downloader.isWorkerStop(); }));
    EXPECT_TRUE(downloader.isResListAttachDone());
    // Two and not three: the character container is left to other screens.
    EXPECT_EQ(downloader.updatedCount, 2);
    EXPECT_EQ(downloader.totalCount, 2);
    EXPECT_TRUE(device.has("ui/a.nty") && device.has("ui/b.nty"));
    EXPECT_FALSE(device.has("character/c.nty"));

    // With one of two files done the bar stands at 50; one more counted in the call makes it 100.
    downloader.updatedCount = 1;
    EXPECT_EQ(downloader.getPercentage(0, 0), 50) << "where the next download begins";
    EXPECT_EQ(downloader.getPercentage(1, 0), 100);
}

TEST_F(TutorialDownload, MakesWayForAScreen) {
    EXPECT_TRUE(downloader.isStart());
    downloader.workerStop();
    EXPECT_TRUE(play([&] { return downloader.isWorkerStop(); }));
    EXPECT_FALSE(ResourceController::getInstance().isUpdating());
}

}  // namespace
