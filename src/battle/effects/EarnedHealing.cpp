/*
 * Shows healing that comes from somewhere other than a skill. What taps have earned goes through
 * flyFrom(): a shine at its counter, then a Flyer to the end of the party's bar, both holding
 * Wait::TurnDamage. letSoulsFly() asks for that same wait, so it also answers false while such
 * healing is still under way. The other functions place a single effect for a side, for one actor
 * or for what was collected.
 */
#include "battle/effects/EarnedHealing.h"

#include "battle/actors/Battle.h"
#include "battle/bars/PartyBar.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Flyer.h"
#include "battle/effects/Soul.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Where the healing sets out: beside the numbers that have counted it.
constexpr engine::Point kTapCounter{43, 382};
constexpr engine::Point kStockCounter{43, 398};
// Not zero, so the Flyer takes its curve. The swing by itself carries it at most about 44 points
// aside, at two thirds of its time.
constexpr float kHealingSwing = 100;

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

void flyFrom(BattleRun& run, const engine::Point& counter) {
    auto* shine = run.elements->add<Effect>("effect_tap_cure_shine.ssd", counter,
                                            ScreenDepth::CollectedPoints);
    shine->hold(Wait::TurnDamage);
    // The Flyer takes a hold of its own, so that the wait covers the flight as well. Its way names
    // no ticks and so lasts as long as its animation.
    shine->onEnd([&run, counter] {
        const Flyer::Way way{counter, endOfPartyBar(run), kHealingSwing};
        run.elements->add<Flyer>("effect_tap_cure_shine_wait.ssd", way)->hold(Wait::TurnDamage);
    });
}

}  // namespace

void showEarnedHealing(BattleRun& run) {
    const TeamStatus& party = run.battle->field.status;
    if (party.tapTimingHealPoint > 0) {
        flyFrom(run, kTapCounter);
    }
    // What was stocked heals at the end of a wave.
    if (party.stockDamageHealing >= 1 && areEnemiesBeaten(run)) {
        flyFrom(run, kStockCounter);
    }
}

bool letSoulsFly(const BattleRun& run) {
    for (Soul* soul : run.elements->all<Soul>()) {
        soul->fly();
    }
    return !run.waits->any({Wait::TurnDamage});
}

void showCure(BattleRun& run, const Cure& cure, bool isHeard) {
    // A cure without a target counts for the party.
    const Team team = cure.target ? cure.target->team : Team::Allies;
    // A map's healing is seen on each ally by itself.
    if (cure.amount <= 0 || run.waits->any({Wait::Skill}) ||
        run.logic->state() == DirectorState::MapTurnEndEffect) {
        return;
    }
    // One effect for each side at a time: while the party's is on the screen, another cure of the
    // party adds neither picture nor sound, but one of an enemy still shows.
    for (const WholeCure* shown : run.elements->all<WholeCure>()) {
        if (shown->team() == team) {
            return;
        }
    }
    run.elements->add<WholeCure>(team);
    if (isHeard) {
        playBattleSE("se_quest_hp_recover.ogg");
    }
}

void showMapCure(BattleRun& run, const Actor& healed) {
    run.elements->add<Effect>(
        healed.team == Team::Allies ? "lite_cure_single.ssd" : "lite_cure_reverse_single.ssd",
        standOf(healed), FieldDepth::Hit);
}

void showCollected(BattleRun& run) {
    // With nothing collected this takes no hold on Wait::PartyBar, so nobody has to wait for an
    // empty show.
    if (!hasCollected(*run.battle)) {
        return;
    }
    run.elements
        ->add<Effect>("sorbel_lite_cure_anim.ssd", UtilityForKorvel::getGameWindowCenter(),
                      FieldDepth::Hit)
        ->hold(Wait::PartyBar);
}

}  // namespace Quest
