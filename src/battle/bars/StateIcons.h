#pragma once

#include <utility>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/data/StateKinds.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

// The states that a whole side is under, in rows of five, each with the turns that are left.
class SideStates : public BaseScreenElement {
public:
    SideStates(BattleRun& run, Team side);
    void tick() override;

private:
    using Shown = std::vector<std::pair<StateKind, int>>;

    Team m_side;
    Shown m_shown;
};

// What a single enemy is under, over it: one after the other.
class EnemyStates : public BaseScreenElement {
public:
    EnemyStates(BattleRun& run, engine::Ref<Actor> enemy);
    void tick() override;

private:
    engine::Ref<Actor> m_enemy;
    std::pair<StateKind, int> m_shown;
    int m_ticks = 0;
};

}  // namespace Quest
