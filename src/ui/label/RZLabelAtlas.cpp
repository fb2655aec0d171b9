#include "ui/label/RZLabelAtlas.h"

#include "ui/label/NumberFonts.h"
#include "ui/layout/Layout.h"

namespace {

const NumberFont* findFont(int fontType) {
    const bool isKnown = fontType >= 0 && fontType < static_cast<int>(std::size(NUMBER_FONTS));
    return isKnown ? &NUMBER_FONTS[fontType] : nullptr;
}

}  // namespace

RZLabelAtlas* RZLabelAtlas::create(const std::string& text, int fontType,
                                   const engine::Color3& color) {
    const auto label = engine::Ref<RZLabelAtlas>::adopt(new RZLabelAtlas());
    if (const NumberFont* font = findFont(fontType)) {
        label->initWithText(text, font->file, font->cellWidth, font->cellHeight,
                            font->firstCharacter);
    }
    label->setColor(color);
    return autoreleased(label);
}

RZLabelAtlas* RZLabelAtlas::createWithLayout(const std::string& text, int fontType,
                                             const rzlayout::Layout& layout,
                                             const engine::Color3& color) {
    RZLabelAtlas* label = create(text, fontType, color);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({layout.getPoint().x, layout.getCenterPoint().y});
    label->setAlignment(layout.getRect(), layout.getAlignment());
    return label;
}

std::string RZLabelAtlas::getTextureFileName(int fontType) {
    const NumberFont* font = findFont(fontType);
    return font ? font->file : "";
}

void RZLabelAtlas::setAlignment(const engine::Rect& rect, FONT_ALIGNMENT alignment) {
    m_rect = rect;
    m_alignment = alignment;
    updateAlignment();
}

void RZLabelAtlas::setString(const std::string& text) {
    AtlasLabel::setString(text);
    updateAlignment();
}

void RZLabelAtlas::updateAlignment() {
    const float width = getContentSize().width;
    switch (m_alignment) {
    case FONT_ALIGNMENT_LEFT: setPositionX(m_rect.x); break;
    case FONT_ALIGNMENT_CENTER: setPositionX(m_rect.midX() - width / 2); break;
    case FONT_ALIGNMENT_RIGHT: setPositionX(m_rect.maxX() - width); break;
    }
}
