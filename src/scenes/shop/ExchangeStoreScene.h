#pragma once

#include "framework/ui/list/WNListViewEventListener.h"
#include "resources/HeldResources.h"
#include "scenes/shop/PrizeDeal.h"
#include "scenes/shop/StoreLook.h"
#include "ui/scene/RZNormalScene.h"

class PrizeRow;

// An exchange store: all but that for the coins of gachas, which is a popup.
class ExchangeStoreScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    // "list" is the event whose prizes are shown first; 0 for what is sold always.
    explicit ExchangeStoreScene(const StoreLook& look, int64_t list = 0);

    void initAppearance() override;
    void callbackFromPopScene() override;
    void backButtonPressed() override;

    void itemTouchSelected(lussetApp::ui::WNListView* view,
                           lussetApp::ui::WNListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNListView* view,
                         lussetApp::ui::WNListViewEventArgs* args) override;

private:
    void addFrame();
    void addShopButton();
    bool showRaidItems();
    void fetchBalance();
    void open();
    void addTabs();
    void showTab();
    void choose(int64_t list);
    void pickList();

    void showBalance();
    void showPrizes();
    void addPrizes();
    void refresh();

    void leave();

    const StoreLook& m_look;
    int64_t m_list;
    std::vector<ExchangeStore::List> m_lists;
    int64_t m_shownAt = 0;
    bool m_isGreeted = false;
    PrizeDeal m_deal;
    HeldResources m_pictures;
    // Children.
    engine::Node* m_balance = nullptr;
    lussetApp::ui::WNListView* m_view = nullptr;
    engine::Node* m_scrollBar = nullptr;
    // What marks the chosen tab.
    std::vector<engine::Node*> m_itemsMarks;
    std::vector<engine::Node*> m_listsMarks;
};

// A store's screen as a type, for the buttons that lead there.
template <const StoreLook& LOOK>
class ExchangeStoreOf : public ExchangeStoreScene {
public:
    ExchangeStoreOf() : ExchangeStoreScene(LOOK) {}
};
