#include "framework/ui/list/WNPager.h"

#include <algorithm>

using engine::Size;
using engine::Touch;

namespace lussetApp::ui {
namespace {

// A touch that ends within so many frames is a flick.
constexpr int kFlickFrames = 15;

}  // namespace

WNPager* WNPager::create(const Size& pageSize, bool isLoop) {
    return engine::make<WNPager>(pageSize, isLoop);
}

bool WNPager::init(const Size& pageSize, bool isLoop) {
    if (!Layer::init()) {
        return false;
    }
    setContentSize(pageSize);
    m_isLoop = isLoop;
    m_list = WNListView::createHorizontal(pageSize, isLoop);
    m_list->getScrollView()->setSlideShare(0);
    m_list->getScrollView()->registerEventHandler(this);
    addChild(m_list);
    return true;
}

void WNPager::registerEventListener(const WeakPointer<WNPagerEventListener>& listener) {
    m_listeners.add(listener);
    m_list->registerEventListener(listener);
}

void WNPager::setTouchPriority(int priority) {
    Layer::setTouchPriority(priority);
    m_list->setTouchPriority(priority);
}

// ---- pages ----

bool WNPager::addItem(WNListViewItem* item) {
    const bool isAdded = m_list->addItem(item);
    m_list->showItem(getIndex(), false);
    return isAdded;
}

WNListViewItem* WNPager::addItem(engine::Node* node) {
    WNListViewItem* item = m_list->addItem(node);
    m_list->showItem(getIndex(), false);
    return item;
}

unsigned WNPager::getIndex() const {
    const auto count = static_cast<unsigned>(m_list->getItems().size());
    return count == 0 ? 0 : std::min(m_index, count - 1);
}

bool WNPager::setIndex(unsigned index, bool isAnimated) {
    if (!m_list->showItem(index, isAnimated)) {
        return false;
    }
    const unsigned old = getIndex();
    m_index = index;
    if (old != index) {
        m_listeners.tell([&](auto& listener) { listener.pageIndexChanged(this, old, index); });
    }
    return true;
}

// ---- touches ----

void WNPager::scrollViewTouchBegan(Touch*) {
    m_framesSinceTouch = 0;
    scheduleUpdate();
}

void WNPager::update(float) {
    if (++m_framesSinceTouch == kFlickFrames) {
        unscheduleUpdate();
    }
}

int WNPager::pagesToTurn(const Touch& touch) const {
    const bool isFlick = m_framesSinceTouch < kFlickFrames;
    const float needed =
        getContentSize().width * m_nextIndexLengthPer * (isFlick ? m_flickPart : 1);
    const float way = touch.getLocation().x - touch.getStartLocation().x;
    return !m_isFlickPaging ? 0 : way > needed ? -1 : way < -needed ? 1 : 0;
}

void WNPager::scrollViewTouchEnded(Touch* touch) {
    const int count = static_cast<int>(m_list->getItems().size());
    // In a loop of two pages the other one stands at one side only, so a turn has to end first.
    if (count == 0 || (m_isLoop && count <= 2 && m_list->isMoving())) {
        return;
    }
    const int target = static_cast<int>(getIndex()) + pagesToTurn(*touch);
    setIndex(m_isLoop ? (target + count) % count : std::clamp(target, 0, count - 1), true);
}

void WNPager::scrollViewTouchCancelled(Touch*) {
    m_list->showItem(getIndex(), true);
}

void WNPager::scrollViewTouchForceCancelled() {
    m_list->showItem(getIndex(), true);
}

}  // namespace lussetApp::ui
