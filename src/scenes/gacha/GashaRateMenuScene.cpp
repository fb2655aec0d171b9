/*
 * Lists the draws of a gasha whose chances can be looked up, and opens the detail page for the one
 * tapped. Each button carries its index in m_entries as its tag, which is how itemTouchSelected
 * finds the entry again, so the entries must keep their order while the list is shown.
 */
#include "scenes/gacha/GashaRateMenuScene.h"

#include "data/user/Login.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/gacha/BarLook.h"
#include "scenes/gacha/GashaRateDetailScene.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

void GashaRateMenuScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_GASHA_MEDAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    getCommonMenu()->setDayChangeChecked(true);
    setSceneLongTitleWithBackButton(rzresource::bar::GASHA_RATE_MENU_TITLE);
    startFade();
    m_isBackKeyEnabled = true;
    m_entries = GashaRates::getEntries(m_gashaId, Login::getServerTime());
    // Without entries no list is built, and closing the notice goes back as the back button does.
    if (m_entries.empty()) {
        popups().showNotice(rzresource::bar::NOT_FOUND_GASHA_POPUP,
                            [this] { backButtonPressed(); });
        return;
    }
    constexpr float kHeight = 325;
    std::vector<MiscButton> buttons;
    for (const GashaRates::Entry& entry : m_entries) {
        // The size before the push is the index of the new button: 0 for the first, 1 for the
        // second.
        buttons.push_back({entry.title + "\n" + entry.gasha.subName.value(),
                           static_cast<int>(buttons.size()), FontCodes::FONT_PATTERN_12});
    }
    auto* const list = addScrollView(buttons, kHeight);
    for (size_t i = 0; i < m_entries.size(); ++i) {
        if (m_entries[i].isNext) {
            engine::Node* const button = list->getItem(static_cast<unsigned>(i))->getNode();
            engine::Sprite* badge = UtilityForLayout::safeCreateForCCSprite("gasha_rate_pop.png");
            constexpr float kRight = 3;
            constexpr float kHeight = 47;
            // Anchored at its right middle, 3 in from the button's right edge: on a button 300
            // wide it ends at 297. As a child of the button it scrolls along.
            UtilityForKorvel::addChildAt(
                button, badge, {button->getContentSize().width - kRight, kHeight}, {1, 0.5f});
        }
    }
}

void GashaRateMenuScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                           lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    const int tag = args->item->getNode()->getTag();
    // A negative tag names no entry, and the cast would turn it into a huge index.
    if (tag >= 0) {
        replaceScene(new GashaRateDetailScene(m_entries[static_cast<size_t>(tag)]));
    }
}

void GashaRateMenuScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(BarLook::gachas().createBar());
}
