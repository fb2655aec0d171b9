/*
 * Draws slots for the actors, converts them, judges how well they suit and turns that into a
 * damage factor. A draw weighs the quest's rates after skills and states, then lets captains and
 * states convert the result, and the ban on all but blank slots has the last word. An actor's slot
 * lives in three fields: the current slot, a flag that he has one, and the previous slot.
 * Releasing lowers the flag but leaves the current slot readable until useSlot or the next draw.
 * Allies' results come from a table that workOutSlotResults must fill beforehand.
 */
#include "battle/rules/Slots.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "battle/actors/Battle.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotRates.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"

namespace Quest {

namespace {

// Codes of the slots that belong to no attribute, and of those that depend on the character's.
constexpr int kFirstSpecial = 89;
// The codes from 89 to 100 stand for twelve slots in a row, beginning with Palsy, so the order of
// the enum matters.
constexpr int kLastSpecial = 100;
constexpr int kOwnAttribute = 101;

// Quests give rates as shares of a hundred.
constexpr int kRateScale = 100;

struct Extra {
    Slot slot;
    int percent;
};
// A state brings slots of its own into the draw, each with a fixed share of it.
std::vector<Extra> extraSlots(const BattleField& field, const Actor& actor, bool isRedraw) {
    // In a redraw, barred slots drop out and the others take over their part. If all are barred,
    // the list is empty and the whole draw goes to the ordinary slots.
    const AbnormalState& state = field.status.state(StateKind::SlotRateWithDamage);
    std::vector<Extra> extras;
    // Slots and rates are matched by position, so the shorter list sets how many count.
    const size_t count = state.turn > 0 ? std::min(state.slots.size(), state.rates.size()) : 0;
    int all = 0;
    int left = 0;
    for (size_t i = 0; i < count; ++i) {
        const Slot slot = slotOf(state.slots[i], Attribute::None);
        const int percent = std::max(0, state.rates[i]);
        all += percent;
        if (!isRedraw || !isBarred(field, actor, slot)) {
            left += percent;
            extras.push_back({slot, percent});
        }
    }
    // They share the part of those that can't come; the last one takes what rounding leaves.
    if (left > 0 && left < all) {
        // With rates of 10, 20 and 30 and the first barred, 60 is shared out over 50: the second
        // gets 20 * 60 / 50 = 24, and the last takes the remaining 36.
        int rest = all;
        for (Extra& extra : extras) {
            const auto share =
                static_cast<int>(std::lround(static_cast<double>(extra.percent) * all / left));
            extra.percent = &extra == &extras.back() ? rest : std::min(rest, share);
            rest -= extra.percent;
        }
    }
    return extras;
}

// A coefficient of 0 or less counts as not set, and leaves the rate as it is instead of wiping it
// out.
int withState(const BattleField& field, StateKind kind, int rate) {
    const AbnormalState& state = field.status.state(kind);
    return state.turn > 0 && state.coefficient > 0
               ? static_cast<int>(scaled(rate, state.coefficient))
               : rate;
}

int withStates(const BattleField& field, Slot slot, int rate) {
    const auto* const states = std::ranges::find(SLOT_RATE_STATES, slot, &SlotRateStates::slot);
    if (states == SLOT_RATE_STATES.end()) {
        return rate;
    }
    // The lowering works on the rate already raised. Only a rate that has really been lowered is
    // held at 1 or more, so a slot with rate 0 doesn't slip into the draw.
    const int raised = withState(field, states->up, rate);
    const int lowered = withState(field, states->down, raised);
    // It becomes rare, not impossible.
    return lowered < raised ? std::max(1, lowered) : lowered;
}

int rateOf(const Battle& battle, const Actor& actor, Slot slot) {
    const BattleField& field = battle.field;
    const auto found = battle.quest.chanceSlotRates.find(codeOf(slot));
    // A slot the quest doesn't name starts at 0, but skills still get their say in slotRate.
    // Scaling 15 up to 1500 leaves room for small changes that whole numbers would otherwise lose.
    int rate = found == battle.quest.chanceSlotRates.end() ? 0 : found->second * kRateScale;
    rate = withStates(field, slot, slotRate(battle, codeOf(slot), rate, actor));
    const Attribute attribute = actor.attributeInForce();
    // Slots and attributes are compared by number, so the attribute slots must keep the same
    // numbers as their attributes.
    if (static_cast<int>(slot) == static_cast<int>(attribute)) {
        rate = scaled(rate, 1 + crewSkill(battle, TEAM_SKILL_SLOT_RATE) / 100);
        rate = withState(field, StateKind::OwnSlotRateUp, rate);
        rate = withState(field, StateKind::OwnSlotRateDown, rate);
    } else if (static_cast<int>(slot) == static_cast<int>(strongerThan(attribute))) {
        rate = withState(field, StateKind::LosingSlotRateUp, rate);
    }
    return std::max(0, rate);
}

// Gives each slot a weight and walks through them with one roll. Nothing comes back when no slot
// has been hit, and the caller must then choose one.
std::optional<Slot> draw(Battle& battle, const Actor& actor, bool isRedraw) {
    const BattleField& field = battle.field;
    struct Ticket {
        Slot slot;
        int64_t weight;
    };
    std::vector<Ticket> tickets;
    int64_t sum = 0;
    for (int i = 0; i < SLOT_COUNT; ++i) {
        const Slot slot = static_cast<Slot>(i);
        if (!isRedraw || !isBarred(field, actor, slot)) {
            tickets.push_back({slot, rateOf(battle, actor, slot)});
            sum += tickets.back().weight;
        }
    }
    const std::vector<Extra> extras = extraSlots(field, actor, isRedraw);
    const int percent =
        std::accumulate(extras.begin(), extras.end(), 0,
                        [](int all, const Extra& extra) { return all + extra.percent; });
    // When the extra slots fill the draw, or no ordinary one has any weight, only the extra ones
    // remain, measured against 100. With a single one of 30 percent, rolls from 30 to 99 hit
    // nothing.
    if (percent >= 100 || sum == 0) {
        tickets.clear();
        sum = percent > 0 ? 100 : 0;
    } else {
        // The sum grows until the extra slots have their percentage of the new total: 8000 with 20
        // percent gains 20 * 8000 / 80 = 2000, and 2000 is 20 percent of 10000.
        sum += percent * sum / (100 - percent);
    }
    for (const Extra& extra : extras) {
        tickets.push_back({extra.slot, extra.percent * sum / 100});
    }
    // The generator takes an int, so a larger sum is capped first rather than cut off by the cast.
    int64_t roll = battle.random.below(static_cast<int>(std::min<int64_t>(sum, INT32_MAX)));
    for (const Ticket& ticket : tickets) {
        if (roll < ticket.weight) {
            return ticket.slot;
        }
        roll -= ticket.weight;
    }
    return std::nullopt;
}

// Either of these holds a slot in place: releaseSlot then does nothing, and usedSlot reads the
// current slot.
bool mustStay(const Actor& actor) {
    const CharacterAbnormalState& own = actor.abnormalState;
    return own.chanceSlotKeepTurns > 0 || own.tapTimingLockSlotTurns > 0;
}

// States come after all passive skills.
void suitByStates(BattleField& field, Actor& ally) {
    const AbnormalState& favour = field.status.state(StateKind::SlotFavour);
    if (!ally.isOnField()) {
        return;
    }
    if (isUnder(field, ally, StateKind::SlotFavour)) {
        for (const int code : favour.slots) {
            // Any strength of favour counts only as good, neutral or bad: a value of 5 becomes 1.
            ally.chanceSlotResults[static_cast<size_t>(slotOf(code, ally.attributeInForce()))] =
                static_cast<int>(std::clamp<int64_t>(favour.value, -1, 1));
        }
    }
    // Comes after the favour, so that it also lifts a bad result which the favour has just set.
    if (isUnder(field, ally, StateKind::NoBadSlots)) {
        std::ranges::replace(ally.chanceSlotResults, -1, 0);
    }
}

}  // namespace

// Code 89 gives Palsy and 90 the slot after it. Two codes depend on the character's attribute, and
// the rest are the slot's own number. What lies outside the enum becomes Blank, so the result can
// serve as an index.
Slot slotOf(int code, Attribute attribute) {
    if (code >= kFirstSpecial && code <= kLastSpecial) {
        return static_cast<Slot>(code - kFirstSpecial + static_cast<int>(Slot::Palsy));
    }
    const int slot = code == kOwnAttribute        ? static_cast<int>(attribute)
                     : code == STRONGER_SLOT_CODE ? static_cast<int>(strongerThan(attribute))
                                                  : code;
    return slot >= 0 && slot < SLOT_COUNT ? static_cast<Slot>(slot) : Slot::Blank;
}

bool listsSlot(const std::vector<int>& codes, Slot slot, Attribute attribute) {
    return std::ranges::any_of(codes, [=](int code) { return slotOf(code, attribute) == slot; });
}

// Looks at the slot even while it has no effect; callers who care must check the disabled turns
// themselves.
bool holdsOneOf(const Actor& actor, const std::vector<int>& codes) {
    return listsSlot(codes, actor.status.chanceSlot, actor.attributeInForce());
}

// Goes the other way from slotOf, but never gives the codes that depend on an attribute: Palsy
// becomes 89, and slots before it keep their number.
int codeOf(Slot slot) {
    return slot < Slot::Palsy
               ? static_cast<int>(slot)
               : static_cast<int>(slot) - static_cast<int>(Slot::Palsy) + kFirstSpecial;
}

// 1 is good, -1 bad and 0 neither. The special slots are settled before the cast, since only those
// up to Intellect have an attribute to compare.
int slotResult(Slot slot, Attribute attribute) {
    switch (slot) {
    case Slot::SuperObstacle:
    case Slot::Obstacle: return -1;
    case Slot::Wa:
    case Slot::Rainbow:
    case Slot::Giant: return 1;
    default: break;
    }
    const Attribute own = static_cast<Attribute>(slot);
    if (slot == Slot::Blank || slot > Slot::Intellect) {
        return 0;
    }
    return own == attribute ? 1 : relation(own, attribute) > 0 ? -1 : 0;
}

// The order counts: the plain results overwrite the whole table, then passive skills change it,
// then states. The table holds the attribute of this moment and isn't renewed until the next call.
void workOutSlotResults(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        for (int slot = 0; slot < SLOT_COUNT; ++slot) {
            ally.chanceSlotResults[slot] =
                slotResult(static_cast<Slot>(slot), ally.attributeInForce());
        }
    });
    suitSlots(battle);
    battle.field.allies.each([&battle](Actor& ally) { suitByStates(battle.field, ally); });
}

