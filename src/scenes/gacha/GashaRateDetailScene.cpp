/*
 * Shows the chances of one draw as a scrolling list, once the server has sent them. The answer
 * fills m_sets; show turns one set into m_rows, and the list then asks for these rows by index
 * through reuquestedShowItem. So m_rows must always match the list on display. Failure and the
 * back button both lead to the menu of the same gasha.
 */
#include "scenes/gacha/GashaRateDetailScene.h"

#include "scenes/gacha/GashaRateMenuScene.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using lussetApp::ui::WNVirtualListView;

void GashaRateDetailScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_GASHA_MEDAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    getCommonMenu()->setDayChangeChecked(true);
    setSceneLongTitleWithBackButton(rzresource::bar::GASHA_RATE_DETAIL_TITLE);
    const auto request = [entry = m_entry](RZHttpAgent& agent, const GashaRates::Done& done) {
        GashaRates::request(entry.gasha, entry.draw, agent, done);
    };
    // The back key works only from here on, whatever the result. A success without any sets leaves
    // the page empty but open.
    askServer(this, request, [this](ASYNC_RESULT result, std::vector<GashaRates> sets) {
        m_isBackKeyEnabled = true;
        m_sets = std::move(sets);
        if (result != ASYNC_RESULT_SUCCESS) {
            replaceScene(new GashaRateMenuScene(m_entry.gasha.uniqueId));
        } else if (!m_sets.empty()) {
            // The tabs must exist before show runs, as it disables the tab of the set on display.
            // The other way round, the first tab would not be marked at the start.
            addTabs();
            show(0);
        }
    });
}

// A tab's index is also the index of its set, so both tabs need a set behind them. With fewer than
// two sets no tabs are made and m_tabs stays empty.
void GashaRateDetailScene::addTabs() {
    if (m_sets.size() < 2) {
        return;
    }
    struct Tab {
        const char* off;
        const char* on;
        float x;
    };
    constexpr float kTabs = 375;
    static constexpr Tab tabs[] = {{"gasha_rate_tab_10_off.png", "gasha_rate_tab_10_on.png", 100},
                                   {"gasha_rate_tab_11_off.png", "gasha_rate_tab_11_on.png", 220}};
    for (size_t i = 0; i < std::size(tabs); ++i) {
        // The third picture is the one for a disabled item. The tab of the shown set is disabled,
        // so it looks selected and cannot be tapped again.
        auto* item =
            RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(tabs[i].off), nullptr,
                                     UtilityForLayout::safeCreateForCCSprite(tabs[i].on));
        item->setPosition({tabs[i].x, kTabs});
        item->setCallback([this, i] {
            SoundManager::playTapSE();
            show(i);
        });
        m_tabs.push_back(item);
        getBaseLayer()->addChild(
            UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 1), 1);
    }
}

// Takes the old list away before replacing m_rows, which that list reads by index. The index must
// be within m_sets.
void GashaRateDetailScene::show(size_t set) {
    if (m_list) {
        m_list->removeFromParent();
    }
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        m_tabs[i]->setEnabled(i != set);
    }
    m_rows = GashaRateRow::createAll(m_sets[set]);
    // Leaves room for the tabs at 375: from 55 up, a list of 300 ends at 355, while without tabs
    // it may reach 380.
    const float height = m_sets.size() > 1 ? 300 : 325;
    constexpr float kBottom = 55;
    constexpr unsigned kHolders = 30;
    lussetApp::ui::WNVirtualListViewLayoutParam param;
    param.direction = lussetApp::ui::WNScrollView::VERTICAL;
    param.itemCount = static_cast<unsigned>(m_rows.size());
    for (const GashaRateRow& row : m_rows) {
        param.itemSizes.push_back({GashaRateRow::WIDTH, row.height});
    }
    WNVirtualListView* list =
        WNVirtualListView::create({GashaRateRow::WIDTH, height}, kHolders, param, this);
    list->setPosition({5, kBottom});
    list->setTouchPriority(TouchPriority::LIST);
    // One node holds both the list and its scroll bar, so the next call removes the two together.
    m_list = Node::create();
    m_list->addChild(list);
    getBaseLayer()->addChild(m_list);
    list->start();
    UtilityForList::addVerticalScrollBar(m_list, list);
    UIAnimation::fadeInAll(m_list);
}

void GashaRateDetailScene::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    // A holder may still carry the row it showed before, so it is emptied first.
    holder->removeAllChildren();
    holder->addChild(m_rows[index].build());
}

void GashaRateDetailScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(new GashaRateMenuScene(m_entry.gasha.uniqueId));
}
