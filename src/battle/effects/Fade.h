#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "engine/ColorLayer.h"

namespace Quest {

// The battle comes out of the black, or goes into it and stays there.
class Fade : public BaseScreenElement {
public:
    enum class Way { In, Out };
    Fade(BattleRun& run, Way way);

    void tick() override;

private:
    Way m_way;
    int m_ticks = 0;
    engine::Ref<engine::ColorLayer> m_black;
    Waits::Hold m_wait;
};

}  // namespace Quest
