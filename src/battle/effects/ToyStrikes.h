#pragma once

#include "battle/elements/BaseScreenElement.h"

class RZSSPlayer;

namespace engine {
class AtlasLabel;
}

namespace Quest {

// While toys strike by themselves: how many of them have.
class ToyStrikes : public BaseScreenElement {
public:
    explicit ToyStrikes(BattleRun& run) : BaseScreenElement(run) {}

    void tick() override;

private:
    void build();

    // Null while their files are missing.
    RZSSPlayer* m_window = nullptr;
    engine::AtlasLabel* m_count = nullptr;
};

}  // namespace Quest
