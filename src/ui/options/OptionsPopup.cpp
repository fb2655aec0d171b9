#include "ui/options/OptionsPopup.h"

#include "text/option.h"
#include "ui/options/VolumeRow.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TwoButtonRow.h"

void showOptions(RZNormalScene& screen, const std::vector<OptionSwitch>& switches,
                 const std::function<void()>& changed) {
    constexpr engine::Size kSize{303, 0};
    constexpr float kWidth = 275;
    constexpr int kGap = 4;
    const auto close = screen.popups().closing(changed);
    RZPopupWindow* const popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, kSize);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    for (const OptionSwitch which : switches) {
        popup->addItem(createOptionSwitch(which, kWidth, ScreenPopups::BUTTON_PRIORITY));
        popup->addHeight(kGap);
    }
    for (const auto sound :
         {VolumeRow::Sound::Voices, VolumeRow::Sound::Effects, VolumeRow::Sound::Music}) {
        popup->addItem(VolumeRow::create(sound, kWidth, ScreenPopups::BUTTON_PRIORITY));
        popup->addHeight(kGap);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(rzresource::option::OPTION);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}
