/*
 * Carries out the skill effects that change, redraw, use up, store, keep or lock the slots of
 * allies. A handler takes an EffectRun and returns whether the effect finds something to do; where
 * run.isAsked is tested, the answer is worked out without setting slots. Most changes go through
 * changeEach, which picks the allies, skips those whose slots can't be touched and hands each of
 * the rest to a small function. Slots pass through convertSlot, where captains may turn them into
 * others, before they are set. Cooperation is planned anew after slots have changed, once for the
 * whole effect.
 */
#include <algorithm>

#include "battle/data/Contains.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

// Upper bound for the taps of a lock: a count of 12 is held to 9 in lockSlots, a count of 4 stays
// 4.
constexpr int kStrongestLock = 9;

// The common test of whether a slot can be touched: a disabled or locked slot is closed, as is
// that of an ally who isn't on the field.
bool isOpen(const Actor& ally) {
    return ally.isOnField() && ally.abnormalState.slotDisabledTurns < 1 &&
           ally.abnormalState.tapTimingLockSlotTurns < 1;
}

// Codes are relative: the owner's code stands for the slot the user holds now, and the others are
// resolved with the ally's attribute in force, so one code can mean different slots for two
// allies.
Slot meant(const EffectRun& run, int code, const Actor& ally) {
    return code == OWNERS_SLOT_CODE ? run.user.status.chanceSlot
                                    : slotOf(code, ally.attributeInForce());
}

// The code for the stronger slot matches more than the one slot it resolves to: whatever slot is
// disfavoured for this ally fits it as well.
bool isAmong(const EffectRun& run, const std::vector<int>& codes, const Actor& ally, Slot slot) {
    return std::ranges::any_of(codes, [&](int code) {
        return meant(run, code, ally) == slot ||
               (code == STRONGER_SLOT_CODE && isDisfavoured(run.field, ally, slot));
    });
}

bool isAmong(const EffectRun& run, const std::vector<int>& codes, const Actor& ally) {
    return isAmong(run, codes, ally, ally.status.chanceSlot);
}

// The conversion has to come before allowedSlot, since what captains make of the slot is what must
// be allowed. Bars aren't checked here; slotsToCome has sorted those out where they matter.
void give(EffectRun& run, Actor& ally, Slot slot, bool keeps) {
    slot = allowedSlot(run.battle, convertSlot(run.battle, ally, slot, keeps, run.outcome));
    setSlot(ally, slot, run.outcome);
}

// Those of the codes that may come now; one that is named twice comes twice as often.
std::vector<Slot> slotsToCome(const EffectRun& run, const Actor& ally,
                              const std::vector<int>& codes, bool isAnyAllowed) {
    // Barred slots drop out before the draw, so the remaining ones share the chance: of three
    // codes with one barred, the other two come with 1 in 2 each.
    std::vector<Slot> slots;
    for (const int code : codes) {
        const Slot slot = meant(run, code, ally);
        if (isAnyAllowed || !isBarred(run.field, ally, slot)) {
            slots.push_back(slot);
        }
    }
    return slots;
}

// True means that some slot could come. When merely asked, it stops short of the draw, so the
// battle's random numbers don't move on. An empty list also skips the draw, which keeps below()
// from being called with 0.
bool giveOneOf(EffectRun& run, Actor& ally, const std::vector<int>& codes, bool isAnyAllowed) {
    const std::vector<Slot> slots = slotsToCome(run, ally, codes, isAnyAllowed);
    if (!slots.empty() && !run.isAsked) {
        give(run, ally, slots[run.battle.random.below(static_cast<int>(slots.size()))],
             !isAnyAllowed);
    }
    return !slots.empty();
}

// Captains may turn the slot into another: that one has to be allowed to come, not the first.
bool giveThis(EffectRun& run, Actor& ally, Slot slot) {
    // The conversion may use up random numbers. A mere question puts the generator back, or else
    // asking would alter how the battle goes on.
    const BattleRandom before = run.battle.random;
    const Slot converted =
        allowedSlot(run.battle, convertSlot(run.battle, ally, slot, true, run.outcome));
    const bool mayCome = !isBarred(run.field, ally, converted);
    if (run.isAsked) {
        run.battle.random = before;
    } else if (mayCome) {
        setSlot(ally, converted, run.outcome);
    }
    return mayCome;
}

