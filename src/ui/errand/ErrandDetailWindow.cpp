/*
 * Builds the popup that tells about one errand and puts it over a screen. create stacks the
 * description, progress and gift in a centred column and returns a popup with a close button. show
 * takes that popup, adds a second button that leads to the errand's place while the errand is
 * unfinished, and hands it to the screen. Progress and gift come from ErrandRow, so a list row and
 * its details agree.
 */
#include "ui/errand/ErrandDetailWindow.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/tobble_errand.h"
#include "ui/errand/ErrandRow.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/tobble_errand.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/ErrandTarget.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int kWidth = 270;
constexpr int kGap = 8;

}  // namespace

Popup ErrandDetailWindow::create(const Errand& errand) {
    using namespace rzlayout::tobble_errand;
    using UtilityForLayout::safeCreateForCCSprite;
    InfoColumn column(kWidth, FontCodes::FONT_ALIGNMENT_CENTER);
    column.addNode(
        RZTextArea::createTextAreaAutoResizeHeight(
            errand.description, TOBBLE_ERRAND_DETAIL_TEXT.getRect().size().width,
            {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
        kGap);
    column.addNode(safeCreateForCCSprite(TOBBLE_ERRAND_PROGRESS_TAG.getFilename()), kGap);
    column.addNode(
        RZLabelTTF::createNormalFont(ErrandRow::progressOf(errand), FontCodes::FONT_PATTERN_13),
        kGap);
    column.addNode(safeCreateForCCSprite(TOBBLE_ERRAND_CREAR_TAG.getFilename()), kGap);
    // Without a picture the gift's name follows the gift tag directly, with no gap left for an
    // icon.
    if (engine::Node* icon = ErrandRow::createGiftIcon(errand)) {
        column.addNode(icon, kGap);
    }
    column.addText(ErrandRow::giftOf(errand));
    column.addGap(kGap);
    // The title is copied into the closure, which the window calls later, when the errand passed
    // by reference may be gone.
    const auto addTitle = [title = std::string(errand.title)](RZPopupWindow& window) {
        window.addSlideText(title, kWidth, FontCodes::FONT_COLOR_NORMAL,
                            FontCodes::FONT_PATTERN_18);
    };
    return {.rows = {kGap, addTitle, kGap, column.build(), kGap},
            .width = 300,
            .buttons = {
                {.label = rzresource::tobble_errand::TOBBLE_ERRAND_DETAIL_CLOSE, .isBack = true}}};
}

void ErrandDetailWindow::show(RZNormalScene& screen, const Errand& errand) {
    SoundManager::playTapSE();
    Popup popup = create(errand);
    if (!errand.isFinished) {
        const ErrandTarget target = ErrandTarget::of(errand);
        // The screen is held by reference and must outlive the popup, while the target is a copy.
        // Whether the place is open is read once here and does not change while the popup is up.
        popup.buttons.push_back({.label = rzresource::tobble_errand::TOBBLE_ERRAND_DETAIL_CHALLENGE,
                                 .then = [&screen, target] { target.leave(screen); },
                                 .when = [isOpen = target.isOpen] { return isOpen; },
                                 .stays = true,
                                 .color = RZCommonButton::BUTTON_ORANGE});
    }
    screen.popups().show(popup);
}
