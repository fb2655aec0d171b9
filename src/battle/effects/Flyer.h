#pragma once

#include "battle/elements/Effect.h"

namespace Quest {

// Something that flies to where it is meant. What it brings comes with it, see onEnd(); without an
// animation at once.
class Flyer : public Effect {
public:
    // Points of the screen.
    struct Way {
        engine::Point from;
        engine::Point to;
        // How far it swings out to the side. Without it the way is straight.
        float swing = 0;
        // 0: as long as its animation.
        int ticks = 0;
    };

    Flyer(BattleRun& run, const std::string& file, const Way& way,
          ScreenDepth depth = ScreenDepth::CollectedPoints);

    void tick() override;

protected:
    bool isOver() const override { return !player() || m_ticks > m_way.ticks; }

private:
    engine::Point pointAt(float share) const;

    Way m_way;
    int m_ticks = 0;
    // Where the animation's marks tell, it rests before and after its way.
    int m_start = 0;
    int m_arrival = 1;
};

// Where a point of the field lies on the screen now.
engine::Point onScreen(const BattleRun& run, const engine::Point& point);

}  // namespace Quest
