#pragma once

#include <vector>

#include "engine/Geometry.h"

// A way over the sea from one island to another. Islands go by their numbers in the story, also on
// the maps of the voyage.
struct WorldMapPath {
    struct Step {
        int mapTypeId = -1;  // a way can lead to the next map
        engine::Point point;
    };

    int fromAreaId = -1;
    int toAreaId = -1;
    std::vector<Step> steps;
    bool isEnabled = false;  // both islands are open
};

// The ways of one world map.
class WorldMapPaths {
public:
    using Steps = std::vector<WorldMapPath::Step>;

    WorldMapPaths() = default;
    explicit WorldMapPaths(std::vector<WorldMapPath> paths) : m_paths(std::move(paths)) {}
    static WorldMapPaths load(int mapTypeId);

    size_t getPathCount() const { return m_paths.size(); }
    // From the first island to the second; empty when no way joins them.
    Steps getPositionListFrom2Area(int areaId, int otherId) const;
    bool isEnablePathBy2Area(int areaId, int otherId) const;
    // The way that leads on from an island, or back. It begins at the island.
    Steps getPositionListFromAreaAndDirection(int areaId, bool isForward) const;
    bool isEnablePathByAreaAndDirection(int areaId, bool isForward) const;
    // -1 when no way joins them.
    float getDistance(int areaId, int otherId) const;

private:
    const WorldMapPath* find(int areaId, int otherId) const;
    const WorldMapPath* findEnd(int areaId, bool isForward) const;

    std::vector<WorldMapPath> m_paths;
};
