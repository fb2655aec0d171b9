#pragma once

#include <optional>
#include <string>

#include "ui/widgets/TapAction.h"

// A menu item with a picture. After a tap it rests for a while, so that a second one does nothing.
class RZMenuItemSprite : public engine::ImageMenuItem {
public:
    // Empty when the file gives no picture.
    static RZMenuItemSprite* createWithFileName(const std::string& fileName);
    // The one picture stands for all states unless others are given.
    static RZMenuItemSprite* create(engine::Node* normal, engine::Node* selected = nullptr,
                                    engine::Node* disabled = nullptr);

    virtual bool init(engine::Node* normal, engine::Node* selected, engine::Node* disabled);
    using Node::init;

    void setCallback(const TapAction& action);
    void setBeginTapTarget(const TapAction& action) { m_beginTap = action; }
    void setEndTapTarget(const TapAction& action) { m_endTap = action; }
    void setLongTapTarget(const TapAction& action) { m_longTap = action; }
    void setCheckCallback(const HitTest& function) { checkCallback = function; }

    // Whether taps are followed by a rest, and its seconds.
    void setTapGuardEnabled(bool isEnabled) { m_isTapGuardEnabled = isEnabled; }
    void setTapGuardTime(float seconds) { m_tapGuardTime = seconds; }
    bool isTappable() const { return !m_isHeldLong && !(m_isTapGuardEnabled && m_isTapGuarded); }
    // Begins the rest, as a tap does.
    void tapped();

    // Lets a quick tap act a moment later, and keeps the footer's buttons from acting on it too.
    void setDelayQuickTap(bool isDelayed) { m_delaysQuickTap = isDelayed; }

    // The item bounces when it is pressed.
    void enableTapAnimation();
    void tapAnimation();

    void selected() override;
    void unselected() override;
    void activate() override;
    void onExit() override;

protected:
    // Scales about the middle until the anchor is put back; the item stays where it is.
    void setAnchorPointToCenter();
    void setAnchorPointToOriginal();

private:
    void run(MenuItem*) { m_tap(this); }
    void heldLong(float);
    void endRest(float) { m_isTapGuarded = false; }
    void activateNow(float) { ImageMenuItem::activate(); }

    TapAction m_tap;
    TapAction m_beginTap;
    TapAction m_endTap;
    TapAction m_longTap;
    bool m_isTapGuardEnabled = true;
    bool m_isTapGuarded = false;
    bool m_isHeldLong = false;  // until it is touched again
    float m_tapGuardTime = 1;
    bool m_delaysQuickTap = false;
    int64_t m_pressTimeMs = 0;
    // Kept while the item scales about its middle.
    std::optional<engine::Point> m_originalAnchor;
};
