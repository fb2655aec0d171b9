#pragma once

#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}
class RZLabelAtlas;

namespace Quest {

// How many Sorbels the party has collected for the end of its turn.
class SorbelCounter : public BaseScreenElement {
public:
    static constexpr engine::Point PLACE{214, 234};

    explicit SorbelCounter(BattleRun& run);

    void tick() override;

private:
    // Like the chips, while none of them can be tapped.
    void dim();

    engine::Sprite* m_frame;
    RZLabelAtlas* m_number;
    int m_shown = 0;
    int m_opacity = 0;
    int m_brightness = 255;
};

}  // namespace Quest
