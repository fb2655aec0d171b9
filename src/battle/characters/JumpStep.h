#pragma once

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;

// A captain leaps out of everybody's reach. A sign stands in his place until he comes down.
class JumpStep : public Step {
public:
    explicit JumpStep(CharacterScElm& character);

    void start() override;
    bool tick() override;

    // How high he is while nobody reaches him.
    static constexpr float HEIGHT = 500;

private:
    CharacterScElm& m_character;
    Waits::Hold m_wait;
    engine::Point m_from;
    int m_ticksUp = 0;
    int m_ticks = 0;
};

}  // namespace Quest
