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
        Screen* below = show(new Screen);
        below->pushScene(new DocumentMenuScene);
        phone.run(1);
    }
    void lookTidy(const std::string& name) {
        look(name);
        EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()),
                    testing::IsEmpty());
    }
};

TEST_F(DocumentSceneTest, showsATextAndComesBack) {
    lookTidy("documents");
    EXPECT_TRUE(tapText(phone, COPYRIGHT));
    EXPECT_TRUE(phone.runUntil([] { return isShown("すべて開発のために作られたものです。"); }, 5));
    phone.run(1);
    lookTidy("document");
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return isShown(PRIVACY_POLICY); }, 5));
}

TEST_F(DocumentSceneTest, offersToAskAgainForWhatTheServerKeeps) {
    server.answer("/about_cheating_android.txt", {500, ""});
    EXPECT_TRUE(tapText(phone, ABOUT_CHEATING));
    EXPECT_TRUE(phone.runUntil([] { return isShown(rzresource::initialize::RETRY); }, 20));
    phone.run(1);
    lookTidy("document-offline");
    server.takePaths();
    EXPECT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    phone.run(1);
    EXPECT_TRUE(phone.runUntil([] { return isShown(rzresource::initialize::RETRY); }, 20));
    EXPECT_THAT(server.takePaths(), testing::Contains("GET /about_cheating_android.txt"));
    phone.run(1);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return isShown(PRIVACY_POLICY); }, 5));
}

TEST_F(DocumentSceneTest, keepsThePlayersChoiceAboutHisData) {
    server.answer("/consent", {200, R"({"status":"ok","consent_infos":{"details":[
        {"consent_type":1,"consent_flg":1},{"consent_type":2,"consent_flg":0}]}})"});
    EXPECT_TRUE(tapText(phone, PRIVACY_OPTIONS));
    phone.run(3);
    lookTidy("document-consent");
    EXPECT_THAT(server.takePaths(), testing::Contains("GET /consent"));
}

}  // namespace
