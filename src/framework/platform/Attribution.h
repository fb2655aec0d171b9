#pragma once

#include <functional>
#include <string>

// The service that tells which advertisement brought a player, by way of its kit on the Java side.
class Attribution {
public:
    static void start(const std::string& appToken, const std::string& appSecret);
    // While the application is in the background.
    static void pause();
    static void resume();

    static void trackEvent(const std::string& token);
    static void trackRevenue(const std::string& token, double amount, const std::string& currency);
    // Goes with every later event.
    static void addSessionParameter(const std::string& name, const std::string& value);

    // The kit's own id of the device; empty while it has none.
    static std::string getDeviceId();
    // Brings the phone's advertising id to the main thread.
    static void requestAdvertisingId(std::function<void(const std::string&)> callback);
};
