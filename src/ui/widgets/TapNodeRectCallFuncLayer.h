#pragma once

#include <functional>

#include "engine/Layer.h"
#include "framework/core/WeakPointer.h"

// Makes a node tappable that is none of a menu's items. Taps on other places pass.
class TapNodeRectCallFuncLayer : public engine::Layer {
public:
    // The size is that of the tap area, which lies about the node as the node's own would. With an
    // interval, a finger that stays calls again and again.
    static TapNodeRectCallFuncLayer* create(engine::Node* watched, const engine::Size& size,
                                            int touchPriority, std::function<void()> tapped,
                                            float repeatInterval = 0);

    bool init(engine::Node* watched, const engine::Size& size, std::function<void()> tapped,
              float repeatInterval);
    using Layer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override { m_isPressed = false; }

protected:
    void forgetTouches() override { m_isPressed = false; }

private:
    bool isInside(const engine::Touch* touch) const;
    void repeat(float);
    void call() const;

    // Often the layer's own parent.
    WeakPointer<engine::Node> m_watched;
    engine::Size m_size;
    std::function<void()> m_tapped;
    bool m_isPressed = false;
    int m_ticks = 0;  // since the finger came
};
