/*
 * Puts finished pages into a vertical list and passes the touches on them to PageTouch. init
 * builds the cards and adds them, then decides from their height whether the list has to clip.
 */
#include "scenes/arena/CardList.h"

#include "framework/core/KorvelCommon.h"
#include "ui/util/TouchPriority.h"

using namespace lussetApp::ui;

CardList* CardList::create(const engine::Rect& frame, const std::vector<CrewPage*>& cards) {
    return engine::make<CardList>(frame, cards);
}

bool CardList::init(const engine::Rect& frame, const std::vector<CrewPage*>& cards) {
    if (!Layer::init()) {
        return false;
    }
    m_list = WNListView::createVertical(frame.size());
    m_list->setPosition(frame.origin());
    m_list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_list->setTouchPriority(TouchPriority::LIST);
    for (CrewPage* const card : cards) {
        card->buildOnce();
        m_list->addItem(card);
    }
    // Those that fit stand still, and a hat may look out above them.
    WNScrollView* const view = m_list->getScrollView();
    view->setOverScrollAllowed(false);
    // Read after the last card is in, as the offset depends on their height. At 0 the cards fit
    // and nothing is clipped.
    view->setClipping(view->getMaxOffset().y > 0);
    addChild(m_list);
    m_list->registerEventListener(this);
    return true;
}

engine::Node* CardList::findCard(size_t index) const {
    // Null for an index past the end.
    return index < m_list->getItems().size() ? m_list->getItems()[index]->getNode() : nullptr;
}

void CardList::itemTouchBegan(WNListView*, WNListViewEventArgs* args) {
    // The cast holds because init adds nothing but CrewPages.
    m_touch.begin(static_cast<CrewPage*>(args->item->getNode()), args->touch);
}
