/*
 * Forwards calls from the game to a helper class in Java and brings one answer back. Most methods
 * pass their arguments straight on. requestAdvertisingId() keeps a callback in a file-wide slot,
 * and Java's later call to nativeAdvertisingId takes it out on the main thread and runs it.
 */
#include "framework/platform/Attribution.h"

#include <utility>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_util_analytics_AttributionHelper.h"

namespace {

const engine::JavaClass g_attribution("jp/co/wenara/util/analytics/AttributionHelper");

std::function<void(const std::string&)> g_advertisingIdCallback;

}  // namespace

void Attribution::start(const std::string& appToken, const std::string& appSecret) {
    g_attribution.call("start", appToken, appSecret);
}

void Attribution::pause() {
    g_attribution.call("pause");
}

void Attribution::resume() {
    g_attribution.call("resume");
}

void Attribution::trackEvent(const std::string& token) {
    g_attribution.call("trackEvent", token);
}

void Attribution::trackRevenue(const std::string& token, double amount,
                               const std::string& currency) {
    g_attribution.call("trackRevenue", token, amount, currency);
}

void Attribution::addSessionParameter(const std::string& name, const std::string& value) {
    g_attribution.call("addSessionParameter", name, value);
}

std::string Attribution::getDeviceId() {
    return g_attribution.call<std::string>("getDeviceId").value_or("");
}

void Attribution::requestAdvertisingId(std::function<void(const std::string&)> callback) {
    // Stored before Java is asked, so the answer finds it. The one slot means that a second
    // request before the answer replaces the first callback.
    g_advertisingIdCallback = std::move(callback);
    g_attribution.call("requestAdvertisingId");
}

void Java_jp_co_wenara_util_analytics_AttributionHelper_nativeAdvertisingId(JNIEnv* env, jclass,
                                                                            jstring id) {
    // The jstring is valid just during this native call, so its text is copied before the task is
    // posted.
    postToMainThread([id = fromJavaText(env, id)] {
        // Emptying the slot first lets the callback ask again from inside itself; a second answer
        // without a new request finds null and is dropped.
        if (const auto callback = std::exchange(g_advertisingIdCallback, nullptr)) {
            callback(id);
        }
    });
}
