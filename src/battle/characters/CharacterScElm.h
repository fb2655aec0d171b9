#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "battle/actors/Orders.h"
#include "battle/characters/CharacterMotions.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

struct Battle;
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

    void tick() override;

    // ---- for its steps ----
    BattleRun& run() const { return m_run; }
    Battle& battle() const;
    // Behind those that it has.
    void addStep(std::unique_ptr<Step> step);
    // All but the one that runs.
    void dropWaitingSteps();
    // Shows one animation, while it counts as doing something else.
    void show(Motion animation, Motion motion, bool repeats = true);
    CharacterMotions& motions() { return m_motions; }

private:
    static constexpr int NOT_BEGUN = -1;

    void doStep();
    void beIdle();

    engine::Ref<Actor> m_actor;
    CharacterMotions m_motions;
    std::deque<orders::Any> m_orders;
    std::optional<orders::Fall> m_fall;
    std::deque<std::unique_ptr<Step>> m_steps;
    // The tick in which the present step began.
    int m_stepStart = NOT_BEGUN;
};

}  // namespace Quest
