/*
 * Puts together a popup of volume rows and option switches and hands it to the screen's popups,
 * with "changed" as the action of its single button.
 */
#include "ui/options/OptionsPopup.h"

#include <ranges>

#include "text/option.h"
#include "ui/options/VolumeRow.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/TwoButtonRow.h"

void showOptions(RZNormalScene& screen, const std::vector<OptionSwitch>& switches,
                 const std::function<void()>& changed) {
    // 28 less than the popup's width, which leaves a margin beside the rows.
    constexpr float kWidth = 275;
    constexpr int kGap = 4;
    Popup popup{.title = rzresource::option::OPTION,
                .rows = {16},
                .width = 303,
                .buttons = {{rzresource::option::BACK, changed}}};
    for (const auto sound :
         {VolumeRow::Sound::Music, VolumeRow::Sound::Effects, VolumeRow::Sound::Voices}) {
        popup.add({kGap, VolumeRow::create(sound, kWidth, ScreenPopups::BUTTON_PRIORITY)});
    }
    // Goes from last to first, so the caller's first switch is the last row added.
    for (const OptionSwitch which : switches | std::views::reverse) {
        popup.add({kGap, createOptionSwitch(which, kWidth, ScreenPopups::BUTTON_PRIORITY)});
    }
    screen.popups().show(popup);
}
