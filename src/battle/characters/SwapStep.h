#pragma once

#include <memory>

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;

// Another character comes into the middle of the field while the one whose place it takes leaves,
// and goes home from there. If the player has called it, it uses its skill first, and may hand the
// captaincy over when it is at home.
class SwapStep : public Step {
public:
    SwapStep(CharacterScElm& character, bool isCalled);

    bool tick() override;

    // Where it arrives.
    static constexpr engine::Point STAGE{150, 280};

private:
    enum class Phase { Waiting, Coming, InDust, Acting, Leaving };

    void enter();
    void come();
    void goHome();
    void placeAt(const engine::Point& point);

    CharacterScElm& m_character;
    bool m_isCalled;
    Waits::Hold m_wait;
    // Until he acts or goes home the field stays near it.
    std::shared_ptr<const engine::Point> m_stage;
    Phase m_phase = Phase::Waiting;
    engine::Point m_from;
    int m_ticks = 0;
    int m_dustTicks = 0;
};

}  // namespace Quest
