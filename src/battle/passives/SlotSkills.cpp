/*
 * Lets passive skills work on the characters' chance slots: they weight the draw, convert slots,
 * say which slots suit whom, and answer when a slot is tapped, used or kept. Many codes in the
 * effects' lists are read with the attribute that a character has in force, so the same code may
 * mean another slot for another character. The shared walks decide which effects act at the
 * moment; the functions here add whom an effect reaches and which slots it is for. Where several
 * captains convert a slot, each goes on from the result of the one before him.
 */
#include "battle/passives/SlotSkills.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/data/Meanwhile.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/TimingWorth.h"
#include "battle/special/SpecialActions.h"

namespace Quest {
namespace {

constexpr int kMostCounted = 999;

// A code that the quest doesn't list counts as 0, which the rules for rates take as a slot that
// isn't drawn.
int frequencyOf(const Battle& battle, int code) {
    const auto found = battle.quest.chanceSlotRates.find(code);
    return found == battle.quest.chanceSlotRates.end() ? 0 : found->second;
}

bool lists(const std::vector<int>& codes, Slot slot, const Actor& actor) {
    return listsSlot(codes, slot, actor.attributeInForce());
}

// A factor of 0 or less means no change. Any other result is at least 1, so a small factor can't
// take a slot out of the draw; but a rate of 0 would also become 1.
int raised(int rate, double factor) {
    return factor > 0 ? static_cast<int>(std::clamp<int64_t>(scaled(rate, factor), 1, INT32_MAX))
                      : rate;
}

// Whether the slot of somebody's attribute comes in the draw at all.
bool isOwnSlotDrawn(const Battle& battle) {
    return battle.field.allies.find([&battle](const Actor& ally) {
        return !ally.isBlownAway() &&
               frequencyOf(battle, static_cast<int>(ally.attributeInForce())) > 0;
    });
}

// Gives the rate of one code after one effect, or the same rate if the effect isn't about that
// code.
int rateBy(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect, int code,
           int rate, const Actor& actor) {
    const Slot slot = slotOf(code, Attribute::None);
    const auto type = static_cast<CaptainEffect>(effect.type);
    if (type == CaptainEffect::OwnSlotRate) {
        return code == static_cast<int>(actor.attributeInForce()) && effect.coefficient &&
                       isOwnSlotDrawn(battle) && reaches(battle, skill, effect, actor)
                   ? raised(rate, *effect.coefficient)
                   : rate;
    }
    const bool isByHealth = type == CaptainEffect::SlotRateByHp;
    // Slots and rates belong together by position, and what one list has more than the other is
    // ignored. A code that stands twice is raised twice: 100 with factors 2 and 1.5 becomes 300.
    for (size_t i = 0; i < std::min(effect.slots.size(), effect.rates.size()); ++i) {
        // Only the effect by health knows codes that stand for the character's own attribute.
        const bool isMeant = isByHealth ? slotOf(effect.slots[i], actor.attributeInForce()) == slot
                                        : effect.slots[i] == code;
        // Codes that the quest doesn't draw are left out here, before raised() could lift them
        // from 0 to 1.
        if (!isMeant || frequencyOf(battle, code) <= 0 || effect.rates[i] <= 0) {
            continue;
        }
        if (!isByHealth) {
            rate = raised(rate, effect.rates[i]);
        } else if (i < effect.ratesAtFullHealth.size() && effect.ratesAtFullHealth[i] > 0) {
            rate = raised(rate, strengthByHealth(battle.field.status, effect.rates[i],
                                                 effect.ratesAtFullHealth[i]));
        }
    }
    return rate;
}

// The code is picked by a random index, so one that is listed twice has two chances. An empty list
// draws no random number and returns `otherwise` as it is, without asking allowedSlot.
Slot oneOf(Battle& battle, const std::vector<int>& codes, const Actor& actor, Slot otherwise) {
    return codes.empty()
               ? otherwise
               : allowedSlot(battle,
                             slotOf(codes[battle.random.below(static_cast<int>(codes.size()))],
                                    actor.attributeInForce()));
}

// Who has struck has none, but the old one counts until his blow has landed.
bool hasOldSlot(const Actor& ally) {
    return !ally.status.hasChanceSlot && ally.status.chanceSlot != Slot::Blank;
}

bool mayChange(const Actor& ally) {
    const CharacterAbnormalState& own = ally.abnormalState;
    return !ally.isBlownAway() && own.slotDisabledTurns <= 0 && own.tapTimingLockSlotTurns <= 0;
}

// Captains change a slot one after the other: of two the party's own begins, or has the last word.
template <class Visit>
void eachInTurn(const Battle& battle, CaptainEffect type, bool isOwnLast, const Visit& visit) {
    // In a coop battle it is the partner captain who takes the place of the own one in this order.
    const Actor* const own =
        battle.isCoop() ? battle.field.partnerCaptain() : battle.field.captain();
    // The walk runs twice, once for the own captain and once for the others. Whether an effect
    // acts is asked anew in the second pass, so it sees what the first has changed.
    for (const bool isOwn : {!isOwnLast, isOwnLast}) {
        eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
            if ((skill.owner.get() == own) == isOwn) {
                visit(skill, effect);
            }
        });
    }
}

}  // namespace

