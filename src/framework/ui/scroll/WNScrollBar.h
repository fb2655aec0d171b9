#pragma once

#include <optional>

#include "engine/Layer.h"
#include "framework/core/WeakPointer.h"
#include "framework/ui/scroll/WNScrollEventListener.h"

namespace lussetApp::ui {

// Moves along a scroll view as that scrolls, and draws nothing itself: its child is the knob.
class WNScrollBar : public engine::Layer, public WNScrollEventListener {
public:
    // Null without a knob. The bar stands at the view's right edge, or at the lower one.
    static WNScrollBar* create(WNScrollView* view, engine::Node* knob);

    bool init(WNScrollView* view, engine::Node* knob);
    using Layer::init;

    // What the knob leaves free at the ends, and how far it travels unless that is the view's side.
    void setTopMargin(float margin);
    void setBottomMargin(float margin);
    void setScrollValue(float length);
    void setMinPosition(float position);

    // The knob is seen from a touch on until nothing has moved for the delay.
    void enableAutoFadeOut(float duration, float delay = 0);
    void disableAutoFadeOut();

    // Lets the knob be dragged; it takes touches so many times as wide as it is.
    void enableBarTouch(float areaScale);
    void disableBarTouch();

    void onEnter() override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesMoved(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;
    void ccTouchesCancelled(const engine::TouchSet& touches) override;

    bool scrollViewTouchWillMove(engine::Touch* touch) override;
    void scrollViewDidScroll(WNScrollView* view) override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchForceCancelled() override;
    void scrollViewSlideEnded(WNScrollView* view) override;

protected:
    void forgetTouches() override;

    // Share of the travel that the knob uses; for tracks that are scaled.
    float m_lengthRatio = 1;

private:
    void place();
    // Where the knob stands at the view's lower or left end, and how far it goes from there.
    float start() const { return m_minPosition + m_bottomMargin; }
    float travel(const WNScrollView& view) const;
    engine::Rect touchArea(const WNScrollView& view) const;

    void showKnob();
    void fadeOutLater();
    void fadeOut(float dt);

    WeakPointer<WNScrollView> m_view;
    // A child.
    engine::Node* m_knob = nullptr;

    float m_topMargin = 0;
    float m_bottomMargin = 0;
    float m_minPosition = 0;
    std::optional<float> m_scrollValue;

    bool m_isFading = false;
    float m_fadeDuration = 0;
    float m_fadeDelay = 0;

    static constexpr int kNoTouch = -1;
    // 0 while it can't be dragged.
    float m_touchAreaScale = 0;
    int m_touchId = kNoTouch;
};

}  // namespace lussetApp::ui
