#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

// Tells that what was bought in the web store has arrived.
class WebStorePurchasedPopupLayer : public RZTouchStopLayer {
public:
    static WebStorePurchasedPopupLayer* create(std::function<void()> closed, int priority,
                                               bool isBlack);
    bool init(std::function<void()> closed, int priority, bool isBlack);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void close();

    std::function<void()> m_closed;
    bool m_isEnabled = true;
    engine::Node* m_popup = nullptr;  // a child
};
