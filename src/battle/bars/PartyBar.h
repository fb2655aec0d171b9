#pragma once

#include "battle/bars/Gauge.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"

namespace Quest {

// The health of the whole party, and the numbers of the blows against it. It only shows what the
// battle holds.
class PartyBar : public BaseScreenElement, public Hears<CommitDamage> {
public:
    explicit PartyBar(BattleRun& run);

    void tick() override;
    void hear(const CommitDamage& event) override;
    // Where it ends now.
    engine::Point tip() const;

private:
    // A bar and its trail.
    struct Bars {
        engine::Ref<engine::ProgressTimer> bar;
        engine::Ref<engine::ProgressTimer> trail;
    };
    void showNoHealing(bool isWithout);
    void showExpected(float fill);

    Bars m_bars;
    // What healing has given beyond the whole, over the other.
    Bars m_extraBars;
    // They blink where the healing that an attack has brought out will lead.
    engine::Ref<engine::ProgressTimer> m_expected;
    engine::Ref<engine::ProgressTimer> m_expectedExtra;
    Gauge m_gauge;
    Gauge m_extra;
    // The party can't be healed.
    bool m_isWithoutHealing = false;
    // Held while the bar moves.
    Waits::Hold m_wait;
};

// Where healing flies to.
engine::Point endOfPartyBar(const BattleRun& run);

}  // namespace Quest
