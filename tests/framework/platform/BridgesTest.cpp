#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "framework/core/Directory.h"
#include "framework/core/SafeFile.h"
#include "framework/platform/AppBridge.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/ExternalServiceState.h"
#include "framework/platform/GeoLocationManager.h"
#include "framework/platform/LTAppPlatform.h"
#include "framework/platform/LTNotificationManager.h"
#include "framework/platform/LTPermission.h"
#include "framework/platform/LTTwitter.h"
#include "framework/platform/PlayGameService.h"
#include "framework/platform/RZFirebaseCloudMessaging.h"
#include "framework/platform/RZShare.h"
#include "framework/platform/TextToSpeech.h"
#include "framework/platform/WNBackgroundTask.h"
#include "framework/platform/WNFileSystemNotify.h"
#include "framework/platform/WNToast.h"
#include "tests/kit/TestPhone.h"

namespace {

using testing::ElementsAre;

class BridgesTest : public testing::Test {
protected:
    BridgesTest() { m_phone.takeRecord(); }

    Phone& m_phone = testPhone();
};

TEST_F(BridgesTest, passOnWhatTheApplicationAsksFor) {
    lussetApp::ui::WNToast::showMessage("保存 😀");
    execUrlScheme("https://example.com/a?b=c");
    execUpdate("other", "market://korvel");
    RZShare::getInstance()->openShareWindow("Come along", "");
    auto* const notifications = Notification::LTNotificationManager::getInstance();
    notifications->registLocalNotification(1700000000, "comeback", "戻って", nullptr, nullptr, 0);
    notifications->cancelLocalNotification("comeback");
    EXPECT_THAT(
        m_phone.takeRecord(),
        ElementsAre("toast: 保存 😀", "open: https://example.com/a?b=c", "open: market://korvel",
                    "share: Come along ", "notification: comeback 1700000000 戻って",
                    "notification cancelled: comeback"));
}

TEST_F(BridgesTest, readAloudOnceThePhoneHasAVoice) {
    TextToSpeech& voice = TextToSpeech::getInstance();
    m_phone.set("voice", "missing");
    voice.say("聞こえない");
    EXPECT_THAT(m_phone.takeRecord(), ElementsAre());
    m_phone.set("voice", "");
    voice.say("出航だ 😀");
    voice.end();
    voice.end();
    EXPECT_THAT(m_phone.takeRecord(), ElementsAre("say: 出航だ 😀", "voice: ended"));
}

TEST_F(BridgesTest, keepTheClipboardsTextWhole) {
    std::string text = "old";
    EXPECT_FALSE(getStringFromClipboard(text));
    EXPECT_EQ(text, "");
    setStringToClipboard("𠮷野家 😀");
    EXPECT_TRUE(getStringFromClipboard(text));
    EXPECT_EQ(text, "𠮷野家 😀");
}

TEST_F(BridgesTest, tellAboutThePhone) {
    using lussetBase::LTAppPlatform;
    const LTAppPlatform& platform = *LTAppPlatform::instance();
    EXPECT_EQ(platform.modelName, "Desktop");
    EXPECT_EQ(platform.countryCode, "JP");
    EXPECT_EQ(platform.osVersionCode, 33);
    const int64_t free = platform.getDiskFreeSpace(0x80000000, LTAppPlatform::SIZE_UNIT_MB);
    const auto space = std::filesystem::space(m_phone.folder());
    EXPECT_NEAR(static_cast<double>(free), static_cast<double>(space.available >> 20), 1024);
    EXPECT_EQ(platform.getDiskFreeSpace(0, LTAppPlatform::SIZE_UNIT_MB), 0);
    lussetBase::MemoryInfo memory;
    platform.getMemoryInfo(memory, LTAppPlatform::SIZE_UNIT_KB);
    EXPECT_GT(memory.dalvikHeapMaxSize, memory.dalvikHeapAllocatedSize);
}

TEST_F(BridgesTest, keepTheSwitchesOfServices) {
    EXPECT_TRUE(ExternalServiceState::getState("enable_mat"));
    ExternalServiceState::setStateWithAppConfig(true, false);
    EXPECT_FALSE(ExternalServiceState::getState("enable_mat"));
    EXPECT_TRUE(ExternalServiceState::getState("enable_facebook"));
}

TEST_F(BridgesTest, subscribeToTheTopicOfTheLanguage) {
    const std::string left = "topic left: language_";
    const auto leaveAll = ElementsAre(left + "en", left + "fr", left + "ko");
    m_phone.set("asks to notify", "no");
    RZFirebaseCloudMessaging::initLanguageTopics(2, false);
    EXPECT_THAT(m_phone.takeRecord(), leaveAll);
    RZFirebaseCloudMessaging::initLanguageTopics(0, true);
    EXPECT_THAT(m_phone.takeRecord(), leaveAll);
    m_phone.set("asks to notify", "yes");
    RZFirebaseCloudMessaging::initLanguageTopics(2, false);
    EXPECT_THAT(m_phone.takeRecord(), testing::Contains("topic: language_fr"));
}

TEST_F(BridgesTest, reportRevenueAndFetchTheAdvertisingId) {
    Attribution::trackRevenue("buy001", 240, "JPY");
    EXPECT_THAT(m_phone.takeRecord(), ElementsAre("attribution event: buy001 240.0 JPY"));
    m_phone.set("advertising id", "ad-1");
    std::string id;
    Attribution::requestAdvertisingId([&](const std::string& found) { id = found; });
    EXPECT_EQ(id, "");
    m_phone.frame();
    EXPECT_EQ(id, "ad-1");
}

TEST_F(BridgesTest, callARegistrationBackOnce) {
    static std::vector<std::string> heard;
    auto* const manager = Notification::LTNotificationManager::getInstance();
    manager->registRemoteNotification([](const char* text) { heard.push_back(text); }, nullptr);
    EXPECT_TRUE(heard.empty());
    m_phone.frame();
    manager->receiveRegisterForRemoteNotification("late");
    EXPECT_THAT(heard, ElementsAre("sample-push-token"));
}

struct Asker : lussetBase::Device::LTPermissionListener, WeakTarget {
    std::vector<int> results;
    void resultCheckPermission(int result) override { results.push_back(result); }
    void resultShouldShowRequestPermissionRationale(bool shouldShow) override {
        results.push_back(10 + shouldShow);
    }
    void resultRequestPermission(bool isGranted) override { results.push_back(20 + isGranted); }
};

TEST_F(BridgesTest, answerAboutPermissionsWhileSomebodyListens) {
    auto& permission = *lussetBase::Device::LTPermission::getInstance();
    {
        Asker asker;
        permission.listener = &asker;
        m_phone.set("permission", "denied");
        permission.checkPermission(20);
        permission.shouldShowRequestPermissionRationale(20);
        m_phone.set("permission", "granted");
        permission.requestPermission(20);
        m_phone.frame();
        EXPECT_THAT(asker.results, ElementsAre(-1, 10, 21));
        permission.checkPermission(20);
    }
    m_phone.frame();
    EXPECT_FALSE(permission.listener);
}

struct Player : lussetBase::PlayGameService::LTPlayGameServiceListener, WeakTarget {
    int result = -1;
    void onSignInResult(lussetBase::PlayGameService::LTPlayGameServiceResult answer) override {
        result = answer;
    }
};

TEST_F(BridgesTest, signInToTheGameService) {
    using namespace lussetBase::PlayGameService;
    Player player;
    registerListener(&player);
    StartSignIn();
    m_phone.frame();
    EXPECT_EQ(player.result, SIGN_IN_CANCEL);
    m_phone.set("game service", "yes");
    StartSignIn();
    m_phone.frame();
    EXPECT_EQ(player.result, SIGN_IN_SUCCESS);
    EXPECT_TRUE(IsSignedIn());
}

struct Traveller : lussetBase::Device::Location::LocationListener, WeakTarget {
    std::vector<double> latitudes;
    void locationEvent(lussetBase::Device::Location::LOCATION_EVENT,
                       const lussetBase::Device::Location::tagLOCATION_INFO_T* current,
                       const lussetBase::Device::Location::tagLOCATION_INFO_T* previous) override {
        latitudes.push_back(previous->latitude);
        latitudes.push_back(current->latitude);
    }
};

TEST_F(BridgesTest, reportPlacesWithThePreviousOne) {
    using lussetBase::Device::Location::GeoLocationManager;
    ASSERT_EQ(GeoLocationManager::initialize(), 0);
    Traveller traveller;
    GeoLocationManager::m_pSelf->listener = &traveller;
    GeoLocationManager::m_pSelf->start();
    m_phone.frame();
    GeoLocationManager::m_pSelf->report({1, 2, 3});
    EXPECT_THAT(traveller.latitudes, ElementsAre(0, 35.68, 35.68, 1));
    GeoLocationManager::m_pSelf->start();
    GeoLocationManager::dispose();
    m_phone.frame();
}

struct Task : lussetApp::platform::WNBackgroundTaskInterface {
    std::atomic<int> steps{0};
    std::thread::id worker;
    bool isDone = false;
    void backgroundTaskRun(lussetApp::platform::WNBackgroundTask*) override {
        worker = std::this_thread::get_id();
        ++steps;
    }
    void backgroundTaskFinished(lussetApp::platform::WNBackgroundTask*) override { ++steps; }
    void backgroundTaskFinishedOnGLThread(lussetApp::platform::WNBackgroundTask*) override {
        isDone = true;
    }
};

TEST_F(BridgesTest, runOneBackgroundTaskAtATime) {
    Task task;
    auto* const background = lussetApp::platform::WNBackgroundTask::getInstance();
    EXPECT_FALSE(background->start(nullptr));
    ASSERT_TRUE(background->start(&task));
    EXPECT_TRUE(m_phone.runUntil([&] { return task.isDone; }, 10));
    EXPECT_EQ(task.steps, 2);
    EXPECT_NE(task.worker, std::this_thread::get_id());
    Task next;
    EXPECT_TRUE(background->start(&next));
    EXPECT_TRUE(m_phone.runUntil([&] { return next.isDone; }, 10));
}

struct Watcher : lussetApp::platform::WNFileSystemNotifyEventListener, WeakTarget {
    int changes = 0;
    void fileSystemChanged(int) override { ++changes; }
};

TEST_F(BridgesTest, tellWhenAWatchedFileChanges) {
    const std::string path = lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/watched";
    lussetApp::platform::WNFileSystemNotify notify;
    lussetApp::platform::WNFileSystemNotify second;
    EXPECT_FALSE(notify.setPath(path.c_str()));
    EXPECT_FALSE(notify.setPath("/etc/hostname"));
    ASSERT_TRUE(writeFileSafely(path, "old"));
    Watcher watcher;
    notify.setEventListener(&watcher);
    ASSERT_TRUE(notify.setPath(path.c_str()));
    EXPECT_FALSE(second.setPath(path.c_str()));
    ASSERT_TRUE(writeFileSafely(path, "new"));
    EXPECT_TRUE(m_phone.runUntil([&] { return watcher.changes > 0; }, 20));
}

TEST(LTTwitterTest, knowsAuthorizationErrors) {
    using lussetBase::Social::Twitter::LTTwitter;
    EXPECT_TRUE(LTTwitter::isAuthorizationError("401: No authentication challenges found"));
    EXPECT_FALSE(LTTwitter::isAuthorizationError("no authentication"));
}

}  // namespace
