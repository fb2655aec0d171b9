#pragma once

#include <array>

#include "engine/Layer.h"
#include "framework/core/ListenerList.h"
#include "framework/ui/scroll/WNScrollEventListener.h"

namespace lussetApp::ui {

// Shows a part of a larger container, which follows the finger, slides on after a flick and springs
// back from beyond its ends. Fill the container and give it its size, then buildScrollView().
//
// The offset is that of the container: in a vertical view 0 shows its lower end and the maximum its
// upper one, in a horizontal view 0 shows the left end.
class WNScrollView : public engine::Layer {
public:
    enum DIRECTION { NONE = 0, VERTICAL = 1, HORIZONTAL = 2, BOTH = VERTICAL | HORIZONTAL };
    // What is seen first.
    enum START { TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT, UNCHANGED };

    static constexpr float DEFAULT_BOUNCE_ANIMATE_TIME = 0.3f;

    static WNScrollView* create(const engine::Size& viewSize, const engine::Size& contentSize = {});

    using Layer::init;
    virtual bool initWithSize(const engine::Size& viewSize, const engine::Size& contentSize);
    void buildScrollView();
    engine::Layer* getContainer() const { return m_container; }

    // ---- settings, made before the view is built ----
    DIRECTION getDirection() const { return m_direction; }
    void setDirection(DIRECTION direction) { m_direction = direction; }
    void setStart(START start) { m_start = start; }
    bool isClipped() const { return m_isClipped; }
    void setClipping(bool isClipped) { m_isClipped = isClipped; }
    // Without it the content has no ends.
    bool isBounceEnabled() const { return m_isBounceEnabled; }
    void setBounceEnabled(bool isEnabled) { m_isBounceEnabled = isEnabled; }
    void setBounceTime(float seconds) { m_bounceTime = seconds; }
    void setOverScrollAllowed(bool isAllowed) { m_isOverScrollAllowed = isAllowed; }
    // Share of a flick's speed with which the content starts to slide.
    void setSlideShare(float share) { m_slideShare = share; }

    void registerEventHandler(const WeakPointer<WNScrollEventListener>& listener) {
        m_listeners.add(listener);
    }

    // ---- place ----
    // An animated order replaces the one before. Until its end others are refused.
    bool updateContainerPosition(const engine::Point& offset, bool isAnimated);
    engine::Point getOffset() const { return m_offset; }
    float getScrollOffsetX() const { return m_offset.x; }
    float getScrollOffsetY() const { return m_offset.y; }
    void setScrollOffsetX(float x);
    void setScrollOffsetY(float y);
    // How far the container reaches beyond the view.
    engine::Point getMaxOffset() const;
    // Shares of the maximum; 1 when the content fits.
    float getScrollPerX() const;
    float getScrollPerY() const;
    void setScrollPerX(float share);
    void setScrollPerY(float share);

    // ---- state ----
    bool isTouched() const { return m_isTouched; }
    // The container is on its way to where it was sent.
    bool isMoving() const { return m_motion == Motion::Sent; }
    // The content runs on after a flick.
    bool isSliding() const { return m_motion == Motion::Sliding; }
    // It springs back from beyond an end.
    bool isBouncing() const { return m_motion == Motion::Bouncing; }
    // Any of these, or a finger is on it.
    bool isOperating() const { return m_isTouched || m_motion != Motion::None; }
    // At an end or beyond it.
    bool isOverScroll() const;
    void raiseForceCancelledEvent();

    void update(float dt) override;
    void onEnterTransitionDidFinish() override;
    void cleanup() override;
    void visit() override;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesMoved(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;
    void ccTouchesCancelled(const engine::TouchSet& touches) override;

protected:
    void stopMotion();
    // False when a listener holds the content.
    bool follow(engine::Touch* touch);
    void tellMoved(engine::Touch* touch);
    bool isTracking() const { return m_touchId != kNoTouch; }
    void forgetTouches() override;

    float m_bounceRate = 1.5f;
    // How long before the release the last sample counts.
    float m_releaseInterval = 1.0f / 30;

private:
    enum class Motion { None, Sliding, Bouncing, Sent };
    struct Sample {
        engine::Point point;
        float seconds = 0;
    };
    using Step = void (WNScrollView::*)(engine::Touch*);

    // 0 in a view with two directions or none.
    float alongDirection(const engine::Point& point) const;
    void setOffset(const engine::Point& offset);
    void placeContainer();
    // Tells the beginning, unless the content moves already.
    void beginMotion(Motion motion);
    void moveContainer(Motion motion);
    void finishMove();
    // False when the content stays where it is.
    bool bounce();
    void slide(const engine::Point& velocity);
    void sampleTouch(float dt);
    // Points per sample interval; the offset moves against the finger.
    engine::Point releaseVelocity(const engine::Point& location) const;
    void passOn(const engine::TouchSet& touches, Step step);

    DIRECTION m_direction = VERTICAL;
    START m_start = TOP_LEFT;
    bool m_isClipped = true;
    bool m_isBounceEnabled = true;
    bool m_isOverScrollAllowed = true;
    float m_bounceTime = DEFAULT_BOUNCE_ANIMATE_TIME;
    float m_slideShare = 0.6f;

    // A child.
    engine::Layer* m_container = nullptr;
    // Where the container stands at offset 0.
    engine::Point m_basePosition;
    engine::Point m_offset;
    ListenerList<WNScrollEventListener> m_listeners;

    Motion m_motion = Motion::None;
    // Points per frame, along the direction.
    float m_slideVelocity = 0;

    static constexpr int kNoTouch = -1;
    bool m_isTouched = false;
    int m_touchId = kNoTouch;
    engine::Point m_lastTouch;
    // The latest first.
    std::array<Sample, 10> m_samples;
};

}  // namespace lussetApp::ui