// Allies read the table and so include skills and states; all others are judged afresh by slot and
// attribute alone.
int slotResult(const Actor& actor) {
    const auto slot = static_cast<size_t>(actor.status.chanceSlot);
    return actor.team != Team::Allies
               ? slotResult(actor.status.chanceSlot, actor.attributeInForce())
           : slot < actor.chanceSlotResults.size() ? actor.chanceSlotResults[slot]
                                                   : 0;
}

float slotFactor(const BattleField& field, const Actor& actor, bool isOwn) {
    if (actor.abnormalState.slotDisabledTurns > 0) {
        return 1;
    }
    const Slot slot = actor.status.chanceSlot;
    const int result = slotResult(actor);
    if (actor.team != Team::Allies) {
        return result > 0 ? 2 * actor.enemyAI.chargeCoefficient : result < 0 ? 0.5f : 1;
    }
    // A negative factor means that no state has set one, and the fixed values below apply. Asking
    // for the actor's own factor skips the states this way.
    float factor = isOwn ? -1 : stateSlotFactor(field, actor, slot, result);
    if (factor < 0) {
        // Passive skills may have made good ones of bad ones.
        factor = slot == Slot::Wa                                                 ? 2.5f
                 : slot == Slot::Giant || (slot == Slot::MegaBomb && result == 0) ? 1.5f
                 : slot == Slot::SuperObstacle && result < 0                      ? 0.25f
                 : result > 0                                                     ? 2
                 : result < 0                                                     ? 0.5f
                                                                                  : 1;
    }
    // The influence drives the factor away from 1 on both sides: at 1.5, a factor of 2 becomes 3
    // and one of 0.5 becomes a third. Exactly 1 stays.
    const float influence = stateSlotInfluence(field, actor);
    return factor > 1 ? factor * influence : factor < 1 ? factor / influence : 1;
}

