/*
 * Subscribes the phone to at most one language topic, by leaving the listed ones first and then
 * joining the one at the language's index.
 */
#include "framework/platform/RZFirebaseCloudMessaging.h"

#include "engine/JavaClass.h"
#include "framework/platform/LTPermission.h"

namespace {

const engine::JavaClass g_messaging("jp/co/wenara/util/KorvelFirebaseMessagingService");

// By language; the first is Japanese.
constexpr const char* kTopics[] = {"", "language_en", "language_fr", "language_ko"};

}  // namespace

void RZFirebaseCloudMessaging::initLanguageTopics(int language, bool hasConsent) {
    // Leaving comes before the check of consent, so that withdrawn consent or an unknown language
    // leaves no old topic behind.
    for (const char* topic : kTopics) {
        unsubscribeTopics(topic);
    }
    const bool isAskedBySystem =
        lussetBase::Device::LTPermission::getInstance()->isNeedCheckNotificationPermission();
    // Language 2 gives "language_fr"; -1 or 4 lies outside the table and subscribes to nothing.
    if ((isAskedBySystem || hasConsent) && language >= 0 && language < std::ssize(kTopics)) {
        subscribeTopics(kTopics[language]);
    }
}

void RZFirebaseCloudMessaging::subscribeTopics(const std::string& topic) {
    if (!topic.empty()) {
        g_messaging.call("subscribeFCMTopics", topic);
    }
}

void RZFirebaseCloudMessaging::unsubscribeTopics(const std::string& topic) {
    if (!topic.empty()) {
        g_messaging.call("unsubscribeFCMTopics", topic);
    }
}
