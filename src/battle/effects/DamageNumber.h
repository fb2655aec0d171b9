#pragma once

#include "battle/elements/Effect.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

// The number that a blow leaves over its target, in the colour of who has dealt it.
class DamageNumber : public Effect, public Hears<FinishSkill> {
public:
    // Of one blow; of all blows that belong together; the shine that fades over such a sum.
    enum class Style { Blow, Sum, Shine };

    DamageNumber(BattleRun& run, const Blow& blow, Style style = Style::Blow);

    const Blow& blow() const { return m_blow; }
    bool isSum() const { return m_style != Style::Blow; }
    void tick() override;
    // One of many blows waits for the end of its skill to become their sum.
    void hear(const FinishSkill& event) override;

private:
    Blow m_blow;
    Style m_style;
};

// Over an enemy or beside the party's bar. An attack's next number takes the place of its last.
void showDamage(BattleRun& run, const Blow& blow);
// What a barrier or the fortress has taken from an attacker so far, beside its gauge.
void showAbsorbed(BattleRun& run, const BarrierDamage& damage, const engine::Point& place);

}  // namespace Quest
