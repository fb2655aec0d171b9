#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

// Asks for the turn's last tap, which may be anywhere on the screen, while the last attack runs.
class FinalTapButton : public Effect, public Hears<FinishAttack> {
public:
    FinalTapButton(BattleRun& run, engine::Ref<Actor> attacker, engine::Ref<Actor> target);

    engine::Node* node() const { return player(); }

    void tick() override;
    bool message(const Message& message) override;
    void hear(const FinishAttack& event) override;

private:
    engine::Ref<Actor> m_attacker;
    engine::Ref<Actor> m_target;
    bool m_isTapped = false;
    // The tap counts: a skill that comes with it has been seen.
    bool m_hasBurst = false;
    // Since the attack is over.
    int m_faded = -1;
};

}  // namespace Quest
