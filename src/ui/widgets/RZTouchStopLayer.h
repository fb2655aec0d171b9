#pragma once

#include "engine/Layer.h"

// Keeps every touch from what has a larger priority number, or was there before with about the
// same: it lies under popups and overlays, so that the latest of them is touched, however much less
// the buttons of the others have. It ends what fingers were doing there.
class RZTouchStopLayer : public engine::Layer {
public:
    static RZTouchStopLayer* createTouchStopLayer(int priority = 0);
    // Dims the screen too.
    static RZTouchStopLayer* createBlackTouchStopLayer(int priority = 0);

    ~RZTouchStopLayer() override;
    bool init() override;

    // Whether one of them keeps all touches from the screen.
    static bool isOver(const engine::Node* screen);

    // Adds the dimming, or renews it.
    void addBlackLayer();
    void setLayerBgDisp(bool isVisible);

    // A hole, in world coordinates, through which touches get.
    void setTouchRect(const engine::Rect& rect) { m_touchRect = rect; }
    void removeTouchRect() { m_touchRect = {}; }

    bool ccTouchBegan(engine::Touch* touch) override;
    void onEnter() override;
    void onExit() override;
    void registerWithTouchDispatcher() override;

private:
    engine::Rect m_touchRect;
    // A child.
    engine::Node* m_background = nullptr;
};
