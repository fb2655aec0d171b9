#pragma once

#include <functional>

#include "engine/Node.h"

class AreaMapBgSprite;
class ColosseumHall;
class RZSSPlayer;
struct AreaMapObjectInfo;
struct MapArrival;
struct MapEntry;

// What lies behind the menu of a map: the area's picture, the things on it, and a sign where the
// chosen quest is. In a colosseum its champions stand there.
class AreaMapGround : public engine::Node {
public:
    static AreaMapGround* create(const MapArrival& place);
    bool init(const MapArrival& place);
    using Node::init;

    // When the player arrives on the special island.
    void zoomIn();
    void zoomOut();
    // Shows where the entry in the menu's frame is.
    void show(const MapEntry& entry);

    // ---- the colosseum ----
    // Has the champion come forward whose fights are looked at.
    void callForward(const MapEntry& champion);
    void letBack();
    // That champion leaves for the fight, and the hall grows darker; openLight() takes that back.
    void closeLight(std::function<void()> then);
    void openLight();

    void update(float dt) override;

private:
    void placeMarker(const MapEntry& entry);

    std::vector<AreaMapObjectInfo> m_objects;
    bool m_isOwnPictureShown = false;
    float m_ownPictureShare = 0;
    int64_t m_marked = 0;
    // Children.
    engine::Node* m_dark = nullptr;  // over the hall's picture
    AreaMapBgSprite* m_picture = nullptr;
    AreaMapBgSprite* m_ownPicture = nullptr;  // of some quests
    ColosseumHall* m_hall = nullptr;
    RZSSPlayer* m_marker = nullptr;
};