// Captains convert before states, so a state can convert what a captain has made.
// convertedByStates checks for fixed slots again, because the captains' result may be one.
Slot convertSlot(Battle& battle, const Actor& actor, Slot slot, bool keeps, Outcome& outcome) {
    if (isFixed(slot)) {
        return slot;
    }
    return convertedByStates(battle, actor, convertedByCaptains(battle, actor, slot, outcome),
                             keeps);
}

Slot convertedByStates(Battle& battle, const Actor& actor, Slot slot, bool keeps) {
    const TeamStatus& status = battle.field.status;
    if (isFixed(slot)) {
        return slot;
    }
    // The first of the two in force decides alone. Even if it doesn't concern this slot, the other
    // isn't asked.
    for (const StateKind kind : {StateKind::AutoSlotConvert, StateKind::EnemyAutoSlotConvert}) {
        const AbnormalState& state = status.state(kind);
        if (state.turn <= 0) {
            continue;
        }
        const Attribute attribute = actor.attributeInForce();
        // When barred slots must be kept, they are neither converted nor come out of a conversion.
        const auto mayCome = [&, keeps](Slot other) {
            return !keeps || !isBarred(battle.field, actor, other);
        };
        std::vector<Slot> to;
        for (const int code : state.to) {
            if (const Slot other = slotOf(code, attribute); mayCome(other)) {
                to.push_back(other);
            }
        }
        // All targets that may come are equally likely, and a slot listed twice counts twice. No
        // random number is spent unless the slot is really converted.
        const bool isMeant = mayCome(slot) && listsSlot(state.from, slot, attribute);
        return isMeant && !to.empty()
                   ? allowedSlot(battle, to[battle.random.below(static_cast<int>(to.size()))])
                   : slot;
    }
    return slot;
}

