#pragma once

#include <array>

#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}
class RZSSPlayer;

namespace Quest {

// Panels at the screen's edge with what well timed taps, states and skills have collected so far,
// and how much an enemy can still take in this turn.
class PointCounters : public BaseScreenElement {
public:
    explicit PointCounters(BattleRun& run);

    void tick() override;

private:
    static constexpr size_t PANELS = 5;
    struct Panel {
        engine::Node* node = nullptr;
        engine::Sprite* title = nullptr;
        RZSSPlayer* digits = nullptr;
        int64_t shown = -1;
        int ticksAtZero = 0;
    };
    void update(size_t kind);
    void write(size_t kind, int64_t value);

    std::array<Panel, PANELS> m_panels;
};

}  // namespace Quest