// Uses the number of the ally's attribute as a slot code. giveOwnSlot compares by the same
// numbers, so both enums have to stay in step.
bool giveOwn(EffectRun& run, Actor& ally) {
    return giveThis(run, ally, meant(run, static_cast<int>(ally.attributeInForce()), ally));
}

// Whose slots may change: all whom the effect means, or the user's neighbours.
std::vector<Actor*> changing(EffectRun& run) {
    // "neighbor" is heeded only for the four effect types named here; for the others the location
    // is left to meantAllies.
    const bool isByCriteria =
        run.type() == EffectType::ChangeObstacleSlot || run.type() == EffectType::PredictSlot;
    const bool mayBeBeside = isByCriteria || run.type() == EffectType::ChangeSlot ||
                             run.type() == EffectType::ChangeAnySlot;
    return mayBeBeside && run.arguments.text("location") == "neighbor"
               ? reached(run, {.side = Team::Allies, .isByCriteria = isByCriteria})
               // Whoever holds a poisoned one is cured.
               : meantAllies(run, run.type() != EffectType::CurePoison);
}

// Calls the given function for every ally that qualifies, even after one has succeeded, because
// that call is what changes the slot. Unless changesSpecial is set, fixed slots are passed over.
template <class Change>
bool changeEach(EffectRun& run, bool changesSpecial, const Change& change) {
    bool hasChanged = false;
    for (Actor* const ally : changing(run)) {
        if (isOpen(*ally) && (changesSpecial || !isFixed(ally->status.chanceSlot))) {
            hasChanged |= change(*ally);
        }
    }
    if (hasChanged && !run.isAsked) {
        replanCooperation(run.battle);
    }
    return hasChanged;
}

// isAnyhow does two things at once: fixed slots may be replaced, and barred ones may come.
bool change(EffectRun& run, bool isAnyhow) {
    const std::vector<int> from = run.arguments.integers("from");
    const std::vector<int> to = run.arguments.integers("to");
    const bool isOfNeighbours = run.arguments.text("location") == "neighbor";
    return changeEach(run, isAnyhow, [&](Actor& ally) {
        // A 0 in "from" also fits an ally who has no slot at all, whom a comparison of slots might
        // miss. Neighbours are changed whatever they hold, so "from" plays no part for them.
        const bool hasNone = !ally.status.hasChanceSlot && contains(from, 0);
        return (isOfNeighbours || from.empty() || hasNone || isAmong(run, from, ally)) &&
               giveOneOf(run, ally, to, isAnyhow);
    });
}

}  // namespace

bool changeSlots(EffectRun& run) {
    return change(run, false);
}

bool changeSlotsAnyhow(EffectRun& run) {
    return change(run, true);
}

// Does nothing but tell whether a skill would find slots to change, once it has changed some.
bool predictSlots(EffectRun& run) {
    // Plays the first change through in thought, then looks for slots the second could take. With
    // predict_from {1}, predict_to {2} and from {2}, an ally holding what 1 means counts if the
    // slot for 2 isn't barred, since he could hold it by then.
    const std::vector<int> first = run.arguments.integers("predict_from");
    const std::vector<int> then = run.arguments.integers("predict_to");
    const std::vector<int> from = run.arguments.integers("from");
    return run.isAsked && changeEach(run, true, [&](const Actor& ally) {
               const bool changes = first.empty() || isAmong(run, first, ally);
               std::vector<Slot> slots =
                   changes ? slotsToCome(run, ally, then, false) : std::vector<Slot>{};
               // An ally whom the first change passes by, or for whom all its slots are barred,
               // goes into the second with the slot he has.
               if (slots.empty()) {
                   slots = {ally.status.chanceSlot};
               }
               return std::ranges::any_of(slots, [&](Slot slot) {
                   return !isFixed(slot) && (from.empty() || isAmong(run, from, ally, slot));
               });
           });
}

// giveOwn stands last in the condition because it sets the slot: the checks before it must have
// passed by then. Having the own slot already counts as nothing to do.
bool giveOwnSlot(EffectRun& run) {
    const Actor& user = run.user;
    const bool hasIt =
        static_cast<int>(user.status.chanceSlot) == static_cast<int>(user.attributeInForce());
    if (!run.means(user) || !isOpen(user) || isFixed(user.status.chanceSlot) || hasIt ||
        !giveOwn(run, run.user)) {
        return false;
    }
    if (!run.isAsked) {
        replanCooperation(run.battle);
    }
    return true;
}

