#pragma once

#include <cstdint>
#include <functional>

namespace Notification {

// The phone's notifications: those that the game plans for later, and those that a server pushes.
// Callbacks run on the main thread.
class LTNotificationManager {
public:
    using TextCallback = std::function<void(const char*)>;
    using LocalCallback = std::function<void(const char* identifier, const char* text)>;

    static LTNotificationManager* getInstance();

    void createAndroidNotificationChannel(const char* id, const char* name, int importance,
                                          bool flag);
    void deleteAndroidNotificationChannel(const char* id);
    // Whether the push service starts by itself.
    bool isAndroidAutoInitEnabled() const;
    void setAndroidAutoInitEnabled(bool isEnabled);

    // One of the two is called once.
    void registRemoteNotification(TextCallback onRegistered, TextCallback onRegisterFailed);
    void setCallbackForReceiveRemoteNotification(TextCallback callback);
    void setCallbackForReceiveRemoteNotificationError(TextCallback callback);

    // The time is in seconds since 1970.
    void registLocalNotification(int64_t fireTime, const char* identifier, const char* message,
                                 const char* text3, const char* text4, int64_t value);
    void cancelLocalNotification(const char* identifier);
    // Holds for the next notification only.
    void setCallbackForReceiveLocalNotification(LocalCallback callback);

    void receiveRegisterForRemoteNotification(const char* text);
    void receiveRegisterForRemoteNotificationError(const char* text);
    void receiveRemoteNotification(const char* text);
    void receiveRemoteNotificationError(const char* text);
    void receiveLocalNotification(const char* identifier, const char* text);

private:
    LTNotificationManager();

    TextCallback m_onRegistered;
    TextCallback m_onRegisterFailed;
    TextCallback m_onRemoteNotification;
    TextCallback m_onRemoteNotificationError;
    LocalCallback m_onLocalNotification;
};

}  // namespace Notification