bool isBarred(const BattleField& field, const Actor& actor, Slot slot) {
    return std::ranges::any_of(
        std::array{StateKind::KeptSlots, StateKind::EnemyKeptSlots}, [&](StateKind kind) {
            const AbnormalState& state = field.status.state(kind);
            return state.turn > 0 && listsSlot(state.slots, slot, actor.attributeInForce());
        });
}

bool isFixed(Slot slot) {
    // The range relies on the order of the enum: a slot put between Palsy and Rainbow becomes
    // fixed as well.
    return (slot >= Slot::Palsy && slot <= Slot::Rainbow) || slot == Slot::Obstacle;
}

Slot allowedSlot(const Battle& battle, Slot slot) {
    return battle.field.status.state(StateKind::BlankSlots).turn > 0 ? Slot::Blank : slot;
}

// Returns true only for a slot that the draw itself has given. An actor who already has one is
// left alone, and one who falls back on the substitute still gets it, but with false.
bool drawSlot(Battle& battle, Actor& actor, Outcome& outcome, bool isRedraw, Slot otherwise) {
    if (actor.status.hasChanceSlot) {
        return false;
    }
    constexpr int kAttributes = 5;
    // Here the rates don't matter: 1 plus a roll below 5 gives one of the five attribute slots
    // with equal chance.
    const std::optional<Slot> drawn = battle.memory.drawsOnlyAttributes
                                          ? static_cast<Slot>(1 + battle.random.below(kAttributes))
                                          : draw(battle, actor, isRedraw);
    const Slot slot = convertSlot(battle, actor, drawn.value_or(otherwise), isRedraw, outcome);
    // Checked once more after the conversion, because a slot that no state converts hasn't met
    // this ban yet.
    actor.status.chanceSlot = allowedSlot(battle, slot);
    actor.status.hasChanceSlot = true;
    return drawn.has_value();
}

