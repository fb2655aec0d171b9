#include "ui/richtext/RZTextArea.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/util/NodeTree.h"

using engine::Size;

RZTextArea* RZTextArea::createTextArea(const std::string& text, const Size& size,
                                       const Style& style) {
    auto* area = engine::make<RZTextArea>();
    area->m_style = style;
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
    Sprite::setContentSize({width, 0});
    setString(text, color);
    Sprite::setContentSize({width, m_textNode->getContentSize().height});
    placeText();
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
    notBuilt("tags and row spaces of rich texts");
    if (m_textNode) {
        removeChild(m_textNode);
    }
    const auto alignment = m_style.alignment == FONT_ALIGNMENT_LEFT ? engine::TextAlignment::Left
                           : m_style.alignment == FONT_ALIGNMENT_RIGHT
                               ? engine::TextAlignment::Right
                               : engine::TextAlignment::Center;
    auto* label = engine::TextLabel::create(
        m_text, KorvelCommon::m_font_normal,
        static_cast<float>(RZLabelTTF::getFontSizeWithPattern(m_style.pattern)),
        {getContentSize().width, 0}, alignment);
    label->setColor(RZLabelTTF::getColorFromPattern(m_style.color));
    label->setAnchorPoint({0, 0});
    addChild(label);
    m_textNode = label;
    placeText();
}

void RZTextArea::placeText() {
    const float free = getContentSize().height - m_textNode->getContentSize().height;
    switch (m_style.verticalAlignment) {
    case FONT_VERTICAL_ALIGNMENT_TOP: m_textNode->setPositionY(free); break;
    case FONT_VERTICAL_ALIGNMENT_CENTER: m_textNode->setPositionY(free / 2); break;
    default: m_textNode->setPositionY(0);
    }
}
