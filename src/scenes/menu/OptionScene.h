#pragma once

#include <optional>

#include "scenes/menu/MenuPageScene.h"

class RZPopupWindow;
class TwoButtonRow;

// Sounds, movies and notifications. Changes hold at once; the server, which keeps the choice of
// notifications, is told when the player leaves.
class OptionScene : public MenuPageScene {
protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void addRows(RZPopupWindow& popup);
    void fetchNotifications();
    void switchNotifications(bool isOn);
    void leave(std::function<void()> then);

    // Unknown until the server has told.
    std::optional<bool> m_known;
    bool m_isNotified = false;
    TwoButtonRow* m_notifications = nullptr;  // below the rows
};
