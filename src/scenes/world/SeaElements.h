#pragma once

#include <vector>

#include "data/world/WorldMapData.h"
#include "data/world/WorldMapMoveInfo.h"
#include "engine/Node.h"

class RZSSPlayer;
class SeaCamera;
namespace engine {
class Sprite;
}

// The islands of a world map, what else stands on its sea, and the buoys along the way. What comes
// into view is made then.
class SeaElements : public engine::Node {
public:
    static SeaElements* create(int mapId, const WorldMapData& data, const WorldMapMoveInfo& way);
    bool init(int mapId, const WorldMapData& data, const WorldMapMoveInfo& way);
    using Node::init;

    struct Moment {
        engine::Point ship;
        int island = -1;        // where the ship lies
        float islandScale = 1;  // under the finger
        bool showsWayOn = false;
        unsigned steps = 0;
        bool isStill = false;  // buoys don't bob
    };
    void show(const SeaCamera& camera, const Moment& moment);

    // Whether a point of the screen lies on an island in reach.
    bool isOnIsland(const SeaCamera& camera, int island, const engine::Point& point) const;

private:
    enum class Kind { Island, Object, Buoy };
    struct Element {
        Kind kind = Kind::Object;
        int island = -1;
        std::string file;
        engine::Point place;
        bool isSolid = false;
        bool isOutOfReach = false;

        bool isMade = false;
        // Children; null without their files.
        engine::Sprite* sprite = nullptr;
        RZSSPlayer* player = nullptr;  // the same, if it moves
        RZSSPlayer* wayOn = nullptr;
        RZSSPlayer* fog = nullptr;
        engine::Node* bonus = nullptr;
        int opacity = 0;
    };

    void addBuoys(const WorldMapMoveInfo& way);
    void make(Element& element, int depth);
    void dress(Element& island);
    void addBonus(Element& island, const AreaInfo& area);
    static void hide(Element& element);
    void showElement(Element& element, int opacity, const Moment& moment);

    int m_mapId = 0;
    std::vector<AreaInfo> m_areas;
    int m_reachable = 0;
    std::vector<Element> m_elements;  // the farthest first
    size_t m_firstSeen = 0;
    size_t m_lastSeen = 0;
    int m_pressed = -1;
};
