#pragma once

#include <functional>

#include "engine/Layer.h"

// An invisible layer that takes every touch, and calls for those that begin in its rectangle.
class RZTouchLayer : public engine::Layer {
public:
    static RZTouchLayer* create(const std::function<void()>& callback = {});

    bool init() override;

    // In world coordinates; nothing is called without one.
    void setTouchRect(const engine::Rect& rect) { m_touchRect = rect; }
    void removeTouchRect() { m_touchRect = {}; }

    bool ccTouchBegan(engine::Touch* touch) override;

private:
    engine::Rect m_touchRect;
    std::function<void()> m_callback;
};
