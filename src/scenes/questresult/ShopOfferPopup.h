#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

struct ShopOffer;

// Shows an offer with all that it contains, over the screen.
class ShopOfferPopup : public RZTouchStopLayer {
public:
    struct Actions {
        std::function<void()> goToShop;
        std::function<void()> close;
    };
    static ShopOfferPopup* create(const ShopOffer& offer, int priority, Actions actions);
    bool init(const ShopOffer& offer, int priority, Actions actions);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void addContents(engine::Node* window, const ShopOffer& offer, int priority);
    void leave(const std::function<void()>& action);

    Actions m_actions;
    bool m_isLeft = false;
};
