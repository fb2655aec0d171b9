#pragma once

#include <optional>

#include "battle/bars/ShieldSign.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/HeldPress.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

// The strength of the fortress over the member who is it; a finger on it shows it in numbers.
class FortressBar : public BaseScreenElement,
                    public Hears<BarrierDamage>,
                    public Hears<Healing>,
                    public Hears<TurnEnd>,
                    public Hears<WaveClear> {
public:
    explicit FortressBar(BattleRun& run);

    void tick() override;
    bool message(const Message& message) override;
    void hear(const BarrierDamage& event) override;
    void hear(const Healing& event) override;
    void hear(const TurnEnd& event) override;
    void hear(const WaveClear& event) override;

private:
    void openInfo();

    std::optional<ShieldSign> m_sign;
    // What the attackers who struck one after the other have taken off it so far.
    int64_t m_taken = 0;
    engine::Ref<engine::Node> m_info;
    // The end of the press closes the window.
    HeldPress m_hold;
};

}  // namespace Quest
