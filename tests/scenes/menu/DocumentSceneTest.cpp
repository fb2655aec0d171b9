/*
 * Opens the menu of documents and tries three of its entries: a text that can be read, one that
 * the server fails to give, and the privacy options. The back key must lead from a text to the
 * menu again, which is recognised by its entry PRIVACY_POLICY.
 */
#include "scenes/menu/DocumentScene.h"

#include <gmock/gmock.h>

#include "phone/Screen.h"
#include "scenes/menu/DocumentMenuScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"
#include "text/misc_menu.h"

namespace {

using namespace rzresource::misc_menu;

struct DocumentSceneTest : FrameTest {
    DocumentSceneTest() {
        // The menu is pushed onto a plain screen, so that it has another one below it.
        Screen* below = show(new Screen);
        below->pushScene(new DocumentMenuScene);
        phone.run(1);
    }
};

TEST_F(DocumentSceneTest, showsATextAndComesBack) {
    lookTidy("documents");
    EXPECT_TRUE(tapText(phone, COPYRIGHT));
    EXPECT_TRUE(comesToShow("すべて開発のために作られたものです。", 1));
    lookTidy("document");
    phone.backKey();
    EXPECT_TRUE(comesToShow(PRIVACY_POLICY));
}

TEST_F(DocumentSceneTest, offersToAskAgainForWhatTheServerKeeps) {
    server.answer("/about_cheating_android.txt", {500, ""});
    EXPECT_TRUE(tapText(phone, ABOUT_CHEATING));
    EXPECT_TRUE(comesToShow(rzresource::initialize::RETRY, 1));
    lookTidy("document-offline");
    // Forgets the first request, so that the GET found below can only be the one that RETRY sends.
    server.takePaths();
    tap(rzresource::initialize::RETRY);
    EXPECT_TRUE(comesToShow(rzresource::initialize::RETRY));
    EXPECT_THAT(server.takePaths(), testing::Contains("GET /about_cheating_android.txt"));
    phone.run(1);
    phone.backKey();
    EXPECT_TRUE(comesToShow(PRIVACY_POLICY));
}

TEST_F(DocumentSceneTest, keepsThePlayersChoiceAboutHisData) {
    server.answer("/consent", {200, R"({"status":"ok","consent_infos":{"details":[
        {"consent_type":1,"consent_flg":1},{"consent_type":2,"consent_flg":0}]}})"});
    tap(PRIVACY_OPTIONS, 3);
    lookTidy("document-consent");
    EXPECT_THAT(server.takePaths(), testing::Contains("GET /consent"));
}

}  // namespace
