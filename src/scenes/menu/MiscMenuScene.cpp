/*
 * Builds a scrolling list of buttons from one static table and runs the table row that belongs to
 * the tapped button. Each button is tagged with its row's index in the table, so leaving rows out
 * of the list doesn't disturb the lookup. A tap raises a flag, plays the sound and puts the row's
 * action off for a moment; taps that come in between are dropped. Some actions leave this scene
 * for good, others push a scene above it or open an address, so the menu must be ready for use
 * again afterwards.
 */
#include "scenes/menu/MiscMenuScene.h"

#include "db/models/RZAppConfig.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "framework/ui/list/WNListView.h"
#include "net/Faq.h"
#include "net/payment/PaymentProcessManager.h"
#include "scenes/menu/AccountDeleteScene.h"
#include "scenes/menu/AccountMenuScene.h"
#include "scenes/menu/ChangeUserNameScene.h"
#include "scenes/menu/DocumentMenuScene.h"
#include "scenes/menu/DownloadSettingScene.h"
#include "scenes/menu/HelpScenes.h"
#include "scenes/menu/OptionScene.h"
#include "scenes/menu/PaymentHistoryScene.h"
#include "scenes/menu/SerialCodeScene.h"
#include "scenes/menu/SettingAchievementScene.h"
#include "scenes/menu/SupportScene.h"
#include "scenes/menu/UserProfileScene.h"
#include "sound/SoundManager.h"
#include "text/faq_scene.h"
#include "text/misc_menu.h"
#include "text/serial_code_scene.h"
#include "ui/animation/After.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForList.h"

namespace {

constexpr float kListHeight = 310;
constexpr int kSlidingRows = 30;
// How long a tapped entry is shown as pressed.
constexpr float kShowTap = 0.2f;

// Compared with the input mode in the app's configuration. With a value other than these two,
// neither row for serial codes is shown.
enum CodeInput { CODE_IN_GAME = 1, CODE_IN_BROWSER = 2 };

// Fits the type of Entry::choose, so a screen that needs no constructor arguments can stand in the
// table without a lambda. The others need one.
template <class Screen>
void open(MiscMenuScene& menu) {
    menu.replaceScene(new Screen);
}

void browse(const std::string& address) {
    execUrlScheme(address.c_str());
}

}  // namespace

// One row of the menu. The label is a reference, so its string has to live as long as the table.
// The actions are plain function pointers: a lambda in the table can capture nothing and gets the
// menu as its argument.
struct MiscMenuScene::Entry {
    const rzresource::StringResource& label;
    void (*choose)(MiscMenuScene& menu);
    // Null means that the row is shown unconditionally. Otherwise it is asked whenever
    // initAppearance() builds the list, not again at the tap.
    bool (*isOffered)() = nullptr;
};

