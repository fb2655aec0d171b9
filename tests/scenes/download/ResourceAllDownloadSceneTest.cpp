/*
 * Shows the screen that downloads all resources, first while the server asks for an update, which
 * brings up a request to the player, and then without, when the download completes and OK leads to
 * the screen made by the function passed in.
 */
#include "scenes/download/ResourceAllDownloadScene.h"

#include "tests/ui/frame/FrameTest.h"

namespace {

struct ResourceAllDownloadTest : FrameTest {
    ResourceAllDownloadTest() { addSampleRows(); }
};

TEST_F(ResourceAllDownloadTest, AllResourcesComeAtOnce) {
    server.answer("/client_requirements/need_update", {200, R"({"need_update":true})"});
    show(new ResourceAllDownloadScene([] { return new Screen; }));
    ASSERT_TRUE(comesToShow("お願い", 0.5));
    lookTidy("all-resources-old");

    server.answer("/client_requirements/need_update", {200, R"({"need_update":false})"});
    show(new ResourceAllDownloadScene([] { return new Screen; }));
    ASSERT_TRUE(comesToShow("ダウンロードが完了しました", 0.5));
    look("all-resources-done");
    EXPECT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Screen>::current(); }, 20));
}

}  // namespace
