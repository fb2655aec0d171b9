#pragma once

#include "ui/scroll/LTScrollBar.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/TouchScrollBarBody.h"

// A scroll bar that the player can drag: a track and a tab on it, both placed by the caller. The
// tab is a child and moves with the view; see UtilityForList for the usual one.
class RZTouchScrollBar : public LTScrollBar {
public:
    static RZTouchScrollBar* create(LTScrollView* view, engine::Sprite* track, engine::Sprite* tab,
                                    const ScrollBarMargins& margins);

    bool init(LTScrollView* view, engine::Sprite* track, engine::Sprite* tab,
              const ScrollBarMargins& margins);
    using LTScrollBar::init;

    // After the bar, its track or the view's content has changed.
    void adjust();

    void onEnter() override;
    bool ccTouchBegan(engine::Touch* touch) override { return m_body.touch(touch->getLocation()); }
    void ccTouchMoved(engine::Touch* touch) override { m_body.touch(touch->getLocation()); }
    void scrollViewDidScroll(const LTScrollView* view) override;

private:
    TouchScrollBarBody<LTScrollView> m_body;
};

// The touch alone, for a bar whose sprites the caller moves.
class RZTouchScrollBarLayer : public engine::Layer {
public:
    static RZTouchScrollBarLayer* create(LTScrollView* view, engine::Sprite* track,
                                         engine::Sprite* tab, const ScrollBarMargins& margins);

    bool init(LTScrollView* view, engine::Sprite* track, engine::Sprite* tab,
              const ScrollBarMargins& margins);
    using Layer::init;

    void adjust();

    void onEnter() override;
    bool ccTouchBegan(engine::Touch* touch) override { return m_body.touch(touch->getLocation()); }
    void ccTouchMoved(engine::Touch* touch) override { m_body.touch(touch->getLocation()); }

private:
    TouchScrollBarBody<LTScrollView> m_body;
};
