#pragma once

#include <functional>

class RZSSPlayer;

namespace engine {
class AtlasLabel;
class Node;
}  // namespace engine

namespace Quest {

class BattleRun;
struct TeamStatus;

// Closes over the ship while its skill is bound, and tells for how long.
class ShipBind {
public:
    ShipBind(engine::Node& chip, engine::Node& ship) : m_chip(chip), m_ship(ship) {}

    // Once a tick.
    void update(const TeamStatus& party);
    // So many turns of the bind were resisted. They show until the ship has been sealed for a
    // while; then "tell" is called.
    void keepShowing(int resisted, std::function<void()> tell);

private:
    // In this order; it opens at once.
    enum class Stage { Open, Threatened, Closing, Sealed };

    void open();
    void close();
    void seal();
    void moveShutter();

    engine::Node& m_chip;
    engine::Node& m_ship;
    Stage m_stage = Stage::Open;
    // Null while they aren't seen.
    RZSSPlayer* m_aura = nullptr;
    RZSSPlayer* m_shutter = nullptr;
    RZSSPlayer* m_seal = nullptr;
    engine::AtlasLabel* m_number = nullptr;
    int m_shownTurns = 0;
    int m_resisted = 0;
    int m_ticksSealed = 0;
    std::function<void()> m_tell;
};

// The bind of our ship, wherever that lies; null without one.
ShipBind* findShipBind(const BattleRun& run);

}  // namespace Quest
