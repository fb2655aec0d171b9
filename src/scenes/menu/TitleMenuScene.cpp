/*
 * Lists the ways to help that are open from the title screen and leads to the one tapped. Each
 * button carries an Entry value, which comes back as the item's tag and picks the branch in
 * itemTouchSelected().
 */
#include "scenes/menu/TitleMenuScene.h"

#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/menu/AccountMenuScene.h"
#include "scenes/menu/DataRepairmentScene.h"
#include "scenes/menu/SupportScene.h"
#include "sound/SoundManager.h"
#include "text/title_menu.h"
#include "ui/scene/BootEntry.h"

namespace {

constexpr float kTitleMenuHeight = 385;

// The values go on from the one given: RESTORATION is 4 and MIGRATION 5.
enum Entry { REPAIRMENT = 3, RESTORATION, MIGRATION, SUPPORT = 7 };

}  // namespace

void TitleMenuScene::initAppearance() {
    using namespace rzresource::title_menu;
    setDimBackground();
    setSceneLongTitleWithBackButton(TITLE, true);
    // The order here is the order of the list and is independent of the enum's values. SUPPORT
    // exists both as a text and as an entry, so each use is qualified.
    addScrollView({{DATA_MIGRATION, MIGRATION},
                   {rzresource::title_menu::SUPPORT, Entry::SUPPORT},
                   {DATA_REPAIRMENT, REPAIRMENT},
                   {USER_DATA_RESTRATION, RESTORATION}},
                  kTitleMenuHeight);
    startFade();
}

void TitleMenuScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                       lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    switch (args->item->getNode()->getTag()) {
    case MIGRATION:
        replaceScene(new AccountMenuScene(AccountPage::Services, MenuRoad::Title));
        break;
    case SUPPORT: replaceScene(new SupportScene(MenuRoad::Title)); break;
    case REPAIRMENT: replaceScene(new DataRepairmentScene); break;
    case RESTORATION:
        // Restoration opens an address outside the game and leaves this scene in place, unlike the
        // other entries.
        execUrlScheme(
            (KorvelCommon::m_data_restoration_url_host + KorvelCommon::m_data_restoration_url_api)
                .c_str());
        break;
    default: break;
    }
}

void TitleMenuScene::backButtonPressed() {
    SoundManager::playTapSE();
    endFade([this] { topScene(BootEntry::create(BootEntry::LAUNCH_TITLE_SHOWN)); });
}
