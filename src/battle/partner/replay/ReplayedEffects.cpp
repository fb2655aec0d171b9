/*
 * Shows damage, healing and barrier changes that come without an attacking figure. The damage
 * functions lower the copies' health, send the numbers as events, start the animation and only
 * then let fall whoever has no health left. The animation is a ToldEffect holding
 * Wait::TurnDamage, one of the waits that Replay::isBusy asks about, which is how it keeps the
 * following entries back.
 */
#include "battle/partner/replay/ReplayedEffects.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// The next entry waits for it, also where nothing is to be seen.
class ToldEffect : public Effect {
public:
    using Effect::Effect;

    void tick() override {
        ++m_ticks;
        Effect::tick();
    }

protected:
    bool isOver() const override {
        constexpr int kTicksWithoutFile = 30;
        // Without a player there is no animation whose end could be awaited, so ticks are counted
        // instead: at 30 the effect still stands, at 31 it is over. Without this limit the log
        // could wait for ever.
        return player() ? Effect::isOver() : m_ticks > kTicksWithoutFile;
    }

private:
    int m_ticks = 0;
};

void showEffect(BattleRun& run, const LogEntry& entry, const engine::Point& place) {
    // The depth comes from the log as a plain number and is kept between 0 and TurnEndDamage
    // before the cast; -1 becomes 0.
    const int depth = std::clamp(entry.effectDepth, 0, static_cast<int>(FieldDepth::TurnEndDamage));
    auto* effect = run.elements->add<ToldEffect>(entry.text, place, static_cast<FieldDepth>(depth));
    effect->setMirrored(entry.isMirrored);
    effect->hold(Wait::TurnDamage);
}

void hurt(BattleRun& run, Actor& target, int64_t damage, bool hasAttribute, NumberPlace place) {
    // Zero or less shows no number at all. For an ally hurtCopy changes nothing, but the number is
    // still sent.
    if (damage > 0) {
        hurtCopy(target, damage);
        run.events->send(CommitDamage{{.target = &target,
                                       .amount = damage,
                                       .kind = DamageKind::Skill,
                                       .place = place,
                                       .isSkill = true,
                                       .hasAttribute = hasAttribute}});
    }
}

}  // namespace

void showDamage(BattleRun& run, const LogEntry& entry) {
    Party& party = run.battle->partner.party(entry.team);
    // The first ally stands for the whole party.
    Actor* const target =
        party.at(entry.actor) || entry.team == Team::Enemies ? party.at(entry.actor) : party.at(0);
    // With an empty enemy place there is nobody to hurt, yet the animation below plays, because
    // its position comes from the entry.
    if (target) {
        hurt(run, *target, entry.amount, !entry.hasNoAttribute(entry.actor), NumberPlace::Middle);
    }
    showEffect(run, entry, {entry.effectX, entry.effectY});
    if (entry.isGuts) {
        // No actor is passed for the allies, since the one found above may merely stand for the
        // party.
        showPlight(run, entry.team == Team::Allies ? nullptr : target, CueKind::Endured);
    }
    // Comes after the damage, as hurting alone fells nobody. There is no killer to name.
    fellCopies(run, nullptr);
}

void showDamageToAll(BattleRun& run, const LogEntry& entry) {
    // A captain's last blow strikes all at once.
    const bool isOne = entry.text.find("quest_effect_leader_skill_finalblow") != std::string::npos;
    for (size_t i = 0; i < entry.targets.size(); ++i) {
        Actor* const target = run.battle->partner.party(entry.team).at(entry.targets[i]);
        if (!target) {
            continue;
        }
        // A target without an amount takes 0, so it gets no number, though its animation is still
        // shown.
        hurt(run, *target, i < entry.amounts.size() ? entry.amounts[i] : 0,
             !entry.hasNoAttribute(entry.targets[i]), NumberPlace::OnTarget);
        if (entry.isGuts) {
            showPlight(run, target, CueKind::Endured);
        }
        // Normally each target gets an animation where it stands. A last blow gets a single one in
        // the middle of the window after the loop.
        if (!isOne) {
            showEffect(run, entry, standOf(*target));
        }
    }
    if (isOne && !entry.targets.empty()) {
        showEffect(run, entry, UtilityForKorvel::getGameWindowCenter());
    }
    // A count of 0 is passed over, so that such an entry doesn't wipe out the count reached so
    // far.
    if (entry.limitedDamageCount > 0) {
        countLimitedDamage(run.battle->partner, entry.limitedDamageCount, entry.overLimitDamage);
    }
    fellCopies(run, nullptr);
}

void showHealing(BattleRun& run, const LogEntry& entry) {
    // Only enemies gain health, each the full amount. For the allies the loop is empty, and just
    // the animation and the sound remain.
    for (const int place : entry.team == Team::Enemies ? entry.targets : std::vector<int>()) {
        if (Actor* const enemy = run.battle->partner.enemies.at(place)) {
            healCopy(run, *enemy, entry.amount);
        }
    }
    showEffect(run, entry, {entry.effectX, entry.effectY});
    playBattleSE("se_quest_hp_recover.ogg");
}

void weakenBarriers(BattleRun& run, const LogEntry& entry) {
    // Enemies that the entry leaves out have no barrier.
    run.battle->partner.enemies.each([&](Actor& enemy) {
        // The records are found by the enemy's original slot. An enemy without one gets an empty
        // record, which overwrites the barrier its copy may have had.
        const auto told = entry.barriers.find(enemy.originalSlotIndex);
        showBarrier(run, enemy, told == entry.barriers.end() ? BarrierRecord() : told->second);
    });
}

}  // namespace Quest
