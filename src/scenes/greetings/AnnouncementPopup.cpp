/*
 * Turns the announcement's fields into a popup with three buttons, the rows and, if there is one,
 * the text on a band. The callbacks come from the caller, so the same look serves any event.
 */
#include "scenes/greetings/AnnouncementPopup.h"

#include "engine/ColorLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"

using engine::Node;

namespace {

constexpr int kAnnouncementGap = 8;

// The text on a dark band.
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
    // The margin is shared by top and bottom: a text 40 high makes a band of 56, with the text's
    // centre at 28.
    const float height = area->getContentSize().height + kMargin;
    band->setContentSize({kWidth, height});
    area->setPosition({kWidth / 2, height / 2});
    band->addChild(area);
    return band;
}

}  // namespace

Popup AnnouncementPopup::create(std::function<void()> goThere, std::function<void()> closed,
                                std::function<void()> never) const {
    // A copy, because this method is const and the action belongs to this one popup.
    PopupButton there = go;
    there.then = std::move(goThere);
    there.stays = true;
    Popup popup{.buttons = {there,
                            {.label = closeText, .then = std::move(closed), .isBack = true},
                            {neverText, std::move(never)}}};
    for (Node* const row : rows) {
        popup.add({kAnnouncementGap, row});
    }
    if (!text.empty()) {
        popup.add({kAnnouncementGap, createText(text)});
    }
    return popup;
}
