/*
 * A popup that shows one offer and reports the player's choice through callbacks instead of
 * changing the scene itself.
 */
#pragma once

#include <functional>

#include "framework/ui/list/WNListViewEventListener.h"
#include "scenes/questresult/ShopOffer.h"
#include "ui/widgets/RZTouchStopLayer.h"

// Shows an offer with all that it contains, over the screen.
class ShopOfferPopup : public RZTouchStopLayer, public lussetApp::ui::WNListViewEventListener {
public:
    // The first two run after the popup has been removed, the last while it stays open. They are
    // called without a check, so none may be empty.
    struct Actions {
        std::function<void()> goToShop;
        std::function<void()> close;
        // A finger rests on a character.
        std::function<void(const ShopGift& gift)> look;
    };
    static ShopOfferPopup* create(const ShopOffer& offer, int priority, Actions actions);
    bool init(const ShopOffer& offer, int priority, Actions actions);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;
    void itemLongTouched(lussetApp::ui::WNListView* list,
                         lussetApp::ui::WNListViewEventArgs* args) override;

private:
    void addContents(engine::Node* window, int priority);
    void leave(const std::function<void()>& action);

    Actions m_actions;
    ShopOffer m_offer;
    // The gifts belong to m_offer, which must not be reassigned once this is filled.
    std::vector<std::pair<engine::Node*, const ShopGift*>>
        m_characters;  // their icons are children
    bool m_isLeft = false;
};
