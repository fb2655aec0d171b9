#pragma once

#include "engine/Node.h"

class RZSSPlayer;

// The compass in the footer of a world map, which opens the list of places to sail to.
class FooterWindPin : public engine::Node {
public:
    static FooterWindPin* create();

    bool init() override;

    // By a point on the screen.
    bool contains(const engine::Point& point) const;
    void playTouch();
    // Glows while its list is open.
    void setGlowing(bool isGlowing);

private:
    // Children; null without their animations.
    RZSSPlayer* m_pin = nullptr;
    RZSSPlayer* m_glow = nullptr;
};
