/*
 * Shows the pages of crews in a WNPager and builds them as they come near: the current one and its
 * neighbours at once, the others by a timer if the options ask for it. The list's touch events are
 * passed to m_touch, which gets the current page when a finger comes down. m_pages and the pager's
 * items must keep the same order, since one index serves both.
 */
#include "scenes/deck/CrewPager.h"

#include <algorithm>

#include "framework/core/KorvelCommon.h"
#include "ui/layout/Layout.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/TouchPriority.h"

using namespace lussetApp::ui;

CrewPager* CrewPager::create(Options options) {
    return engine::make<CrewPager>(std::move(options));
}

bool CrewPager::init(Options options) {
    if (!Layer::init()) {
        return false;
    }
    m_pages = std::move(options.pages);
    m_turned = std::move(options.turned);
    const engine::Rect frame = options.frame.getRect();
    m_pager = WNPager::create(frame.size(), options.isLoop && m_pages.size() > 1);
    m_pager->setPosition(frame.origin());
    m_pager->setNextIndexLengthPer(options.threshold);
    m_pager->getListView()->getScrollView()->setClipping(false);
    m_pager->getListView()->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_pager->setTouchPriority(TouchPriority::LIST);
    for (CrewPage* const page : m_pages) {
        page->setContentSize(frame.size());
        m_pager->addItem(page);
    }
    addChild(m_pager);
    if (!m_pages.empty()) {
        // A first page beyond the end becomes the last: with 5 pages, 9 turns into 4. Without
        // pages, size() - 1 would wrap around, hence the check above.
        m_pager->setIndex(static_cast<unsigned>(std::min(options.first, m_pages.size() - 1)),
                          false);
        m_pages[getIndex()]->buildOnce();
        buildNeighbours();
    }
    // Registered only after the first index is set, so the pages are built by hand above.
    m_pager->registerEventListener(this);
    if (options.buildsAll) {
        constexpr float kInterval = 0.5f;
        schedule(&CrewPager::buildNext, kInterval);
    }
    return true;
}

CrewPage* CrewPager::getPage() const {
    return m_pages.empty() ? nullptr : m_pages[getIndex()];
}

std::vector<std::function<engine::Node*()>> CrewPager::liftSkill(const engine::Node& screen,
                                                                 CrewPage::Skill skill) {
    constexpr size_t kMostParts = 2;
    std::vector<std::function<engine::Node*()>> parts;
    for (size_t i = 0; i < kMostParts; ++i) {
        // Looks for the pager only when called, and so finds the page shown then. The screen must
        // still exist. A part that the page doesn't have gives null.
        parts.push_back([&screen, skill, i]() -> engine::Node* {
            const auto* const pager = LessonTargets::findBelow<CrewPager>(screen);
            const CrewPage* const page = pager ? pager->getPage() : nullptr;
            const auto found = page ? page->findSkill(skill) : std::vector<engine::Node*>();
            return i < found.size() ? found[i] : nullptr;
        });
    }
    return parts;
}

void CrewPager::turn(int direction) {
    // Goes from the last page to the first even when the pager doesn't loop.
    if (m_pages.size() > 1) {
        m_pager->setIndex(static_cast<unsigned>(neighbour(direction)), true);
    }
}

void CrewPager::setTouchable(bool isTouchable) {
    m_pager->getListView()->getScrollView()->setTouchEnabled(isTouchable);
}

size_t CrewPager::neighbour(int direction) const {
    // Adding the size first keeps the unsigned sum from wrapping: from page 0 of 5 to the left is
    // (0 + 5 - 1) % 5 = 4. There must be at least one page; a single page is its own neighbour.
    return (getIndex() + m_pages.size() + direction) % m_pages.size();
}

// ---- pages --------------------------------------------------------------------------------------

void CrewPager::buildNeighbours() {
    m_pages[neighbour(1)]->buildOnce();
    m_pages[neighbour(-1)]->buildOnce();
}

void CrewPager::buildNext(float) {
    // Builds at most one page per tick and none while the pager moves. The timer stops itself once
    // nothing is left.
    const auto next =
        std::ranges::find_if(m_pages, [](const CrewPage* page) { return !page->isBuilt(); });
    if (next == m_pages.end()) {
        unschedule(&CrewPager::buildNext);
    } else if (!isMoving()) {
        (*next)->buildOnce();
    }
}

void CrewPager::pageIndexChanged(WNPager*, unsigned, unsigned newIndex) {
    // The page is built before m_turned hears of it, so the listener finds it complete.
    m_pages[newIndex]->buildOnce();
    buildNeighbours();
    if (m_turned) {
        m_turned(newIndex);
    }
}

// ---- touches ------------------------------------------------------------------------------------

void CrewPager::itemTouchBegan(WNListView*, WNListViewEventArgs* args) {
    m_touch.begin(getPage(), args->touch);
}

void CrewPager::itemTouchCancelled(WNListView*, WNListViewEventArgs*) {
    m_touch.letGo();
}

void CrewPager::itemTouchEnded(WNListView*, WNListViewEventArgs*) {
    m_touch.letGo();
}

void CrewPager::itemTouchSelected(WNListView*, WNListViewEventArgs*) {
    m_touch.select();
}

void CrewPager::itemLongTouched(WNListView*, WNListViewEventArgs*) {
    m_touch.hold();
}
