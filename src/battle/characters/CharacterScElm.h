#pragma once

#include <deque>
#include <memory>

#include "battle/actors/Orders.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

class Step;

// An actor on the field. It takes up one order after the other, and does step by step what the
// order means.
class CharacterScElm : public BaseScreenElement {
public:
    CharacterScElm(BattleRun& run, engine::Ref<Actor> actor);
    ~CharacterScElm() override;

    Actor& actor() const { return *m_actor; }

    // Taken up when the character is idle; some act at once, see orders. Who is dying or dead takes
    // none.
    void order(orders::Any order);
    // Does nothing, and has nothing to do.
    bool isIdle() const { return m_steps.empty() && m_orders.empty(); }

    // Behind those that it has.
    void addStep(std::unique_ptr<Step> step);
    // All but the one that runs.
    void dropWaitingSteps();

    void tick() override;

private:
    void takeUp(const orders::Any& order);
    void doStep();

    engine::Ref<Actor> m_actor;
    std::deque<orders::Any> m_orders;
    std::deque<std::unique_ptr<Step>> m_steps;
    // The tick in which the present step began, or -1 before that.
    int m_stepStart = -1;
};

}  // namespace Quest
