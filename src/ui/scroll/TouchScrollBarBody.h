#pragma once

#include <algorithm>

#include "engine/Sprite.h"

// How far beyond its track a scroll bar takes touches.
struct ScrollBarMargins {
    float left = 16;
    float right = 25;
    float top = 20;
    float bottom = 20;
};

// What the touch scroll bars have in common, whatever kind of view they scroll: a touch on the
// track sends the view to that share of its way.
template <class View>
class TouchScrollBarBody {
public:
    TouchScrollBarBody() = default;
    TouchScrollBarBody(View* view, engine::Sprite* track, engine::Sprite* tab,
                       const ScrollBarMargins& margins)
        : m_view(view), m_track(track), m_tab(tab), m_margins(margins) {}

    // False when the touch lies elsewhere.
    bool touch(const engine::Point& location) {
        const engine::Rect track = trackInWorld();
        const engine::Rect area(track.x - m_margins.left, track.y - m_margins.bottom,
                                track.width + m_margins.left + m_margins.right,
                                track.height + m_margins.bottom + m_margins.top);
        if (!m_track || !area.contains(location)) {
            return false;
        }
        if (isHorizontal()) {
            const float tab = m_tab ? m_tab->getTextureRect().width : 0;
            m_view->setScrollPerX(shareOf(location.x, track.midX(), track.width - tab));
        } else {
            const float tab = m_tab ? m_tab->getTextureRect().height : 0;
            m_view->setScrollPerY(shareOf(location.y, track.midY(), track.height - tab));
        }
        return true;
    }

    bool isEnableScroll() const {
        const engine::Point most = m_view->getMaxOffset();
        return (isHorizontal() ? most.x : most.y) > 0;
    }
    // The bar is seen only while there is something to scroll.
    void showOrHide() {
        for (engine::Sprite* sprite : {m_track.get(), m_tab.get()}) {
            if (sprite) {
                sprite->setVisible(isEnableScroll());
            }
        }
    }
    // Of the view's height, what the track has.
    float lengthRatio() const {
        const float height = m_view->getContentSize().height;
        const float track = m_track ? m_track->getTextureRect().height * m_track->getScaleY() : 0;
        return height > 0 && track > 0 ? track / height : 1;
    }

private:
    bool isHorizontal() const { return m_view->getDirection() == View::HORIZONTAL; }

    // Along the middle part that the tab's centre can reach.
    static float shareOf(float place, float middle, float length) {
        length = std::max(length, 0.0f);
        return std::clamp((place - (middle - length / 2)) / (length > 0 ? length : 1), 0.0f, 1.0f);
    }

    engine::Rect trackInWorld() const {
        if (!m_track) {
            return {};
        }
        return m_track->getNodeToWorldTransform().apply(
            engine::Rect({}, m_track->getTextureRect().size()));
    }

    engine::Ref<View> m_view;
    engine::Ref<engine::Sprite> m_track;
    engine::Ref<engine::Sprite> m_tab;
    ScrollBarMargins m_margins;
};
