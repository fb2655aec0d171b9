/*
 * Builds a button from a picture, a fitted text and, from the first setEnabled on, a dark overlay.
 * Both public factories end in create, which runs initWithImage and then places the button. Colour
 * and size codes are looked up in tables that follow the order of the header's enums, and the size
 * code also picks the text's layout and the overlay's picture. Label, overlay and extra sprite are
 * separate children, so the push animation and its reset treat label and overlay one by one.
 */
#include "ui/widgets/RZCommonButton.h"

#include "engine/Sprite.h"
#include "framework/core/Log.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Size;

namespace {

// Indexed by BUTTON_COLOR_TYPE: a new colour needs its word at the same position.
constexpr const char* kColorWords[] = {"brown", "orange", "red", "dark_brown"};

// The part of the file name and the place of the text for one BUTTON_SIZE_TYPE. The rows of kSizes
// stand in the order of that enum.
struct ButtonSize {
    const char* word;
    const rzlayout::Layout& label;
};

// Medium-large buttons have the large pictures.
const ButtonSize kSizes[] = {
    {"small", rzlayout::common::SMALL_BUTTON_TEXT},
    {"medium", rzlayout::common::MEDIUM_BUTTON_TEXT},
    {"large", rzlayout::common::LARGE_BUTTON_TEXT},
    {"large", rzlayout::common::MEDIUM_LARGE_BUTTON_TEXT},
    {"long", rzlayout::common::LONG_BUTTON_TEXT},
};

// An unknown code gives the first entry.
template <class Table>
const auto& entry(const Table& table, int code) {
    // The codes are plain integers here, so a value cast from elsewhere can lie outside the table.
    const bool isKnown = code >= 0 && code < static_cast<int>(std::size(table));
    if (!isKnown) {
        logMessage(LogLevel::Error, "RZCommonButton", "no such kind of button: %d", code);
    }
    return table[isKnown ? code : 0];
}

// BUTTON_ORANGE with BUTTON_MEDIUM_LARGE gives "common_button_orange_large.png", the same picture
// as BUTTON_LARGE; only the text's layout differs.
std::string imageOf(const char* colorWord, RZCommonButton::BUTTON_SIZE_TYPE sizeType) {
    return std::string("common_button_") + colorWord + "_" + entry(kSizes, sizeType).word + ".png";
}

}  // namespace

RZCommonButton* RZCommonButton::create(const std::string& fileName, BUTTON_SIZE_TYPE sizeType,
                                       const std::string& text, FONT_COLOR fontColor,
                                       const rzlayout::Layout* layout) {
    // The Ref holds the new button, so the early return below lets go of it without a delete.
    const auto button = engine::Ref<RZCommonButton>::adopt(new RZCommonButton());
    if (!button->initWithImage(fileName, sizeType, text, fontColor)) {
        return nullptr;
    }
    if (layout) {
        button->setPosition(layout->getCenterPoint());
    }
    return autoreleased(button);
}

RZCommonButton* RZCommonButton::createButton(const std::string& text, BUTTON_COLOR_TYPE colorType,
                                             BUTTON_SIZE_TYPE sizeType, FONT_COLOR fontColor,
                                             const rzlayout::Layout* layout) {
    return create(imageOf(entry(kColorWords, colorType), sizeType), sizeType, text, fontColor,
                  layout);
}

RZCommonButton* RZCommonButton::createImageButton(const std::string& fileName,
                                                  BUTTON_SIZE_TYPE sizeType,
                                                  const rzlayout::Layout* layout) {
    return create(fileName, sizeType, "", FONT_COLOR_NORMAL, layout);
}

