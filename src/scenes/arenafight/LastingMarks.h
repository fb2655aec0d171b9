#pragma once

#include "arenafight/state/FightState.h"
#include "scenes/arenafight/FightElement.h"
#include "ui/animation/RZSSPlayer.h"

// What a figure wears as long as something lasts.
namespace arenafight {

// Floats before a figure while a state runs, and plays over and over.
class StateMark : public FightElement {
public:
    StateMark(FightView& view, FighterId id, State state, const std::string& file);

    FighterId id() const { return m_id; }
    State state() const { return m_state; }

private:
    void move() override;

    FighterId m_id;
    State m_state;
    RZSSPlayer* m_player;  // a child of the node
};

// The bubble of a shield: it rises, stays and breaks.
class ShieldBubble : public FightElement {
public:
    ShieldBubble(FightView& view, FighterId id);

private:
    void move() override;
    void show(RZSSPlayer* player);

    FighterId m_id;
    bool m_wasShielded = false;
    // Children of the node; one of them is shown.
    RZSSPlayer* m_rising;
    RZSSPlayer* m_staying;
    RZSSPlayer* m_breaking;
    RZSSPlayer* m_shown = nullptr;
};

// Shines before and behind a figure when his gauge is full; for a super skill as long as he can use
// it.
class GaugeGlow : public FightElement {
public:
    GaugeGlow(FightView& view, FighterId id);
    ~GaugeGlow() override;
    bool goesOnDuringSkills() const override { return true; }

private:
    struct Light {
        RZSSPlayer* player = nullptr;  // a child of the node or of the one behind
        std::string loop;
    };

    void move() override;
    void start(bool isSuper);
    void play(Light& light);

    FighterId m_id;
    engine::Ref<engine::Node> m_behind;
    std::vector<Light> m_lights;
    bool m_wasFull = false;
    bool m_wasSuper = false;
};

}  // namespace arenafight