// Writes only the slots that acting effects name; all other entries of an ally's results stay as
// they were, since nothing is reset here.
void suitSlots(Battle& battle) {
    const auto suit = [&battle](const PassiveSkill& skill, const PassiveEffect& effect) {
        battle.field.allies.each([&](Actor& ally) {
            if (!reaches(battle, skill, effect, ally)) {
                return;
            }
            for (const int code : effect.slots) {
                const Slot slot = slotOf(code, ally.attributeInForce());
                // An unknown code means nothing, not the blank slot.
                if (slot != Slot::Blank || code == 0) {
                    // Without a value the slot suits, as with 1; larger numbers are cut to the
                    // range from -1 to 1, so 5 counts as 1.
                    ally.chanceSlotResults[static_cast<size_t>(slot)] =
                        static_cast<int>(std::clamp<int64_t>(effect.value.value_or(1), -1, 1));
                }
            }
        });
    };
    // Captains come second, so for the same slot of the same ally their value replaces a member's.
    eachActing(battle, MemberEffect::EffectualAttribute, suit);
    eachActing(battle, CaptainEffect::EffectualAttribute, suit);
}

namespace {

// The types are applied in this order, each to the rate the former ones left. Since every step
// gives a whole number of at least 1, another order could give other rates.
constexpr std::array kSlotRates{CaptainEffect::SlotRateByHp, CaptainEffect::OwnSlotRate,
                                CaptainEffect::SlotRate};

}  // namespace

// Notes whoever has such an effect in force, whether or not it changes a rate. It stands apart
// from slotRate, which has no outcome to write to.
void noteSlotRates(const Battle& battle, Outcome& outcome) {
    for (const CaptainEffect type : kSlotRates) {
        eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect&) {
            noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
        });
    }
}

int slotRate(const Battle& battle, int code, int rate, const Actor& actor) {
    for (const CaptainEffect type : kSlotRates) {
        eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
            rate = rateBy(battle, skill, effect, code, rate, actor);
        });
    }
    return rate;
}

Slot convertedByCaptains(Battle& battle, const Actor& actor, Slot slot, Outcome& outcome) {
    // Each captain gets what the one before him has made of it.
    Slot drawn = slot;
    const PassiveSkill* last = nullptr;
    eachInTurn(battle, CaptainEffect::AutoSlotConvert, false,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // `drawn` is renewed only when another skill begins, so all effects of one
                   // skill test the same slot. With A to B and B to C in one skill, A ends as B;
                   // spread over two captains in that order, it ends as C. Comparing addresses
                   // works because the walk hands out the battle's own skills, not copies.
                   drawn = last == &skill ? drawn : slot;
                   last = &skill;
                   if (!isFixed(drawn) && lists(effect.slots, drawn, actor) &&
                       reaches(battle, skill, effect, actor)) {
                       slot = oneOf(battle, effect.newSlots, actor, slot);
                       if (slot != drawn) {
                           noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
                       }
                   }
               });
    return slot;
}

