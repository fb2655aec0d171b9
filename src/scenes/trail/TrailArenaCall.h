#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

// Somebody of the arena stands in the crew's way. A tap anywhere goes on, after a moment.
class TrailArenaCall final : public RZTouchStopLayer {
public:
    static TrailArenaCall* create(std::function<void()> accepted);

    bool init(std::function<void()> accepted);
    using RZTouchStopLayer::init;
    void update(float dt) override { m_seconds += dt; }
    void ccTouchEnded(engine::Touch*) override;

private:
    std::function<void()> m_accepted;
    float m_seconds = 0;
};
