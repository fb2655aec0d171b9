#pragma once

#include "arenafight/state/FightState.h"
#include "engine/Node.h"

namespace arenafight {

class FightView;

// Shows the part of the decks where the fight is, or whoever uses a skill.
class Camera {
public:
    // The outer node holds the inner one.
    Camera(engine::Node& node, engine::Node& scroll) : m_node(&node), m_scroll(&scroll) {}

    void tick(const FightView& view);
    void moveIn(const Fighter& fighter);
    // Nothing unless it has moved in.
    void moveOut(const FightView& view);

private:
    struct View {
        engine::Point place;
        float scale = 1;
        float lift = 0;
    };

    enum class Mode { Follows, Moves, Holds };

    void follow(const FightView& view);
    void start(const View& to, int ticks, Mode next);
    View seen() const;
    void show(const View& view);

    engine::Ref<engine::Node> m_node;
    engine::Ref<engine::Node> m_scroll;
    Mode m_mode = Mode::Follows;
    Mode m_next = Mode::Follows;
    View m_from;
    View m_to;
    int m_tick = 0;
    int m_ticks = 0;
};

}  // namespace arenafight
