#pragma once

#include <optional>
#include <vector>

#include "data/world/WorldMapMoveInfo.h"
#include "db/models/master/world/MstWorldMapPathScenarioModel.h"

// Sails the ship over a world map: knows its way, the finger that pulls it, and what it comes upon.
// The speed is that of WorldMapMoveInfo.
class Helm {
public:
    enum class Event {
        Nothing,
        Started,
        Arrived,
        Edge,   // the next map lies ahead
        Scene,  // a buoy has something to tell
    };

    Helm() = default;
    Helm(WorldMapMoveInfo way, std::vector<BuoyScenario> buoys);

    // ---- one finger ----
    void touchBegan(engine::Point at);
    void touchMoved(engine::Point at);
    // On the island where the ship lies it may have been a tap.
    void touchEnded(engine::Point at, bool isOnIsland);
    void touchCancelled();
    // Once for each tap on the island.
    bool takeTap() { return std::exchange(m_isTapped, false); }
    bool isTouched() const { return m_touch != Touch::None; }

    // Once a frame, with the steps of 1/60 s that it took.
    Event update(int steps);
    // After a scene, over the edge, into a sea. An event follows in any case.
    void sailOn(int direction);

    bool isAtRest() const { return !m_isSailing && !m_isOver && m_touch <= Touch::Pressed; }
    // -1 and the number of those in reach are ends of the way without an island.
    int getIsland() const { return m_way.getCurrentIdx(); }
    bool isAtIsland() const;
    // 1 forward, -1 back, 0 as long as it has never sailed.
    int getDirection() const { return m_direction; }
    // The map beyond the edge.
    int getNextMap() const { return m_nextMap; }
    // Of the buoy that it has passed last; null without one.
    const BuoyScenario* getScene() const { return m_scene < 0 ? nullptr : &m_buoys[m_scene]; }
    const WorldMapMoveInfo& getWay() const { return m_way; }

private:
    enum class Touch { None, Pressed, Drags, Released };
    struct Trigger {
        float ratio;
        bool isArmed;
    };

    Event drag();
    Event push(float pull);
    Event look(bool hasArrived);
    Event arrive();
    int findEdge() const;
    bool passesBuoy();

    WorldMapMoveInfo m_way;
    std::vector<BuoyScenario> m_buoys;
    std::vector<Trigger> m_triggers;  // of each buoy
    float m_lastRatio = 0;
    int m_scene = -1;

    Touch m_touch = Touch::None;
    engine::Point m_start;
    engine::Point m_now;
    std::optional<engine::Point> m_before;  // a frame ago
    bool m_isTapped = false;

    int m_direction = 0;
    bool m_isSailing = false;
    bool m_isThereAlready = false;
    bool m_isOver = false;  // beyond the edge
    int m_nextMap = 0;
};
