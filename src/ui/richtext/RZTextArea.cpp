/*
 * Shows a text of several rows in a box by having an RZTextParser turn it into one child node.
 * Changing the text or the box's size goes through rebuild, which throws the old node away, parses
 * again and takes over the new node together with its list of tappable pieces. placeText then
 * moves the node up or down in the box. It needs both heights, so it runs after the parsing, and
 * again once an automatic height is known.
 */
#include "ui/richtext/RZTextArea.h"

#include <algorithm>

#include "ui/layout/Layout.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/NodeTree.h"

using engine::Size;

namespace {

// Rows stand this much closer than the line space says.
constexpr float kTightening = 2;

}  // namespace

RZTextArea* RZTextArea::createTextArea(const std::string& text, const Size& size,
                                       const Style& style) {
    auto* area = engine::make<RZTextArea>();
    area->m_style = style;
    // The size comes before the text: while there is no text node it only sets the box, so the
    // text is parsed just once, with the right width.
    area->setContentSize(size);
    area->setString(text);
    return area;
}

RZTextArea* RZTextArea::createTextArea(const std::string& text, const rzlayout::Layout& layout,
                                       const engine::Point& origin,
                                       AUTO_LINE_BREAK_TYPE breakType) {
    RZTextArea* area = createTextArea(text, layout.getRect().size(),
                                      {.pattern = layout.getFontPattern(),
                                       .color = layout.getFontColor(),
                                       .alignment = layout.getAlignment(),
                                       .verticalAlignment = layout.getVerticalAlignment(),
                                       .breakType = breakType});
    area->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    return area;
}

RZTextArea* RZTextArea::createTextAreaAutoResizeHeight(const std::string& text, float width,
                                                       const Style& style) {
    auto* area = engine::make<RZTextArea>();
    area->m_style = style;
    area->setStringAndAutoResizeHeight(text, style.color, width);
    return area;
}

void RZTextArea::setString(const std::string& text) {
    m_text = text;
    rebuild();
}

void RZTextArea::setString(const std::string& text, FONT_COLOR color) {
    m_style.color = color;
    setString(text);
}

void RZTextArea::setStringAndAutoResizeHeight(const std::string& text, FONT_COLOR color,
                                              float width) {
    // Sprite's own method is called here and below because the override would rebuild the text
    // with each change of size. The width must be set first, as rebuild breaks the rows by it.
    Sprite::setContentSize({width, 0});
    setString(text, color);
    Sprite::setContentSize({width, m_textNode->getContentSize().height});
    // The text was placed for a height of 0 while it was parsed, so it has to be placed again in
    // the final box.
    placeText();
}

// Each piece's box is taken in its own coordinates and carried to the screen, so scaled or moved
// parents are accounted for. Where boxes overlap, the first in the list wins. The pointer leads
// into m_imageObjects and holds only until the next rebuild.
const TextAreaImageObject* RZTextArea::findImageObject(const engine::Point& inWorld) const {
    const auto found =
        std::find_if(m_imageObjects.begin(), m_imageObjects.end(), [&](const auto& object) {
            const engine::Rect box({}, object.node->getContentSize());
            return object.node->getNodeToWorldTransform().apply(box).contains(inWorld);
        });
    return found == m_imageObjects.end() ? nullptr : &*found;
}

void RZTextArea::setContentSize(const Size& size) {
    Sprite::setContentSize(size);
    if (m_textNode) {
        rebuild();
    }
}

void RZTextArea::setOpacity(uint8_t opacity) {
    Sprite::setOpacity(opacity);
    UtilityForKorvel::setOpacityRecursive(this, opacity);
}

void RZTextArea::rebuild() {
    if (m_textNode) {
        removeChild(m_textNode);
    }
    const bool isUnbroken = m_style.breakType == AUTO_LINE_BREAK_CHARACTERS_UNLESS_FRENCH &&
                            RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH;
    // The width loses its fraction here, and -1 lifts the limit for a French text that is to stay
    // unbroken.
    RZTextParser parser({.maxWidth = isUnbroken ? -1 : static_cast<int>(getContentSize().width),
                         .baseColor = m_style.color,
                         .fontType = m_style.pattern,
                         .textAlignment = m_style.alignment,
                         .hasShadow = m_style.hasShadow,
                         .lineSpace = m_style.lineSpace - kTightening,
                         .isPlain = m_style.isPlain});
    parser.parse(m_text, m_style.breakType);
    m_textNode = parser.getParsedNode();
    m_imageObjects = parser.getImageObjects();
    addChild(m_textNode);
    placeText();
}

void RZTextArea::placeText() {
    // In a box 100 high, a text of 60 leaves 40: it sits at 40 for the top, at 20 for the centre
    // and at 0 otherwise. A text of 130 gives -30, so with the top alignment its first row stays
    // at the upper edge and the rest hangs out below.
    const float free = getContentSize().height - m_textNode->getContentSize().height;
    switch (m_style.verticalAlignment) {
    case FONT_VERTICAL_ALIGNMENT_TOP: m_textNode->setPositionY(free); break;
    case FONT_VERTICAL_ALIGNMENT_CENTER: m_textNode->setPositionY(free / 2); break;
    default: m_textNode->setPositionY(0);
    }
}
