#pragma once

#include "engine/Sprite.h"
#include "resources/HeldResources.h"

// The picture of an area, behind its map and behind the screens that a quest there leads through.
class AreaMapBgSprite : public engine::Sprite {
public:
    // How large a hall is seen once a champion has come forward.
    static constexpr float NEAR = 1.25f;

    // Stands in the middle of the screen, and is empty where the picture is missing. "subBgId" is
    // for quests that have a picture of their own.
    static AreaMapBgSprite* create(int areaId, int subBgId = 0);
    static AreaMapBgSprite* createThumbnail(int areaId);

    // The special island comes nearer when the player arrives, and goes when he leaves.
    void zoomIn();
    void zoomOut();

private:
    static AreaMapBgSprite* createFrom(int areaId, const std::string& kind);

    HeldResources m_resources;
};
