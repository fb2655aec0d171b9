#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "framework/core/AsyncResult.h"

class AttentionCommunicationLayer;
namespace engine {
class Node;
}

// From the title into the session: asks the server whether this version may still play, logs in,
// and settles with the player what can't wait.
class BootLogin {
public:
    enum FUNC_TYPE { FUNC_START_GAME, FUNC_TITLE_MENU };

    // The boot's overlay lies over the scene while a login is under way.
    explicit BootLogin(const engine::Node& scene) : m_scene(scene) {}

    // "done" is called once there is a session. Without one the login repeats, or a popup stays. It
    // waits for the repair of the player's data when they are broken.
    void start(FUNC_TYPE purpose, std::function<void()> done, bool isDataBroken = false);
    // Begins anew after a step that has failed, or lets the player say what to do about it.
    void beginAgain(ASYNC_RESULT result);
    // This version may not play any more.
    void showUpgradePopup();

private:
    AttentionCommunicationLayer* overlay() const;
    void checkVersion();
    void logIn();
    void loginDone(ASYNC_RESULT result);
    void settleClock();
    void settleConsent();

    void showRecoverBrokenDatabasePopup();
    void showUnexpectedErrorPopup();
    // For the player who logs in next.
    void emptyDevice();

    const engine::Node& m_scene;
    FUNC_TYPE m_purpose = FUNC_START_GAME;
    std::function<void()> m_done;
    int64_t m_startMs = 0;
    std::string m_friendCode;
};
