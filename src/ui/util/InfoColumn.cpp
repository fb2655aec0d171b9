/*
 * Collects nodes from top to bottom and turns them into one column at the end. While it is filled,
 * m_height is both the height so far and the top of the next entry, and each node keeps its
 * distance from the top as its y. build() flips these distances once the full height is known,
 * because y grows upwards in the finished node.
 */
#include "ui/util/InfoColumn.h"

#include <algorithm>

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;

namespace {

constexpr float kMargin = 10;
constexpr float kSignWidth = 36;
constexpr size_t kIconsInRow = 4;

float lineHeight(FontCodes::FONT_PATTERN pattern) {
    return static_cast<float>(RZLabelTTF::getFontSizeWithPattern(pattern)) + 4;
}

RZSlideText* createLine(const std::string& text, float width, FontCodes::FONT_PATTERN pattern,
                        FontCodes::FONT_COLOR color) {
    RZSlideText* line = RZSlideText::create(text, {.width = static_cast<int>(width),
                                                   .height = static_cast<int>(lineHeight(pattern)),
                                                   .pattern = pattern,
                                                   .color = color});
    line->startInnerScheduler();
    return line;
}

}  // namespace

InfoColumn::InfoColumn(float width, FONT_ALIGNMENT lines) : m_width(width), m_lines(lines) {}

void InfoColumn::place(Node* node, float x, float fromTop, const engine::Point& anchor) {
    node->setAnchorPoint(anchor);
    node->setPosition({x, fromTop});
    m_nodes.emplace_back(node);
}

void InfoColumn::addNode(Node* node, float gap) {
    place(node, m_width / 2, m_height, {0.5f, 1});
    // Only the height is scaled here, so a node must have its scale before it is added.
    m_height += node->getContentSize().height * node->getScaleY() + gap;
}

void InfoColumn::addPicture(const std::string& file, float gap) {
    addNode(UtilityForLayout::safeCreateForCCSprite(file), gap);
}

void InfoColumn::addHeading(const std::string& text) {
    engine::Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite("tobbleman_period_bg.png");
    UtilityForKorvel::addChildAt(plate, RZLabelTTF::createNormalFont(text, FONT_PATTERN_12),
                                 UtilityForKorvel::getNodeCenter(plate->getContentSize()));
    addNode(plate, 4);
}

void InfoColumn::addText(const std::string& text, FONT_PATTERN pattern, FONT_COLOR color) {
    const float height = lineHeight(pattern);
    RZSlideText* const line = createLine(text, m_width - 2 * kMargin, pattern, color);
    if (m_lines == FONT_ALIGNMENT_CENTER) {
        line->setLabelCenter();
    }
    // The anchor is the lower left corner, so the line is placed by its bottom edge.
    place(line, kMargin, m_height + height, {0, 0});
    m_height += height;
}

void InfoColumn::addRow(Node* sign, const std::string& text) {
    constexpr float kHeight = 30;
    place(sign, kMargin + kSignWidth / 2, m_height + kHeight / 2, {0.5f, 0.5f});
    place(createLine(text, m_width - 2 * kMargin - kSignWidth, FONT_PATTERN_12, FONT_COLOR_NORMAL),
          kMargin + kSignWidth, m_height + kHeight / 2 + lineHeight(FONT_PATTERN_12) / 2, {0, 0});
    m_height += kHeight;
}

void InfoColumn::addIcons(const std::vector<Node*>& icons) {
    constexpr float kCell = 58;
    // The centre of the first cell. At a width of 300 the four cells take 232, which leaves 34 on
    // each side and puts the first centre at 63.
    const float left = (m_width - kCell * kIconsInRow) / 2 + kCell / 2;
    for (size_t i = 0; i < icons.size(); ++i) {
        place(icons[i], left + kCell * static_cast<float>(i % kIconsInRow),
              m_height + kCell * (static_cast<float>(i / kIconsInRow) + 0.5f), {0.5f, 0.5f});
    }
    // Rounds up to whole rows: five icons take two rows, 116 and a gap of 8. An empty list still
    // adds the gap.
    m_height += kCell * static_cast<float>((icons.size() + kIconsInRow - 1) / kIconsInRow) + 8;
}

void InfoColumn::addBlackGround() {
    constexpr float kBelowText = 6;
    m_height += kBelowText;
    place(engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, {m_width, m_height}), 0,
          m_height, {0, 0});
    // Brings the ground from the end to the front of the list, so that build() adds it first and
    // it lies behind the rest. The others keep their order.
    std::ranges::rotate(m_nodes, std::prev(m_nodes.end()));
}

// Call this once, after everything has been added: it rewrites the positions in place. In a column
// 200 high, a distance of 50 from the top becomes a y of 150.
Node* InfoColumn::build() {
    Node* column = Node::create();
    column->setContentSize({m_width, m_height});
    for (const auto& node : m_nodes) {
        node->setPositionY(m_height - node->getPositionY());
        column->addChild(node);
    }
    return column;
}
