#pragma once

#include "battle/characters/AttackStep.h"

namespace Quest {

// The attack of who has completed a cooperation. The blow that all deal together is the third one
// from the end. Of a cooperation that the quest names it takes effect as the quest says, and none
// comes after it.
class JointStrike : public AttackStep {
public:
    JointStrike(CharacterScElm& character, const orders::Attack& attack)
        : AttackStep(character, attack), m_kind(attack.kind), m_cooperation(attack.cooperation) {}

protected:
    void addTargets(Actor& first) override;
    void strikeTargets() override;
    void hitTargets(Outcome& outcome) override;
    void commit() override;
    bool isOwnStrike() const override { return !isOfQuest(); }
    // Cut short, a cooperation of the quest would lose its blow.
    bool mayBeCutShort() const override { return !isOfQuest(); }

private:
    bool isOfQuest() const { return m_kind == orders::AttackKind::Cooperation; }
    int jointHit() const;
    void takeEffect(Outcome& outcome);

    orders::AttackKind m_kind;
    int m_cooperation;
};

}  // namespace Quest
