#pragma once

#include <map>
#include <optional>
#include <vector>

#include "data/trail/TrailGrid.h"
#include "framework/json/JsonTree.h"

// The map of a run on a trail: columns of grids, from the start to the boss.
class TrailMap {
public:
    using Levels = std::map<int64_t, int>;  // beaten, by the grid's id

    // Nothing when the server's list can't be played: a grid without its row, or a column without
    // grids.
    static std::optional<TrailMap> create(const std::vector<JsonTree>& pages, const Levels& beaten);

    const std::map<int, TrailGrid>& grids() const { return m_grids; }
    const TrailGrid* find(int number) const;
    TrailGrid* find(int number);
    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    int countInColumn(int column) const;

    // Where the crew stands.
    int getCrewsGrid() const;
    const TrailGrid* getGoal() const;
    bool isConnected(int from, int to) const;

private:
    int getLine(const TrailGrid& grid) const;
    bool isNextByLines(const TrailGrid& from, const TrailGrid& to) const;

    int m_width = 0;
    int m_height = 0;
    std::map<int, TrailGrid> m_grids;
};

std::vector<TrailReward> readTrailRewards(yajl_val rewards);
