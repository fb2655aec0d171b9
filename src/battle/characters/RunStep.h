#pragma once

#include <functional>
#include <optional>

#include "battle/characters/Step.h"
#include "battle/characters/Way.h"
#include "battle/data/Codes.h"

namespace Quest {

class CharacterScElm;

// Moves a character in a straight line.
class RunStep : public Step {
public:
    // The way is planned when the step begins; without one it is over at once. The motion is what
    // others see that he does, which decides whether he can be tapped along.
    using Plan = std::function<std::optional<Way>()>;
    RunStep(CharacterScElm& character, Motion motion, Plan plan,
            std::function<void()> onArrival = {});

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    Motion m_motion;
    Plan m_plan;
    std::function<void()> m_onArrival;
    std::optional<Way> m_way;
    engine::Point m_from;
    float m_fromScale = 1;
    int m_ticks = 0;
};

}  // namespace Quest
