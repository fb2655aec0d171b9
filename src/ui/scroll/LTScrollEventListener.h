#pragma once

namespace engine {
class Touch;
}
class LTScrollView;

// Follows what happens to a scroll view.
class LTScrollEventListener {
public:
    virtual ~LTScrollEventListener() = default;

    // False holds the content for this move of the finger.
    virtual bool scrollViewTouchWillMove(engine::Touch* touch) { return true; }
    // The content was put somewhere without animation.
    virtual void scrollViewDidScroll(const LTScrollView* view) {}

    virtual void scrollViewTouchBegan(engine::Touch* touch) {}
    virtual void scrollViewTouchMoved(engine::Touch* touch) {}
    virtual void scrollViewTouchCancelled(engine::Touch* touch) {}
    virtual void scrollViewTouchEnded(engine::Touch* touch) {}
    // The view gave the finger up by itself.
    virtual void scrollViewTouchForceCancelled() {}

    // The content moves by itself: it slides on, springs back, or goes where it was sent.
    virtual void scrollViewSlideBegan(const LTScrollView* view) {}
    virtual void scrollViewSlideEnded(const LTScrollView* view) {}
};
