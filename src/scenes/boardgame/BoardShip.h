#pragma once

#include <functional>

#include "engine/Node.h"

class RZSSPlayer;

// The player's ship on the board. A treasure card lends him a sea cat, which carries it.
class BoardShip : public engine::Node {
public:
    static BoardShip* create(int islandId);
    bool init(int islandId);
    using Node::init;

    void sail(const engine::Point& to, float seconds, std::function<void()> done);
    // Shows how many steps are left; "done" at the end of that film. Its beginning is left out
    // where showChange() has announced the number.
    void showSteps(int steps, bool isByCard, bool isChanged, std::function<void()> done);
    // Shows the number at once, without the film.
    void keepSteps(int steps, bool isByCard);
    void hideSteps();
    // A buff or debuff has changed the number.
    void showChange(bool isRaised, std::function<void()> done);

    bool isCarried() const { return m_isCarried; }
    void takeCat(std::function<void()> done);
    void leaveCat(std::function<void()> done);

private:
    void show(bool isSailing);
    void setSteps(int steps, bool isByCard);
    void skipToSteps();
    std::string catFile(const char* format) const;
    std::string shipFile(const char* format) const;
    int side() const;

    int m_islandId = 0;
    int m_direction = 3;
    bool m_isCarried = false;
    // Children.
    RZSSPlayer* m_ship = nullptr;
    RZSSPlayer* m_steps = nullptr;
};
