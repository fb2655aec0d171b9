/*
 * Declares a node that keeps its own copy of a card's tickets, the places to lay them out and the
 * number shown so far, and that overrides the frame update and the exit hook.
 */
#pragma once

#include "engine/Node.h"
#include "scenes/raid/RaidCard.h"

class RZLabelTTF;
namespace rzlayout {
class Layout;
}

// Tickets on a card: their number, and then how far the crew has raised it.
class BoostedCount : public engine::Node {
public:
    struct Places {
        const rzlayout::Layout& count;
        const rzlayout::Layout& effect;
        const rzlayout::Layout& badge;
        const rzlayout::Layout& coefficient;
    };
    static const Places& tickets();
    static const Places& superCoins();

    static BoostedCount* create(const RaidCard::Tickets& tickets, const Places& places, float up);
    bool init(const RaidCard::Tickets& tickets, const Places& places, float up);
    using Node::init;

    void update(float dt) override;
    void onExit() override;

private:
    void boost(float);
    void beginCounting();
    void show();
    void stopSound();

    RaidCard::Tickets m_tickets;
    // Kept as a pointer to a struct that itself holds references, so the places and their layouts
    // must outlive the node.
    const Places* m_places = nullptr;
    float m_up = 0;
    int m_shown = 0;
    int m_sound = -1;
    RZLabelTTF* m_label = nullptr;  // a child
};
