#include "scenes/deck/CrewPage.h"

#include <algorithm>
#include <utility>

void CrewPage::buildOnce() {
    if (!std::exchange(m_isBuilt, true)) {
        build();
    }
}

const CrewPage::Area* CrewPage::find(const engine::Point& point) const {
    const engine::Point place = toOwnPlace(point);
    const auto area = std::ranges::find_if(
        m_areas, [&place](const Area& each) { return each.rect.contains(place); });
    return area == m_areas.end() ? nullptr : &*area;
}
