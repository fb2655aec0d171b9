#include "scenes/deck/CrewPage.h"

#include <algorithm>
#include <utility>

void CrewPage::buildOnce() {
    if (!std::exchange(m_isBuilt, true)) {
        build();
    }
}

const CrewPage::Area* CrewPage::find(const engine::Point& point) const {
    const auto area = std::ranges::find_if(
        m_areas, [&point](const Area& each) { return each.rect.contains(point); });
    return area == m_areas.end() ? nullptr : &*area;
}