void drawSlots(Battle& battle, Outcome& outcome) {
    bool hasDrawn = false;
    battle.field.allies.each([&](Actor& ally) {
        const CharacterAbnormalState& own = ally.abnormalState;
        if (battle.memory.chanceSlotEnabled && own.slotDisabledTurns < 1 &&
            own.tapTimingLockSlotTurns < 1 && !ally.status.hasChanceSlot) {
            // The cue follows even when the substitute was used, but one real draw among all
            // allies is enough for the notes below, which come once.
            hasDrawn |= drawSlot(battle, ally, outcome);
            outcome.entries.push_back(Cue{CueKind::SlotDrawn, &ally});
        }
    });
    if (hasDrawn) {
        noteSlotRates(battle, outcome);
        noteCrewActed(battle, TEAM_SKILL_SLOT_RATE, outcome);
    }
}

void redrawSlots(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([](Actor& ally) {
        const Slot slot = ally.status.chanceSlot;
        // These two count as fixed against conversion, yet a redraw takes them away.
        const bool stays = isFixed(slot) && slot != Slot::MegaBomb && slot != Slot::Sorbel;
        if (!stays) {
            ally.status.chanceSlot = Slot::Blank;
            ally.status.hasChanceSlot = false;
        }
    });
    drawSlots(battle, outcome);
}

void releaseSlot(Actor& actor) {
    // A slot without effect has done nothing, and stays.
    if (!mustStay(actor) && actor.abnormalState.slotDisabledTurns <= 0) {
        // Only the flag falls. The slot itself stays readable, and its copy outlives the blanking
        // by useSlot.
        actor.status.hasChanceSlot = false;
        actor.status.previousChanceSlot = actor.status.chanceSlot;
    }
}

// Lowering the flag lets the next drawSlots deal these allies a new slot; it would pass over them
// otherwise.
void releaseBlankSlots(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        if (battle.memory.chanceSlotEnabled && !ally.isBlownAway() &&
            ally.status.chanceSlot == Slot::Blank) {
            ally.status.hasChanceSlot = false;
        }
    });
}

// Clears a slot already released; one that was held back still has its flag and survives.
void useSlot(Actor& actor) {
    if (!actor.status.hasChanceSlot) {
        actor.status.chanceSlot = Slot::Blank;
    }
}

// A slot that must stay was never copied by releaseSlot, so the previous one would be out of date.
Slot usedSlot(const Actor& actor) {
    return mustStay(actor) ? actor.status.chanceSlot : actor.status.previousChanceSlot;
}

Slot latestSlot(const Actor& actor) {
    return actor.status.hasChanceSlot ? actor.status.chanceSlot : actor.status.previousChanceSlot;
}

// Sets the slot as given: neither conversions nor the ban on all but blank slots are applied, and
// a slot already held is replaced.
void setSlot(Actor& actor, Slot slot, Outcome& outcome) {
    actor.status.chanceSlot = slot;
    actor.status.hasChanceSlot = true;
    outcome.entries.push_back(Cue{CueKind::SlotDrawn, &actor});
}

}  // namespace Quest
