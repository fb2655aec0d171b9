#pragma once

#include <vector>

#include "data/account/PurchaseHistory.h"
#include "scenes/menu/MenuPageScene.h"

// What the player has bought this month, and how many jewels he has.
class PaymentHistoryScene : public MenuPageScene {
protected:
    void initAppearance() override;

private:
    void showPurchases(const std::vector<PurchaseHistory::Purchase>& purchases);
    void askForJewels();
    void showJewels(const PurchaseHistory::Jewels& jewels);
};
