/*
 * Runs the opening up to the boot screen and checks what may stand between them: the question for
 * consent, broken or unreadable stores, and a full phone. A test prepares the stores and the
 * server's answers, calls start(), and then looks for a text or waits for the boot. The account's
 * key lies in the device database and the player's data in another one, and which of them is
 * damaged decides what the player is offered. Stores are closed before their files are touched.
 */
#include "app/opening/OpeningScene.h"

#include <filesystem>
#include <fstream>

#include "app/boot/BootRetry.h"
#include "app/boot/InitializeScene.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/TextureCache.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "net/session/Consent.h"
#include "net/session/DeviceUniqueKey.h"
#include "phone/Screen.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "text/common.h"
#include "text/gdpr.h"
#include "text/initialize.h"
#include "text/misc_menu.h"
#include "text/opening.h"
#include "ui/download/FreeSpace.h"

namespace {

using Answer = GameServer::Answer;

// On a phone without resources, where the movie has always ended.
struct OpeningSceneTest : NewPlayer {
    OpeningSceneTest() {
        BootRetry::succeeded();
        Consent::instance().setUpdateGDPRTime(0);  // not known yet
    }
    ~OpeningSceneTest() override { engine::Director::instance().reset(); }

    void start() {
        engine::Director::instance().reset();
        runScreen(new OpeningScene);
        // The first frame belongs to start(), so that it still falls under the file size limit of
        // the test with the full phone.
        phone.frame();
    }
    bool waitForBoot() {
        return phone.runUntil([] { return InitializeScene::current(); }, 20);
    }
};

TEST_F(OpeningSceneTest, GoesOnWhateverTheServerSaysAboutConsent) {
    ASSERT_TRUE(DeviceUniqueKey::store("key"));
    // With a key and this flag the opening needs no tap of its own, so the answer about consent is
    // all that could hold it up.
    UserConditionModel::updateShowedRiyoukiyakuFlag(true);
    for (const Answer& answer :
         {Answer{401}, Answer{450}, Answer{500}, Answer{503}, Answer{200, "<html>"},
          Answer{.connection = Answer::Connection::BreaksAtOnce}}) {
        SCOPED_TRACE(answer.status);
        server.answer("/consent/version", answer);
        start();
        EXPECT_TRUE(waitForBoot());
    }
}

TEST_F(OpeningSceneTest, LeavesNoPicturesInTheMemory) {
    const DeliveredResources resources;
    ASSERT_TRUE(DeviceUniqueKey::store("key"));
    UserConditionModel::updateShowedRiyoukiyakuFlag(true);
    start();
    // Loaded after start(), so that the picture is in the memory while the opening is running.
    ASSERT_TRUE(RZSSTextureCache::addImage("common_news_label.png"));
    ASSERT_TRUE(waitForBoot());
    // The pictures need not go in the very frame in which the boot appears.
    phone.run(0.1);
    EXPECT_FALSE(engine::TextureCache::instance().get("common_news_label.png"));
}

TEST_F(OpeningSceneTest, AsksForConsentBeforeTheMovie) {
    using namespace rzresource::gdpr;
    ASSERT_TRUE(DeviceUniqueKey::store("key"));
    UserConditionModel::updateShowedRiyoukiyakuFlag(true);
    // An answer that can be read, together with the update time 0 from the constructor, brings the
    // question; the faults in the test above do not.
    server.answer("/consent/version", {200, "{}"});
    start();
    ASSERT_TRUE(comesToShow(CONSENT_GDPR_ACCEPT_ALL, 0.5));
    EXPECT_FALSE(InitializeScene::current());
    ASSERT_TRUE(tapText(phone, CONSENT_GDPR_ANALYTICS));
    ASSERT_TRUE(tapText(phone, CONSENT_GDPR_ACCEPT_SELECTED));
    EXPECT_TRUE(waitForBoot());
    // For the time after the login.
    const auto choices = std::exchange(Consent::instance().pending, {});
    ASSERT_TRUE(choices);
    EXPECT_TRUE(choices->analytics);
    EXPECT_FALSE(choices->targeting);
}

TEST_F(OpeningSceneTest, TellsWhichDataIsBroken) {
    const ExpectedErrors errors("LocalDatabases");
    using namespace rzresource::opening;
    const char* const start = rzresource::misc_menu::BEGINNING_OF_USE.get();
    const std::string device = LocalDatabases::getDeviceDatabasePath();
    const std::string player = LocalDatabases::getDatabasePath();
    // A broken device store has lost the key, so nothing can be fetched and the support site is
    // offered. A broken or missing player store can be fetched anew if there is an account.
    // Without an account nothing is lost, and the usual start is shown.
    const struct {
        std::string broken;
        std::string missing;
        bool hasAccount;
        const char* shown;
        const char* notShown;
    } cases[] = {
        {device, "", true, BUTTON_CAPTION_GO_SUPPORT_SITE.get(), BUTTON_CAPTION_RECOVER.get()},
        {player, "", true, BUTTON_CAPTION_RECOVER.get(), start},
        {"", player, true, BUTTON_CAPTION_RECOVER.get(), start},
        {player, "", false, start, BUTTON_CAPTION_RECOVER.get()},
        {"", player, false, start, BUTTON_CAPTION_RECOVER.get()},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.broken + "|" + each.missing + "|" + (each.hasAccount ? "account" : ""));
        // Also removes the key of the case before, or the cases without an account would still
        // have one.
        ASSERT_TRUE(LocalDatabases::reCreateDeviceDatabase());
        ASSERT_TRUE(!each.hasAccount || DeviceUniqueKey::store("key"));
        // Closed after the key was stored and before the files change, so that the opening has to
        // read them from the disk again.
        devicedb::DeviceDatabase::current.reset();
        korveldb::KorvelDatabase::current.reset();
        // An empty path names no file; remove() then returns false and does not throw.
        std::filesystem::remove(each.missing);
        if (!each.broken.empty()) {
            // The stream is a temporary, so the file is written and closed at the end of this
            // statement, before the opening reads it.
            std::ofstream(each.broken) << std::string(8192, 'x');
        }
        // Needs the full name, because the local text called start hides the method.
        OpeningSceneTest::start();
        EXPECT_TRUE(comesToShow(each.shown));
        EXPECT_FALSE(isShown(each.notShown));
    }
}

