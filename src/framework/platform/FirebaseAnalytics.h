#pragma once

// Counts what players do, by way of the analytics kit on the Java side.
class FirebaseAnalytics {
public:
    static FirebaseAnalytics* sharedInstance();

    static void SetAnalyticsCollectionEnabled(bool isEnabled);
    static void SetUserId(const char* userId);
    void logEvent(const char* name);
    void purchaseEvent(const char* name, double amount);

private:
    FirebaseAnalytics();
};
