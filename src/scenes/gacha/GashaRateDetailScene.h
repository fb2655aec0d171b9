#pragma once

#include "data/gacha/GashaRates.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "scenes/gacha/GashaRateRows.h"
#include "ui/scene/RZNormalScene.h"

class RZMenuItemSprite;

// The chances of one draw. What comes besides has chances of its own, behind a second tab.
class GashaRateDetailScene : public RZNormalScene,
                             public lussetApp::ui::WNVirtualListViewEventListener {
public:
    explicit GashaRateDetailScene(const GashaRates::Entry& entry) : m_entry(entry) {}

    void initAppearance() override;
    void backButtonPressed() override;
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;

private:
    void addTabs();
    void show(size_t set);

    const GashaRates::Entry m_entry;
    std::vector<GashaRates> m_sets;
    std::vector<GashaRateRow> m_rows;  // of the set that is shown
    // Children.
    engine::Node* m_list = nullptr;
    std::vector<RZMenuItemSprite*> m_tabs;
};
