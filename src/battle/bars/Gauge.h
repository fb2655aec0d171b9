#pragma once

#include <string>

#include "engine/ProgressTimer.h"

namespace Quest {

// A picture that grows from the left.
engine::ProgressTimer* createGaugeBar(const std::string& picture);

// How a gauge follows its value: by such a part of the whole in each tick, or by an eighth of the
// change, up and down.
struct GaugePace {
    float growth = 0.028f;
    float fall = growth / 4;
    bool isByEighths = false;
};

// A bar for a value from 0 to 1. A loss shows at once and leaves a trail, which follows after a
// moment; a gain lets the bar grow.
class Gauge {
public:
    Gauge(engine::ProgressTimer* bar, engine::ProgressTimer* trail, GaugePace pace = {});
    void addTo(engine::Node& node);

    // Without a movement.
    void startAt(float value);
    void moveTo(float value);
    void tick();
    float shown() const { return m_shown; }
    float trailing() const { return m_trailing; }
    bool isMoving() const { return m_shown != m_value || m_trailing != m_value; }

private:
    void draw();

    engine::Ref<engine::ProgressTimer> m_bar;
    engine::Ref<engine::ProgressTimer> m_trail;
    GaugePace m_pace;
    float m_value = 1;
    float m_shown = 1;
    float m_trailing = 1;
    int m_pause = 0;
};

}  // namespace Quest
