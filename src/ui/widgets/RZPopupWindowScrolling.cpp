/*
 * Fills a popup with content that may be larger than the room it gets: text that slides in place,
 * a text box that scrolls, and a grid of icons that scrolls. The slide texts and the icon panel go
 * in through addItem, while addScrollText adds its view as a child and calls grow itself.
 * buildScrollView only makes and places a view; its caller must attach it. The scroll views made
 * here take m_buttonPriority as their touch priority.
 */
#include <algorithm>
#include <cmath>

#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "ui/layout/Layout.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Size;

RZSlideText* RZPopupWindow::createSlideText(const std::string& text, int width, FONT_COLOR color,
                                            FONT_PATTERN pattern) {
    constexpr int kHeight = 40;
    RZSlideText* slideText = RZSlideText::create(text, {.width = width,
                                                        .height = kHeight,
                                                        .pattern = pattern,
                                                        .color = color,
                                                        .isPlain = m_isPlainText});
    slideText->startInnerScheduler();
    return slideText;
}

void RZPopupWindow::addSlideText(const std::string& text, int width, FONT_COLOR color,
                                 FONT_PATTERN pattern, FONT_ALIGNMENT alignment) {
    addItem(createSlideText(text, width, color, pattern), alignment);
}

void RZPopupWindow::addVerticalSlideText(const std::string& text, const rzlayout::Layout& layout,
                                         FONT_COLOR color) {
    RZVerticalSlideText* slideText = RZVerticalSlideText::create(text, layout, color);
    slideText->setPlainText(m_isPlainText);
    slideText->startInnerScheduler();
    addItem(slideText);
}

// Returns a view as wide as the node and at most maxHeight high: a node of 500 under a limit of
// 300 gets a view of 300, and one of 200 gets 200 and can't be dragged. The node must have its
// final size before the call. The view is centred across the popup with its bottom at the present
// m_height, so it has to be built before the popup grows.
LTScrollView* RZPopupWindow::buildScrollView(Node* node, float maxHeight) {
    const Size& size = node->getContentSize();
    LTScrollView* view =
        UtilityForScroll::createScrollView({size.width, std::min(size.height, maxHeight)}, node);
    if (size.height <= maxHeight) {
        // What fits can't be pulled out of the popup.
        view->setDirection(LTScrollView::NONE);
    }
    view->setAnchorPoint({0, 0});
    view->setTouchPriority(m_buttonPriority);
    view->setPosition({(getContentSize().width - size.width) / 2, static_cast<float>(m_height)});
    return view;
}

LTScrollView* RZPopupWindow::addScrollText(const std::string& text, float maxHeight,
                                           FONT_COLOR color, int backgroundColor, int width,
                                           FONT_PATTERN pattern) {
    constexpr int kScrollBarTag = 12321;
    // Plain text would show the tag as it stands, so there the colour goes in as plainColor
    // instead.
    const std::string colorTag = formatText("<col=%d>", static_cast<int>(color));
    RZPopupBoxSprite* box = RZPopupBoxSprite::create(
        m_isPlainText ? text : colorTag + text, {static_cast<float>(width), 30},
        {.pattern = pattern,
         .background = RZPopupBoxSprite::BACKGROUND_COLOR(backgroundColor),
         .breakType = m_lineBreakType,
         .isPlain = m_isPlainText,
         .plainColor = color});
    // Without a box nothing has been added and the popup keeps its height; callers must expect
    // null.
    if (!box) {
        return nullptr;
    }
    // The 30 above is only a starting height. The box must fit its text before buildScrollView
    // measures it.
    box->resizeHeightForLabel();
    LTScrollView* view = buildScrollView(box, maxHeight);
    addChild(view);
    UtilityForList::addVerticalScrollBar(this, view, kScrollBarTag);
    grow(view->getContentSize().height);
    return view;
}

void RZPopupWindow::addCharacterIconScrollView(const Items& icons) {
    constexpr size_t kMostWithoutScrolling = 10;
    constexpr float kViewHeight = 150;
    constexpr float kSpacing = 5;
    if (icons.size() <= kMostWithoutScrolling) {
        addCharacterIcon(icons);
        return;
    }
    const float width = getContentSize().width - 30;
    auto* panel = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, {width, kViewHeight});
    addItem(panel);

    // There are at least 11 icons here, so the first exists. Its size stands for all of them.
    const Size& size = icons[0]->getContentSize();
    const float cell = size.width * kIconScale + kSpacing;
    // The last column needs no spacing after it. With a width of 290, a cell of 55 and five in a
    // row, the icons take 5 * 55 - 5 = 270, which leaves 10 on either side.
    const float left = (width - (kIconsInRow * cell - kSpacing)) / 2;
    // Rounds up, so that a row begun counts in full: with five in a row, 11 icons give (11 + 4) /
    // 5 = 3 rows.
    const auto rows = static_cast<float>((icons.size() + kIconsInRow - 1) / kIconsInRow);
    Node* content = Node::create();
    content->setContentSize({width, rows * size.height});
    for (size_t i = 0; i < icons.size(); ++i) {
        const auto column = static_cast<float>(i % kIconsInRow);
        const auto row = static_cast<float>(i / kIconsInRow);
        icons[i]->setScale(kIconScale);
        icons[i]->setAnchorPoint({0, 0});
        // y grows upwards, so the first row gets the largest: of three rows, row 0 lies at two
        // heights and row 2 at 0.
        icons[i]->setPosition({left + column * cell, (rows - 1 - row) * size.height});
        content->addChild(icons[i]);
    }
    LTScrollView* view = UtilityForScroll::createScrollView({width, kViewHeight}, content);
    view->setTouchPriority(m_buttonPriority);
    view->setAnchorPoint({0, 0});
    panel->addChild(view);
    UtilityForList::addVerticalScrollBar(panel, view, 0, {.rightInset = 0});
}
