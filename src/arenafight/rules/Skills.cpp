/*
 * Carries out skills one effect at a time, and the behaviours of a fighter all at once. openRun
 * puts a run into fight.run; each stepRun then either chooses the next effect that finds targets
 * or applies the one chosen in the step before, and closes the run when none is left. Who resisted
 * or avoided is marked on the fighters when an effect is chosen, and the marks stay for the step
 * that applies it. useBehaviour goes through the same table of kinds, but needs no run and draws
 * no resistance through letResist. wouldTouch only asks, yet it can move the random numbers on.
 */
#include "arenafight/rules/Skills.h"

#include <algorithm>
#include <utility>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/Abilities.h"
#include "arenafight/rules/Captains.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Kinds.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/RaiseKinds.h"
#include "arenafight/rules/StateKinds.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Triggers.h"

namespace arenafight {
namespace {

namespace K = SkillKinds;

bool isRaise(int kind) {
    return kind >= K::FirstRaise && kind <= K::LastRaise;
}
bool isCancelling(int kind) {
    return kind == K::CancelGains || kind == K::CancelLosses;
}

// The marks belong to a single effect. Left standing, those of an earlier one would spare targets
// of the next.
void clearMarks(FightState& fight) {
    fight.eachOnField([](Fighter& fighter) { fighter.hasResisted = fighter.hasAvoided = false; });
}

// Who resists or avoids the effect that was chosen.
void letResist(FightState& fight, const KindRow& row, const Effect& effect,
               const FighterList& targets) {
    clearMarks(fight);
    // A row with 0 here is a kind that nobody can resist. Resisting is settled for all targets
    // before the first of them may avoid.
    if (row.resistedBy != 0) {
        resist(fight, targets, row.resistedBy);
    }
    for (const FighterId id : targets) {
        Fighter& target = fight[id];
        // Who has resisted draws no avoidance. Of the raises only losses can be avoided, and
        // avoids() stands last because it may draw a random number.
        if (target.hasResisted) {
            fight.tell({.kind = EventKind::Resisted, .who = id, .value = effect.kind});
        } else if ((!isRaise(effect.kind) || isLoss(effect)) &&
                   avoids(fight, target, row.avoidedBy)) {
            target.hasAvoided = true;
            fight.tell({.kind = EventKind::Avoided, .who = id, .value = effect.kind});
        }
    }
}

// An empty list means that the effect is skipped, be it for its trigger, for want of targets or
// because it would do nothing. A captain is asked about as a team without a fighter.
FighterList targetsOf(FightState& fight, SkillRun& run, const Effect& effect, const KindRow& row) {
    const Fighter& user = fight[run.user];
    if (!holds(fight, effect, {user.isCaptain ? nullptr : &user, user.team, &run.notes},
               TriggerUse::Skill)) {
        return {};
    }
    FighterList targets = chooseFrom(fight, {&user}, effect, candidatesFor(fight, {&user}, effect),
                                     {.onlyWounded = true});
    if (targets.empty() || !row.touches(fight, user, effect, targets)) {
        return {};
    }
    // Targets whose list of poisons is full drop out. If nobody remains, choose() goes on to the
    // next effect.
    if (effect.kind == K::Poison) {
        targets.keep([&fight](FighterId id) { return canBePoisoned(fight[id]); });
    }
    return targets;
}

// Answers whether another effect was found.
bool choose(FightState& fight, SkillRun& run) {
    // On success run.next stays at the effect found, since applyChosen reads it and moves it on.
    // Only skipped effects are passed here.
    for (; run.next < run.skill->effects.size(); ++run.next) {
        const Effect& effect = run.skill->effects[run.next];
        const KindRow* const row = kindRow(effect.kind);
        const FighterList targets = row ? targetsOf(fight, run, effect, *row) : FighterList();
        if (targets.empty()) {
            continue;
        }
        letResist(fight, *row, effect, targets);
        // Drawn once for the whole effect and kept in the run, not once for each target. Without a
        // rate it succeeds.
        if (isCancelling(effect.kind)) {
            run.cancels = fight.random.happens(effect.rate.value_or(1));
        }
        // The number drawn goes into the event. The draw also moves the random numbers on, so
        // leaving it out would change all that are drawn later.
        int shown = 0;
        if (effect.kind == K::DrawnHealing || effect.kind == K::DrawnHealingOverTime) {
            shown = drawFrom(fight.random, effect.span, false);
        }
        run.chosen = targets;
        run.isChosen = true;
        fight.tell({.kind = EventKind::EffectChosen,
                    .by = run.user,
                    .value = static_cast<int>(run.next),
                    .detail = shown,
                    .targets = targets});
        return true;
    }
    return false;
}

void applyChosen(FightState& fight, SkillRun& run) {
    const Effect& effect = run.skill->effects[run.next];
    Fighter& user = fight[run.user];
    // Chooses again among those chosen before, as the fight may have gone on between the two
    // steps. If nobody is left, nothing is applied, but the effect is still told as done and the
    // run moves on.
    EffectUse use{fight, user, effect,
                  chooseFrom(fight, {&user}, effect, run.chosen, {.onlyWounded = true}), &run};
    // Both limits hold for this one effect and have to be lifted again below, whether or not
    // anything was applied.
    fight.hitsToCount = fight.healingsToCount = 1;
    if (!use.targets.empty()) {
        // Needs no check for null: choose() has found a row for this same effect.
        kindRow(effect.kind)->apply(use);
    }
    fight.hitsToCount = fight.healingsToCount = INT_MAX;
    fight.tell({.kind = EventKind::EffectDone,
                .by = run.user,
                .value = static_cast<int>(run.next),
                .detail = effect.kind,
                .targets = use.targets});
    run.isChosen = false;
    ++run.next;
}

void endRun(FightState& fight, SkillRun& run) {
    Fighter& user = fight[run.user];
    run.isOver = true;
    fight.tell({.kind = EventKind::SkillEnds, .by = run.user});
    // A captain's skill ends here. The counts of uses, of those touched and the end of the motion
    // below are for fighters only.
    if (run.kind == SkillKind::Captains) {
        endCaptainSkill(fight, user.team);
        return;
    }
    // A super skill is paid for when its run ends, not when it opens, both from the team's uses
    // and from the fighter's own. Neither falls below 0.
    if (run.kind == SkillKind::Super) {
        fight.superLeft[user.team] = std::max(0, fight.superLeft[user.team] - 1);
        user.superUses = std::max(0, user.superUses - 1);
    }
    // The user does not count as having taken his own skill. For the others the side decides which
    // count rises.
    for (const FighterId id : run.touched) {
        if (id != user.id) {
            fight.count(id, fight[id].team == user.team ? FighterCount::AllySkillsTaken
                                                        : FighterCount::EnemySkillsTaken);
        }
    }
    endSkillMotion(fight, user);
    if (user.isHeld) {
        endLastAct(fight, user);
    }
}

// A skill counts for everybody on the field, and for the captains.
void countSkill(FightState& fight, Team team) {
    // Each counts the skill from his own side: one used by his team is an ally's, also for the
    // user himself, and any other is an enemy's.
    const auto countOf = [team](Team of) {
        return of == team ? FighterCount::AllySkills : FighterCount::EnemySkills;
    };
    fight.eachOnField([&](const Fighter& each) { fight.count(each.id, countOf(each.team)); });
    for (const Team of : kTeams) {
        if (fight.isGrandParty() && fight.hasCaptain(of)) {
            fight.count(CAPTAINS[of], countOf(of));
        }
    }
}

}  // namespace

bool wouldTouch(FightState& fight, const Fighter& user, const std::vector<Effect>& effects,
                bool isConfused) {
    // Nothing is applied and no mark is changed. An effect with an unknown kind or an unmet
    // trigger is left out before any targets are sought.
    bool touches = false;
    const User asked{&user, isConfused};
    for (const Effect& effect : effects) {
        const KindRow* const row = kindRow(effect.kind);
        if (!row || !holds(fight, effect, {&user, user.team}, TriggerUse::Now)) {
            continue;
        }
        const FighterList targets = chooseFrom(
            fight, asked, effect, candidatesFor(fight, asked, effect), {.onlyWounded = true});
        touches |= !targets.empty() && row->touches(fight, user, effect, targets);
    }
    return touches;
}

bool canUseSuperSkill(const FightState& fight, const Fighter& fighter) {
    // Both budgets must have something left, the fighter's own uses and those of his team, and
    // readiness has to reach 1.
    return fighter.description->superSkill && !fighter.hasFallen() && fighter.superUses > 0 &&
           fight.superLeft[fighter.team] > 0 && superReadiness(fight, fighter) >= 1;
}

// A super skill that is ready goes before the active one. A captain gets the active skill even if
// a super skill would be ready.
std::shared_ptr<const Skill> skillToUse(const FightState& fight, const Fighter& fighter) {
    return !fighter.isCaptain && canUseSuperSkill(fight, fighter) ? fighter.description->superSkill
                                                                  : fighter.activeSkill();
}

void beginSkill(FightState& fight, Fighter& fighter, Motion&) {
    // Picked once, before the gauge is emptied, so that the run and its kind rest on the state
    // before the skill.
    const std::shared_ptr<const Skill> skill = skillToUse(fight, fighter);
    fighter.gauge = 0;
    countSkill(fight, fighter.team);
    // Compares the pointers, not the contents: the skill counts as active only if it is the very
    // object that activeSkill() returns.
    openRun(fight, fighter, skill,
            skill == fighter.activeSkill() ? SkillKind::Active : SkillKind::Super);
}

void openRun(FightState& fight, Fighter& user, std::shared_ptr<const Skill> skill, SkillKind kind) {
    fight.skillUser = user.id;
    // Replaces whatever run was there. The notes are not taken yet; that happens in the first
    // step.
    fight.run =
        SkillRun{.user = user.id, .skill = std::move(skill), .kind = kind, .openedAt = fight.ticks};
    fight.tell({.kind = EventKind::SkillBegins, .by = user.id, .value = static_cast<int>(kind)});
    fight.tell(
        {.kind = EventKind::Voice, .who = user.id, .value = static_cast<int>(VoiceKind::Skill)});
}

// Needs an open run, as it is read without a check. Each call does one thing: two effects that
// both find targets take five calls, namely choose, apply, choose, apply and end.
void stepRun(FightState& fight) {
    SkillRun& run = *fight.run;
    if (!run.hasBegun) {
        const Fighter& user = fight[run.user];
        run.hasBegun = true;
        // Keeps the state from before the first effect, so that later triggers of the same skill
        // can be measured against it and not against what the skill has done since.
        run.notes = {user.health, user.greatestHealth, fight.remaining};
    }
    if (run.isChosen) {
        applyChosen(fight, run);
    } else if (!choose(fight, run)) {
        endRun(fight, run);
    }
}

int useBehaviour(FightState& fight, Fighter& fighter, size_t behaviour, bool isConfused) {
    const std::vector<Effect>& effects = fighter.description->behaviours[behaviour].effects;
    // No letResist follows here, so marks left by an earlier skill have to go first.
    clearMarks(fight);
    const User user{&fighter, isConfused};
    bool hasHealed = false;
    int done = 0;
    fight.healingsToCount = 1;
    for (size_t i = 0; i < effects.size(); ++i) {
        const Effect& effect = effects[i];
        const KindRow* const row = kindRow(effect.kind);
        // Cancelling kinds are left out: their draw is kept in a run, and a behaviour has none.
        if (!row || isCancelling(effect.kind) ||
            !holds(fight, effect, {&fighter, fighter.team}, TriggerUse::Now)) {
            continue;
        }
        const FighterList candidates = candidatesFor(fight, user, effect);
        // Asked of all candidates before the choice, so an effect that could do nothing makes no
        // choice and is not counted as done.
        if (candidates.empty() || !row->touches(fight, fighter, effect, candidates)) {
            continue;
        }
        EffectUse use{fight,   fighter,
                      effect,  chooseFrom(fight, user, effect, candidates, {.onlyWounded = true}),
                      nullptr, isConfused};
        if (!use.targets.empty()) {
            row->apply(use);
        }
        fight.tell({.kind = EventKind::EffectDone,
                    .by = fighter.id,
                    .value = static_cast<int>(i),
                    .detail = effect.kind,
                    .cause = static_cast<int>(behaviour),
                    .targets = use.targets});
        hasHealed |= isHealing(effect.kind);
        ++done;
    }
    fight.healingsToCount = INT_MAX;
    // Several healing effects in one behaviour count as one act of healing.
    if (hasHealed) {
        fight.count(fighter.id, FighterCount::HealingActs);
    }
    return done;
}

}  // namespace arenafight
