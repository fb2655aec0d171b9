/*
 * Shows an alliance's message on a bar at the lower edge and, while a finger that came down on the
 * bar stays down, the whole text with its date in a window above it. The message and its time are
 * kept because the window is built anew at each touch. m_window is null while nothing is open;
 * opening sets it, and the end or cancelling of the touch clears it.
 */
#include "scenes/social/AllianceMessageBar.h"

#include "text/alliance_top.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_top.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZGradientWindow.h"

using rzlayout::alliance_top::INFORMATION_FRAME;

AllianceMessageBar* AllianceMessageBar::create(const std::string& message, int64_t writtenAt) {
    return engine::make<AllianceMessageBar>(message, writtenAt);
}

bool AllianceMessageBar::init(const std::string& message, int64_t writtenAt) {
    m_message = message;
    m_writtenAt = writtenAt;
    addChild(UtilityForScene::createBottomInformationSprite(
        RZLabelTTF::createNormalFont(message, FontCodes::FONT_PATTERN_12), &INFORMATION_FRAME));
    setTouchPriority(TouchPriority::TITLE);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

// Only a touch claimed here by returning true is followed to its end, which closes the window
// again.
bool AllianceMessageBar::ccTouchBegan(engine::Touch* touch) {
    const bool isOnBar = INFORMATION_FRAME.getRect().contains(convertTouchToNodeSpace(touch));
    if (isOnBar) {
        open();
    }
    return isOnBar;
}

void AllianceMessageBar::open() {
    constexpr float kWidth = 300;
    constexpr float kSide = 11;
    constexpr float kMargin = 10;
    // A second finger on the bar would otherwise overwrite m_window and leave the first window
    // with nothing to remove it.
    close();
    RZTextArea* const text = RZTextArea::createTextAreaAutoResizeHeight(
        m_message + "\n" +
            UtilityForDateTime::secondToTimeStr(m_writtenAt,
                                                rzresource::alliance_top::DATE_FORMAT.get()),
        kWidth - 2 * kSide,
        {.pattern = FontCodes::FONT_PATTERN_13,
         .alignment = FontCodes::FONT_ALIGNMENT_LEFT,
         .isPlain = true});
    // A text 60 high gives a window of 80; hung by its upper edge at 70, the text ends 10 above
    // the window's lower edge.
    const float height = text->getContentSize().height + 2 * kMargin;
    m_window = RZGradientWindow::createSmallDecorationWindow({kWidth, height});
    text->setAnchorPoint({0, 1});
    text->setPosition({kSide, height - kMargin});
    m_window->addChild(text);
    const engine::Rect bar = INFORMATION_FRAME.getRect();
    m_window->setAnchorPoint({0.5F, 0});
    m_window->setPosition({bar.midX(), bar.y + 1.5F * bar.height});
    addChild(m_window, 1);
}

void AllianceMessageBar::close() {
    if (engine::Node* const window = std::exchange(m_window, nullptr)) {
        window->removeFromParent();
    }
}
