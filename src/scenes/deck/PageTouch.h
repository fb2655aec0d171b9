#pragma once

#include "scenes/deck/CrewPage.h"

namespace engine {
class Touch;
}

// A finger on a page. Pages may be built anew under it.
class PageTouch {
public:
    // Both may be null; then the touch does nothing.
    void begin(const CrewPage* page, const engine::Touch* touch);
    void letGo();
    void select();
    void hold();

private:
    CrewPage::Area m_area;
    bool m_isHeld = false;
};
