/*
 * Lays the head and a column of buttons on a sheet as large as the window and shows that sheet as
 * a popup. The same closing callback serves the last button and is handed to show() along with the
 * sheet.
 */
#include "ui/social/EntryMenu.h"

#include "sound/SoundManager.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

void EntryMenu::open(RZNormalScene& screen, const std::string& backLabel) const {
    const engine::Size window = UtilityForKorvel::getWinSize();
    auto* sheet = engine::make<engine::Layer>();
    sheet->setContentSize(window);
    sheet->addChild(head);
    const auto back = screen.popups().closing();
    std::vector<engine::MenuItem*> items;
    const auto add = [&](const std::string& label, const std::function<void()>& act,
                         bool isEnabled) {
        RZCommonButton* item = RZCommonButton::createLargeButton(label);
        // The number of items so far is the row of the new one, so the position has to be set
        // before push_back. With the default values the buttons stand at 177, 133, 89 and so on
        // downwards.
        item->setPosition({window.width / 2, top - pitch * static_cast<float>(items.size())});
        item->setEnabled(isEnabled);
        item->setCallback(act);
        items.push_back(item);
    };
    for (const Button& button : buttons) {
        add(
            button.label,
            [act = button.act] {
                SoundManager::playTapSE();
                act();
            },
            button.isEnabled);
    }
    add(backLabel, back, true);
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({0, 0});
    menu->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    sheet->addChild(menu, 1);
    screen.popups().show(sheet, back);
    // The list would shine through between the letters.
    constexpr float kDimming = 0.5f;
    // Has to follow show(), which gives the sheet its parent. The black goes into that parent at
    // -1, so that it lies behind the sheet and doesn't darken the buttons.
    sheet->getParent()->addChild(UtilityForScene::createBlackBackground(kDimming), -1);
}
