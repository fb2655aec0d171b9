/*
 * Hands analytics calls to a Java helper. The first sharedInstance() builds the single object,
 * whose constructor has Java initialize the kit, so events logged through it come after that. The
 * two static setters reach Java without creating the object.
 */
#include "framework/platform/FirebaseAnalytics.h"

#include "engine/JavaClass.h"

namespace {

const engine::JavaClass g_analytics("jp/co/wenara/util/analytics/FirebaseAnalyticsHelper");

}  // namespace

FirebaseAnalytics* FirebaseAnalytics::sharedInstance() {
    static FirebaseAnalytics analytics;
    return &analytics;
}

FirebaseAnalytics::FirebaseAnalytics() {
    g_analytics.call("initialize");
}

void FirebaseAnalytics::SetAnalyticsCollectionEnabled(bool isEnabled) {
    g_analytics.call("setAnalyticsCollectionEnabled", isEnabled);
}

void FirebaseAnalytics::SetUserId(const char* userId) {
    g_analytics.call("setUserId", userId);
}

void FirebaseAnalytics::logEvent(const char* name) {
    g_analytics.call("logEvent", name);
}

void FirebaseAnalytics::purchaseEvent(const char* name, double amount) {
    g_analytics.call("purchaseEvent", name, amount);
}
