#pragma once

#include "framework/ui/scroll/WNScrollBar.h"
#include "ui/scroll/TouchScrollBarBody.h"

// A scroll bar that the player can drag: a track and a tab on it, both placed by the caller. The
// tab is a child and moves with the view; see UtilityForList for the usual one.
class RZTouchScrollBar : public lussetApp::ui::WNScrollBar {
public:
    static RZTouchScrollBar* create(lussetApp::ui::WNScrollView* view, engine::Sprite* track,
                                    engine::Sprite* tab, const ScrollBarMargins& margins);

    bool init(lussetApp::ui::WNScrollView* view, engine::Sprite* track, engine::Sprite* tab,
              const ScrollBarMargins& margins);
    using WNScrollBar::init;

    // To be called after the bar, its track or the view's content has changed.
    void adjust();

    void onEnter() override;
    bool ccTouchBegan(engine::Touch* touch) override { return m_body.touch(touch->getLocation()); }
    void ccTouchMoved(engine::Touch* touch) override { m_body.touch(touch->getLocation()); }
    void scrollViewDidScroll(lussetApp::ui::WNScrollView* view) override;

private:
    TouchScrollBarBody m_body;
};

// Screens know the bar of a virtual list by this name.
using WNTouchScrollBar = RZTouchScrollBar;

// The touch alone, for a bar whose sprites the caller moves.
class RZTouchScrollBarLayer : public engine::Layer {
public:
    static RZTouchScrollBarLayer* create(lussetApp::ui::WNScrollView* view, engine::Sprite* track,
                                         engine::Sprite* tab, const ScrollBarMargins& margins);

    bool init(lussetApp::ui::WNScrollView* view, engine::Sprite* track, engine::Sprite* tab,
              const ScrollBarMargins& margins);
    using Layer::init;

    void adjust();

    void onEnter() override;
    bool ccTouchBegan(engine::Touch* touch) override { return m_body.touch(touch->getLocation()); }
    void ccTouchMoved(engine::Touch* touch) override { m_body.touch(touch->getLocation()); }

private:
    TouchScrollBarBody m_body;
};
