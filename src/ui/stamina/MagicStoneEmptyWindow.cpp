/*
 * Describes the popup for a player without jewels, and opens the shop over a screen.
 */
#include "ui/stamina/MagicStoneEmptyWindow.h"

#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

Popup MagicStoneEmptyWindow::create(std::function<void()> toShop, std::function<void()> back) {
    return {.title = rzresource::common::NO_JEWEL,
            .rows = {rzresource::common::GO_TO_JEWEL_SHOP},
            .buttons = {Popup::ok(std::move(toShop)), {.then = std::move(back), .isBack = true}}};
}

void MagicStoneEmptyWindow::openShop(RZSceneBase& screen, const FastDelegate0& returned) {
    // When the shop can't be pushed, the caller is told at once, so it needn't handle that case.
    if (!screen.pushScene(ScreenEntries::jewelShop.create(returned))) {
        returned();
    }
}
