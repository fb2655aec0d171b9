/*
 * Declares a scene that shows a collection book in a virtual list. The scene is the list's
 * listener: the list asks it to fill a holder for an index and tells it which item was tapped.
 */
#pragma once

#include "data/character/CollectionBook.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// The pictures that characters uncover, and the way to the rewards for them.
class CollectionScene : public RZNormalScene, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    void initAppearance() override;
    void backButtonPressed() override;
    void update(float dt) override;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    void fetchMore();
    void showList();
    void addButtons();
    void showHelp();
    void showRewards();

    CollectionBook m_book;
    HeldResources m_pictures;
    // Children.
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    // Null at first, like the list.
    engine::Node* m_rewardSign = nullptr;
};
