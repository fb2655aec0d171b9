#include "battle/effects/EarnedHealing.h"

#include "battle/actors/Battle.h"
#include "battle/bars/PartyBar.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Flyer.h"
#include "battle/effects/Soul.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/rules/Outcome.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Beside the number that has counted it.
constexpr engine::Point kCounter{43, 382};
constexpr float kSwing = 100;

// A side's whole cure is seen once, however many it heals.
class WholeCure : public Effect {
public:
    WholeCure(BattleRun& run, Team team)
        : Effect(run, team == Team::Allies ? "effect_cure.ssd" : "effect_cure_enemy.ssd",
                 team == Team::Allies ? engine::Point{80, 300}
                                      : UtilityForKorvel::getGameWindowCenter(),
                 FieldDepth::RecoveryItem),
          m_team(team) {}

    Team team() const { return m_team; }

private:
    Team m_team;
};

}  // namespace

void showEarnedHealing(BattleRun& run) {
    if (run.battle->field.status.tapTimingHealPoint > 0) {
        auto* shine = run.elements->add<Effect>("effect_tap_cure_shine.ssd", kCounter,
                                                ScreenDepth::CollectedPoints);
        shine->hold(Wait::TurnDamage);
        shine->onEnd([&run] {
            const Flyer::Way way{kCounter, endOfPartyBar(run), kSwing};
            run.elements->add<Flyer>("effect_tap_cure_shine_wait.ssd", way)->hold(Wait::TurnDamage);
        });
    }
    for (Soul* soul : run.elements->all<Soul>()) {
        soul->fly();
    }
}

void showCure(BattleRun& run, const Cure& cure) {
    const Team team = cure.target ? cure.target->team : Team::Allies;
    if (cure.amount <= 0 || run.waits->any({Wait::Skill})) {
        return;
    }
    for (const WholeCure* shown : run.elements->all<WholeCure>()) {
        if (shown->team() == team) {
            return;
        }
    }
    run.elements->add<WholeCure>(team);
    playBattleSE("se_quest_hp_recover.ogg");
}

}  // namespace Quest
