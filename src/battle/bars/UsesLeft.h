#pragma once

#include <array>

#include "battle/elements/BaseScreenElement.h"
#include "ui/animation/RZSSPlayer.h"

namespace engine {
class Sprite;
}

namespace Quest {

// How many skills or taps a state leaves the party, while it is in force.
class UsesLeft : public BaseScreenElement {
public:
    enum class Of { Skills, Taps };
    UsesLeft(BattleRun& run, Of kind);
    ~UsesLeft() override;

    void tick() override;

private:
    void show(int count);
    void takeTurns(bool areBoth);

    Of m_kind;
    engine::Ref<engine::Sprite> m_icon;
    // Null while their files are missing.
    engine::Ref<RZSSPlayer> m_number;
    engine::Ref<RZSSPlayer> m_lock;
    // Where the animation shows each number, and where that ends.
    std::array<int, 10> m_starts{};
    std::array<int, 10> m_stops{};
    int m_shown = -1;
    // Ticks for which the old number has stayed: a skill is seen before it counts.
    int m_heldTicks = 0;
    // While skills and taps are both limited, their signs take turns.
    int m_ticksTogether = 0;
};

}  // namespace Quest