// The rows appear in this order, and a new one needs no change elsewhere. The two with the title
// of the serial code scene have conditions that exclude each other, so the player sees one of them
// at most.
const MiscMenuScene::Entry MiscMenuScene::kEntries[] = {
    {rzresource::misc_menu::PROFILE, open<UserProfileScene>},
    {rzresource::misc_menu::CHANGE_NAME, open<ChangeUserNameScene>},
    {rzresource::misc_menu::CHANGE_ACHIEVEMENT, open<SettingAchievementScene>},
    {rzresource::misc_menu::HELP, open<HelpIndexListScene>},
    {rzresource::misc_menu::OPTION_MENU, open<OptionScene>},
    {rzresource::misc_menu::DOWNLOAD_SETTING, open<DownloadSettingScene>},
    {rzresource::misc_menu::LOGBOOK,
     [](MiscMenuScene& menu) { menu.replaceScene(ScreenEntries::logbook.create()); }},
    {rzresource::misc_menu::STEERING_INFORMATION,
     [](MiscMenuScene& menu) {
         menu.pushScene(ScreenEntries::noticePage.create(NoticePage::Operators, true));
     }},
    {rzresource::misc_menu::OFFICIAL_SITE,
     [](MiscMenuScene&) { browse(KorvelCommon::m_strategy_guide_url); }},
    {rzresource::misc_menu::TWITTER, [](MiscMenuScene&) { browse(KorvelCommon::m_twitter_url); }},
    {rzresource::misc_menu::FAQ,
     [](MiscMenuScene& menu) { menu.replaceScene(new SupportScene(MenuRoad::InGame)); }},
    {rzresource::faq_scene::ACCOUNT_DELETE_TITLE, open<AccountDeleteScene>},
    {rzresource::misc_menu::CHANGING_MOBILE_MODEL,
     [](MiscMenuScene& menu) {
         menu.replaceScene(new AccountMenuScene(AccountPage::Services, MenuRoad::InGame));
     }},
    {rzresource::misc_menu::PAYMENT_HISTORY, open<PaymentHistoryScene>},
    {rzresource::misc_menu::ACCEPTABLE_USER_POLICY_COPYRIGHT_ETC,
     [](MiscMenuScene& menu) { menu.pushScene(new DocumentMenuScene); }},
    {rzresource::misc_menu::ABOUT_ENABLED_DEVICE, [](MiscMenuScene&) { Faq::openURL(); }},
    {rzresource::serial_code_scene::SCENE_TITLE, open<SerialCodeScene>,
     [] { return RZAppConfig::getInstance().serialCodeInputMode == CODE_IN_GAME; }},
    {rzresource::serial_code_scene::SCENE_TITLE,
     [](MiscMenuScene&) {
         browse(KorvelCommon::m_host_app + KorvelCommon::m_serial_code_input_path);
     },
     [] { return RZAppConfig::getInstance().serialCodeInputMode == CODE_IN_BROWSER; }},
    {rzresource::misc_menu::PAYMENT_COMPLETE_ANDROID,
     [](MiscMenuScene&) { dal::payment::PaymentProcessManager::getInstance().resumeBGProcess(); }},
    {rzresource::misc_menu::GOTO_TITLE,
     [](MiscMenuScene& menu) {
         SoundManager::unbindAllWithBlock();
         menu.topScene(ScreenEntries::opening.create());
     }},
};

void MiscMenuScene::initAppearance() {
    addFrame();
    setSceneTitleWithBackButton(rzresource::misc_menu::MENU, true);
    std::vector<MiscButton> buttons;
    // The index in the table goes along, not the position in the list. With codes entered in the
    // browser, row 16 is left out: the last row is then the nineteenth button, but keeps the tag
    // 19.
    for (int i = 0; i < static_cast<int>(std::size(kEntries)); ++i) {
        if (!kEntries[i].isOffered || kEntries[i].isOffered()) {
            buttons.push_back({kEntries[i].label, i});
        }
    }
    m_list = addScrollView(buttons, kListHeight);
    setInformationBarText(rzresource::misc_menu::HELP_DESCRIPTION);
}

void MiscMenuScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                      lussetApp::ui::WNListViewEventArgs* args) {
    // Sets the flag and looks at its old value in one step: the first tap finds false and goes on,
    // a second one within the 0.2 seconds finds true and ends here.
    if (std::exchange(m_isLeaving, true)) {
        return;
    }
    SoundManager::playTapSE();
    // Refers to the static table, so it is still valid when the delayed action runs.
    const Entry& entry = kEntries[args->item->getNode()->getTag()];
    after(this, kShowTap, [this, &entry] {
        // Lowered before the action: where that pushes a scene or opens an address, this menu
        // stays in use and would otherwise ignore all later taps.
        m_isLeaving = false;
        entry.choose(*this);
    });
}

void MiscMenuScene::backButtonPressed() {
    SoundManager::playTapSE();
    goHome();
}

void MiscMenuScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    UtilityForList::setListViewSlidein(m_list, kSlidingRows);
}
