#pragma once

#include "ui/widgets/TapAction.h"

// An invisible tap area that also tells when the finger comes and goes, and when it stays.
class RZMenuItem : public engine::MenuItem {
public:
    static RZMenuItem* create(const TapAction& action = {});

    void setCallback(const TapAction& action);
    void setBeganTapTarget(const TapAction& action) { m_beganTap = action; }
    // Not called after a long tap.
    void setEndTapTarget(const TapAction& action) { m_endTap = action; }
    void setLongTapTarget(const TapAction& action) { m_longTap = action; }

    void selected() override;
    void unselected() override;
    void activate() override;

private:
    void run(MenuItem*) { m_tap(this); }
    void heldLong(float);

    TapAction m_tap;
    TapAction m_beganTap;
    TapAction m_endTap;
    TapAction m_longTap;
    bool m_isTapHandled = false;
};
