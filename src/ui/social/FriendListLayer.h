#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/social/FriendSort.h"
#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/social/FriendRow.h"

class RZCommonButton;
class RZPopupWindow;

// The list of other players on their screens, with the button that chooses its order. The order is
// remembered.
class FriendListLayer : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    struct Options {
        std::function<FriendRow*(const FriendData& player)> createRow;
        // Makes one more row below all players; "tapped" gets null for its player.
        std::function<FriendRow*()> createLastRow = {};
        std::function<void(FriendRow* row, const FriendData* player)> tapped;
        std::function<void(const FriendData& player)> profileTapped = {};
        std::function<void(const FriendData& player)> iconHeld = {};
        // Orders that only some lists have.
        std::vector<FRIEND_SORT_ORDER> moreOrders = {};
        // Opens in that one, whatever the player has chosen elsewhere.
        std::optional<FRIEND_SORT_ORDER> firstOrder = {};
    };

    static FriendListLayer* create(Options options);
    bool init(Options options);
    using Layer::init;

    // Their rows may come in from the right.
    void show(std::vector<FriendData> players, bool slidesIn = true);
    const std::vector<FriendData>& getPlayers() const { return m_players; }
    FRIEND_SORT_ORDER getSortOrder() const { return m_order; }

    void setSortButtonVisible(bool isVisible);
    bool isSortPopupShown() const { return m_popup; }
    void closeSortPopup();

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    std::vector<FRIEND_SORT_ORDER> getOrders() const;
    FRIEND_SORT_ORDER loadOrder() const;
    void addSortButton();
    void showOrder();
    void openSortPopup();
    void choose(FRIEND_SORT_ORDER order);
    void addList(bool slidesIn);
    const FriendData* playerAt(int index) const;
    FriendRow* findRow(int index) const;

    Options m_options;
    FRIEND_SORT_ORDER m_order = FRIEND_SORT_FAVORITE;
    std::vector<FriendData> m_players;
    int m_slidingRows = 0;  // that still come in from the right
    // Children.
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    engine::Node* m_listParts = nullptr;  // the list with its scroll bar
    RZCommonButton* m_sortButton = nullptr;
    engine::Node* m_popup = nullptr;
};
