/*
 * Builds a page's content when it is first needed, and finds the area under a finger among those
 * the page has gathered.
 */
#include "scenes/deck/CrewPage.h"

#include <algorithm>
#include <utility>

#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/UtilityForLayout.h"

void CrewPage::buildOnce() {
    // The flag is set before build() runs, so a nested call can't build twice.
    if (!std::exchange(m_isBuilt, true)) {
        build();
    }
}

void CrewPage::addPushButton(const rzlayout::Layout& picture, const rzlayout::Layout& place,
                             std::function<void()> tap) {
    constexpr float kPushed = 1.1f;
    engine::Node* button = UtilityForLayout::createSpriteFromRZLayout(picture);
    addChild(button);
    m_areas.push_back(
        {.rect = place.getRect(), .tap = std::move(tap), .press = [button](bool isDown) {
             if (isDown) {
                 UIAnimation::buttonPushActionWithScale(button, kPushed);
             }
         }});
}

// Where areas overlap, the first one added wins. The result points into m_areas, so adding areas
// may invalidate it.
const CrewPage::Area* CrewPage::find(const engine::Point& point) const {
    const engine::Point place = toOwnPlace(point);
    const auto area = std::ranges::find_if(
        m_areas, [&place](const Area& each) { return each.rect.contains(place); });
    return area == m_areas.end() ? nullptr : &*area;
}
