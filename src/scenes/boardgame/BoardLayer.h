#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/Layer.h"

class BoardGame;
class BoardShip;
class BoardSpotNode;
struct BoardStep;
class MultiSsdPlayer;
class RZSSPlayer;
namespace engine {
class ZoomScrollView;
}

// The board itself: sea, spots and the ways between them, the ship and whoever hunts it. The player
// moves over it with a finger.
class BoardLayer : public engine::Layer {
public:
    using Done = std::function<void()>;

    static BoardLayer* create(const BoardGame& game);
    bool init(const BoardGame& game);
    using Layer::init;

    BoardShip& ship() { return *m_ship; }
    // Null for one that isn't there.
    BoardSpotNode* spot(int64_t id);
    void setScrollable(bool isScrollable);

    void lookAtShip(float seconds = 0);
    // The corner from which the view glides to the ship at the start of a voyage.
    void lookAtCorner();
    // The spot comes to that place on the screen, else to its middle.
    void lookAt(int64_t spot, float seconds, Done done);
    void lookAt(int64_t spot, const engine::Point& place, float seconds, Done done);

    void sail(int64_t to, Done done);
    // Arrows to where the ship may go; the choice is one of the spot's ways.
    void offerWays(const std::vector<int>& routes, std::function<void(int)> choose);
    void closeWays();
    void grow(const BoardStep& step, Done done);
    // Removes bosses on the way whom a card has beaten.
    void clearBosses(const std::vector<int64_t>& characterIds);
    void updateSigns();

    // ---- the intruder ----
    void dropIntruder(int64_t spot, Done done);
    void moveIntruder(int64_t to, Done done);
    void turnIntruder(int64_t towards);
    void breakBlock(int64_t block, Done done);
    // The intruder lets the ship go, or is blown away.
    void removeIntruder(bool isBeaten, Done done);

    void update(float dt) override;

private:
    void addSea();
    void addWays();
    void addSpots();
    void addIntruder();
    void showIntruder(const char* file, const engine::Point& from, const engine::Point& to);
    void tremble();
    void flyIntruder(const engine::Point& to, float seconds, float rest, Done done);
    engine::Point placeOf(int64_t spot) const;
    void raiseLevelBoard(int64_t shipSpot);
    void moveCamera(const engine::Point& point, const engine::Point& offset, float seconds);

    const BoardGame* m_game = nullptr;
    std::map<int64_t, BoardSpotNode*> m_spots;
    const engine::Node* m_followed = nullptr;  // by the view: the ship or the intruder
    float m_untilLook = 0;
    // Children.
    engine::ZoomScrollView* m_view = nullptr;
    engine::Layer* m_sea = nullptr;
    BoardShip* m_ship = nullptr;
    RZSSPlayer* m_intruder = nullptr;
    engine::Node* m_ways = nullptr;
};
