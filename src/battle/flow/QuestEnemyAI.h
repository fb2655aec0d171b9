#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/SkillData.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

class BattleRun;
struct EnemyAct;
struct EnemyChoice;

// What the enemies do: in their own turn, and in the player's when they answer.
class QuestEnemyAI : public WeakTarget,
                     public Hears<FinishAttack>,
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

    // These interrupt the player's turn when some enemy has an answer: to its beginning, or to the
    // skill of an ally or the ship that has just acted.
    void reactToTurn() { callFor({BehaviorTrigger::Reaction}); }
    void reactToSkill(const FinishSkill& event);
    // One tick of the answers; whether all are given.
    bool answer();

    void hear(const FinishAttack& event) override;
    void hear(const Revival& event) override;
    void hear(const TurnEnd& event) override;
    void hear(const WaveClear& event) override;

private:
    // What the enemies answer. Further skills may follow before it is their turn to.
    struct Call {
        BehaviorTrigger trigger;
        std::vector<SkillEffect> effects = {};
        // Whose skill it was; -1 for the ship's.
        int source = -1;
    };

    void callFor(Call call);
    void recall(const Call& call);
    void beginTurn();
    // Enemies begin another answer in the player's turn: what they may do once in each counts anew.
    void beginPhase();
    // One act of one enemy. False when nobody has anything more to do.
    bool act(std::optional<BehaviorTrigger> answered);
    // Shows what the enemy has chosen and lets him do it, one thing after the other.
    void present(Actor& enemy, const EnemyChoice& choice, bool isAnswer);
    void perform(Actor& enemy, const EnemyAct& act);
    void useSkill(Actor& enemy, const EnemyAct& act);
    void say(const Actor& enemy, const EnemyAct& act);
    void attackAgain();
    void attack(Actor& enemy);
    void giveUp(Actor& enemy);
    bool isWaiting() const;
    // Does the next thing that is due.
    bool goOn();

    // What an enemy does before its second attack.
    struct Second {
        engine::Ref<Actor> enemy;
        std::function<void()> act;
    };

    BattleRun& m_run;
    bool m_hasBegun = false;
    std::deque<Call> m_called;
    std::deque<std::function<void()>> m_due;
    std::vector<Second> m_seconds;
};

}  // namespace Quest
