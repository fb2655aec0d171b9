#pragma once

#include "data/world/AreaInfo.h"
#include "data/world/WorldMapPaths.h"

// The ship's route over a world map, from island to island, where the ship is on it, and the speed
// at which it sails. A route can begin on the map before and end on the next one. Places on it are
// shares of its whole length, from 0 to 1, or the numbers of islands: -1 is the beginning of a way
// that comes from elsewhere.
class WorldMapMoveInfo {
public:
    // Islands behind one that isn't open are left out.
    void init(int mapTypeId, const std::vector<AreaInfo>& areas, const WorldMapPaths& paths);

    // ---- the way ----
    int getReachableAreaCount() const { return m_reachableAreas; }
    // -1 for what isn't there, also below.
    int convAreaIdToIdx(int areaId) const;
    int convIdxToAreaId(int index) const;
    bool isEndNode() const { return lastIndex() <= m_baseIndex; }
    // The maps that it comes from and leads to; 0 for none.
    int getPrevMapTypeId() const { return m_previousMapTypeId; }
    int getNextMapTypeId() const { return m_nextMapTypeId; }
    // Where the ship comes from the map before, and leaves for the next one; -1 and 2 for never.
    float getLeadInRatio() const { return m_leadInRatio; }
    float getLeadOutRatio() const { return m_leadOutRatio; }

    engine::Point getPointOfIdx(int index) const;
    engine::Point getPointInAll(float ratio) const;
    // The same along straight lines between the islands, for a ship that hurries.
    engine::Point getFastPointInAll(float ratio) const;
    float getRatioOfIdx(int index) const { return lengthTo(index) / m_length; }
    int ratioToIdx(float ratio, int direction) const;
    // Of a point on the way that leads on from an island. -1 before the beginning, 2 beyond the
    // end.
    float getBuoyRatio(int index, int pointIndex) const;
    // The points between the islands.
    std::vector<engine::Point> getBuoys() const;

    // ---- the ship ----
    int getCurrentIdx() const { return m_currentIndex; }
    float getCurrentRatio() const { return m_ratio; }
    engine::Point getCurrentPoint() const { return getPointInAll(m_ratio); }
    void setCurrentIdx(int index);
    int getNextIdx() const;
    // In points, to where it sails.
    float getDistanceLeft() const;

    // Sails to the next island in a direction; 0 is the one as before. False when there is none.
    bool movePosVelStart(int direction);
    // Sails on to another one.
    void forceSetMoveDstIdx(int index);
    // Every frame; true when it arrives.
    bool moveUpdate();
    // Follows a finger. False at the ends.
    bool addCurPosOfs(float delta);

private:
    // The way to an island from the one before, or beyond the last one.
    struct Segment {
        int areaId = -1;
        std::vector<engine::Point> points;
        std::vector<float> distances;  // of each from the one before
        float length = 0;
    };

    int toOwnNumber(int mapTypeId) const;
    bool isOnThisMap(const WorldMapPath::Step& step) const;
    void addLeadIn(const AreaInfo& first, const WorldMapPaths& paths);
    void addLeadOut(const AreaInfo& last, const WorldMapPaths& paths);
    void fill(Segment& segment, int areaId, const WorldMapPaths::Steps& steps);

    int lastIndex() const { return static_cast<int>(m_segments.size()) - 1; }
    int clampIndex(int index) const;
    float lengthTo(int index) const;
    engine::Point pointAt(float offset) const;

    int m_mapTypeId = 0;
    int m_previousMapTypeId = 0;
    int m_nextMapTypeId = 0;
    std::vector<Segment> m_segments{1};
    int m_baseIndex = 0;
    int m_reachableAreas = 0;
    float m_length = 1;
    float m_leadInRatio = -1;
    float m_leadOutRatio = 2;

    int m_currentIndex = 0;
    float m_ratio = 0;
    int m_direction = 0;
    int m_destination = 0;
    float m_startRatio = 0;
    float m_targetRatio = 0;
    float m_speed = 0;
    float m_covered = 0;
    int m_frame = 0;
};
