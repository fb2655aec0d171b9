#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"

namespace engine {
class AtlasLabel;
}

namespace Quest {

// Beside an enemy's bar: in how many turns it acts.
class EnemyTurnNumber : public BaseScreenElement {
public:
    EnemyTurnNumber(BattleRun& run, engine::Ref<Actor> enemy);

    const Actor& enemy() const { return *m_enemy; }
    void tick() override;
    // Its turn was put off: the number grows for a moment.
    void pulse();

private:
    engine::Ref<Actor> m_enemy;
    // A child; null without its picture.
    engine::AtlasLabel* m_number;
    int m_shown = -1;
    int m_pulse = 0;
};

}  // namespace Quest
