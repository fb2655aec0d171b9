#pragma once

namespace engine {
class Touch;
}

namespace lussetApp::ui {

class WNScrollView;

// Follows what happens to a scroll view.
class WNScrollEventListener {
public:
    virtual ~WNScrollEventListener() = default;

    // False holds the content for this move of the finger.
    virtual bool scrollViewTouchWillMove(engine::Touch* touch) { return true; }
    // The content was placed, or is under way by itself.
    virtual void scrollViewDidScroll(WNScrollView* view) {}

    virtual void scrollViewTouchBegan(engine::Touch* touch) {}
    virtual void scrollViewTouchMoved(engine::Touch* touch) {}
    virtual void scrollViewTouchCancelled(engine::Touch* touch) {}
    virtual void scrollViewTouchEnded(engine::Touch* touch) {}
    // The view gave the finger up by itself.
    virtual void scrollViewTouchForceCancelled() {}

    // The content moves by itself: it slides on, springs back, or goes where it was sent.
    virtual void scrollViewSlideBegan(WNScrollView* view) {}
    virtual void scrollViewSlideEnded(WNScrollView* view) {}
    // False leaves the content below its lower end.
    virtual bool scrollViewBounceUnderMinBegan(WNScrollView* view) { return true; }
};

}  // namespace lussetApp::ui
