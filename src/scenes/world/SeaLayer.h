#pragma once

#include <array>
#include <functional>

#include "data/world/Helm.h"
#include "data/world/WorldMapData.h"
#include "engine/Layer.h"
#include "scenes/world/SeaCamera.h"

class RZSSPlayer;
class SeaElements;
namespace engine {
class Sprite;
class TileMap;
}  // namespace engine

// The sea of a world map as it is seen from the ship, under a finger that pulls the ship along.
class SeaLayer : public engine::Layer {
public:
    // The helm outlives it.
    static SeaLayer* create(int mapId, const WorldMapData& data, Helm& helm,
                            std::function<bool()> mayTouch);
    bool init(int mapId, const WorldMapData& data, Helm& helm, std::function<bool()> mayTouch);
    using Layer::init;

    // Where the ship is now.
    void show(int steps);
    // A scene plays: wind and waves wait.
    void setStill(bool isStill);

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;
    void onEnter() override;
    void onExit() override;

private:
    engine::Sprite* addScenery(const char* pattern, int depth, const engine::Point& anchor, float y,
                               uint8_t opacity = 255);
    void addTiles();
    void addSky();
    void showTiles(const engine::Point& ship);
    void showSky(float sideways, float rise);
    void showWind(int steps);
    float getIslandScale() const;
    void letGo();

    int m_mapId = 0;
    Helm* m_helm = nullptr;
    std::function<bool()> m_mayTouch;
    SeaCamera m_camera;
    unsigned m_steps = 0;
    int m_restSteps = 0;
    int m_touchSteps = 0;
    bool m_isOnIsland = false;  // the finger
    bool m_isStill = false;
    int m_windSteps = 0;
    // Children; null without their files.
    SeaElements* m_elements = nullptr;
    std::array<engine::TileMap*, 9> m_tiles{};
    std::array<engine::Sprite*, 2> m_sky{};
    RZSSPlayer* m_waves = nullptr;
    std::array<RZSSPlayer*, 2> m_wind{};  // forward and back
};
