#pragma once

#include "engine/Sprite.h"
#include "framework/core/WeakPointer.h"

namespace lussetApp::ui {
class WNScrollView;
}

// How far beyond its track a scroll bar takes touches.
struct ScrollBarMargins {
    float left = 16;
    float right = 25;
    float top = 20;
    float bottom = 20;
};

// What the touch scroll bars have in common: a touch on the track sends the view to that share of
// its way.
class TouchScrollBarBody {
public:
    TouchScrollBarBody() = default;
    TouchScrollBarBody(lussetApp::ui::WNScrollView* view, engine::Sprite* track,
                       engine::Sprite* tab, const ScrollBarMargins& margins);

    // False when the touch lies elsewhere, or the bar is hidden.
    bool touch(const engine::Point& location);
    // The bar is seen only while there is something to scroll.
    void showOrHide();
    // The track's length as a share of the view's height.
    float lengthRatio() const;

private:
    engine::Rect trackInWorld() const;

    WeakPointer<lussetApp::ui::WNScrollView> m_view;
    engine::Ref<engine::Sprite> m_track;
    engine::Ref<engine::Sprite> m_tab;
    ScrollBarMargins m_margins;
};
