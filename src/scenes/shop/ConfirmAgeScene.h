#pragma once

#include "data/user/UserIdentity.h"
#include "scenes/shop/ShopVisit.h"
#include "ui/scene/RZNormalScene.h"

class RZPopupEditBox;
class RZPopupWindow;

// The way into the shop. Players of the Japanese version say once when they were born; the young
// ones confirm each time that their parents agree.
class ConfirmAgeScene : public RZNormalScene {
public:
    ConfirmAgeScene() = default;
    // From a screen that waits below.
    explicit ConfirmAgeScene(const FastDelegate0& returned)
        : m_visit{.isAside = true, .returned = returned} {}
    // Straight to those goods.
    explicit ConfirmAgeScene(int goodsId) : m_visit{.goodsId = goodsId} {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void addLinks();
    void askStatus();
    void take(BirthdateStatus status);
    // On the screen itself, in place of the last window: all else there can still be tapped.
    void show(RZPopupWindow* window);
    void enterBirthdate();
    void readBirthdate();
    void confirm(const Birthdate& birthdate);
    void registerBirthdate(const Birthdate& birthdate);
    void askForConsent(BirthdateStatus status);
    void openShop(BirthdateStatus status);
    void leave();

    const ShopVisit m_visit;
    RZPopupWindow* m_window = nullptr;  // a child
    RZPopupEditBox* m_field = nullptr;  // on it
};
