/*
 * Relays changes of the keyboard's height from a Java observer to one stored callback. Java's
 * reports are posted to the main thread, where the callback is looked up when the task runs, so a
 * report still waiting when stop() is called goes nowhere.
 */
#include "framework/platform/KeyboardHeight.h"

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_util_KeyboardHeightHelper.h"

namespace {

const engine::JavaClass g_keyboard("jp/co/wenara/util/KeyboardHeightHelper");

// For the main thread only.
std::function<void(float)> g_changed;

}  // namespace

void KeyboardHeight::observe(std::function<void(float pixels)> changed) {
    g_changed = std::move(changed);
    g_keyboard.call("addObserver");
}

void KeyboardHeight::stop() {
    g_changed = nullptr;
    g_keyboard.call("removeObserver");
}

void Java_jp_co_wenara_util_KeyboardHeightHelper_nativeCallbackNotifyChangeScreenHeight(
    JNIEnv*, jclass, jfloat height) {
    postToMainThread([height] {
        // Works on a copy, so the callback may call observe() or stop() without destroying itself
        // while it runs.
        if (const auto changed = g_changed) {
            changed(height);
        }
    });
}
