/*
 * Keeps the list fight.effects: entries join it through startEffect, their triggers switch them on
 * and off, their time runs down, and finished ones are erased. Judging a trigger only flips the
 * entry's state; beginEffects later finds what counts but has not begun, and announces it or, for
 * an arrival kind, lets it act once. An effect whose trigger counts events stays in the list as a
 * pattern and puts copies of itself there. judgeTriggers, passEffects and switchEffects call
 * sumUpRaises after they have changed the list, so that the fighters' values follow it.
 */
#include "arenafight/rules/RunningEffects.h"

#include <algorithm>

#include "arenafight/rules/Cut.h"
#include "arenafight/rules/HarmKinds.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Kinds.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Triggers.h"
#include "arenafight/rules/Unknown.h"
#include "arenafight/rules/Values.h"

namespace arenafight {
namespace {

namespace K = RunningKinds;

// Two effects that answer to each other would make ever more copies.
constexpr int kMostCopiesPerTick = 10;

// Both ends belong to the range. Kinds inside it act once in arrive() and are then done, while the
// others hold for as long as they count.
bool isArrival(int kind) {
    return kind >= K::FirstArrival && kind <= K::LastArrival;
}

void tellBegin(FightState& fight, const RunningEffect& running) {
    fight.tell({.kind = EventKind::RaiseBegins,
                .by = running.owner,
                .value = running.kind,
                .detail = running.value,
                .cause = static_cast<int>(running.source),
                .targets = running.targets});
}

// The cause is the reason of the end here, but the source of the effect in tellBegin, so a reader
// of events has to look at the kind first.
void tellEnd(FightState& fight, const RunningEffect& running, RaiseEnd why) {
    fight.tell({.kind = EventKind::RaiseEnds,
                .by = running.owner,
                .value = running.kind,
                .detail = running.value,
                .cause = static_cast<int>(why),
                .targets = running.targets});
}

// An effect that hangs on health or on how many stand can be lost, and come back.
bool canBeLost(const RunningEffect& running) {
    constexpr int kByHealth = 1;
    constexpr int kByMoreStanding = 5;
    constexpr int kByFewerStanding = 6;
    const int trigger = running.effect->trigger.type;
    return running.kind != K::Shield &&
           (trigger == kByHealth || trigger == kByMoreStanding || trigger == kByFewerStanding);
}

// Effects of the stage have no owner; their subject carries a null fighter, and whatever reads it
// must allow for that.
Subject subjectOf(const FightState& fight, const RunningEffect& running) {
    return {running.owner == NOBODY ? nullptr : &fight[running.owner], running.ownerTeam};
}

// One owner has at most one armed shield. The loop disarms this one too, so it has to run before
// the shield is armed.
void arm(FightState& fight, RunningEffect& shield) {
    for (RunningEffect& other : fight.effects) {
        if (other.kind == K::Shield && other.owner == shield.owner) {
            other.isArmed = false;
        }
    }
    shield.isArmed = true;
    // Fills the shield up again from its effect, whatever was left of it when it last ceased to
    // hold.
    shield.value = shield.effect->value;
    for (const FighterId id : shield.targets) {
        fight.tell({.kind = EventKind::ShieldUp, .by = shield.owner, .who = id});
    }
}

// Answers whether the effect begins or ceases to count.
bool judge(FightState& fight, RunningEffect& running, bool holdsNow) {
    // Taken before anything changes, as the answer compares it with what counts() says once holds
    // is set.
    const bool counted = running.counts();
    if (holdsNow && !running.holds) {
        // An effect that was cancelled comes back when its trigger holds anew.
        running.isCancelled = false;
        if (running.kind == K::Shield) {
            arm(fight, running);
        }
    }
    // The exchange stands left of the && so that hasBegun is cleared in each case, also where
    // canBeLost says no. Without that beginEffects would not announce the effect when its trigger
    // holds again.
    if (!holdsNow && running.holds) {
        // Of one that was cancelled nothing is left to lose.
        const bool isLost = std::exchange(running.hasBegun, false) && canBeLost(running);
        tellEnd(fight, running, isLost ? RaiseEnd::Lost : RaiseEnd::Over);
    }
    running.holds = holdsNow;
    return counted != running.counts();
}

// Makes a copy for each new event, right behind the last one.
bool copyForEvents(FightState& fight, size_t& index, int events) {
    bool hasChanged = false;
    // When the count of events has fallen, it starts over: with 5 seen and 2 events now, seen goes
    // back to 0 and both events get a copy. The number of copies made so far is kept.
    if (events < fight.effects[index].seen) {
        fight.effects[index].seen = 0;
    }
    // What exceeds the limit waits for the next call, since seen grows by one with each copy: 25
    // new events give 10, 10 and 5 copies, if the trigger sets no lower limit.
    for (int made = 0; made < kMostCopiesPerTick; ++made) {
        // Fetched anew in each round, because the insertion below may move the whole list.
        RunningEffect& pattern = fight.effects[index];
        if (pattern.seen >= events ||
            pattern.copies >= pattern.effect->trigger.mostCopies.value_or(INT_MAX)) {
            break;
        }
        ++pattern.seen;
        ++pattern.copies;
        RunningEffect copy = pattern;
        copy.isPattern = false;
        copy.isCopy = true;
        // The copy takes the place of the pattern, which moves up by one: with the pattern at 3,
        // the copy is at 3 and the pattern at 4. The index belongs to the loop in judgeTriggers,
        // so raising it there keeps that loop from judging the copy a second time.
        fight.effects.insert(fight.effects.begin() + static_cast<ptrdiff_t>(index), copy);
        judge(fight, fight.effects[index], true);
        ++index;
        hasChanged = true;
    }
    return hasChanged;
}

// An effect of an active skill has no trigger to wait for; its time ends it. A copy stands for an
// event that has already happened, so only the other conditions are asked, as they were before it
// was made.
bool holdsNow(const FightState& fight, const RunningEffect& running) {
    if (running.source == Source::ActiveSkill) {
        return true;
    }
    const Subject subject = subjectOf(fight, running);
    return running.isCopy ? othersHold(fight, *running.effect, subject)
                          : holds(fight, *running.effect, subject, TriggerUse::Running);
}

// The share is taken of the source's restoration or of the target's greatest health: a coefficient
// of 0.25 and a greatestHealth of 8000 give 2000 before cut(). Kinds without a case draw from the
// span, once for each target.
int arrivalHealing(FightState& fight, const Fighter& source, const Fighter& target,
                   const RunningEffect& running) {
    const Effect& effect = *running.effect;
    switch (running.kind) {
    case K::Healing: return cut(effect.coefficient * static_cast<float>(restorationOf(source)));
    case K::FixedHealing: return effect.value;
    case K::HealingByHealth:
        return cut(effect.coefficient * static_cast<float>(target.greatestHealth));
    default: return drawFrom(fight.random, effect.span, false);
    }
}

// Chooses its targets only now, acts, and never again.
void arrive(FightState& fight, size_t index) {
    // Needs an owner who is on his feet; beginEffects checks that before it calls.
    const Effect& effect = *fight.effects[index].effect;
    const Fighter& source = fight[fight.effects[index].owner];
    const User user{&source};
    const FighterList targets = chooseFrom(fight, user, effect, candidatesFor(fight, user, effect),
                                           {.prefersHelped = true});
    RunningEffect& running = fight.effects[index];
    // Only marks the entry. It is erased by the next passEffects, because beginEffects is still
    // walking the list by index.
    running.isDone = true;
    running.targets = targets;
    tellBegin(fight, running);
    // Holds for this one effect and is lifted at the end. A return in between would leave the
    // limit in force for later healings.
    fight.healingsToCount = 1;
    for (const FighterId id : targets) {
        Fighter& target = fight[id];
        if (running.kind != K::FillGauge && running.kind != K::DrainGauge) {
            heal(fight, target, arrivalHealing(fight, source, target, running), source.id);
        } else if (target.activeSkill()) {
            // Draining is filling with the sign turned, and counts as a delay for the target.
            // Targets without an active skill are passed over.
            const bool fills = running.kind == K::FillGauge;
            changeGauge(target, fills ? effect.gaugeShare : -effect.gaugeShare);
            if (!fills) {
                fight.count(id, FighterCount::Delays);
            }
        }
    }
    fight.healingsToCount = INT_MAX;
}

void giveAbility(FightState& fight, const Effect& effect, const FighterList& targets) {
    for (const FighterId id : targets) {
        Fighter& fighter = fight[id];
        if (effect.ability && holds(fight, effect, {&fighter, fighter.team}, TriggerUse::Now)) {
            // Both lists have to grow together, so that the new ability gets a period that starts
            // at 0.
            fighter.abilities.push_back(effect.ability);
            fighter.periods.push_back(0);
        }
    }
}

}  // namespace

// Value and time are copied into the entry, so they can change while it runs and the effect stays
// as it was. Adding may move the list, which makes references to its entries invalid.
void startEffect(FightState& fight, RunningEffect running) {
    running.value = running.effect->value;
    running.ticks = running.effect->ticks;
    fight.effects.push_back(running);
}

void startEffects(FightState& fight, const Fighter* owner, const std::vector<Effect>& effects,
                  bool isOn) {
    const User user{owner};
    for (const Effect& effect : effects) {
        // An effect of an unknown kind is noted and skipped; the rest of the skill still starts.
        if (effect.kind > K::LastArrival || effect.kind < 0) {
            noteUnknown("running effect", effect.kind);
            continue;
        }
        FighterList targets = chooseFrom(fight, user, effect, candidatesFor(fight, user, effect),
                                         {.withReserves = true});
        if (isArrival(effect.kind)) {
            // The draws of this choice count, but the effect chooses anew once it acts.
            targets = {};
        }
        if (!owner && effect.kind == K::StageAbility) {
            giveAbility(fight, effect, targets);
            continue;
        }
        // The entry keeps the address of the effect, so the vector passed in has to outlive it and
        // must not move its elements.
        startEffect(fight, {.effect = &effect,
                            .kind = effect.kind,
                            .source = owner ? Source::PassiveSkill : Source::Stage,
                            .owner = owner ? owner->id : NOBODY,
                            .ownerTeam = owner ? std::optional(owner->team) : std::nullopt,
                            .team = teamFor(user, effect.whom),
                            .targets = targets,
                            .isOn = isOn,
                            .isPattern = eventsOf(effect.trigger, nullptr).has_value()});
    }
}

void cancelEffect(FightState& fight, RunningEffect& running) {
    running.isCancelled = true;
    running.hasBegun = false;
    // A time that is running is cut to 1, so the next passEffects in which the effect is on and
    // holds removes it, without telling its end twice. An effect without a time keeps its 0 and
    // stays in the list, to come back with its trigger.
    running.ticks = running.ticks > 0 ? 1 : running.ticks;
    tellEnd(fight, running, RaiseEnd::Cancelled);
}

void switchEffects(FightState& fight, FighterId owner, bool isOn) {
    for (RunningEffect& running : fight.effects) {
        if (running.owner == owner) {
            running.isOn = isOn;
            // Leaving the field clears the mark, so the effect is announced again after a return.
            // Coming onto the field leaves it as it is.
            running.hasBegun &= isOn;
        }
    }
    sumUpRaises(fight);
}

void judgeTriggers(FightState& fight) {
    bool hasChanged = false;
    // Goes by index and asks for the size in each round, as copyForEvents inserts into the list.
    for (size_t i = 0; i < fight.effects.size(); ++i) {
        RunningEffect& running = fight.effects[i];
        if (!running.isOn || running.isDone) {
            continue;
        }
        if (!running.isPattern) {
            hasChanged |= judge(fight, running, holdsNow(fight, running));
            continue;
        }
        const Subject subject = subjectOf(fight, running);
        if (othersHold(fight, *running.effect, subject)) {
            const int events = *eventsOf(running.effect->trigger, subject.fighter);
            hasChanged |= copyForEvents(fight, i, events);
        }
    }
    if (hasChanged) {
        sumUpRaises(fight);
    }
}

void passEffects(FightState& fight) {
    for (RunningEffect& running : fight.effects) {
        // Time stands still while an effect is off or does not hold. A time of 0 from the start
        // means no limit; a time of 1 ends in this pass.
        if (running.isOn && running.holds && running.ticks > 0 && --running.ticks == 0) {
            running.isDone = true;
            if (!running.isCancelled) {
                tellEnd(fight, running, RaiseEnd::Over);
            }
        }
    }
    if (std::erase_if(fight.effects, [](const auto& running) { return running.isDone; }) > 0) {
        sumUpRaises(fight);
    }
}

void beginEffects(FightState& fight) {
    for (size_t i = 0; i < fight.effects.size(); ++i) {
        RunningEffect& running = fight.effects[i];
        if (!running.counts() || running.hasBegun || running.isDone) {
            continue;
        }
        // Set before the kind is looked at, so an arrival effect whose owner has fallen uses up
        // its chance without acting.
        running.hasBegun = true;
        if (!isArrival(running.kind)) {
            tellBegin(fight, running);
        } else if (running.owner != NOBODY && !fight[running.owner].hasFallen()) {
            arrive(fight, i);
        }
    }
}

}  // namespace arenafight
