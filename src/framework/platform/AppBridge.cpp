#include "framework/platform/AppBridge.h"

#include <atomic>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTUpdate.h"

namespace {

const engine::JavaClass g_sleep(JAVA_PACKAGE "LTSleepSettingDispatcherNotify");
const engine::JavaClass g_touch(JAVA_PACKAGE "LTTouchDispatcherNotify");
const engine::JavaClass g_update(JAVA_PACKAGE "LTUpdateDispatcherNotify");
const engine::JavaClass g_address(JAVA_PACKAGE "LTUrlSchemeDispatcherNotify");
const engine::JavaClass g_clipboard(JAVA_PACKAGE "LTClipboardDispatcherNotify");

std::atomic<void (*)(int)> g_updateCallback{nullptr};

}  // namespace

void setDeviceSleep(bool mayBeDark) {
    g_sleep.call("setDeviceSleep", mayBeDark);
}

void setUserInteractionEnabled(bool isEnabled, int tag) {
    g_touch.call("setUserInteractionEnabled", isEnabled, tag);
}

void execUpdate(const char*, const char* link) {
    g_update.call("execUpdate", link);
}

void execReview(const char*, const char* link) {
    g_update.call("execReview", link);
}

void checkUpdate(bool flag, int code, const char* text) {
    g_update.call("checkUpdate", flag, code, text);
}

void setCallbackForCheckUpdate(void (*callback)(int)) {
    g_updateCallback = callback;
}

void execUrlScheme(const char* address) {
    g_address.call("execUrlScheme", address);
}

void execOpenApplicationDetailsSettings() {
    g_address.call("execOpenApplicationDetailsSettings");
}

void setStringToClipboard(const char* text) {
    g_clipboard.call("setStringToClipboard", text);
}

bool getStringFromClipboard(std::string& text) {
    if (!g_clipboard.type()) {
        return false;
    }
    const auto found = g_clipboard.call<std::string>("getStringFromClipboard");
    text = found.value_or("");
    return found.has_value();
}

void Java_jp_co_wenara_lusset_lib_LTUpdate_nativeCallbackFuncForCheckUpdate(JNIEnv*, jclass,
                                                                            jint result) {
    postToMainThread([result] {
        if (const auto callback = g_updateCallback.load()) {
            callback(result);
        }
    });
}