bool redrawChosenSlots(EffectRun& run) {
    const std::vector<int> kept = run.arguments.integers("except_from");
    const bool isAny = changeEach(run, false, [&](Actor& ally) {
        // Kept slots are never redrawn. When asked, each other slot counts as one that would
        // change, without a draw.
        if (isAmong(run, kept, ally) || run.isAsked) {
            return !isAmong(run, kept, ally);
        }
        const Slot before = ally.status.chanceSlot;
        // The slot is emptied before the draw, and the old one is handed over separately as
        // "before". The flag is set again afterwards even if the draw brings nothing new.
        ally.status.chanceSlot = Slot::Blank;
        ally.status.hasChanceSlot = false;
        const bool isNew = drawSlot(run.battle, ally, run.outcome, true, before);
        ally.status.hasChanceSlot = true;
        if (isNew) {
            run.outcome.entries.push_back(Cue{CueKind::SlotDrawn, &ally});
        }
        return isNew;
    });
    if (isAny && !run.isAsked) {
        // Told once for the whole effect, after all draws, however many allies got a new slot.
        noteSlotRates(run.battle, run.outcome);
        noteCrewActed(run.battle, TEAM_SKILL_SLOT_RATE, run.outcome);
    }
    return isAny;
}

bool changeObstacles(EffectRun& run) {
    const CharacterAbnormalState& own = run.user.abnormalState;
    // The user's own closed slot forbids the skill only while it is being asked about; an effect
    // already under way still goes on for the others.
    if (run.isAsked && (own.slotDisabledTurns > 0 || own.tapTimingLockSlotTurns > 0)) {
        return false;
    }
    const std::vector<int> to = run.arguments.integers("to");
    // Special slots have to be let through here, as otherwise a fixed obstacle would be skipped.
    // Without "to", each ally gets the slot of his own attribute.
    return changeEach(run, true, [&](Actor& ally) {
        return ally.status.chanceSlot == Slot::Obstacle &&
               (to.empty() ? giveOwn(run, ally) : giveOneOf(run, ally, to, false));
    });
}

// The caller names the slot to be cured. An ally keeps it if his own slot is barred, and then he
// doesn't count as changed.
bool cureSlots(EffectRun& run, Slot bad) {
    return changeEach(run, true, [&](Actor& ally) {
        return ally.status.chanceSlot == bad && giveOwn(run, ally);
    });
}

bool giveBadSlots(EffectRun& run) {
    return changeEach(run, false, [&](Actor& ally) {
        return giveThis(run, ally, meant(run, STRONGER_SLOT_CODE, ally));
    });
}

// The slots that make the blow stronger are used up by it.
bool strikeWithSlots(EffectRun& run) {
    // The blow has to come first: it draws strength from the slots that are emptied below. If it
    // fails, they stay as they are.
    if (!strike(run)) {
        return false;
    }
    if (run.isAsked || !run.isAllys()) {
        return true;
    }
    const std::vector<int> from = run.arguments.integers("from");
    // An empty "from" uses up every slot that isn't blank. isFixed isn't asked, so special slots
    // go, too.
    run.field.allies.each([&](Actor& ally) {
        CharacterAbnormalState& own = ally.abnormalState;
        if (!ally.isBlownAway() && own.slotDisabledTurns < 1 && own.tapTimingLockSlotTurns < 1 &&
            ally.status.chanceSlot != Slot::Blank && (from.empty() || isAmong(run, from, ally))) {
            own.slotConsumeDisplayPending = true;
            setSlot(ally, Slot::Blank, run.outcome);
        }
    });
    replanCooperation(run.battle);
    return true;
}

