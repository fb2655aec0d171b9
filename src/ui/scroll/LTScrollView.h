#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/Layer.h"
#include "ui/scroll/LTScrollEventListener.h"

// Shows a part of a larger container, which follows the finger, slides on after a flick and springs
// back from beyond its ends. Fill the container and give it its size, then buildScrollView().
//
// The offset is that of the container: in a vertical view 0 shows its lower end and the maximum its
// upper one, in a horizontal view 0 shows the left end.
class LTScrollView : public engine::Layer {
public:
    enum DIRECTION { NONE = 0, VERTICAL = 1, HORIZONTAL = 2, BOTH = VERTICAL | HORIZONTAL };
    // What is seen first.
    enum START { TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT, UNCHANGED };

    static constexpr float DEFAULT_BOUNCE_ANIMATE_TIME = 0.3f;

    static LTScrollView* create(const engine::Size& viewSize, const engine::Size& contentSize = {});

    using Layer::init;
    virtual bool initWithSize(const engine::Size& viewSize, const engine::Size& contentSize);
    void buildScrollView();
    engine::Layer* getContainer() const { return m_container; }

    // ---- settings, made before the view is built ----
    DIRECTION getDirection() const { return m_direction; }
    void setDirection(DIRECTION direction) { m_direction = direction; }
    void setStart(START start) { m_start = start; }
    void setClipping(bool isClipped) { m_isClipped = isClipped; }
    void setBounceEnabled(bool isEnabled) { m_isBounceEnabled = isEnabled; }
    void setBounceTime(float seconds) { m_bounceTime = seconds; }

    // A listener that is gone is left out.
    template <class T>
    void registerEventHandler(T* listener) {
        addListener(listener, listener->weakHandle());
    }

    // ---- place ----
    void updateContainerPosition(const engine::Point& offset, bool isAnimated);
    engine::Point getOffset() const { return m_offset; }
    float getScrollOffsetX() const { return m_offset.x; }
    float getScrollOffsetY() const { return m_offset.y; }
    void setScrollOffsetX(float x);
    void setScrollOffsetY(float y);
    // As far as the container reaches beyond the view.
    engine::Point getMaxOffset() const;
    // Shares of the maximum; 1 when the content fits.
    float getScrollPerX() const;
    float getScrollPerY() const;
    void setScrollPerX(float share);
    void setScrollPerY(float share);

    // ---- state ----
    bool isTouched() const { return m_isTouched; }
    // The finger has left the place where it landed.
    bool isDragged() const { return m_isDragged; }
    // The container is on its way to where it was sent, and takes no other orders.
    bool isMoving() const { return m_isMoving; }
    bool isSliding() const { return m_slideVelocity != 0; }
    // At an end or beyond it.
    bool isOverScroll() const;
    void raiseForceCancelledEvent();

    void update(float dt) override;
    void onEnterTransitionDidFinish() override;
    void visit() override;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesMoved(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;
    void ccTouchesCancelled(const engine::TouchSet& touches) override;

private:
    struct Sample {
        engine::Point point;
        float seconds = 0;
    };
    struct Listener {
        LTScrollEventListener* listener;
        std::weak_ptr<const void> handle;
    };
    using Step = void (LTScrollView::*)(engine::Touch*);

    void addListener(LTScrollEventListener* listener, std::weak_ptr<const void> handle);
    void tell(const std::function<void(LTScrollEventListener&)>& event);

    void setOffset(const engine::Point& offset);
    void placeContainer();
    // To the offset, animated.
    void moveContainer();
    void sampleTouch(float dt);
    engine::Point releaseVelocity(const engine::Point& location) const;
    void slide(const engine::Point& velocity);
    void stopSliding();
    void bounce(bool isTold);
    void finishMove();
    void releaseTouch();
    void passOn(const engine::TouchSet& touches, Step step);

    DIRECTION m_direction = VERTICAL;
    START m_start = TOP_LEFT;
    bool m_isClipped = true;
    bool m_isBounceEnabled = true;
    float m_bounceTime = DEFAULT_BOUNCE_ANIMATE_TIME;

    // A child.
    engine::Layer* m_container = nullptr;
    // Of the container at offset 0.
    engine::Point m_basePosition;
    engine::Point m_offset;
    std::vector<Listener> m_listeners;

    bool m_isMoving = false;
    // Points per frame, along the direction.
    float m_slideVelocity = 0;

    static constexpr int kNoTouch = -1;
    bool m_isTouched = false;
    bool m_isDragged = false;
    int m_touchId = kNoTouch;
    engine::Point m_touchStart;
    engine::Point m_lastTouch;
    // The latest first.
    std::array<Sample, 10> m_samples;
};
