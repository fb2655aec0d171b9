#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "engine/ProgressTimer.h"

namespace Quest {

// The health of the whole party. It only shows what the battle holds.
class PartyBar : public BaseScreenElement {
public:
    explicit PartyBar(BattleRun& run);

    void tick() override;

private:
    engine::Ref<engine::ProgressTimer> m_gauge;
};

}  // namespace Quest