// The first use puts all slots by, the second brings them back to the same places.
bool stockSlots(EffectRun& run) {
    std::vector<int>& stock = run.user.skill.slotStock;
    // A stock of nothing but -1 is empty, which makes this the first use. The places follow
    // slotIndex, not the order of the allies.
    const bool isStocking = std::ranges::all_of(stock, [](int slot) { return slot == -1; });
    const auto canTakeBack = [&stock](const Actor& ally) {
        // A negative index turns into a huge number here, so the comparison with the size rejects
        // it as well.
        const auto place = static_cast<size_t>(ally.slotIndex);
        const Slot slot = ally.status.chanceSlot;
        // A fixed slot that came in the meantime stays and blocks the return, except for an
        // obstacle, which the stored slot may replace.
        return place < stock.size() && stock[place] != -1 && isOpen(ally) &&
               (!isFixed(slot) || slot == Slot::Obstacle);
    };
    // The slots that were put by stay until somebody can take his.
    if (!isStocking && !run.field.allies.find(canTakeBack)) {
        return false;
    }
    bool hasChanged = false;
    run.field.allies.each([&](Actor& ally) {
        const auto place = static_cast<size_t>(ally.slotIndex);
        if (ally.isBlownAway() || ally.abnormalState.slotDisabledTurns > 0 ||
            place >= stock.size()) {
            return;
        }
        const Slot slot = ally.status.chanceSlot;
        if (isStocking && slot != Slot::Blank) {
            stock[place] = static_cast<int>(slot);
            // A locked slot is noted in the stock but stays on the ally, since it mustn't be
            // changed under the lock.
            if (ally.abnormalState.tapTimingLockSlotTurns < 1) {
                setSlot(ally, Slot::Blank, run.outcome);
            }
            hasChanged = true;
        } else if (!isStocking && canTakeBack(ally)) {
            // Captains may convert a slot on its way back as well. If the result is barred, the
            // ally keeps what he has, yet the use still counts as a change.
            const Slot kept =
                convertSlot(run.battle, ally, static_cast<Slot>(stock[place]), true, run.outcome);
            if (!isBarred(run.field, ally, kept)) {
                setSlot(ally, kept, run.outcome);
            }
            hasChanged = true;
        }
    });
    if (!isStocking) {
        // Clears the places nobody has taken back, too: of a stock {3, -1, 5} nothing is left even
        // if only the 3 returned. The next use then stores slots again.
        std::ranges::fill(stock, -1);
    }
    replanCooperation(run.battle);
    return hasChanged;
}

// Only one skill at a time keeps slots.
bool keepSlots(EffectRun& run) {
    // Looked up before the loop, so that allies given turns in this very run don't shut out those
    // after them.
    const bool areKept = run.field.allies.find([](const Actor& ally) {
        return !ally.isBlownAway() && ally.abnormalState.chanceSlotKeepTurns > 0;
    });
    bool isKept = false;
    for (Actor* const ally : meantAllies(run)) {
        if (!areKept && isOpen(*ally)) {
            isKept = true;
            if (!run.isAsked) {
                ally->abnormalState.chanceSlotKeepTurns = run.turns();
                ally->abnormalState.chanceSlotKeepTeamValue = static_cast<int>(run.user.team);
            }
        }
    }
    return isKept;
}

// The result tells whether there was somebody to lock, not whether a lock took hold: it is true
// even if all of them resist.
bool lockSlots(EffectRun& run) {
    const int taps = std::min(static_cast<int>(run.arguments.number("count")), kStrongestLock);
    const int timing = static_cast<int>(run.arguments.number("chain_timing"));
    std::vector<Actor*> allies =
        reached(run, {.side = Team::Allies, .singleIsTarget = true, .isByCriteria = true});
    // Whoever is locked already is left out, so a second lock neither lengthens nor replaces the
    // first.
    std::erase_if(allies, [](const Actor* ally) {
        return ally->abnormalState.tapTimingLockSlotTurns > 0 || !ally->isOnField();
    });
    const auto lock = [&](Actor& ally) {
        if (!run.isAllys()) {
            return hinder(run.battle, ally, Counter::LockedSlot, taps, run.outcome);
        }
        // It is the price of the skill: nobody resists that.
        setTurns(ally, Counter::LockedSlot, taps);
        return taps > 0;
    };
    if (run.isAsked) {
        return !allies.empty();
    }
    for (Actor* const ally : allies) {
        if (lock(*ally)) {
            // A lock ends the keeping of the slot. This happens only where the lock has taken
            // hold, so an ally who resists goes on keeping his.
            ally->abnormalState.chanceSlotKeepTurns = 0;
            // Packs two values into one number: the timing in the ones, the team in the tens. A
            // timing of 2 with team 1 gives 12, so the two can be told apart only while the timing
            // stays below 10.
            ally->abnormalState.tapTimingLockSlotTeamValue =
                timing + 10 * static_cast<int>(run.user.team);
        }
    }
    return !allies.empty();
}

}  // namespace Quest
