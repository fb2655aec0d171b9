/*
 * Keeps the knob's layer in step with a scroll view. init puts it at the view's right edge and
 * registers it as a listener; from then on each scroll event turns the scrolled share into a
 * coordinate on the axis of scrolling.
 */
#include "ui/scroll/LTScrollBar.h"

#include <algorithm>

#include "ui/scroll/LTScrollView.h"

LTScrollBar* LTScrollBar::create(LTScrollView* view) {
    return engine::make<LTScrollBar>(view);
}

bool LTScrollBar::init(LTScrollView* view) {
    const engine::Size& size = view->getContentSize();
    setPosition({size.width, size.height * view->getScrollPerY()});
    view->registerEventHandler(this);
    return true;
}

void LTScrollBar::scrollViewDidScroll(const LTScrollView* view) {
    const bool isVertical = view->getDirection() == LTScrollView::VERTICAL;
    if (!isVertical && view->getDirection() != LTScrollView::HORIZONTAL) {
        return;
    }
    const engine::Size& size = view->getContentSize();
    const float length = m_scrollValue.value_or(isVertical ? size.height : size.width);
    // With a length of 200, a ratio of 1 and margins of 10, the travel is 180, so a share of 0.5
    // gives the place 100.
    const float travel = length * m_lengthRatio - m_topMargin - m_bottomMargin;
    const float share =
        std::clamp(isVertical ? view->getScrollPerY() : view->getScrollPerX(), 0.0f, 1.0f);
    const float place = m_minPosition + m_bottomMargin + travel * share;
    if (isVertical) {
        setPositionY(place);
    } else {
        setPositionX(place);
    }
}
