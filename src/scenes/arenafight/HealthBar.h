#pragma once

#include "arenafight/state/FightState.h"
#include "scenes/arenafight/FightElement.h"

namespace engine {
class Sprite;
}
class RZSSPlayer;

namespace arenafight {

// Floats over a figure: his health, with a trail behind each loss, and the gauge of his skill.
class HealthBar : public FightElement {
public:
    HealthBar(FightView& view, FighterId id);

    FighterId id() const { return m_id; }
    // During a skill it is seen only once that has changed his health.
    bool goesOnDuringSkills() const override;
    // The player may want to see gauges, too.
    void followOptions();
    // Where numbers begin.
    engine::Point foot() const;

private:
    void move() override;
    engine::Sprite* addBar(const char* picture, float height, int order);
    void fill(engine::Sprite* bar, float share) const;
    void followHealth(const Fighter& fighter);

    FighterId m_id;
    float m_width;
    bool m_showsGauge = false;
    // Children of the node.
    engine::Sprite* m_bar;
    engine::Sprite* m_trail;
    engine::Sprite* m_gaugeBack;
    engine::Sprite* m_gauge;
    RZSSPlayer* m_break;
    int m_health;
    int m_healthBeforeSkill;
    float m_trailing;
    int m_pause = 0;
};

}  // namespace arenafight
