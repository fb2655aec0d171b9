#pragma once

#include <array>

#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}

namespace Quest {

// The gate of an ally who has become the fortress. It stands open from the turn's first attack on,
// and moves with him.
class FortressGate : public BaseScreenElement {
public:
    explicit FortressGate(BattleRun& run) : BaseScreenElement(run) {}

    void tick() override;

private:
    void build();

    // One for each of his motions.
    std::array<engine::Sprite*, 5> m_gates{};
};

}  // namespace Quest
