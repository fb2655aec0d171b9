#pragma once

#include "engine/Layer.h"

// Keeps every touch from what has a larger priority number: it lies under popups and overlays. A
// popup over one of priority P gives its menus P - 1 to P - 5.
class RZTouchStopLayer : public engine::Layer {
public:
    static RZTouchStopLayer* createTouchStopLayer(int priority = 0);
    // Dims the screen too.
    static RZTouchStopLayer* createBlackTouchStopLayer(int priority = 0);

    bool init() override;

    // Adds the dimming, or renews it.
    void addBlackLayer();
    void setLayerBgDisp(bool isVisible);

    // A hole, in world coordinates, through which touches get.
    void setTouchRect(const engine::Rect& rect) { m_touchRect = rect; }
    void removeTouchRect() { m_touchRect = {}; }

    bool ccTouchBegan(engine::Touch* touch) override;

private:
    engine::Rect m_touchRect;
    // A child.
    engine::Node* m_background = nullptr;
};
