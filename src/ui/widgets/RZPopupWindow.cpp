/*
 * Builds a popup as a stack of rows that starts at its lower edge. m_height is the cursor the rows
 * share: a row is placed with its foot at that height, then the cursor moves up by the row's
 * height, and addHeight() inserts gaps or, when negative, overlaps. Texts and pictures end up in
 * addItem() or addItems(). The window's own height follows only with resizeHeight(), after the
 * last row, but its width must be right from the start, since rows are aligned and texts broken by
 * it.
 */
#include "ui/widgets/RZPopupWindow.h"

#include <algorithm>

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color4;
using engine::Point;
using engine::Size;

namespace {

constexpr float kSide = RZPopupWindow::MARGIN;
// The frame's upper edge over the last row.
constexpr int kTopEdge = 5;

}  // namespace

RZPopupWindow* RZPopupWindow::createNormalPopup(const Size& size, const Color4& start,
                                                const Color4& end) {
    auto* popup = engine::make<RZPopupWindow>(start, end, Point{0, 1}, size);
    popup->setFrameLineSize(4, 4);
    return popup;
}

RZPopupWindow* RZPopupWindow::createDecorationPopup(const Size& size, const Color4& start,
                                                    const Color4& end) {
    RZPopupWindow* popup = createNormalPopup(size, start, end);
    popup->setDecoration();
    return popup;
}

// The default height is 0 because resizeHeight() sets the real one later.
RZPopupWindow* RZPopupWindow::createMessagePopup(int buttonPriority, const Size& size) {
    RZPopupWindow* popup = createDecorationPopup(size);
    popup->setMenuButtonPriority(buttonPriority);
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    popup->addHeight(MARGIN);
    return popup;
}

RZPopupWindow* RZPopupWindow::createSmallPopup(const Size& size) {
    return engine::makeBy<RZPopupWindow>(&RZPopupWindow::initSmallSize, size);
}

RZPopupWindow* RZPopupWindow::createDecoratedSmallPopup(const Size& size) {
    RZPopupWindow* popup = createSmallPopup(size);
    popup->setDecoration();
    return popup;
}

// Runs on each entry into the scene, so a popup that is shown again counts as arriving for another
// 0.3 seconds.
void RZPopupWindow::onEnter() {
    constexpr float kArrival = 0.3f;
    RZGradientWindow::onEnter();
    m_isArriving = true;
    scheduleOnce(&RZPopupWindow::endArrival, kArrival);
}

// Rows that reach up to 200 make a window 205 high. They needn't be moved, as they are placed from
// the bottom.
void RZPopupWindow::resizeHeight() {
    setContentSize({getContentSize().width, static_cast<float>(m_height + kTopEdge)});
}

// ---- places ----

void RZPopupWindow::setItemPositionTo(Node* node, FONT_ALIGNMENT alignment) {
    const float width = getContentSize().width;
    const auto place = [&](float anchorX, float x) {
        // A node that ignores its anchor would be placed by its lower left corner, which is wrong
        // for the centre and the right.
        node->setAnchorIgnored(false);
        node->setAnchorPoint({anchorX, 0});
        node->setPosition({x, static_cast<float>(m_height)});
    };
    switch (alignment) {
    case FONT_ALIGNMENT_LEFT: place(0, kSide); break;
    case FONT_ALIGNMENT_RIGHT: place(1, width - kSide); break;
    default: place(0.5f, width / 2);
    }
}