TEST_F(OpeningSceneTest, AsksForFreeSpaceOnAFullPhone) {
    const ExpectedErrors errors("LocalDatabases");
    phone.set("free space", "3000000");
    devicedb::DeviceDatabase::current.reset();
    // Without the file the opening has to write a new one, which the limit below prevents.
    std::filesystem::remove(LocalDatabases::getDeviceDatabasePath());
    {
        // The limit ends with this block, since the picture saved below and the second try have to
        // write files.
        const FileSizeLimit full(8192);
        start();
    }
    const std::string told = FreeSpace::text();
    // Looks for the last line of the text alone. If there were no line break, rfind() would give
    // npos, and npos + 1 is 0, so the whole text would be taken.
    EXPECT_TRUE(comesToShow(told.substr(told.rfind('\n') + 1), 0.5));
    EXPECT_TRUE(phone.savePicture(picturePath("opening-full-phone")));
    phone.set("free space", "");
    ASSERT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    EXPECT_TRUE(comesToShow(rzresource::misc_menu::BEGINNING_OF_USE));
}

// Nothing is damaged, and nothing may be emptied.
TEST_F(OpeningSceneTest, SaysNothingOfDamageWhenAStoreCannotBeRead) {
    const ExpectedErrors errors("LocalDatabases");
    const std::string path = LocalDatabases::getDatabasePath();
    ASSERT_TRUE(DeviceUniqueKey::store("key"));
    UserDataManager::getInstance().saveUserJSON(Json("{'id':5,'nickname':'Anne'}"));
    korveldb::KorvelDatabase::current.reset();
    std::filesystem::rename(path, path + ".away");
    // A directory in the file's place makes opening fail while the data lie unharmed beside it.
    std::filesystem::create_directory(path);
    start();
    EXPECT_TRUE(comesToShow(rzresource::common::UNEXPECTED_ERROR_MSG));
    EXPECT_FALSE(isShown(rzresource::opening::BUTTON_CAPTION_RECOVER));
    phone.run(0.5);
    EXPECT_TRUE(phone.savePicture(picturePath("opening-unreadable")));

    // remove() throws on a directory that isn't empty, so this also shows that the opening has put
    // nothing into it.
    std::filesystem::remove(path);
    std::filesystem::rename(path + ".away", path);
    ASSERT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    EXPECT_TRUE(comesToShow(rzresource::misc_menu::BEGINNING_OF_USE));
    // The player from before is still there: the second try read the store and did not make a new
    // one.
    EXPECT_EQ(UserModel::getSelf().userId, 5);
}

TEST_F(OpeningSceneTest, FetchesBrokenDataAnew) {
    ASSERT_TRUE(DeviceUniqueKey::store("key"));
    korveldb::KorvelDatabase::current.reset();
    std::filesystem::remove(LocalDatabases::getDatabasePath());
    start();
    ASSERT_TRUE(tapText(phone, rzresource::opening::BUTTON_CAPTION_RECOVER));
    ASSERT_TRUE(waitForBoot());
    EXPECT_TRUE(phone.runUntil(
        [] {
            // The store may be closed while it is made anew, so it is checked before the model
            // reads from it.
            return korveldb::KorvelDatabase::current && UserModel::getSelf().code == "123456789";
        },
        20));
}

}  // namespace
