/*
 * Turns a touch on or near a scroll bar's track into a scroll position of the view. touch() widens
 * the track's world rectangle by the margins and has shareOf() work out the share along it; it
 * moves the view, not the tab. The public methods check for a missing view or sprite before they
 * use it.
 */
#include "ui/scroll/TouchScrollBarBody.h"

#include <algorithm>

#include "framework/ui/scroll/WNScrollView.h"

using engine::Point;
using engine::Rect;
using lussetApp::ui::WNScrollView;

namespace {

// Along the middle part that the tab's centre can reach.
float shareOf(float place, float middle, float length) {
    // The tab's centre stays half a tab away from both ends. On a track from 0 to 100 with a tab
    // of 20, length is 80 and place 30 gives (30 - 10) / 80 = 0.25; up to 10 it is 0, from 90 on
    // it is 1. A tab as long as the track leaves a length of 0, and 1 replaces it as the divisor.
    length = std::max(length, 0.0f);
    return std::clamp((place - (middle - length / 2)) / (length > 0 ? length : 1), 0.0f, 1.0f);
}

}  // namespace

TouchScrollBarBody::TouchScrollBarBody(WNScrollView* view, engine::Sprite* track,
                                       engine::Sprite* tab, const ScrollBarMargins& margins)
    : m_view(view), m_track(track), m_tab(tab), m_margins(margins) {}

Rect TouchScrollBarBody::trackInWorld() const {
    return m_track->getNodeToWorldTransform().apply(Rect({}, m_track->getTextureRect().size()));
}

bool TouchScrollBarBody::touch(const Point& location) {
    if (!m_view || !m_track || !m_track->isVisibleInTree()) {
        return false;
    }
    const Rect track = trackInWorld();
    const Rect area(track.x - m_margins.left, track.y - m_margins.bottom,
                    track.width + m_margins.left + m_margins.right,
                    track.height + m_margins.bottom + m_margins.top);
    if (!area.contains(location)) {
        return false;
    }
    const engine::Size tab = m_tab ? m_tab->getTextureRect().size() : engine::Size();
    if (m_view->getDirection() == WNScrollView::HORIZONTAL) {
        m_view->setScrollPerX(shareOf(location.x, track.midX(), track.width - tab.width));
    } else {
        m_view->setScrollPerY(shareOf(location.y, track.midY(), track.height - tab.height));
    }
    return true;
}

void TouchScrollBarBody::showOrHide() {
    // Without a view the way counts as zero, which hides both sprites.
    const Point most = m_view ? m_view->getMaxOffset() : Point();
    const bool isHorizontal = m_view && m_view->getDirection() == WNScrollView::HORIZONTAL;
    for (engine::Sprite* sprite : {m_track.get(), m_tab.get()}) {
        if (sprite) {
            sprite->setVisible((isHorizontal ? most.x : most.y) > 0);
        }
    }
}

float TouchScrollBarBody::lengthRatio() const {
    const float height = m_view ? m_view->getContentSize().height : 0;
    const float track = m_track ? m_track->getTextureRect().height * m_track->getScaleY() : 0;
    // The ratio falls back to 1 when either length is missing or zero.
    return height > 0 && track > 0 ? track / height : 1;
}
