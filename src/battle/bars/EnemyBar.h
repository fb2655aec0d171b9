#pragma once

#include "battle/bars/Gauge.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/EventManager.h"

namespace Quest {

// The health of an enemy, above it, and the numbers of the blows against it.
class EnemyBar : public BaseScreenElement, public Hears<CommitDamage> {
public:
    EnemyBar(BattleRun& run, engine::Ref<Actor> enemy);

    void tick() override;
    void hear(const CommitDamage& event) override;

private:
    engine::Ref<Actor> m_enemy;
    Gauge m_gauge;
};

}  // namespace Quest
