#include <functional>
#include <optional>
#include <utility>

#include "app/AppDelegate.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/JavaClass.h"
#include "engine/NotificationCenter.h"
#include "engine/controls/TextDialog.h"
#include "framework/core/AndroidContext.h"
#include "framework/core/JavaText.h"
#include "framework/core/Log.h"
#include "framework/platform/LTBorder.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_engine_GameRenderer.h"
#include "jni/jp_co_wenara_engine_TextDialog.h"
#include "litesql/Errors.h"
#include "net/stores/LocalDatabases.h"
#include "sound/SoundManager.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/LTSceneBaseScene.h"
#include "ui/scene/RZSceneBase.h"

// The calls of the drawing surface, and of the text dialog. They come on the main thread.

using engine::GLView;

namespace {

const engine::JavaClass g_activity("jp/co/wenara/engine/GameActivity");

// The title waits for a tap: what fails on the home screen each time would lead there and back for
// ever.
void leaveFailedScreen(litesql::Fault fault) {
    // While a screen slides in, it is the one on top.
    const engine::Ref<engine::Scene> top = engine::Director::instance().getTopScene();
    const auto* const scene = dynamic_cast<lussetBase::LTSceneBaseScene*>(top.get());
    if (auto* const screen = scene ? dynamic_cast<RZSceneBase*>(scene->getSceneLayer()) : nullptr) {
        SoundManager::unbindAllWithBlock();
        const bool isDamaged = fault == litesql::Fault::Damaged || LocalDatabases::isDatabaseLost();
        screen->topScene(BootEntry::create(isDamaged ? BootEntry::LAUNCH_DATA_DAMAGED
                                                     : BootEntry::LAUNCH_TITLE_SHOWN));
    }
}

// What a screen couldn't read or write for a moment ends that screen, not the game: the start looks
// at the tables again. What is damaged would fail there each time, so the player is offered to have
// his data fetched anew.
void guard(const std::function<void()>& work) {
    static std::optional<litesql::Fault> last;
    try {
        if (const auto fault = std::exchange(last, std::nullopt)) {
            leaveFailedScreen(*fault);
        }
        work();
    } catch (const litesql::Except& fault) {
        logMessage(LogLevel::Error, "GameRenderer", "A screen can't go on: %s", fault.what());
        last = fault.fault();
    }
}

}  // namespace

void Java_jp_co_wenara_engine_GameRenderer_nativeInit(JNIEnv*, jclass, jint width, jint height) {
    if (engine::Application::instance()) {
        // The surface was lost and made anew; the game itself is as it was, unless the player had
        // ended it.
        engine::Director::instance().restoreSurface();
        engine::NotificationCenter::instance().post(engine::kEventComeToForeground);
        lussetBase::LTBorder::shared()->reloadTextures();
        engine::Director::instance().resetGLState();
        if (engine::Director::instance().hasEnded()) {
            guard([] {
                SoundManager::unbindAllWithBlock();
                engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(
                    BootEntry::create(BootEntry::LAUNCH_TITLE)));
            });
        }
        return;
    }
    engine::Application::setDeviceLanguage(
        g_activity.call<std::string>("getLanguage").value_or(""));
    GLView::instance().setFrameSize(static_cast<float>(width), static_cast<float>(height));
    guardPostedWork(guard);
    static AppDelegate application;
    if (!application.run()) {
        LT_android_throw(0, "The application's settings can't be read.");
    }
}

jboolean Java_jp_co_wenara_engine_GameRenderer_nativeRender(JNIEnv*, jclass) {
    bool isDrawn = false;
    guard([&isDrawn] { isDrawn = engine::Director::instance().mainLoop(); });
    return isDrawn;
}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchBegan(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {
    guard([&] { GLView::instance().touchesBegan(1, &id, &x, &y); });
}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchMoved(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {
    guard([&] { GLView::instance().touchesMoved(1, &id, &x, &y); });
}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchEnded(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {
    guard([&] { GLView::instance().touchesEnded(1, &id, &x, &y); });
}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchCancelled(JNIEnv*, jclass, jint id, jfloat x,
                                                                jfloat y) {
    guard([&] { GLView::instance().touchesCancelled(1, &id, &x, &y); });
}

void Java_jp_co_wenara_engine_GameRenderer_nativeBackKey(JNIEnv*, jclass) {
    guard([] { engine::Director::instance().keyBackClicked(); });
}

void Java_jp_co_wenara_engine_TextDialog_nativeTextEntered(JNIEnv* env, jclass, jstring text) {
    guard([&] { engine::TextDialog::takeText(fromJavaText(env, text)); });
}

void Java_jp_co_wenara_engine_GameRenderer_nativePause(JNIEnv*, jclass) {
    // The player may leave before there is a surface, and so before the game has started.
    if (engine::Application* const application = engine::Application::instance()) {
        guard([application] { application->pause(); });
    }
}

void Java_jp_co_wenara_engine_GameRenderer_nativeResume(JNIEnv*, jclass) {
    if (engine::Application* const application = engine::Application::instance()) {
        guard([application] { application->resume(); });
    }
}
