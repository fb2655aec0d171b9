#pragma once

#include <compare>

// A quest of an area. The same quest may lie in several areas.
struct QuestKey {
    int areaId = 0;
    int questId = 0;

    auto operator<=>(const QuestKey&) const = default;
};
