#pragma once

#include "data/gacha/Drawn.h"
#include "framework/core/AsyncResult.h"
#include "framework/ui/list/WNListView.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

class RZCommonButton;
class RZLabelAtlas;
class StockRow;

// What the player drew at the festival. He looks at it, chooses the five draws that he keeps, or
// takes the characters.
class FestivalStocksScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    explicit FestivalStocksScene(StockUse use) : m_use(use) {}

    void initAppearance() override;
    void backButtonPressed() override;
    void keyBackClickedForScene() override;

    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNListView* list,
                         lussetApp::ui::WNListViewEventArgs* args) override;

private:
    void load();
    void show();
    void addHeader();
    void addList();
    void addButton();
    void updateFigures();
    bool canSubmit() const;
    size_t countChosen() const;
    // The draws that are chosen, or the others. They are sent from the last one on.
    std::vector<uint64_t> getIds(bool areChosen) const;

    void submit();
    bool isFestivalOver();
    void askWhetherToDiscard();
    void discard(std::vector<uint64_t> ids);
    void receive(std::vector<uint64_t> ids, const std::shared_ptr<Drawn>& received, int count);
    void showReceived(const Drawn& received, int count, std::function<void()> closed);

    void goOn();
    void leaveForCoop();

    const StockUse m_use;
    bool m_isSubmitting = false;
    engine::Node* m_content = nullptr;
    // Parts of the content.
    std::vector<StockRow*> m_rows;
    RZLabelAtlas* m_count = nullptr;
    RZLabelAtlas* m_points = nullptr;
    RZCommonButton* m_button = nullptr;
};
