#pragma once

#include "battle/characters/AttackStep.h"

namespace Quest {

// What a strike has come to, as the partner's log tells it.
struct ToldStrike {
    WeakPointer<Actor> target;
    int64_t damage = 0;
    Timing timing = Timing::None;
    bool isGuts = false;
    bool isLastTap = false;
    // It has broken a barrier.
    bool breaksForm = false;
    bool isSpecialPerfect = false;
    bool isOfRush = false;
};

// A strike of the partner's turn. What it does comes from his log and is only shown.
class ToldAttackStep : public AttackStep {
public:
    ToldAttackStep(CharacterScElm& character, const ToldStrike& told, bool isLast);

private:
    // The target that was told; nobody takes the blow for it.
    Actor* findTarget() override;
    void begin() override;
    void addTargets(Actor& first) override;
    void offerFinalTap() override {}
    void strikeTargets() override;
    void commit() override;
    int finish() override;

    // Shows how well the partner's tap was timed.
    void showTap() const;

    ToldStrike m_told;
    // The last strike of a rush; another attack has only one.
    bool m_isLast;
};

}  // namespace Quest
