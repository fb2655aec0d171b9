#pragma once

#include <vector>

#include "engine/Layer.h"

namespace engine {

class ZoomScrollView;

class ZoomScrollViewDelegate {
public:
    virtual ~ZoomScrollViewDelegate() = default;

    virtual void scrollViewDidScroll(ZoomScrollView* view) {}
    virtual void scrollViewDidZoom(ZoomScrollView* view) {}
};

// A window onto a larger container that one finger moves and two fingers zoom.
class ZoomScrollView : public Layer {
public:
    enum class Direction { Horizontal, Vertical, Both };

    static ZoomScrollView* create(const Size& viewSize, Node* container = nullptr);

    bool init() override;
    virtual bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    const Size& getViewSize() const { return m_viewSize; }
    void setViewSize(const Size& size);
    Node* getContainer() const { return m_container; }
    void setContainer(Node* container);
    // The container takes the size; the view keeps its own.
    void setContentSize(const Size& size) override;

    Direction getDirection() const { return m_direction; }
    void setDirection(Direction direction) { m_direction = direction; }
    bool isBounceable() const { return m_isBounceable; }
    void setBounceable(bool isBounceable) { m_isBounceable = isBounceable; }
    bool isClippingToBounds() const { return m_isClippingToBounds; }
    void setClippingToBounds(bool isClipping) { m_isClippingToBounds = isClipping; }
    void setDelegate(ZoomScrollViewDelegate* delegate) { m_delegate = delegate; }
    ZoomScrollViewDelegate* getDelegate() const { return m_delegate; }

    // Where the container stands in the view.
    Point getContentOffset() const;
    void setContentOffset(const Point& offset, bool isAnimated = false);
    void setContentOffsetInDuration(const Point& offset, float duration);
    Point minContainerOffset() const;
    Point maxContainerOffset() const;

    float getZoomScale() const;
    void setZoomScale(float scale);
    void setMinScale(float scale) { m_minScale = scale; }
    void setMaxScale(float scale) { m_maxScale = scale; }

    bool isDragging() const { return m_isDragging; }
    bool isTouchMoved() const { return m_isTouchMoved; }

    void addChild(Node* child) override;
    void addChild(Node* child, int zOrder) override;
    void addChild(Node* child, int zOrder, int tag) override;
    void visit() override;
    bool ccTouchBegan(Touch* touch) override;
    void ccTouchMoved(Touch* touch) override;
    void ccTouchEnded(Touch* touch) override;
    void ccTouchCancelled(Touch* touch) override;

protected:
    // A step of the glide after a flick.
    void deaccelerateScrolling(float dt);
    void relocateContainer(bool isAnimated);
    void forgetTouches() override;

    bool m_isDragging = false;
    bool m_isTouchMoved = false;
    std::vector<Ref<Touch>> m_activeTouches;
    // Points the glide still moves by in its next frame.
    Point m_scrollDistance;
    float m_minScale = 1;
    float m_maxScale = 1;

    // How far the container may be pulled, bounces included.
    Point minInset() const;
    Point maxInset() const;

private:
    void reportScroll(float dt);
    void endAnimatedScroll();
    void drag();
    void pinch();
    void forgetTouch(Touch* touch);
    Rect getViewRect() const;

    ZoomScrollViewDelegate* m_delegate = nullptr;
    Node* m_container = nullptr;
    Size m_viewSize;
    Direction m_direction = Direction::Both;
    bool m_isBounceable = true;
    bool m_isClippingToBounds = true;
    // The last place of one finger, or the last distance of two.
    Point m_touchPoint;
    float m_touchLength = 0;
};

}  // namespace engine
