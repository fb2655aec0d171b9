#include "framework/ui/scroll/WNScrollBar.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Color.h"
#include "framework/ui/scroll/WNScrollView.h"

using engine::Point;
using engine::Rect;
using engine::Touch;
using engine::TouchSet;

namespace lussetApp::ui {
namespace {

bool isVertical(const WNScrollView& view) {
    return view.getDirection() == WNScrollView::VERTICAL;
}

}  // namespace

WNScrollBar* WNScrollBar::create(WNScrollView* view, engine::Node* knob) {
    return engine::make<WNScrollBar>(view, knob);
}

bool WNScrollBar::init(WNScrollView* view, engine::Node* knob) {
    if (!knob) {
        return false;
    }
    m_view = view;
    m_knob = knob;
    addChild(knob);
    setPosition({isVertical(*view) ? view->getContentSize().width : 0, 0});
    view->registerEventHandler(this);
    place();
    return true;
}

// ---- place ----

float WNScrollBar::travel(const WNScrollView& view) const {
    const engine::Size& size = view.getContentSize();
    const float length = m_scrollValue.value_or(isVertical(view) ? size.height : size.width);
    return length * m_lengthRatio - m_topMargin - m_bottomMargin;
}

void WNScrollBar::scrollViewDidScroll(WNScrollView* view) {
    if (isVertical(*view)) {
        setPositionY(start() + travel(*view) * std::clamp(view->getScrollPerY(), 0.0f, 1.0f));
    } else if (view->getDirection() == WNScrollView::HORIZONTAL) {
        setPositionX(start() + travel(*view) * std::clamp(view->getScrollPerX(), 0.0f, 1.0f));
    }
}

void WNScrollBar::place() {
    if (m_view) {
        scrollViewDidScroll(m_view.get());
    }
}

void WNScrollBar::setTopMargin(float margin) {
    m_topMargin = margin;
    place();
}

void WNScrollBar::setBottomMargin(float margin) {
    m_bottomMargin = margin;
    place();
}

void WNScrollBar::setScrollValue(float length) {
    m_scrollValue = length;
    place();
}

void WNScrollBar::setMinPosition(float position) {
    m_minPosition = position;
    place();
}

// ---- fading ----

void WNScrollBar::enableAutoFadeOut(float duration, float delay) {
    m_isFading = true;
    m_fadeDuration = duration;
    m_fadeDelay = delay;
    showKnob();
    fadeOutLater();
}

void WNScrollBar::disableAutoFadeOut() {
    m_isFading = false;
    unschedule(&WNScrollBar::fadeOut);
}

void WNScrollBar::showKnob() {
    auto* tintable = dynamic_cast<engine::Tintable*>(m_knob);
    if (m_isFading && tintable) {
        m_knob->stopAllActions();
        tintable->setOpacity(255);
    }
}

void WNScrollBar::fadeOutLater() {
    unschedule(&WNScrollBar::fadeOut);
    if (m_isFading && isRunning()) {
        scheduleOnce(&WNScrollBar::fadeOut, m_fadeDelay);
    }
}

void WNScrollBar::onEnter() {
    Layer::onEnter();
    fadeOutLater();
}

void WNScrollBar::fadeOut(float) {
    // Whatever still moves asks again when it ends.
    const bool isBusy = m_touchId != kNoTouch || (m_view && m_view->isOperating());
    if (!isBusy && dynamic_cast<engine::Tintable*>(m_knob)) {
        m_knob->runAction(engine::FadeTo::create(m_fadeDuration, 0));
    }
}

void WNScrollBar::scrollViewTouchBegan(Touch*) {
    showKnob();
}

void WNScrollBar::scrollViewTouchCancelled(Touch*) {
    fadeOutLater();
}

void WNScrollBar::scrollViewTouchEnded(Touch*) {
    fadeOutLater();
}

void WNScrollBar::scrollViewTouchForceCancelled() {
    fadeOutLater();
}

void WNScrollBar::scrollViewSlideEnded(WNScrollView*) {
    fadeOutLater();
}

// ---- dragging ----

void WNScrollBar::enableBarTouch(float areaScale) {
    m_touchAreaScale = areaScale;
    setTouchEnabled(true);
}

void WNScrollBar::disableBarTouch() {
    m_touchAreaScale = 0;
    setTouchEnabled(false);
}

Rect WNScrollBar::touchArea(const WNScrollView& view) const {
    Rect area = getNodeToWorldTransform().apply(m_knob->getBoundingBox());
    if (isVertical(view)) {
        area.x -= area.width * (m_touchAreaScale - 1) / 2;
        area.width *= m_touchAreaScale;
    } else {
        area.y -= area.height * (m_touchAreaScale - 1) / 2;
        area.height *= m_touchAreaScale;
    }
    return area;
}

void WNScrollBar::forgetTouches() {
    if (m_touchId != kNoTouch) {
        m_touchId = kNoTouch;
        fadeOutLater();
    }
}

void WNScrollBar::ccTouchesBegan(const TouchSet& touches) {
    forgetTouches();
    if (m_view && touchArea(*m_view.get()).contains(touches[0]->getLocation())) {
        m_touchId = touches[0]->getId();
        showKnob();
    }
}

void WNScrollBar::ccTouchesMoved(const TouchSet& touches) {
    const Touch* touch = m_touchId == kNoTouch ? nullptr : findTouch(touches, m_touchId);
    WNScrollView* view = m_view.get();
    if (!touch || !view || travel(*view) <= 0) {
        return;
    }
    const Point share =
        (getPosition() + touch->getDelta() - Point{start(), start()}) / travel(*view);
    if (isVertical(*view)) {
        view->setScrollPerY(share.y);
    } else {
        view->setScrollPerX(share.x);
    }
}

void WNScrollBar::ccTouchesEnded(const TouchSet& touches) {
    if (findTouch(touches, m_touchId)) {
        forgetTouches();
    }
}

void WNScrollBar::ccTouchesCancelled(const TouchSet& touches) {
    ccTouchesEnded(touches);
}

bool WNScrollBar::scrollViewTouchWillMove(Touch*) {
    return m_touchId == kNoTouch;
}

}  // namespace lussetApp::ui
