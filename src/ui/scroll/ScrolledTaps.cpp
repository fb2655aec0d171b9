/*
 * Tells a tap on one of several areas from a scroll: the area under the finger is remembered at
 * the start, forgotten once the finger strays, and called at the end only if the finger is still
 * on it.
 */
#include "ui/scroll/ScrolledTaps.h"

#include <algorithm>
#include <utility>

#include "engine/Touch.h"

ScrolledTaps* ScrolledTaps::addTo(LTScrollView& view, std::vector<Area> areas) {
    ScrolledTaps* taps = engine::make<ScrolledTaps>();
    taps->m_areas = std::move(areas);
    view.addChild(taps);
    view.registerEventHandler(taps);
    return taps;
}

const ScrolledTaps::Area* ScrolledTaps::find(const engine::Touch& touch) const {
    const auto found = std::ranges::find_if(m_areas, [&touch](const Area& area) {
        const Node* parent = area.node->getParent();
        // The bounding box is in the parent's coordinates, hence the conversion. Where areas
        // overlap, the first in the list wins.
        return parent && area.node->getBoundingBox().contains(
                             parent->convertToNodeSpace(touch.getLocation()));
    });
    return found == m_areas.end() ? nullptr : &*found;
}

void ScrolledTaps::scrollViewTouchBegan(engine::Touch* touch) {
    m_start = touch->getLocation();
    m_touched = find(*touch);
}

void ScrolledTaps::scrollViewTouchMoved(engine::Touch* touch) {
    constexpr float kFingerTremble = 15;
    if (touch->getLocation().distance(m_start) > kFingerTremble) {
        // Final for this touch: coming back to the start doesn't make it a tap again.
        m_touched = nullptr;
    }
}

void ScrolledTaps::scrollViewTouchEnded(engine::Touch* touch) {
    const Area* const touched = std::exchange(m_touched, nullptr);
    if (touched && touched == find(*touch)) {
        const auto tapped = touched->tapped;  // which may end this view
        tapped();
    }
}
