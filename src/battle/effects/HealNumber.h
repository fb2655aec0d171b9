#pragma once

#include "battle/elements/BaseScreenElement.h"

namespace Quest {

// What an enemy was healed, over its bar.
class HealNumber : public BaseScreenElement {
public:
    HealNumber(BattleRun& run, int64_t amount, const engine::Point& place);

    void tick() override;

private:
    int m_ticks = 0;
};

}  // namespace Quest
