/*
 * Builds the scroll bars, the slide-in of rows and the scroll view that list screens use. Both bar
 * builders load the pictures first and return null before anything is attached if one fails; then
 * they place the track themselves and leave the bar to createBar. One takes its measures from the
 * view and the settings, the other from the list's box and the common layout. Sliding in a list
 * runs the row's animation for one index after another.
 */
#include "ui/util/UtilityForList.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "framework/ui/list/WNListView.h"
#include "ui/layout/common.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZTouchScrollBar.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using lussetApp::ui::WNScrollView;
using rzlayout::common::SCROLL_BAR;
using rzlayout::common::SCROLL_TAB;

namespace {

// Tags the track in the parent; the caller's tag goes to the bar instead.
constexpr int kTrackTag = 32769;

// Both sprites are made when the struct is built, and either may be null, so areThere() has to be
// asked first.
struct Pictures {
    Sprite* track = Sprite::create(SCROLL_BAR.getFilename());
    Sprite* tab = Sprite::create(SCROLL_TAB.getFilename());

    bool areThere() const { return track && tab; }
};

RZTouchScrollBar* createBar(WNScrollView* view, const Pictures& pictures, float x, float lowest,
                            const ScrollBarMargins& touchMargins) {
    auto* bar = RZTouchScrollBar::create(view, pictures.track, pictures.tab, touchMargins);
    bar->setPositionX(x);
    // The tab's middle travels, and stays half its height away from the ends.
    const float half = pictures.tab->getContentSize().height / 2;
    bar->setMinPosition(lowest);
    bar->setTopMargin(half);
    bar->setBottomMargin(half);
    return bar;
}

}  // namespace

RZTouchScrollBar* UtilityForList::addVerticalScrollBar(Node* parent, WNScrollView* view, int tag,
                                                       const ScrollBarSettings& settings) {
    const Pictures pictures;
    if (!pictures.areThere()) {
        return nullptr;
    }
    const float viewHeight = view->getContentSize().height;
    const float length = settings.trackLength > 0 ? settings.trackLength : viewHeight;
    // The track hangs from the view's top: a view at 100 that is 400 high, with a track of 300,
    // gives 200, so the track spans 200 to 500.
    const float lowest = view->getPositionY() + viewHeight - length;
    const float width = parent->getContentSize().width;
    const float right = width > 0 ? width : engine::Director::instance().getWindowSize().width;
    const float x = right - settings.rightInset;
    pictures.track->setPosition({x, lowest + length / 2});
    pictures.track->setScaleY(length / SCROLL_BAR.getRect().height);
    parent->addChild(pictures.track, view->getZOrder() + 1, kTrackTag);

    const Size& tabSize = pictures.tab->getContentSize();
    // Cut before createBar, which takes half the tab's height for the margins.
    pictures.tab->setTextureRect({0, 0, tabSize.width, tabSize.height * settings.tabHeightRate});
    auto* bar = createBar(view, pictures, x, lowest, settings.touchMargins);
    parent->addChild(bar, view->getZOrder() + 2, tag);
    return bar;
}

RZTouchScrollBar* UtilityForList::addVerticalScrollBar(Node* parent,
                                                       lussetApp::ui::ScrolledItems* list, int tag,
                                                       float xOffset) {
    const Pictures pictures;
    if (!pictures.areThere()) {
        return nullptr;
    }
    const engine::Rect box = list->getBoundingBox();
    pictures.track->setPosition({SCROLL_BAR.getCenterPoint().x - xOffset, box.midY()});
    pictures.track->setScaleY(box.height / SCROLL_BAR.getRect().height);
    parent->addChild(pictures.track, list->getZOrder() - 1, kTrackTag);
    // The bar becomes a child of the list, so box.x turns the parent's x into the list's: 620 in
    // the parent is 600 in a list that starts at 20.
    auto* bar = createBar(list->getScrollView(), pictures,
                          SCROLL_TAB.getCenterPoint().x - box.x - xOffset, 0, {});
    list->addChild(bar, 0, tag);
    return bar;
}

void UtilityForList::setNodeActionSlideinForListItem(int index, Node* node) {
    constexpr int kLastDelayed = 5;
    const engine::Point place = node->getPosition();
    const float width = engine::Director::instance().getWindowSize().width;
    node->setPosition(place + engine::Point{width, 0});
    node->stopAllActions();
    // Row 3 waits 0.15 seconds; from row 5 on the wait stays at 0.25, so later rows start
    // together.
    node->runAction(engine::Sequence::create(
        {engine::Delay::create(0.05f * static_cast<float>(std::min(index, kLastDelayed))),
         engine::MoveTo::create(0.085f, place)}));
}

void UtilityForList::setListViewSlidein(const lussetApp::ui::WNListView* list, int count) {
    const auto& items = list->getItems();
    const auto all = static_cast<int>(items.size());
    // With 8 rows, -1 and 20 both give 8, and 0 moves none.
    for (int i = 0; i < (count < 0 ? all : std::min(count, all)); ++i) {
        setNodeActionSlideinForListItem(i, items[i]->getNode());
    }
}

LTScrollView* UtilityForScroll::createScrollView(const Size& viewSize, Node* content) {
    const Size& size = content->getContentSize();
    LTScrollView* view = LTScrollView::create(viewSize, size);
    content->setAnchorPoint({0, 0});
    // Content lower than the view is pushed up to its top: 300 in a view of 400 sits at 100.
    // Higher content starts at 0.
    content->setPosition({0, std::max(viewSize.height - size.height, 0.0f)});
    view->getContainer()->addChild(content);
    view->setAnchorIgnored(false);
    view->setTouchMode(engine::TouchMode::OneByOne);
    view->buildScrollView();
    return view;
}
