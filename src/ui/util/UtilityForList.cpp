#include "ui/util/UtilityForList.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "ui/layout/common.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZTouchScrollBar.h"

using engine::Node;
using engine::Size;
using engine::Sprite;

namespace {

constexpr int kTrackTag = 32769;

}  // namespace

RZTouchScrollBar* UtilityForList::addVerticalScrollBar(Node* parent,
                                                       lussetApp::ui::WNScrollView* view, int tag,
                                                       const ScrollBarSettings& settings) {
    const rzlayout::Layout& trackLayout = rzlayout::common::SCROLL_BAR;
    Sprite* track = Sprite::create(trackLayout.getFilename());
    Sprite* tab = Sprite::create(rzlayout::common::SCROLL_TAB.getFilename());
    if (!track || !tab) {
        return nullptr;
    }
    const float viewHeight = view->getContentSize().height;
    const float length = settings.trackLength > 0 ? settings.trackLength : viewHeight;
    const float lowest = viewHeight - length;
    const float x = parent->getContentSize().width - settings.rightInset;
    track->setPosition({x, view->getPositionY() + lowest + length / 2});
    track->setScaleY(length / trackLayout.getRect().height);
    parent->addChild(track, view->getZOrder() + 1, kTrackTag);

    const Size& tabSize = tab->getContentSize();
    tab->setTextureRect({0, 0, tabSize.width, tabSize.height * settings.tabHeightRate});
    auto* bar = RZTouchScrollBar::create(view, track, tab, settings.touchMargins);
    bar->setPositionX(x);
    // The tab's middle travels, and stays half its height away from the ends.
    const float half = tab->getContentSize().height / 2;
    bar->setMinPosition(view->getPositionY() + lowest);
    bar->setTopMargin(half);
    bar->setBottomMargin(half);
    parent->addChild(bar, view->getZOrder() + 2, tag);
    return bar;
}

void UtilityForList::setNodeActionSlideinForListItem(int index, Node* node) {
    constexpr int kLastDelayed = 5;
    const engine::Point place = node->getPosition();
    const float width = engine::Director::instance().getWindowSize().width;
    node->setPosition(place + engine::Point{width, 0});
    node->stopAllActions();
    node->runAction(engine::Sequence::create(
        {engine::Delay::create(0.05f * static_cast<float>(std::min(index, kLastDelayed))),
         engine::MoveTo::create(0.085f, place)}));
}

LTScrollView* UtilityForScroll::createScrollView(const Size& viewSize, Node* content) {
    const Size& size = content->getContentSize();
    LTScrollView* view = LTScrollView::create(viewSize, size);
    content->setAnchorPoint({0, 0});
    content->setPosition({0, std::max(viewSize.height - size.height, 0.0f)});
    view->getContainer()->addChild(content);
    view->setAnchorIgnored(false);
    view->setTouchMode(engine::TouchMode::OneByOne);
    view->buildScrollView();
    return view;
}