void convertSlotsByCaptains(Battle& battle, Outcome& outcome) {
    bool isAny = false;
    eachInTurn(battle, CaptainEffect::AutoSlotConvert, false,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   isAny = true;
                   battle.field.allies.each([&](Actor& ally) {
                       // Unlike at the draw, each effect reads the slot that the ally has by now,
                       // so a later effect of the same skill can go on from an earlier one.
                       const Slot slot = ally.status.chanceSlot;
                       if (!mayChange(ally) || hasOldSlot(ally) || isFixed(slot) ||
                           !lists(effect.slots, slot, ally) ||
                           !reaches(battle, skill, effect, ally)) {
                           return;
                       }
                       const Slot converted = oneOf(battle, effect.newSlots, ally, slot);
                       if (converted != slot) {
                           setSlot(ally, converted, outcome);
                           noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
                       }
                   });
               });
    // States get their turn after the captains as soon as one such effect was in force, even if it
    // changed no slot.
    if (isAny) {
        convertSlotsByStates(battle, false, outcome);
    }
}

void convertSlotsByStates(Battle& battle, bool keeps, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        if (!mayChange(ally) || hasOldSlot(ally)) {
            return;
        }
        const Slot slot = ally.status.chanceSlot;
        const Slot converted = convertedByStates(battle, ally, slot, keeps);
        // Only a slot that differs is set, so an unchanged one leaves nothing in the outcome.
        if (converted != slot) {
            setSlot(ally, converted, outcome);
        }
    });
}

void giveFirstSlots(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        eachActing(battle, MemberEffect::StartSlot,
                   [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                       if (effect.slots.empty() || !reaches(battle, skill, effect, ally)) {
                           return;
                       }
                       // Only the first code of the list counts. If several effects reach the same
                       // ally, each sets his slot anew and the last one stays.
                       const Slot slot = slotOf(effect.slots.front(), ally.attributeInForce());
                       setSlot(ally,
                               allowedSlot(battle, convertSlot(battle, ally, slot, false, outcome)),
                               outcome);
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   });
    });
}

void answerTappedSlot(Battle& battle, Actor& ally, Outcome& outcome) {
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    // Makes the visitor for captains or for members. In its last condition applyQuietly must stay
    // on the left: the other way round, a captain's kind would already settle the condition and
    // his effects would never be applied.
    const auto answerBy = [&](SkillKind kind) {
        return [&, kind](const PassiveSkill& skill, const PassiveEffect& effect) {
            // The slot is read again for each effect, so an answer that changes or disables it
            // decides whether the next one still fits.
            if (ally.abnormalState.slotDisabledTurns > 0 || effect.effects.empty() ||
                !lists(effect.slots, ally.status.chanceSlot, ally) ||
                !reaches(battle, skill, effect, ally)) {
                return;
            }
            // A captain is seen also when his effects find nobody.
            if (applyQuietly(battle, ally, effect.effects, outcome) || kind == SkillKind::Captain) {
                noteActed(&outcome, skill.owner.get(), kind);
            }
        };
    };
    // Members go by what captains have made of the slot.
    eachAnswering(battle, CaptainEffect::GotSlotEffect, answerBy(SkillKind::Captain));
    eachAnswering(battle, MemberEffect::GotSlotEffect, answerBy(SkillKind::Member));
}

// Counts on the captain himself, for slots that any ally has used; whom the effect reaches isn't
// asked. Two acting effects of one captain that both list the slot add 2, and the count stops at
// 999.
void countUsedSlot(Battle& battle, const Actor& ally) {
    eachActing(battle, CaptainEffect::GotSlotBaseAttack,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   if (skill.owner && ally.abnormalState.slotDisabledTurns <= 0 &&
                       lists(effect.slots, usedSlot(ally), ally)) {
                       int& count = skill.owner->leaderSkill.gotSlotBaseAttackUpValue;
                       count = std::min(kMostCounted, count + 1);
                   }
               });
}

