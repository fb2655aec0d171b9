package jp.co.wenara.util.analytics;

import jp.co.wenara.phone.Device;

final class FirebaseAnalyticsHelper {
    private FirebaseAnalyticsHelper() {}

    static void initialize() {}

    static void setAnalyticsCollectionEnabled(boolean isEnabled) {
        Device.note("analytics", isEnabled ? "on" : "off");
    }

    static void logEvent(String name) {
        Device.note("analytics event", name);
    }

    static void purchaseEvent(String name, double amount) {
        Device.note("analytics purchase", name, amount);
    }

    static void setUserId(String user) {
        Device.note("analytics user", user);
    }
}
