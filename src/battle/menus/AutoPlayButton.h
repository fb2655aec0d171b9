#pragma once

#include <optional>

#include "battle/elements/BaseScreenElement.h"
#include "engine/Sprite.h"

namespace Quest {

// Switches auto play on and off. Meanwhile a mask covers the chips; a touch there ends it, too.
class AutoPlayButton : public BaseScreenElement {
public:
    explicit AutoPlayButton(BattleRun& run);

    void tick() override;
    bool message(const Message& message) override;

private:
    void press();

    engine::Ref<engine::Sprite> m_button;
    engine::Ref<engine::Sprite> m_mask;
    // The finger that has begun on the button: a swipe from a chip may end there.
    std::optional<int> m_finger;
};

}  // namespace Quest
