/*
 * Brings the game up in a fixed order, from settings through view and sound to the opening scene,
 * and passes pauses and returns on to whatever needs them. The settings come first, since later
 * steps read their values. On a pause or return the current scene is told only if it is active,
 * while sound, attribution and the payment process are handled regardless.
 */
#include "app/AppDelegate.h"

#include <cstdlib>

#include "app/Screens.h"
#include "app/opening/OpeningScene.h"
#include "data/deck/UnsavedCrews.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Log.h"
#include "framework/core/RZSecret.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/LTAppPlatform.h"
#include "net/payment/PaymentProcessManager.h"
#include "sound/SoundManager.h"
#include "ui/scene/PlayerReturn.h"
#include "ui/scene/RZScene.h"
#include "ui/util/UtilityForFillinSpace.h"

namespace {

constexpr engine::Size kDesignSize{320, 480};
constexpr float kPixelsPerPoint = 2;
constexpr float kFrameInterval = 1.0f / 60;
constexpr uint32_t kNoLog = 8;

// False if the file can't be read or its text isn't accepted. The deployment settings are taken
// only after both have succeeded.
bool loadSettings() {
    std::string json;
    if (lussetBase::LTStorage::readToBuffer("settings.json", lussetBase::STORAGE_ASSET, json) < 0 ||
        !RZSecret::load(json)) {
        return false;
    }
    KorvelCommon::takeDeploymentSettings();
    return true;
}

// The layout works in 320 x 480 points whatever the frame's size; at 2 pixels per point that is
// 640 x 960 pixels.
void setUpView() {
    engine::GLView& view = engine::GLView::instance();
    const engine::Size& frame = view.getFrameSize();
    logMessage(LogLevel::Debug, "AppDelegate", "%s, %.0f x %.0f",
               lussetBase::LTAppPlatform::instance()->modelName.c_str(), frame.width, frame.height);
    view.setDesignSize(kDesignSize);
    view.setVerticalShift(0);
    engine::Director& director = engine::Director::instance();
    director.setContentScaleFactor(kPixelsPerPoint);
    director.setClearColor(0, 0, 0, 0);
    director.setFrameInterval(kFrameInterval);
}

// Null if there is no scene or it isn't active, so callers need only one test.
RZSceneBase* activeScene() {
    RZSceneBase* const scene = RZScene<RZSceneBase>::current();
    return scene && scene->isActive() ? scene : nullptr;
}

}  // namespace

bool AppDelegate::applicationDidFinishLaunching() {
    // Nothing else has been started at this point, so a failure leaves nothing to undo. The caller
    // learns of it from the result.
    if (!loadSettings()) {
        return false;
    }
    // The token and secret come from the settings just loaded, so this can't move above them.
    Attribution::start(RZSecret::text("m_attribution_app_token"),
                       RZSecret::text("m_attribution_app_secret"));
    Attribution::trackEvent(RZSecret::text("m_attribution_start_event_token"));
#ifdef NDEBUG
    LT_independence_set_log_level(kNoLog);
#endif
    SoundManager::initialize();
    setUpView();
    // The seed is the wall clock's microseconds within the current second, 0 to 999999, so that
    // runs differ in their random numbers.
    std::srand(static_cast<unsigned>(Clock::wallMicroseconds() % 1'000'000));
    UtilityForFillinSpace::setFillinSpaceImage(true);
    // From the first date on all are told in the server's time zone.
    lussetBase::util::LTDateTime::setTimeDiff(KorvelCommon::m_time_diff);
    dal::payment::PaymentProcessManager::getInstance().restorePaymentProcess();
    // The opening scene runs last, when the sound, view, time zone and screens it may use have
    // been set up.
    registerScreens();
    engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(new OpeningScene));
    return true;
}

void AppDelegate::applicationDidEnterBackground() {
    // Phones end games that lie in the background, and all that isn't saved with them.
    keepUnsavedCrews();
    if (RZSceneBase* scene = activeScene()) {
        scene->callBackForApplicationDidEnterBackground();
    }
    SoundManager::stopSound();
    Attribution::pause();
}

void AppDelegate::applicationWillEnterForeground() {
    SoundManager::startSound();
    if (RZSceneBase* scene = activeScene()) {
        scene->callBackForApplicationWillEnterForeground();
    }
    // These listeners are told even when no scene is active, and after the scene if one is.
    returnListeners().tell([](ReturnListener& listener) { listener.playerReturned(); });
    dal::payment::PaymentProcessManager::getInstance().resumeBGProcess();
    Attribution::resume();
}
