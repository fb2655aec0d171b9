#include "ui/errand/ErrandDetailWindow.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/tobble_errand.h"
#include "ui/errand/ErrandRow.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/tobble_errand.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/ErrandTarget.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int kWidth = 270;
constexpr int kGap = 8;

}  // namespace

RZPopupWindow* ErrandDetailWindow::create(const Errand& errand, int buttonPriority,
                                          const std::function<void()>& close,
                                          const RZPopupWindow::Buttons& challenge) {
    using namespace rzlayout::tobble_errand;
    using UtilityForLayout::safeCreateForCCSprite;
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(buttonPriority, {300, 0});
    RZPopupWindow::Buttons buttons{RZPopupWindow::createButton(
        rzresource::tobble_errand::TOBBLE_ERRAND_DETAIL_CLOSE.get(), close)};
    buttons.insert(buttons.end(), challenge.begin(), challenge.end());
    buttons.size() == 1 ? window->addButton(buttons.front()) : window->addTwoButtons(buttons);
    window->addHeight(kGap);

    InfoColumn column(kWidth);
    column.addNode(RZTextArea::createTextAreaAutoResizeHeight(
                       errand.description, TOBBLE_ERRAND_DETAIL_TEXT.getRect().size().width,
                       {.pattern = FontCodes::FONT_PATTERN_12,
                        .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
                   kGap);
    column.addNode(safeCreateForCCSprite(TOBBLE_ERRAND_PROGRESS_TAG.getFilename()), kGap);
    column.addNode(
        RZLabelTTF::createNormalFont(ErrandRow::progressOf(errand), FontCodes::FONT_PATTERN_13),
        kGap);
    column.addNode(safeCreateForCCSprite(TOBBLE_ERRAND_CREAR_TAG.getFilename()), kGap);
    if (engine::Node* icon = ErrandRow::createGiftIcon(errand)) {
        column.addNode(icon, kGap);
    }
    column.addNode(
        RZLabelTTF::createNormalFont(ErrandRow::giftOf(errand), FontCodes::FONT_PATTERN_12), kGap);
    window->addItem(column.build());
    window->addHeight(kGap);
    window->addSlideText(errand.title, kWidth, FontCodes::FONT_COLOR_NORMAL,
                         FontCodes::FONT_PATTERN_18);
    window->addHeight(kGap);
    window->resizeHeight();
    return window;
}

void ErrandDetailWindow::show(RZNormalScene& screen, const Errand& errand) {
    SoundManager::playTapSE();
    const auto close = screen.popups().closing();
    RZPopupWindow::Buttons challenge;
    if (!errand.isFinished) {
        const ErrandTarget target = ErrandTarget::of(errand);
        RZCommonButton* button = RZPopupWindow::createButton(
            rzresource::tobble_errand::TOBBLE_ERRAND_DETAIL_CHALLENGE.get(),
            [&screen, target] {
                SoundManager::playTapSE();
                target.leave(screen);
            },
            RZPopupWindow::kNoTag, RZCommonButton::BUTTON_ORANGE);
        button->setEnabled(target.isOpen);
        challenge.push_back(button);
    }
    screen.popups().show(create(errand, ScreenPopups::BUTTON_PRIORITY, close, challenge), close);
}
