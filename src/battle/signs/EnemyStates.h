#pragma once

#include <memory>
#include <optional>
#include <set>

#include "battle/actors/AbnormalState.h"
#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "battle/signs/HelpSign.h"
#include "battle/signs/StateIcon.h"

namespace Quest {

// What a single enemy is under, over it: one after the other.
class EnemyStates : public BaseScreenElement, public OfCharacter {
public:
    EnemyStates(BattleRun& run, engine::Ref<Actor> enemy);
    void tick() override;
    const Actor& bearer() const override { return *m_enemy; }
    bool message(const Message& message) override;

private:
    void show(StateKind state);
    // A state that has begun since it was asked last; None without one.
    StateKind findNew();

    engine::Ref<Actor> m_enemy;
    // Made up for the icon: most of these states the enemy keeps only as numbers of turns.
    AbnormalState m_state;
    std::unique_ptr<StateIcon> m_icon;
    std::optional<HelpSign> m_help;
    // Shown before, and still in force.
    std::set<StateKind> m_seen;
    // In force, shown or not.
    std::set<StateKind> m_known;
    int m_ticks = 0;
};

}  // namespace Quest
