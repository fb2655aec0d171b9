/*
 * Holds what one opening of the shop needs: the visit and the age handed in, the stock it fetches
 * and the purchase under way. The first two never change; openAnew passes them to the next screen,
 * with the goods to open cleared.
 */
#pragma once

#include <memory>

#include "data/shop/ShopStock.h"
#include "framework/ui/list/WNListViewEventListener.h"
#include "net/payment/PaymentProcess.h"
#include "scenes/shop/ShopVisit.h"
#include "text/common.h"
#include "ui/scene/RZNormalScene.h"

// The shop for jewels and packs, which cost money. Opened anew after each purchase.
class ShopScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    ShopScene(const ShopVisit& visit, BirthdateStatus age) : m_visit(visit), m_age(age) {}
    ~ShopScene() override;

    void initAppearance() override;
    void backButtonPressed() override;

    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

private:
    // ---- what is sold ----
    void addLegalNotices();
    // Start of the loading chain, and also where it resumes after important news.
    void checkWebStore();
    void fetchStock();
    void askPrices();
    void showGoods();
    void showNextLevelBoard();
    void select(const ShopGoods& goods);

    // ---- a purchase ----
    void decide(const ShopGoods& goods);
    void warn(const ShopGoods& goods);
    void buy(const ShopGoods& goods);
    void finished(const ShopGoods& goods, dal::payment::PaymentResult result,
                  dal::payment::PaymentFailure reason);

    void tellAndOpenAnew(const std::string& title, const std::string& words,
                         const std::string& closeLabel = rzresource::common::OK_STR);
    void openAnew();
    void openNews();
    void leave();

    const ShopVisit m_visit;
    // Decides the spending limit that buy checks.
    const BirthdateStatus m_age;
    // Windows and purchases refer to its goods without copying them.
    ShopStock m_stock;
    // Set from buy until the answer arrives; the payment manager holds a bare pointer to it
    // meanwhile.
    std::unique_ptr<dal::payment::PaymentProcess> m_purchase;
    engine::Node* m_waiting = nullptr;  // a child, while the store is asked
};