bool RZCommonButton::initWithImage(const std::string& fileName, BUTTON_SIZE_TYPE sizeType,
                                   const std::string& text, FONT_COLOR fontColor) {
    const rzlayout::Layout& place = entry(kSizes, sizeType).label;
    engine::Sprite* image = UtilityForLayout::safeCreateForCCSprite(fileName);
    if (image->getContentSize() == Size()) {
        // A popup must be closable even when its buttons can't be seen. The text stands in the
        // middle, measured from the upper left corner.
        const engine::Rect text = place.getRect();
        const float above = UtilityForKorvel::getWinSize().height - text.maxY();
        // Equal margins on both sides keep the text in the middle: a text 100 wide at x 10 makes
        // the button 120 wide, and one 30 high with 8 above it makes it 46 high.
        image->setContentSize({text.width + 2 * text.x, text.height + 2 * above});
    }
    if (!init(image, nullptr, nullptr)) {
        return false;
    }
    // setEnabled picks the overlay's picture by this size.
    m_sizeType = sizeType;
    const Size& size = getContentSize();
    m_label = RZLabelTTF::createWithColor(text, place.getFontPattern(), fontColor);
    constexpr float kMargin = 5;
    const float room = size.width - 2 * kMargin;
    // Only a text that is too wide shrinks, in proportion: on a button 110 wide the room is 100,
    // so a text 125 wide at font size 20 goes to 16. A button narrower than its margins has no
    // room, and the check keeps the font size from becoming zero or negative.
    if (const float width = m_label->getContentSize().width; room > 0 && width > room) {
        m_label->setFontSizeContainingShadow(
            RZLabelTTF::getFontSizeWithPattern(place.getFontPattern()) * room / width);
    }
    // Comes after the fitting, so that the text is aligned in its final size.
    m_label->setAdjust(place.getRectWithDisplaySize(size), place.getAlignment());
    addChild(m_label);
    return true;
}

// The fitting of initWithImage isn't run again for the new text.
void RZCommonButton::changeButtonText(const std::string& text) {
    m_label->setString(text);
}

void RZCommonButton::setFontSize(float size) {
    m_label->setFontSizeContainingShadow(size);
}

void RZCommonButton::setTextLabelSprite(engine::Sprite* sprite) {
    if (m_labelSprite) {
        removeChild(m_labelSprite);
    }
    m_labelSprite = sprite;
    if (sprite) {
        sprite->setPosition(UtilityForKorvel::getNodeCenter(getContentSize()));
        addChild(sprite);
    }
}

void RZCommonButton::setEnabled(bool looksEnabled, bool isEnabled) {
    // Only isEnabled reaches the base class; looksEnabled does no more than show or hide the
    // overlay.
    RZMenuItemSprite::setEnabled(isEnabled);
    if (!m_disabledOverlay) {
        // Made at the first call, even one that enables the button, and kept for later calls.
        m_disabledOverlay = UtilityForLayout::safeCreateForCCSprite(imageOf("BK", m_sizeType));
        m_disabledOverlay->setPosition(
            UtilityForKorvel::getNodeCenter(m_disabledOverlay->getContentSize()));
        addChild(m_disabledOverlay);
    }
    m_disabledOverlay->setVisible(!looksEnabled);
}

void RZCommonButton::setDisabledOpacity(uint8_t opacity) {
    // Before the first setEnabled there is no overlay, and the opacity is not remembered for it.
    if (m_disabledOverlay) {
        m_disabledOverlay->setOpacity(opacity);
    }
}

void RZCommonButton::selected() {
    RZMenuItemSprite::selected();
    if (m_hasPushAnimation) {
        tapAnimation();
        UIAnimation::buttonPushAction(m_label);
        if (m_disabledOverlay) {
            UIAnimation::buttonPushAction(m_disabledOverlay);
        }
    }
}

// An action that is cut off leaves its node at a scale in between, so button, label and overlay
// each go back to 1. A scale that a screen gave the button is lost too.
void RZCommonButton::stopAnimation() {
    UIAnimation::recursiveStopAllActions(this);
    setScale(1);
    m_label->setScale(1);
    if (m_disabledOverlay) {
        m_disabledOverlay->setScale(1);
    }
    setAnchorPointToOriginal();
}
