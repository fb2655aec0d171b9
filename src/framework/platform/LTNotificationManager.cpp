/*
 * Connects the game's notification callbacks with a Java helper. Requests go straight to Java;
 * what it reports arrives in the native functions at the end, is copied and posted to the main
 * thread, and there reaches a receive method of the single manager, which runs the stored
 * callback. Registration results and local notifications use up their callback, while remote
 * messages and their errors leave it in place.
 */
#include "framework/platform/LTNotificationManager.h"

#include <utility>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTNotificationManagerHelper.h"

namespace Notification {

namespace {

const engine::JavaClass g_notifications(JAVA_PACKAGE "LTNotificationManagerHelper");

// The callback may set itself anew.
template <class Callback, class... Texts>
void callOnce(Callback& callback, Texts... texts) {
    // The slot is emptied before the call; clearing it afterwards would wipe out a callback set
    // during the call. An empty slot makes this do nothing.
    if (const Callback once = std::exchange(callback, nullptr)) {
        once(texts...);
    }
}

}  // namespace

LTNotificationManager* LTNotificationManager::getInstance() {
    static LTNotificationManager manager;
    return &manager;
}

LTNotificationManager::LTNotificationManager() {
    // Runs at the first getInstance(), so Java is initialized before the manager's other requests.
    // The answer isn't kept.
    g_notifications.call<bool>("initialize");
}

void LTNotificationManager::createAndroidNotificationChannel(const char* id, const char* name,
                                                             int importance, bool flag) {
    g_notifications.call("createNotificationChannel", id, name, importance, flag);
}

void LTNotificationManager::deleteAndroidNotificationChannel(const char* id) {
    g_notifications.call("deleteNotificationChannel", id);
}

bool LTNotificationManager::isAndroidAutoInitEnabled() const {
    return g_notifications.call<bool>("isAutoInitEnabled").value_or(false);
}

void LTNotificationManager::setAndroidAutoInitEnabled(bool isEnabled) {
    g_notifications.call("setAutoInitEnabled", isEnabled);
}

void LTNotificationManager::registRemoteNotification(TextCallback onRegistered,
                                                     TextCallback onRegisterFailed) {
    // Both are stored before Java is asked, so that either result finds its callback. A new
    // registration replaces the pair. Success uses up just the first; the other stays until a
    // failure or the next registration.
    m_onRegistered = std::move(onRegistered);
    m_onRegisterFailed = std::move(onRegisterFailed);
    g_notifications.call("registRemoteNotification");
}

void LTNotificationManager::setCallbackForReceiveRemoteNotification(TextCallback callback) {
    // Stays set for later messages; an empty function turns it off.
    m_onRemoteNotification = std::move(callback);
}

void LTNotificationManager::setCallbackForReceiveRemoteNotificationError(TextCallback callback) {
    m_onRemoteNotificationError = std::move(callback);
}

void LTNotificationManager::registLocalNotification(int64_t fireTime, const char* identifier,
                                                    const char* message, const char* text3,
                                                    const char* text4, int64_t value) {
    // The arguments go on in Java's order and unchanged. The identifier is what
    // cancelLocalNotification() takes later.
    g_notifications.call("registLocalNotification", fireTime, identifier, message, text3, text4,
                         value);
}

void LTNotificationManager::cancelLocalNotification(const char* identifier) {
    g_notifications.call("cancelLocalNotification", identifier);
}

void LTNotificationManager::setCallbackForReceiveLocalNotification(LocalCallback callback) {
    // Good for one notification; whoever wants the next one too must set it again, which the
    // callback may do while it runs.
    m_onLocalNotification = std::move(callback);
}

void LTNotificationManager::receiveRegisterForRemoteNotification(const char* text) {
    callOnce(m_onRegistered, text);
}

void LTNotificationManager::receiveRegisterForRemoteNotificationError(const char* text) {
    callOnce(m_onRegisterFailed, text);
}

void LTNotificationManager::receiveRemoteNotification(const char* text) {
    if (m_onRemoteNotification) {
        // Called from the member itself, not from a copy as in callOnce(), so the callback must
        // not replace itself while it runs.
        m_onRemoteNotification(text);
    }
}

void LTNotificationManager::receiveRemoteNotificationError(const char* text) {
    if (m_onRemoteNotificationError) {
        m_onRemoteNotificationError(text);
    }
}

void LTNotificationManager::receiveLocalNotification(const char* identifier, const char* text) {
    callOnce(m_onLocalNotification, identifier, text);
}

}  // namespace Notification

using Notification::LTNotificationManager;

namespace {

void receive(JNIEnv* env, jstring text, void (LTNotificationManager::*receiver)(const char*)) {
    // The jstring ends with the native call, so the text is copied on Java's thread and the task
    // owns the copy. The receiver gets a pointer into it that is good until the task ends. The
    // member pointer chooses which receive method runs.
    postToMainThread([receiver, text = fromJavaText(env, text)] {
        (LTNotificationManager::getInstance()->*receiver)(text.c_str());
    });
}

}  // namespace

// Puts the Java class's prefix before the method name. JNI finds native functions by this full
// name, so package, class and method must match the Java side exactly.
#define NATIVE(name) Java_jp_co_wenara_lusset_lib_LTNotificationManagerHelper_##name

void NATIVE(nativeCallbackFuncForReceiveRegistRemoteNotification)(JNIEnv* env, jclass,
                                                                  jstring text) {
    receive(env, text, &LTNotificationManager::receiveRegisterForRemoteNotification);
}

void NATIVE(nativeCallbackFuncForReceiveRegistRemoteNotificationError)(JNIEnv* env, jclass,
                                                                       jstring text) {
    receive(env, text, &LTNotificationManager::receiveRegisterForRemoteNotificationError);
}

void NATIVE(nativeCallbackFuncForReceiveRemoteNotification)(JNIEnv* env, jclass, jstring text) {
    receive(env, text, &LTNotificationManager::receiveRemoteNotification);
}

void NATIVE(nativeCallbackFuncForReceiveRemoteNotificationError)(JNIEnv* env, jclass,
                                                                 jstring text) {
    receive(env, text, &LTNotificationManager::receiveRemoteNotificationError);
}

void NATIVE(nativeCallbackFuncForReceiveLocalNotification)(JNIEnv* env, jclass, jstring identifier,
                                                           jstring text) {
    // Has two texts, which receive() can't carry, so it copies both and posts its own task.
    postToMainThread([identifier = fromJavaText(env, identifier), text = fromJavaText(env, text)] {
        LTNotificationManager::getInstance()->receiveLocalNotification(identifier.c_str(),
                                                                       text.c_str());
    });
}
