#pragma once

#include <functional>

#include "ui/frame/FooterOverlay.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/TouchPriority.h"

namespace rzlayout {
class Layout;
}
class RZMenu;

// A menu of the footer that is a panel of buttons to other screens.
class FooterPanel : public FooterOverlay {
public:
    // Stays open until the button that was pressed has acted.
    bool canClose() const override { return !isOperating(); }
    bool isOperating() const override { return m_isPressed; }

protected:
    static constexpr int BUTTON_PRIORITY = TouchPriority::FOOTER - 1;

    // Swells and then acts, while the panel stands; the others are deaf meanwhile.
    void press(engine::Node& button, std::function<void()> action, float swollen = 1.1f);
    RZMenu* addButton(const rzlayout::Layout& layout, std::function<void()> action);
    RZMenu* addWay(const rzlayout::Layout& layout, WayOut way);
    RZMenu* addCloseButton(const rzlayout::Layout& layout);
    // Whether the screen below is the one that the way leads to.
    bool isAt(WayOut way) const;
    void leave(WayOut way, const MapGoal& goal = {});
    // Only closes the panel where the player is there already.
    void goTo(WayOut way);
    // The number at a button's corner; none for 0.
    void addBadge(int count, const rzlayout::Layout& layout);

private:
    bool m_isPressed = false;
};
