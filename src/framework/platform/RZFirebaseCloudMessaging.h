#pragma once

#include <string>

// The topics of pushed notifications that the phone subscribes to.
class RZFirebaseCloudMessaging {
public:
    // Keeps the topic of the display language only, and that only when the player agreed to pushed
    // notifications or the system asks for them by itself. Japanese has no topic.
    static void initLanguageTopics(int language, bool hasConsent);

    // Nothing for an empty topic.
    static void subscribeTopics(const std::string& topic);
    static void unsubscribeTopics(const std::string& topic);
};
