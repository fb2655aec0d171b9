#pragma once

#include "framework/ui/scroll/WNScrollView.h"
#include "ui/scroll/LTScrollEventListener.h"

// The scroll view of popups and of the game's own lists. It gives up at a second finger, and any
// touch on the screen stops its slide.
class LTScrollView : public lussetApp::ui::WNScrollView {
public:
    static LTScrollView* create(const engine::Size& viewSize, const engine::Size& contentSize = {});

    LTScrollView();

    // The finger has left the place where it landed.
    bool isDragged() const { return isTouched() && m_isDragged; }

    bool ccTouchBegan(engine::Touch* touch) override;
    // A move that a listener holds back is not told.
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;

private:
    bool m_isDragged = false;
    engine::Point m_touchStart;
};
