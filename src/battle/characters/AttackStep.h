#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/actors/HitFrames.h"
#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;
struct Outcome;

// Strikes: plays the attack once and deals a blow to each target at each of its hit marks.
class AttackStep : public Step {
public:
    // A rush has a motion of its own for each strike; only its last one ends the attack.
    AttackStep(CharacterScElm& character, const orders::Attack& attack,
               Motion motion = Motion::Attack);
    // Whoever waits behind this attacker goes on, however the attack ends.
    ~AttackStep() override;

    void start() override;
    bool tick() override;

protected:
    struct Target {
        engine::Ref<Actor> actor;
        // Of the attack's strength.
        double share = 1;
        // What its hits have taken, and the number that is shown for them; some is told already.
        int64_t damage = 0;
        int64_t shown = 0;
        int64_t told = 0;
        // What the fortress has taken for it.
        int64_t fended = 0;
    };

    // What the attack means for the battle. A strike that the partner's log tells has other answers
    // to these.
    virtual Actor* findTarget();
    virtual void begin();
    virtual void addTargets(Actor& first);
    virtual void offerFinalTap();
    // The hit with the number hits().
    virtual void strikeTargets();
    virtual void hitTargets(Outcome& outcome);
    // Shows the hit, a frame after it was dealt.
    virtual void commit();
    // The motion is over: who has fallen. Answers how long the attacker stays.
    virtual int finish();
    // Whether the blow counts as the attacker's own: it is scored then, and skills may repeat it.
    virtual bool isOwnStrike() const { return true; }
    // Whether the next attacker may cut it short; strikes of a rush are played to their end.
    virtual bool mayBeCutShort() const { return m_motion == Motion::Attack; }

    static constexpr int TICKS_AFTER_FINAL_TAP = 15;
    static constexpr int TICKS_AFTER_FALL = 5;
    // Whether the target to which the attacker has run falls now.
    bool isTargetFalling() const;

    CharacterScElm& character() const { return m_character; }
    int hits() const { return m_hits; }
    int hitCount() const { return m_marks.count(); }
    // The target to which the attacker has run comes first.
    std::vector<Target> m_targets;

private:
    // Of a rush only the last strike does.
    bool endsAttack() const { return m_motion == Motion::Attack || m_motion == Motion::Rush4; }
    // What its slot brings comes with the first strike of a rush.
    bool usesSlot() const;
    void showBeginning();
    void strike();
    void strike(Target& target, Outcome& outcome);
    void settleHit();
    // Puts a sign over each target against whom the attacker's attribute is weak.
    void markWeakness();
    // The attack stands still until whom it has felled flies off.
    void stopForFallen();
    // The latest hit was strengthened by a tap in time.
    bool isWellTimed() const;

    CharacterScElm& m_character;
    orders::Attack m_attack;
    Motion m_motion;
    HitFrames m_marks;
    std::string m_sound;
    int m_hits = 0;
    bool m_isCommitDue = false;
    Timing m_timingOfHit = Timing::None;
    // All hits of a rush's first strike, and of one that isn't the attacker's own, count as one
    // timed blow.
    bool m_wasTimed = false;
    // Enough has been seen of it to leave out the rest. A tap only strengthens the hits after it,
    // so one of them always comes.
    bool m_isRoundedOff = false;
    int m_fallen = 0;
    int m_ticksStopped = 0;
    // Once the motion is over.
    int m_ticksLeft = -1;
};

}  // namespace Quest
