#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "scenes/story/AdvLayer.h"

namespace Quest {

struct Scenario;

// A scene of the story over the battle.
class StoryScene : public BaseScreenElement {
public:
    StoryScene(BattleRun& run, const Scenario& scenario);

    // The battle goes on behind a transparent one only.
    bool stopsBattle() const;

    void tick() override;

private:
    engine::Ref<AdvLayer> m_layer;
    bool m_isTransparent;
    Waits::Hold m_wait;
};

}  // namespace Quest
