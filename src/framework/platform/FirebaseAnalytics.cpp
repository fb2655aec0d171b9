#include "framework/platform/FirebaseAnalytics.h"

#include "engine/JavaClass.h"

namespace {

const engine::JavaClass g_helper("jp/co/wenara/util/analytics/FirebaseAnalyticsHelper");

}  // namespace

FirebaseAnalytics* FirebaseAnalytics::sharedInstance() {
    static FirebaseAnalytics analytics;
    return &analytics;
}

FirebaseAnalytics::FirebaseAnalytics() {
    g_helper.call("initialize");
}

void FirebaseAnalytics::SetAnalyticsCollectionEnabled(bool isEnabled) {
    g_helper.call("setAnalyticsCollectionEnabled", isEnabled);
}

void FirebaseAnalytics::SetUserId(const char* userId) {
    g_helper.call("setUserId", userId);
}

void FirebaseAnalytics::logEvent(const char* name) {
    g_helper.call("logEvent", name);
}

void FirebaseAnalytics::purchaseEvent(const char* name, double amount) {
    g_helper.call("purchaseEvent", name, amount);
}
