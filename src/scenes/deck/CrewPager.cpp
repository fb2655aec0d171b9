#include "scenes/deck/CrewPager.h"

#include <algorithm>

#include "engine/Touch.h"
#include "framework/core/KorvelCommon.h"
#include "ui/layout/Layout.h"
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
        m_pager->setIndex(static_cast<unsigned>(std::min(options.first, m_pages.size() - 1)),
                          false);
        m_pages[getIndex()]->buildOnce();
        buildNeighbours();
    }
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

void CrewPager::turn(int direction) {
    if (m_pages.size() > 1) {
        m_pager->setIndex(static_cast<unsigned>(neighbour(direction)), true);
    }
}

void CrewPager::setTouchable(bool isTouchable) {
    m_pager->getListView()->getScrollView()->setTouchEnabled(isTouchable);
}

size_t CrewPager::neighbour(int direction) const {
    return (getIndex() + m_pages.size() + direction) % m_pages.size();
}

// ---- pages --------------------------------------------------------------------------------------

void CrewPager::buildNeighbours() {
    m_pages[neighbour(1)]->buildOnce();
    m_pages[neighbour(-1)]->buildOnce();
}

void CrewPager::buildNext(float) {
    const auto next =
        std::ranges::find_if(m_pages, [](const CrewPage* page) { return !page->isBuilt(); });
    if (next == m_pages.end()) {
        unschedule(&CrewPager::buildNext);
    } else if (!isMoving()) {
        (*next)->buildOnce();
    }
}

void CrewPager::pageIndexChanged(WNPager*, unsigned, unsigned newIndex) {
    m_pages[newIndex]->buildOnce();
    buildNeighbours();
    if (m_turned) {
        m_turned(newIndex);
    }
}

// ---- touches ------------------------------------------------------------------------------------

void CrewPager::itemTouchBegan(WNListView*, WNListViewEventArgs* args) {
    const CrewPage* const page = getPage();
    const CrewPage::Area* const area =
        page && args->touch ? page->find(args->touch->getLocation()) : nullptr;
    m_touched = area ? *area : CrewPage::Area();
    m_isHeld = false;
    if (m_touched.press) {
        m_touched.press(true);
    }
}

void CrewPager::letGo() {
    if (const auto press = std::exchange(m_touched.press, {})) {
        press(false);
    }
}

void CrewPager::itemTouchCancelled(WNListView*, WNListViewEventArgs*) {
    letGo();
}

void CrewPager::itemTouchEnded(WNListView*, WNListViewEventArgs*) {
    letGo();
}

void CrewPager::itemTouchSelected(WNListView*, WNListViewEventArgs*) {
    const auto tap = std::exchange(m_touched, {}).tap;
    if (tap && !m_isHeld) {
        tap();
    }
}

void CrewPager::itemLongTouched(WNListView*, WNListViewEventArgs*) {
    if (const auto hold = m_touched.hold) {
        m_isHeld = true;
        letGo();
        hold();
    }
}
