#include "scenes/greetings/AnnouncementPopup.h"

#include "engine/ColorLayer.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"

using engine::Node;

namespace {

constexpr int kGap = 8;

// On a dark band.
Node* createText(const std::string& text) {
    constexpr float kWidth = 272;
    constexpr float kMargin = 16;
    constexpr engine::Color4 kBand{0, 0, 0, 102};
    auto* const area = RZTextArea::createTextAreaAutoResizeHeight(
        text, kWidth,
        {.pattern = FontCodes::FONT_PATTERN_13,
         .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    auto* const band = engine::ColorLayer::create(kBand);
    const float height = area->getContentSize().height + kMargin;
    band->setContentSize({kWidth, height});
    area->setPosition({kWidth / 2, height / 2});
    band->addChild(area);
    return band;
}

}  // namespace

RZPopupWindow* AnnouncementPopup::create(const std::function<void()>& goThere,
                                         const std::function<void()>& close,
                                         const std::function<void()>& never) const {
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    RZPopupWindow::Buttons buttons{RZPopupWindow::createButton(go, goThere),
                                   RZPopupWindow::createButton(closeText, close)};
    if (!neverText.empty()) {
        buttons.push_back(RZPopupWindow::createButton(neverText, never));
    }
    window->addThreeButtons(buttons);
    window->addHeight(RZPopupWindow::MARGIN);
    if (!text.empty()) {
        window->addItem(createText(text));
        window->addHeight(kGap);
    }
    for (Node* row : rows) {
        window->addItem(row);
        window->addHeight(kGap);
    }
    for (auto picture = pictures.rbegin(); picture != pictures.rend(); ++picture) {
        if (*picture) {
            window->addItem(*picture);
            window->addHeight(kGap);
        }
    }
    window->resizeHeight();
    return window;
}
