#pragma once

#include <functional>

#include "engine/Node.h"

class RZMenuItemSprite;
class RZSSPlayer;

// The player's dice, in the lower right corner. The server throws; the wheel shows the number.
class BoardWheel : public engine::Node {
public:
    static BoardWheel* create(std::function<void()> pressed);
    bool init(std::function<void()> pressed);
    using Node::init;

    // It shines while it waits for a tap.
    void setFree(bool isFree);
    void roll(int number, std::function<void()> done);
    // A card turns the ship's own wheel instead.
    void rollByCard(int number, std::function<void()> done);
    void failCard(std::function<void()> done);

private:
    void stopAt(int number, const std::function<void()>& done);

    bool m_isFree = false;
    // Children.
    RZSSPlayer* m_wheel = nullptr;
    RZSSPlayer* m_shine = nullptr;
};
