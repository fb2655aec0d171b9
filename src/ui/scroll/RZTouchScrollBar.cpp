#include "ui/scroll/RZTouchScrollBar.h"

RZTouchScrollBar* RZTouchScrollBar::create(LTScrollView* view, engine::Sprite* track,
                                           engine::Sprite* tab, const ScrollBarMargins& margins) {
    return engine::make<RZTouchScrollBar>(view, track, tab, margins);
}

bool RZTouchScrollBar::init(LTScrollView* view, engine::Sprite* track, engine::Sprite* tab,
                            const ScrollBarMargins& margins) {
    m_body = {view, track, tab, margins};
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    // Before the list itself.
    setTouchPriority(view->getTouchPriority() - 1);
    return LTScrollBar::init(view);
}

void RZTouchScrollBar::adjust() {
    m_body.showOrHide();
}

void RZTouchScrollBar::onEnter() {
    LTScrollBar::onEnter();
    adjust();
}

void RZTouchScrollBar::scrollViewDidScroll(const LTScrollView* view) {
    m_lengthRatio = m_body.lengthRatio();
    LTScrollBar::scrollViewDidScroll(view);
}

RZTouchScrollBarLayer* RZTouchScrollBarLayer::create(LTScrollView* view, engine::Sprite* track,
                                                     engine::Sprite* tab,
                                                     const ScrollBarMargins& margins) {
    return engine::make<RZTouchScrollBarLayer>(view, track, tab, margins);
}

bool RZTouchScrollBarLayer::init(LTScrollView* view, engine::Sprite* track, engine::Sprite* tab,
                                 const ScrollBarMargins& margins) {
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
