/*
 * A flat-coloured box that holds one text area and grows upwards when nodes are stacked on it.
 * init() picks the colours by the style, makes the border if there is one, sizes the box and then
 * makes the text, narrower than the box by the width margin. The height is the caller's until
 * resizeHeightForLabel() fits it to the text, which belongs after setString() and before the first
 * addItem().
 */
#include "ui/widgets/RZPopupBoxSprite.h"

#include "engine/NineSlice.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"

using engine::Color4;
using engine::Size;

namespace {

struct Background {
    Color4 color;
    FontCodes::FONT_COLOR textColor;
};

constexpr Color4 kBrown{25, 12, 0, 255};
constexpr Color4 kClear{0, 0, 0, 0};

// Indexed by BACKGROUND_COLOR, so the rows must stay in the enum's order: BORDER is 2 and finds
// the third row.
constexpr Background kBackgrounds[] = {
    {{193, 166, 114, 255}, FontCodes::FONT_COLOR_BLACK},
    {kBrown, FontCodes::FONT_COLOR_BLACK},
    {kClear, FontCodes::FONT_COLOR_BLACK},
    {kBrown, FontCodes::FONT_COLOR_RED},
    {kBrown, FontCodes::FONT_COLOR_NORMAL},
    {kClear, FontCodes::FONT_COLOR_BLACK},
};

}  // namespace

RZPopupBoxSprite* RZPopupBoxSprite::create(const std::string& text, const Size& size,
                                           const Style& style) {
    return engine::make<RZPopupBoxSprite>(text, size, style);
}

bool RZPopupBoxSprite::init(const std::string& text, const Size& size, const Style& style) {
    const auto index = static_cast<size_t>(style.background);
    if (index >= std::size(kBackgrounds)) {
        return false;
    }
    const Background& background = kBackgrounds[index];
    if (!initWithColors(background.color, background.color)) {
        return false;
    }
    m_heightMargin = style.heightMargin;
    // The border has to exist before setContentSize() below, which stretches it along with the
    // box.
    if (style.background == BORDER) {
        m_border =
            engine::NineSlice::create("common_popup_box_bg_01.png", {0, 0, 23, 23}, {11, 11, 1, 1});
        if (m_border) {
            m_border->setAnchorPoint({0, 0});
            addChild(m_border, 0);
        }
    }
    setContentSize(size);
    m_textArea = RZTextArea::createTextAreaAutoResizeHeight(
        text, size.width - style.widthMargin,
        {.pattern = style.pattern,
         .color = style.isPlain ? style.plainColor : background.textColor,
         .alignment = style.alignment,
         .lineSpace = 1,
         .breakType = style.breakType,
         .hasShadow = false,
         .isPlain = style.isPlain});
    addChild(m_textArea, 0);
    alignCenter();
    return true;
}

const std::vector<TextAreaImageObject>& RZPopupBoxSprite::getImageObjects() const {
    return m_textArea->getImageObjects();
}

void RZPopupBoxSprite::setString(const std::string& text) {
    m_textArea->setString(text, FONT_COLOR_BLACK);
}

void RZPopupBoxSprite::setContentSize(const Size& size) {
    GradientLayer::setContentSize(size);
    if (m_border) {
        m_border->setContentSize(size);
    }
}

// A text 40 high with a margin of 16 gives 40 + 2 * 16 = 72. Height added by addItem() is lost,
// and a text at the top left goes back to the centre.
void RZPopupBoxSprite::resizeHeightForLabel() {
    setContentSize(
        {getContentSize().width, m_textArea->getContentSize().height + 2 * m_heightMargin});
    alignCenter();
}

void RZPopupBoxSprite::alignCenter() {
    m_textArea->setAnchorPoint({0.5f, 0.5f});
    m_textArea->setPosition(UtilityForKorvel::getNodeCenter(getContentSize()));
}

void RZPopupBoxSprite::alignTopLeft() {
    constexpr float kGap = 4;
    m_textArea->setAnchorPoint({0, 1});
    m_textArea->setPosition({kGap, getContentSize().height - kGap});
}

// In a box 72 high with a margin of 16, a node 20 high stands at 56 and the box grows to 92, which
// leaves 16 above the node again. Positions count from the bottom, so the text stays where it is.
void RZPopupBoxSprite::addItem(engine::Node* node) {
    if (!node) {
        return;
    }
    const Size size = getContentSize();
    node->setAnchorPoint({0.5f, 0});
    node->setPosition({size.width / 2, size.height - m_heightMargin});
    addChild(node);
    setContentSize({size.width, size.height + node->getContentSize().height});
}
