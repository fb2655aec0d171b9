#pragma once

#include "battle/flow/BattleEvents.h"
#include "battle/flow/EventManager.h"

namespace Quest {

class BattleRun;

// What the enemies do: in their own turn, and in the player's when they answer.
class QuestEnemyAI : public WeakTarget,
                     public Hears<FinishAttack>,
                     public Hears<FinishSkill>,
                     public Hears<Revival>,
                     public Hears<TurnEnd>,
                     public Hears<WaveClear> {
public:
    explicit QuestEnemyAI(BattleRun& run);

    // One tick of the enemies' turn.
    void tick();
    // Whether all have attacked or given up, and stand still.
    bool isDone() const;

    // Whether some enemy acts before the player's first turn of the wave.
    bool hasPreemptiveAct() const;
    void startWave();

    void hear(const FinishAttack& event) override;
    void hear(const FinishSkill& event) override;
    void hear(const Revival& event) override;
    void hear(const TurnEnd& event) override;
    void hear(const WaveClear& event) override;

private:
    void beginTurn();
    void attack(Actor& enemy);
    void giveUp(Actor& enemy);

    BattleRun& m_run;
    bool m_hasBegun = false;
};

}  // namespace Quest