void RZPopupWindow::setItemsPositionTo(const Items& items, float spacing, float offsetX,
                                       ITEM_ALIGN align, int columns, const Point& anchor) {
    if (items.empty()) {
        return;
    }
    const auto widthOf = [](const Node* item) {
        return item->getContentSize().width * item->getScaleX();
    };
    const float width = getContentSize().width;
    // The grid is measured by the first item. Three items 40 wide with spacing 5 and five columns
    // give a grid of 45 * 5 - 5 = 220 and a row of 130. In a window 288 wide the row begins at 34
    // for the left, at 79 when centred, and at 124 for the right, where it ends with the grid at
    // 254.
    const float grid = (widthOf(items[0]) + spacing) * static_cast<float>(columns) - spacing;
    float row = -spacing;
    for (const Node* item : items) {
        row += widthOf(item) + spacing;
    }
    float left = (width - (align == ITEM_ALIGN_CENTER ? row : grid)) / 2 + offsetX;
    if (align == ITEM_ALIGN_RIGHT) {
        left += grid - row;
    }
    for (Node* item : items) {
        const Size& size = item->getContentSize();
        item->setAnchorPoint(anchor);
        item->setPosition(
            {left + anchor.x * size.width, static_cast<float>(m_height) + anchor.y * size.height});
        left += widthOf(item) + spacing;
    }
}

void RZPopupWindow::addItem(Node* node, FONT_ALIGNMENT alignment) {
    // Placing comes before growing: the other way round the node would stand one row too high.
    setItemPositionTo(node, alignment);
    grow(node->getContentSize().height);
    addChild(node);
}

void RZPopupWindow::addItems(const Items& items, float spacing, float offsetX, ITEM_ALIGN align) {
    if (items.empty()) {
        return;
    }
    setItemsPositionTo(items, spacing, offsetX, align, kIconsInRow, {0, 0});
    // The first item's height counts for the whole row, so a taller one after it would reach into
    // the row above.
    grow(items[0]->getContentSize().height);
    for (Node* item : items) {
        addChild(item);
    }
}

// ---- texts ----

void RZPopupWindow::addTitle(const std::string& text, FONT_COLOR color) {
    const bool isSmall = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH &&
                         text.find('\n') != std::string::npos;
    addHeight(MARGIN);
    addLabel(text, color, isSmall ? FONT_PATTERN_14 : FONT_PATTERN_16_B);
    addHeight(MARGIN);
}

void RZPopupWindow::addTitleWithIcon(const std::string& text, const std::string& iconFile) {
    constexpr float kGap = 5;
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, FONT_PATTERN_16_B);
    engine::Sprite* icon = UtilityForLayout::safeCreateForCCSprite(iconFile);
    const Size& iconSize = icon->getContentSize();
    const Size& textSize = label->getContentSize();

    // Icon and text are centred as one.
    Node* title = Node::create();
    // An icon 20 wide and a text 100 wide make a title of 125, with the icon's middle at 10 and
    // the text's at 75. The height is the text's alone, so a higher icon reaches evenly into the
    // margins above and below.
    title->setContentSize({iconSize.width + kGap + textSize.width, textSize.height});
    icon->setPosition({iconSize.width / 2, textSize.height / 2});
    label->setPosition({iconSize.width + kGap + textSize.width / 2, textSize.height / 2});
    title->addChild(icon);
    title->addChild(label);
    addHeight(MARGIN);
    addItem(title);
    addHeight(MARGIN);
}

void RZPopupWindow::addLabel(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern,
                             FONT_ALIGNMENT alignment) {
    RZLabelTTF* const label = RZLabelTTF::createWithColor(text, pattern, color);
    // A long line gets smaller letters instead of leaving the window.
    const float room = getContentSize().width - 2 * kSide;
    // A label 320 wide in a window of 288 has room for 256 and is scaled to 0.8. Its row still
    // grows by the unscaled height.
    if (label->getContentSize().width > room) {
        label->setScale(room / label->getContentSize().width);
    }
    addItem(label, alignment);
}

void RZPopupWindow::addRichText(const std::string& text, float width, FONT_COLOR color,
                                FONT_PATTERN pattern, FONT_ALIGNMENT alignment,
                                AUTO_LINE_BREAK_TYPE breakType) {
    // m_isPlainText is read at this moment, so setPlainText() has to precede the texts it is for.
    // A width below 0 counts as 0, and a fraction is cut off.
    addItem(RZTextArea::createTextAreaAutoResizeHeight(text, std::max(std::trunc(width), 0.0f),
                                                       {.pattern = pattern,
                                                        .color = color,
                                                        .alignment = alignment,
                                                        .breakType = breakType,
                                                        .isPlain = m_isPlainText}));
}

