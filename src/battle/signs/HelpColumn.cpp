/*
 * Stacks rows, texts and loose pictures into a column and hands it over as a window or a page.
 * They all hang on m_rows, whose origin is the top, so rows lie at negative heights while m_height
 * grows with them. Only at the end, when the whole height is known, is m_rows lifted by it to
 * stand above the parent's origin.
 */
#include "battle/signs/HelpColumn.h"

#include <algorithm>

#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/NumberText.h"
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
    // The scale counts, so it has to be set before the row is added. With a width of 200 and
    // m_height 8, a row 20 high gets its middle at (100, -18), and bottom() becomes -28.
    const float height = row->getContentSize().height * row->getScaleY();
    const engine::Point middle{m_width / 2, bottom() - height / 2};
    row->setAnchorPoint({0.5f, 0.5f});
    row->setPosition(middle);
    m_rows->addChild(row);
    m_height += height;
    return middle;
}

void HelpColumn::addText(const std::string& text, const HelpText& look) {
    constexpr float kBeside = 12;
    const auto create = [&](FontCodes::FONT_ALIGNMENT alignment) {
        return RZTextArea::createTextAreaAutoResizeHeight(
            text, m_width - 2 * kBeside,
            {.pattern = look.pattern,
             .alignment = alignment,
             .lineSpace = 5,
             .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    };
    // Made centred first, to measure it: below twice the font size it is a single line. A longer
    // one is made again, aligned to the left, unless it is to be centred.
    RZTextArea* area = create(FontCodes::FONT_ALIGNMENT_CENTER);
    const auto size = static_cast<float>(RZLabelTTF::getFontSizeWithPattern(look.pattern));
    const bool isLine = area->getContentSize().height < 2 * size;
    add(isLine || look.isCentred ? area : create(FontCodes::FONT_ALIGNMENT_LEFT));
}

// Leaves m_height alone, so a node that isn't to lie over a row needs addSpace() as well.
void HelpColumn::addAt(engine::Node* node, const engine::Point& place, int depth) {
    if (node) {
        node->setPosition(place);
        m_rows->addChild(node, depth);
    }
}

engine::Node* HelpColumn::createPage() const {
    auto* page = engine::Node::create();
    page->setContentSize({m_width, m_height});
    m_rows->setPosition({0, m_height});
    page->addChild(m_rows.get());
    return page;
}

RZGradientWindow* HelpColumn::createWindow() const {
    // m_height has had the upper margin since the constructor; this adds the lower one.
    const float height = m_height + kMargin;
    auto* window = RZGradientWindow::createSmallDecorationWindow({m_width, height});
    m_rows->setPosition({0, height});
    window->addChild(m_rows.get());
    return window;
}

void addHealth(HelpColumn& column, int64_t left, int64_t whole) {
    using namespace rzresource::quest;
    // Health below 0 is written as 0.
    const auto number = [](int64_t health) {
        return UtilityForKorvel::delimit(std::to_string(std::max<int64_t>(0, health)));
    };
    column.addText(formatText(STATUS_INFO_HP_WITH_HP15.get(), number(left)));
    column.addText(formatText(STATUS_INFO_HP_WITH_MAX_HP15.get(), number(whole)),
                   {.pattern = FontCodes::FONT_PATTERN_8});
}

}  // namespace Quest
