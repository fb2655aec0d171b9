#include "battle/signs/HelpColumn.h"

#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

constexpr float kMargin = 8;

}  // namespace

HelpColumn::HelpColumn(float width)
    : m_width(width), m_height(kMargin), m_rows(engine::Node::create()) {}

engine::Point HelpColumn::add(engine::Node* row) {
    if (!row) {
        return {m_width / 2, bottom()};
    }
    const float height = row->getContentSize().height * row->getScaleY();
    const engine::Point middle{m_width / 2, bottom() - height / 2};
    row->setAnchorPoint({0.5f, 0.5f});
    row->setPosition(middle);
    m_rows->addChild(row);
    m_height += height;
    return middle;
}

RZTextArea* HelpColumn::addText(const std::string& text, FontCodes::FONT_PATTERN pattern,
                                float margin) {
    const auto create = [&](FontCodes::FONT_ALIGNMENT alignment) {
        return RZTextArea::createTextAreaAutoResizeHeight(
            text, m_width - 2 * margin,
            {.pattern = pattern,
             .alignment = alignment,
             .lineSpace = 5,
             .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    };
    RZTextArea* area = create(FontCodes::FONT_ALIGNMENT_LEFT);
    const auto size = static_cast<float>(RZLabelTTF::getFontSizeWithPattern(pattern));
    if (area->getContentSize().height < 2 * size) {
        area = create(FontCodes::FONT_ALIGNMENT_CENTER);
    }
    add(area);
    return area;
}

void HelpColumn::addAt(engine::Node* node, const engine::Point& place, int depth) {
    if (node) {
        node->setPosition(place);
        m_rows->addChild(node, depth);
    }
}

RZGradientWindow* HelpColumn::createWindow() const {
    const float height = m_height + kMargin;
    auto* window = RZGradientWindow::createSmallDecorationWindow({m_width, height});
    m_rows->setPosition({0, height});
    window->addChild(m_rows.get());
    return window;
}

}  // namespace Quest