void RZPopupWindow::addTextAreaTitle(const std::string& text, AUTO_LINE_BREAK_TYPE breakType,
                                     float width) {
    addHeight(MARGIN);
    addRichText(text, width > 0 ? width : getContentSize().width, FONT_COLOR_NORMAL,
                FONT_PATTERN_16_B, FONT_ALIGNMENT_CENTER, breakType);
    addHeight(MARGIN);
}

void RZPopupWindow::addColorLabel(const std::string& text, FONT_PATTERN pattern) {
    addTextArea(text, FONT_COLOR_NORMAL, pattern, AUTO_LINE_BREAK_CHARACTERS);
}

void RZPopupWindow::addTextArea(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern) {
    addTextArea(text, color, pattern, RZTextParser::getCurrentLanguageAutoLineBreakType());
}

void RZPopupWindow::addTextArea(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern,
                                AUTO_LINE_BREAK_TYPE breakType) {
    addRichText(text, getContentSize().width, color, pattern, FONT_ALIGNMENT_CENTER, breakType);
}

void RZPopupWindow::addTextAreaLeft(const std::string& text, FONT_COLOR color,
                                    FONT_PATTERN pattern) {
    // The text starts at kSide, so one as wide as the window would stick out on the right. Without
    // both sides, 288 leaves 256.
    addRichText(text, getContentSize().width - 2 * kSide, color, pattern, FONT_ALIGNMENT_LEFT,
                RZTextParser::getCurrentLanguageAutoLineBreakType());
}

void RZPopupWindow::addTextAreaWithInnerWidthMargin(const std::string& text, int margin,
                                                    FONT_COLOR color, FONT_PATTERN pattern,
                                                    AUTO_LINE_BREAK_TYPE breakType) {
    addRichText(text, getContentSize().width - 2 * kSide - static_cast<float>(margin), color,
                pattern, FONT_ALIGNMENT_CENTER, breakType);
}

// ---- pictures ----

void RZPopupWindow::addNewsLabel() {
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    // The label sinks 5 or 10 into the row below it, and the next row will stand 34 below the
    // label's top.
    addHeight(isJapanese ? -10 : -5);
    addItem(UtilityForLayout::safeCreateForCCSprite("common_news_label.png"));
    addHeight(-34);
}

void RZPopupWindow::addNaviCharacter() {
    addHeight(-3);
    // The picture's own height doesn't count in the end: from a height of 100 its foot is at 97
    // and the next row stands at 105. Its x is set after addItem(), which would centre it again.
    const int bottom = m_height;
    engine::Sprite* character =
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::common::POPUP_NAVI_CHARACTER);
    addItem(character);
    character->setPositionX(50);
    m_height = bottom + 8;
}

void RZPopupWindow::addCharacterIcon(const Items& icons) {
    for (Node* icon : icons) {
        // addItems() spaces by the scaled width but grows by the unscaled height, so icons 50 high
        // show as 40 and leave 10 free above them.
        icon->setScale(kIconScale);
    }
    const auto count = static_cast<int>(icons.size());
    // The last icons go in first, since they form the lowest row. Seven icons give first = 6 / 5 *
    // 5 = 5, a row of two at the left of the grid, then 0, the full row above it. Without icons
    // first would be 0 as well, hence the test of count.
    for (int first = (count - 1) / kIconsInRow * kIconsInRow; count > 0 && first >= 0;
         first -= kIconsInRow) {
        const Items row(icons.begin() + first,
                        icons.begin() + std::min(first + kIconsInRow, count));
        addItems(row, 5, 0, first == 0 ? ITEM_ALIGN_CENTER : ITEM_ALIGN_LEFT);
    }
}
