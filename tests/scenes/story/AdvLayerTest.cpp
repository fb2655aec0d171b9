/*
 * Plays whole stories through AdvLayer, from fetching the packed files to the callback at the end,
 * and checks when a story counts as read. The fixture serves a short tale from the sample server,
 * and a test may replace its files with offer or make a request fail with server.answer. After
 * that, open puts a new layer on the screen and waitForEnd runs the phone until it has finished.
 * Files have to be offered before open, as the layer fetches them on its own.
 */
#include "scenes/story/AdvLayer.h"

#include <gmock/gmock.h>

#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/UserScenarioModel.h"
#include "engine/Director.h"
#include "phone/Screen.h"
#include "resources/ResourceController.h"
#include "sample/resources/Containers.h"
#include "sample/resources/StoryCompiler.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "text/common.h"
#include "ui/scene/RZScene.h"

namespace {

using testing::Contains;
using testing::Not;

class StoryScreen : public RZScene<StoryScreen> {};

struct AdvLayerTest : NewPlayer {
    AdvLayerTest() {
        ResourceController::getInstance().initialize();
        resources.emplace();
        engine::Director::instance().reset();
        runScreen(new StoryScreen);
        phone.frame();
        offer("tale.txt", "MESSAGE,3,Land ahead!\n");
        offer("tale.sc", compileStory("LINK,3,1\nMESSAGE,3,Land ahead!"));
        offer("scenario_ui_frame.png", "frame");
    }
    ~AdvLayerTest() override { engine::Director::instance().reset(); }

    // Packs the file into a container and serves its bytes under the name with ".nty" added. The
    // container is read back at once, so the next call may use the same path.
    void offer(const std::string& name, const std::string& contents) {
        const std::string path = phone.folder() + "/packed";
        Container container(path);
        container.add(name, contents);
        EXPECT_TRUE(container.commit());
        server.answer("/stories/" + name + ".nty", {.body = readWhole(path)});
    }
    void open(int64_t id, const std::string& file = "tale") {
        // Counted from zero for each layer. A count, unlike a flag, also shows an ending that is
        // reported twice.
        ends = 0;
        layer = AdvLayer::create(id, file);
        layer->setFinishCallback([this] { ++ends; });
        StoryScreen::current()->addChild(layer);
    }
    bool waitForEnd() {
        // The callback must have come and the layer must say so itself, within 20 seconds.
        return phone.runUntil([&] { return ends > 0; }, 20) && layer->isFinished();
    }

    std::optional<DeliveredResources> resources;
    engine::Ref<AdvLayer> layer;
    int ends = 0;
};

TEST_F(AdvLayerTest, PlaysTheStoryAndNotesThatItWasRead) {
    open(31);
    ASSERT_TRUE(comesToShow("Land ahead!"));
    EXPECT_TRUE(UserScenarioModel::isReadScenario(31));
    EXPECT_THAT(server.takePaths(), Contains("POST /scenarios/read"));
    phone.run(0.5);
    // The back key must not end a story; the tap after it does.
    phone.backKey();
    EXPECT_FALSE(layer->isFinished());
    phone.tap(160, 100);
    EXPECT_TRUE(waitForEnd());
    phone.run(0.5);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(layer->getChildrenCount(), 0);
}

// The player left the game and came back.
TEST_F(AdvLayerTest, BeginsAgainAfterAMovieThatWasBrokenOff) {
    const auto comeBack = [&] {
        phone.pause();
        phone.resume();
        phone.run(0.1);
    };
    // Two pictures at one per second make a film of two seconds. The player leaves after about
    // one, so 0.3 seconds more are too short for it to end by itself. If "Ho" is gone by then, the
    // story has gone on behind the film.
    offer("film.usm", R"({"rate": 1, "pictures": ["sample_sea.png", "sample_sea.png"]})");
    offer("tale.txt", "MOVIEPLAY,film.usm\n");
    offer("tale.sc", compileStory("LINK,3,1\nMESSAGEAUTO,3,0,Ho\nMOVIEPLAY,film.usm,100,0,0,1\n"
                                  "CLEARMESSAGE,3\nMESSAGE,3,Land ahead!"));
    open(0);
    const auto isFilmed = [] { return isShown("Ho"); };
    ASSERT_TRUE(phone.runUntil(isFilmed, 20));
    phone.run(1);
    comeBack();
    phone.run(0.3);
    EXPECT_FALSE(isFilmed());
    ASSERT_TRUE(comesToShow("Land ahead!"));
    // Coming back during a message, with no film running, must leave the message where it is.
    comeBack();
    EXPECT_TRUE(comesToShow("Land ahead!"));
    tap(160, 100, 0.1);
    phone.tap(160, 100);
    EXPECT_TRUE(waitForEnd());
    comeBack();
    EXPECT_EQ(layer->getChildrenCount(), 0);
}

TEST_F(AdvLayerTest, EndsWhateverFails) {
    server.answer("/scenarios/read", {.status = 500});
    // The first file exists, but the server refuses to note the reading. The second name leads out
    // of the story folder. Both must end without a tap and without being marked as read.
    for (const char* const file : {"tale", "../tale"}) {
        open(40, file);
        EXPECT_TRUE(waitForEnd()) << file;
        EXPECT_FALSE(UserScenarioModel::isReadScenario(40)) << file;
        layer->removeFromParent();
    }
}

TEST_F(AdvLayerTest, CanBeSkippedWhileItsFilesAreFetched) {
    // The delay keeps the text on its way while the player asks to skip.
    server.answer("/stories/tale.txt.nty", {.delay = std::chrono::milliseconds(1500)});
    TutorialProgress::set(TutorialProgress::kAllDone);  // which can't be skipped
    open(50);
    phone.run(0.3);
    tap(310, 470, 0.5);
    EXPECT_TRUE(phone.savePicture(picturePath("story-skip")));
    ASSERT_TRUE(isShown("ストーリー再生をスキップします"));
    ASSERT_TRUE(tapText(phone, rzresource::common::YES_STR));
    EXPECT_TRUE(waitForEnd());
    // A skipped story counts as read, too.
    EXPECT_TRUE(UserScenarioModel::isReadScenario(50));
    EXPECT_FALSE(isShown("Land ahead!"));
}

// As a player sees it, page by page.
TEST_F(AdvLayerTest, TellsTheFirstVoyage) {
    open(1, "first_voyage");
    const char* const pages[] = {"船長！　船が見えます！", "よし、全員配置につけ！", "そこの船、",
                                 "……なんだ、迷子か。", "こうして最初の航海が始まった。"};
    int page = 0;
    for (const char* const words : pages) {
        ASSERT_TRUE(comesToShow(words)) << words;
        tap(160, 300, 0.5);  // shows the rest of it
        EXPECT_TRUE(phone.savePicture(picturePath("story-page-" + std::to_string(++page))));
        // The tap before completed the page, and this one turns it.
        phone.tap(160, 300);
    }
    EXPECT_TRUE(waitForEnd());
}

}  // namespace
