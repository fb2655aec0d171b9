/*
 * Sets up two touchable scroll bars that share the same kind of body, made of view, track, tab and
 * margins. One builds on the framework's scroll bar and handles scroll events; the other is a
 * plain layer. Both let the body decide whether to show when they enter the scene and when adjust
 * is called.
 */
#include "ui/scroll/RZTouchScrollBar.h"

#include "framework/ui/scroll/WNScrollView.h"

using lussetApp::ui::WNScrollView;

RZTouchScrollBar* RZTouchScrollBar::create(WNScrollView* view, engine::Sprite* track,
                                           engine::Sprite* tab, const ScrollBarMargins& margins) {
    return engine::make<RZTouchScrollBar>(view, track, tab, margins);
}

bool RZTouchScrollBar::init(WNScrollView* view, engine::Sprite* track, engine::Sprite* tab,
                            const ScrollBarMargins& margins) {
    m_body = {view, track, tab, margins};
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    // Hears touches before the list itself.
    setTouchPriority(view->getTouchPriority() - 1);
    return WNScrollBar::init(view, tab);
}

void RZTouchScrollBar::adjust() {
    m_body.showOrHide();
}

void RZTouchScrollBar::onEnter() {
    WNScrollBar::onEnter();
    // Judged anew at each entry, as the content may have changed meanwhile.
    adjust();
}

void RZTouchScrollBar::scrollViewDidScroll(WNScrollView* view) {
    // Refreshed ahead of the base class, so that its handling doesn't run with an old ratio.
    m_lengthRatio = m_body.lengthRatio();
    WNScrollBar::scrollViewDidScroll(view);
}

RZTouchScrollBarLayer* RZTouchScrollBarLayer::create(WNScrollView* view, engine::Sprite* track,
                                                     engine::Sprite* tab,
                                                     const ScrollBarMargins& margins) {
    return engine::make<RZTouchScrollBarLayer>(view, track, tab, margins);
}

bool RZTouchScrollBarLayer::init(WNScrollView* view, engine::Sprite* track, engine::Sprite* tab,
                                 const ScrollBarMargins& margins) {
    // Unlike the bar above, this init doesn't hand the tab to a scroll bar base class.
    m_body = {view, track, tab, margins};
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    setTouchPriority(view->getTouchPriority() - 1);
    return true;
}

void RZTouchScrollBarLayer::adjust() {
    m_body.showOrHide();
}

void RZTouchScrollBarLayer::onEnter() {
    Layer::onEnter();
    adjust();
}
