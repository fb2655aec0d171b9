#pragma once

#include "battle/elements/Effect.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/special/Revivals.h"
#include "engine/ColorLayer.h"

namespace Quest {

// The party has fallen. In the end either the player is asked whether to go on, or a skill brings
// the party back.
class GameOver : public BaseScreenElement, public Hears<Revival> {
public:
    GameOver(BattleRun& run, const std::optional<Rescue>& rescue);

    void tick() override;
    bool message(const Message& message) override;
    bool showsEveryFrame() const override { return m_phase == Phase::Falling; }
    void hear(const Revival& event) override;

private:
    enum class Phase { Falling, Asking, Rescuing, Leaving };

    bool mustWait() const;
    void addRescueSign();
    void addTurnSign();
    void fall();
    void ask();
    void startRescue();
    void rescue();

    std::optional<Rescue> m_rescue;
    Phase m_phase = Phase::Falling;
    int m_ticks = 0;
    int m_length = 0;
    engine::Ref<engine::ColorLayer> m_dimming;
    engine::Ref<RZSSPlayer> m_player;
    // Says which captain helps, before his cut-in.
    engine::Ref<RZSSPlayer> m_sign;
    engine::Ref<RZSSPlayer> m_cutIn;
    // Tells that the turns have run out.
    engine::Ref<engine::Node> m_turnSign;
};

}  // namespace Quest
