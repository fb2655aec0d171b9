/*
 * Builds the popup with the switches and volume rows for battles, and goes back to the pause menu.
 * The constructor adds everything from the bottom up, through helpers that put the same gap above
 * each row.
 */
#include "battle/menus/OptionsMenu.h"

#include "battle/menus/PauseMenu.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "framework/core/TextFormat.h"
#include "text/option.h"
#include "ui/options/OptionSwitches.h"
#include "ui/options/VolumeRow.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TwoButtonRow.h"

namespace Quest {
namespace {

constexpr float kRowWidth = 275;
constexpr int kGap = 4;
// Shared by the popup and its rows, so that their touch priorities stay in step.
constexpr int kOptionsPriority = RZPopupWindow::DEFAULT_BUTTON_PRIORITY;

// A row that is null is left out together with its gap, so it leaves no hole in the list.
void addRow(RZPopupWindow& popup, engine::Node* row) {
    if (row) {
        popup.addItem(row);
        popup.addHeight(kGap);
    }
}

void addSwitch(RZPopupWindow& popup, OptionSwitch which) {
    addRow(popup, createOptionSwitch(which, kRowWidth, kOptionsPriority));
}

}  // namespace

OptionsMenu::OptionsMenu(BattleRun& run) : BattleMenu(run, rzresource::option::OPTION) {
    using namespace rzresource::option;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kOptionsPriority, {303, 0});
    popup->addButton(BACK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    // Added first after the button, this switch stands lowest; the music volume, added last,
    // stands at the top.
    addSwitch(*popup, OptionSwitch::ActionSkillsJudgeThemselves);
    addSwitch(*popup, OptionSwitch::ActionSkillMoviesOnceADay);
    // While support characters aren't available, a red text names the rank they need. Being added
    // before the switch for support effects, it stands right below it.
    if (!UserDataManager::getInstance().isAvailableSupportCharacter()) {
        popup->addTextArea(formatText(SUPPORT_EFFECT_NOTIFICATION.get(),
                                      RZAppConfig::getInstance().supportCharacterUserRankBorder),
                           FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_12);
        popup->addHeight(kGap);
    }
    addSwitch(*popup, OptionSwitch::SupportEffects);
    addSwitch(*popup, OptionSwitch::SkillMoviesOnceADay);
    addRow(*popup, VolumeRow::create(VolumeRow::Sound::Voices, kRowWidth, kOptionsPriority));
    addRow(*popup, VolumeRow::create(VolumeRow::Sound::Effects, kRowWidth, kOptionsPriority));
    addRow(*popup, VolumeRow::create(VolumeRow::Sound::Music, kRowWidth, kOptionsPriority));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    popup->setPosition(BELOW_TITLE);
    slideIn(popup);
}

void OptionsMenu::goBack() {
    openNext<PauseMenu>();
}

}  // namespace Quest
