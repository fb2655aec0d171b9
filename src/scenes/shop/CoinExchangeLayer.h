#pragma once

#include <functional>

#include "resources/HeldResources.h"
#include "scenes/shop/PrizeDeal.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace lussetApp::ui {
class WNListView;
}

// The exchange for the coins that gachas give, over their screen. Tiles under headings; one prize
// at a time is bought.
class CoinExchangeLayer : public RZTouchStopLayer {
public:
    // "closed" follows when the player leaves it; "comeBack" makes the screen below anew.
    static void open(RZNormalScene& screen, std::function<RZSceneBase*()> comeBack,
                     std::function<void()> closed);
    bool init(RZNormalScene& screen, std::function<RZSceneBase*()> comeBack,
              std::function<void()> closed);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void fetchAnew();
    void load();
    void show();
    void addPrizes();
    engine::Node* createTile(const MstPrizeExchangeModel::Offer& offer);
    void showHelp();
    void close();

    RZNormalScene* m_screen = nullptr;
    std::function<void()> m_closed;
    std::optional<PrizeDeal> m_deal;
    HeldResources m_pictures;
    ExchangeStore::Offers m_offers;
    // Children.
    engine::Node* m_dialogue = nullptr;
    lussetApp::ui::WNListView* m_list = nullptr;
};
