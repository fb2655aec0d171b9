/*
 * Puts the pages into a WNPager and adds a pair of dots for each page and two arrows around it.
 * The pager reports a turn through pageIndexChanged, and updateNavigation then shows the dots and
 * arrows that fit the new index. The pager holds the current page, so no copy of the index is kept
 * here.
 */
#include "ui/widgets/RZPagerView.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

using engine::Sprite;
using lussetApp::ui::WNPager;

namespace {

constexpr engine::Point kPages{22, 50};
constexpr float kArrowX = 3;
constexpr float kDotsHeight = 34;
constexpr float kLargestDotSpacing = 30;
constexpr engine::Size kEmptySize{247, 250};
// A short drag turns the page, however slow it is.
constexpr float kTurningShare = 1.0f / 20;

}  // namespace

RZPagerView* RZPagerView::create(const std::vector<Node*>& pages) {
    return engine::make<RZPagerView>(pages);
}

bool RZPagerView::init(const std::vector<Node*>& pages) {
    if (!Layer::init()) {
        return false;
    }
    // The first page sets the size for all, so pages should be equally large.
    const engine::Size size = pages.empty() ? kEmptySize : pages[0]->getContentSize();
    m_pager = WNPager::create(size, false);
    m_pager->setNextIndexLengthPer(kTurningShare, 1);
    m_pager->setPosition(kPages);
    m_pager->registerEventListener(this);
    const float middle = kPages.x + size.width / 2;
    // Many dots move closer together to fit the width: 10 pages on 240 points get 24 each, while 4
    // pages would get 60 and are held to 30.
    const float spacing =
        std::min(kLargestDotSpacing, size.width / static_cast<float>(pages.size()));
    for (size_t i = 0; i < pages.size(); ++i) {
        m_pager->addItem(pages[i]);
        const auto addDot = [&](const char* file) {
            Sprite* dot = UtilityForLayout::safeCreateForCCSprite(file);
            // Places lie evenly around the middle: 4 pages give -1.5, -0.5, 0.5 and 1.5.
            const float place = static_cast<float>(i) - static_cast<float>(pages.size() - 1) / 2;
            dot->setPosition({middle + place * spacing, kDotsHeight});
            addChild(dot);
            return dot;
        };
        // Both dots of a page lie in the same spot, and at most one of them is visible.
        m_dots.push_back(
            {addDot("common_help_mark_swipe_on.png"), addDot("common_help_mark_swipe_off.png")});
    }
    const auto addArrow = [&](const char* file, float x) {
        Sprite* arrow = UtilityForLayout::safeCreateForCCSprite(file);
        arrow->setAnchorPoint({0, 0.5f});
        arrow->setPosition({x, kPages.y + size.height / 2});
        addChild(arrow);
        return arrow;
    };
    m_leftArrow = addArrow("common_left_arrow.png", kArrowX);
    m_rightArrow = addArrow("common_right_arrow.png", kPages.x + size.width - kArrowX);
    addChild(m_pager);
    // Dots and arrows all start visible, so they are set for the first page here.
    updateNavigation();
    return true;
}

void RZPagerView::setTouchPriority(int priority) {
    Layer::setTouchPriority(priority);
    // Needs the pager, so it may be called only after init has made it.
    m_pager->setTouchPriority(priority);
}

void RZPagerView::updateNavigation() {
    const size_t current = m_pager->getIndex();
    for (size_t i = 0; i < m_dots.size(); ++i) {
        m_dots[i].on->setVisible(m_dots.size() > 1 && i == current);
        m_dots[i].off->setVisible(m_dots.size() > 1 && i != current);
    }
    m_leftArrow->setVisible(current > 0);
    // Adding to the index, rather than taking one from the count, keeps the unsigned numbers from
    // wrapping when there are no pages.
    m_rightArrow->setVisible(current + 1 < m_dots.size());
}

void RZPagerView::pageIndexChanged(WNPager*, unsigned, unsigned newIndex) {
    updateNavigation();
    // Only a reported page change gets here: setting the callback while the last page is already
    // up doesn't call it.
    if (newIndex + 1 == m_dots.size() && m_lastPage) {
        m_lastPage();
    }
}
