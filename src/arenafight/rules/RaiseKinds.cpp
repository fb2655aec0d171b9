/*
 * Starts raises of a fighter's values and cancels them. A raise is one running effect shared by
 * all its targets, so starting it makes a single entry in the fight and cancelling it ends that
 * entry for each of them. Gains and losses are told apart by the sign of the value, which is
 * turned round for the chance to miss.
 */
#include "arenafight/rules/RaiseKinds.h"

#include <algorithm>
#include <array>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/HarmKinds.h"
#include "arenafight/rules/RunningEffects.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Values.h"
#include "battle/data/Contains.h"

namespace arenafight {
namespace {

// Has to agree with the place of Miss in the list below: 11 + 5 = 16.
constexpr int kMissRaise = 16;

// What the kinds from 11 to 21 raise.
constexpr std::array kRaised{Raise::Attack,    Raise::Restoration, Raise::Armour,    Raise::Speed,
                             Raise::KnockBack, Raise::Miss,        Raise::Avoid,     Raise::Guard,
                             Raise::Critical,  Raise::Attribute,   Raise::GaugeSpeed};

// Gains or losses of the kinds that the effect lists; a higher chance to miss is a loss.
bool isCancelledBy(const RunningEffect& running, const Effect& effect) {
    // A miss raise of 10 counts as -10 and so falls to CancelLosses. A value of 0 is neither gain
    // nor loss and isn't cancelled by either.
    const int gain = running.is(Raise::Miss) ? -running.value : running.value;
    return running.counts() && running.source != Source::Stage &&
           Quest::contains(effect.raises, running.kind) &&
           (effect.kind == SkillKinds::CancelGains ? gain > 0 : gain < 0);
}

}  // namespace

// Judges the effect of a skill by its kind number, while isCancelledBy() judges one that already
// runs.
bool isLoss(const Effect& effect) {
    return effect.kind == kMissRaise ? effect.value > 0 : effect.value < 0;
}

void raiseTargets(EffectUse& use) {
    FighterList raised = use.targets;
    // Those who avoided it are left out before the effect starts, because it can't be taken from
    // single targets later. If nobody remains, nothing starts.
    raised.keep([&use](FighterId id) { return !use.fight[id].hasAvoided; });
    if (raised.empty()) {
        return;
    }
    // The kind has to lie in the range of raises, since it picks the value by its distance from
    // the first: kind 13 gives index 2, Armour.
    startEffect(use.fight,
                {.effect = &use.effect,
                 .kind = static_cast<int>(
                     kRaised[static_cast<size_t>(use.effect.kind - SkillKinds::FirstRaise)]),
                 .source = Source::ActiveSkill,
                 .ownerTeam = use.user.team,
                 .team = use.team(),
                 .targets = raised,
                 .isOn = true});
    for (const FighterId id : raised) {
        touch(use, use.fight[id]);
    }
}

bool hasRaiseToCancel(const FightState& fight, const Fighter& fighter, const Effect& effect) {
    return std::ranges::any_of(fight.effects, [&](const RunningEffect& running) {
        return running.concerns(fighter.id) && isCancelledBy(running, effect);
    });
}

// A raise that is cancelled ends for all whom it concerns.
void cancelRaises(EffectUse& use) {
    // Only a skill whose run is set to cancel gets further. Otherwise the targets aren't even
    // touched.
    if (!use.run || !use.run->cancels) {
        return;
    }
    eachTarget(use, [&use](Fighter& target) {
        for (RunningEffect& running : use.fight.effects) {
            if (running.concerns(target.id) && isCancelledBy(running, use.effect)) {
                cancelEffect(use.fight, running);
            }
        }
        // Touched even if nothing of his was cancelled.
        touch(use, target);
    });
    // Once for all targets, after the last effect has been cancelled.
    sumUpRaises(use.fight);
}

}  // namespace arenafight
