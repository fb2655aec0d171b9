#pragma once

#include <memory>
#include <string>

class RZHttpConnector;

// Lets the game server send notifications to this phone: it gets the token under which the phone's
// push service knows the game.
class RZNotificationContext {
public:
    static RZNotificationContext& getInstance();

    // Once the player is logged in.
    void startRegistNotification();

private:
    void upload(const std::string& token);

    std::shared_ptr<RZHttpConnector> m_upload;
};
