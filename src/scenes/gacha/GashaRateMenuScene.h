#pragma once

#include "data/gacha/GashaRates.h"
#include "scenes/menu/MiscMenuBaseScene.h"

// Which draws have which chances: a button for each.
class GashaRateMenuScene : public MiscMenuBaseScene {
public:
    // For one gacha; 0 for all.
    explicit GashaRateMenuScene(int64_t gashaId) : m_gashaId(gashaId) {}

    void initAppearance() override;
    void backButtonPressed() override;
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

private:
    const int64_t m_gashaId;
    std::vector<GashaRates::Entry> m_entries;
};