void convertAfterWeakness(Battle& battle, Actor& ally, Outcome& outcome) {
    const auto convert = [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        const Slot slot = latestSlot(ally);
        // An empty list of used slots accepts every slot, but without new slots there is nothing
        // to convert to.
        if (!skill.owner || !reaches(battle, skill, effect, ally) || !mayChange(ally) ||
            isFixed(ally.status.chanceSlot) || ally.abnormalState.chanceSlotKeepTurns > 0 ||
            effect.newSlots.empty() ||
            !(effect.usedSlots.empty() || namesSlot(battle.field, effect.usedSlots, slot, ally))) {
            return;
        }
        // The list is copied so that the placeholder for the owner's slot stays in the skill; it
        // stands for whatever slot the captain has at this moment.
        std::vector<int> newSlots = effect.newSlots;
        std::ranges::replace(newSlots, OWNERS_SLOT_CODE, codeOf(skill.owner->status.chanceSlot));
        const Slot drawn = oneOf(battle, newSlots, ally, slot);
        // The drawn slot may become another one in convertSlot, so whether it is allowed is asked
        // once more.
        setSlot(ally, allowedSlot(battle, convertSlot(battle, ally, drawn, false, outcome)),
                outcome);
        noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
    };
    // The own captain comes last here, so his conversion is the one that stays.
    eachInTurn(battle, CaptainEffect::WeaknessSlotConvert, true, convert);
}

// One fitting effect is enough, yet the walk goes on, so that each member who keeps the slot is
// noted.
bool keepsSlot(const Battle& battle, const Actor& ally, Outcome& outcome) {
    bool keeps = false;
    eachActing(battle, MemberEffect::KeepSlotByTiming,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // It is the timing of the member's own tap that counts.
                   if (effect.tapTiming && accepts(*effect.tapTiming, skill.owner->lastTapTiming) &&
                       lists(effect.slots, usedSlot(ally), ally) &&
                       reaches(battle, skill, effect, ally)) {
                       keeps = true;
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   }
               });
    return keeps;
}

bool keepsMeal(const Battle& battle, const Actor& actor, Slot slot, Outcome* outcome) {
    // These characters never keep a meal, and nobody is noted for them.
    if (actor.isHungry() || actor.uniqueAbnormalState.toyTurns > 0 || hasToys(battle, actor)) {
        return false;
    }
    bool keeps = false;
    const auto ask = [&](SkillKind kind) {
        return [&, kind](const PassiveSkill& skill, const PassiveEffect& effect) {
            // With both flags or neither, the effect is for any meal. With isForSorbel alone it
            // needs that slot; with isForMeat alone it takes every slot but that one, so the
            // caller must ask only about meals.
            const bool isForIt = effect.isForMeat == effect.isForSorbel ||
                                 effect.isForSorbel == (slot == Slot::Sorbel);
            if (isForIt && reaches(battle, skill, effect, actor)) {
                keeps = true;
                noteActed(outcome, skill.owner.get(), kind);
            }
        };
    };
    eachActing(battle, CaptainEffect::MeatInPerfect, ask(SkillKind::Captain));
    eachActing(battle, MemberEffect::MeatInPerfect, ask(SkillKind::Member));
    return keeps;
}

// Adds up what all fitting effects give: 300 and 200 make 500. A missing value or one of 0 or less
// is passed over, so it neither lowers the sum nor gets its owner noted.
int64_t extraMealHealing(const Battle& battle, const Actor& actor, Outcome& outcome) {
    int64_t healing = 0;
    eachActing(battle, MemberEffect::ExtraHeal,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const int64_t own = effect.value.value_or(0);
                   if (own > 0 && reaches(battle, skill, effect, actor)) {
                       healing += own;
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   }
               });
    return healing;
}

}  // namespace Quest
