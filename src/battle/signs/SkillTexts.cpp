/*
 * Puts together the texts that tell how a skill stands at the moment: counts for its conditions,
 * numbers that its effects depend on, warnings, and what an exceed skill still waits for. The
 * public functions walk over the conditions and effects, the helpers give the text for one of
 * them, and an empty string means that there is nothing to tell. The effects of a stage are read
 * as the captains change them. The results are plain strings, so the caller has to ask again when
 * the battle moves on.
 */
#include "battle/signs/SkillTexts.h"

#include <algorithm>
#include <array>
#include <set>

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/EffectChanges.h"
#include "battle/rules/HealthStrength.h"
#include "battle/rules/NewState.h"
#include "battle/signs/StateLook.h"
#include "battle/signs/StockTexts.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillNotes.h"
#include "battle/skills/StateConditions.h"
#include "battle/special/CaptainPower.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/util/UtilityForCharacter.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using E = EffectType;

constexpr int64_t kMostNumberShown = 999'999'999'999'999;

// In the colour of numbers that change.
std::string live(const std::string& line) {
    // Begins a line of its own and sets the colour back to 1 at the end, so that text added behind
    // it isn't coloured as well.
    return "\n<col=6>" + line + "<col=1>";
}

// A negative number is shown as 0.
std::string numbered(const rzresource::StringResource& text, int64_t number) {
    return live(text.get() + std::to_string(std::max<int64_t>(0, number)));
}

// ---- what its conditions ask for ----

std::string stockNote(const Battle& battle, const Actor& member, const Arguments& arguments) {
    // The arguments decide which stock is meant. Its type picks the number and its text the
    // wording, so both have to come from the same StockText.
    const StockText stock = stockTextOfSkill(arguments);
    return formatText(stock.text, std::min(kMostNumberShown,
                                           stockFor(battle, member, static_cast<int>(stock.type))));
}

std::string supporterNote(const Actor& member) {
    const Actor* const supporter = member.supportActor.get();
    // Without a supporter the icon of Attribute::None is asked for. Whenever the name comes back
    // empty, the text for no support takes the icon's place.
    const std::string icon = UtilityForCharacter::getQuestAttributeIconFilename(
        static_cast<int>(supporter ? supporter->attributeInForce() : Attribute::None));
    return std::string(SKILL_ATTACK_SUPPORT_TRADEMARK) +
           (icon.empty() ? SKILL_ATTACK_SUPPORT_NOSUPPORT.get() : "<icon=" + icon + ">");
}

std::string meatNote(const Actor& member) {
    return hasEatenEnough(member)
               ? live(MAX_OVER_MEAT_COUNT.get())
               : numbered(SKILL_ATTACK_OVER_MEAT_COUNT, member.uniqueParameter.mealsEaten);
}

// Gives the count for a single condition, or an empty text for types that have none. Whether the
// condition is met isn't judged here.
std::string noteOn(const Battle& battle, const Actor& member, const SkillCondition& condition) {
    const Arguments& arguments = condition.args;
    using C = SkillConditionType;
    switch (static_cast<C>(condition.type)) {
    case C::GotSlots: return formatText(GET_A_SLOT_COUNT.get(), member.skill.gotSlotCount);
    case C::Uses: return formatText(USED_SKILL_COUNT.get(), skillUses(battle, member, arguments));
    case C::UsesLeft:
        return formatText(USED_SKILL_COUNT_LIMIT.get(), member.skill.usedSkillCountLimit,
                          arguments.integer("count"));
    case C::Stock: return stockNote(battle, member, arguments);
    case C::ShortenedTurns:
        return formatText(SKILL_ATTACK_TURN_COUNTS_WITH_COLOR_TAG.get(),
                          member.skill.shortenedTurns);
    case C::Supporter: return supporterNote(member);
    case C::StateCount:
        // Only the presence of is_ally counts, whatever its value.
        return arguments.has("is_ally")
                   ? formatText(CONDITION_ABNORMAL_STATE_COUNT_DESCRIPTION.get(),
                                stateCounts(battle).allies)
                   : formatText(CONDITION_ABNORMAL_STATE_COUNT_DESCRIPTION_ENEMY.get(),
                                stateCounts(battle).enemies);
    default: return {};
    }
}

// Captains who live on meat see how much they have, whatever their skill asks for.
std::string liveNote(const Battle& battle, const Actor& member,
                     const std::vector<SkillCondition>& conditions) {
    // With Gear, the captain mark and the original slot, the meat text comes before any condition
    // is looked at. With Gear but without one of the other two, an Eaten condition is passed over
    // and the conditions after it get their chance.
    const bool hasGear = has(battle, member, CaptainEffect::Gear);
    if (hasGear && member.hasCaptainMark() && member.slotIndex == member.originalSlotIndex) {
        return meatNote(member);
    }
    for (const SkillCondition& condition : conditions) {
        if (condition.is(SkillConditionType::Eaten) && !hasGear) {
            return meatNote(member);
        }
        if (condition.is(SkillConditionType::UsesTogether)) {
            return live(formatText(SKILL_CONDITION_LIMITED_USING_SKILL_COUNT_STR.get(),
                                   usesByGroup(battle, condition.args),
                                   condition.args.integer("count")));
        }
        if (condition.is(SkillConditionType::UsesInTurn)) {
            return numbered(CURRENT_SKILL_CONDITION_USING_SKILL_COUNT,
                            battle.field.status.skillConditionUses);
        }
    }
    return {};
}

// ---- what its effects are worth ----

int64_t atMost(int64_t value, const Arguments& arguments) {
    // Keeps the number within what the effect allows: with a max_value of 1000, 1500 becomes 1000
    // and -5 becomes 0.
    return std::min(std::max<int64_t>(0, value), arguments.integer("max_value"));
}

std::string keptState(const Actor& member) {
    const AbnormalState& kept = member.skill.keptAbnormalState;
    const std::string picture = stillLookOf(kept);
    // A state that is in force but has no picture gets no line at all, because the text for none
    // would be wrong for it.
    if (kept.isInForce() && picture.empty()) {
        return {};
    }
    return live(SKILL_ABNORMAL_STATE_KEEP_INFO.get() +
                (kept.isInForce() ? formatText("<icon=%s>", picture.c_str())
                                  : SKILL_ABNORMAL_STATE_KEEP_NONE.get()));
}

std::string liveNote(const Battle& battle, const Actor& member, const SkillEffect& effect) {
    const TeamStatus& party = battle.field.status;
    switch (static_cast<E>(effect.type)) {
    case E::DamageByWait:
    case E::FixedDamageByWait: {
        // With a max_turn of 5, 4 turns waited show the number 4. From 5 on, the text for the
        // maximum stands in place of the number.
        const int waited = member.abnormalState.stockedCount;
        return waited >= effect.args.integer("max_turn")
                   ? live(std::string(SKILL_ATTACK_TURN_COUNTS) +
                          SKILL_ATTACK_TURN_COUNTS_MAX.get())
                   : numbered(SKILL_ATTACK_TURN_COUNTS, waited);
    }
    // Shown in full, without the limit of max_value that the damage of the last turn has below.
    case E::RevengeDamage: return numbered(SKILL_ATTACK_REVENGE_DAMAGE, party.damageSinceAttack);
    case E::LastTurnDamage:
        return numbered(SKILL_ATTACK_LAST_TURN_DAMAGE, atMost(party.lastTurnDamage, effect.args));
    case E::OverHealDamage:
        return numbered(SKILL_ATTACK_COEFFICIENT_OVER_HEAL,
                        atMost(member.status.totalOverHealed, effect.args));
    case E::OverkillDamage:
        return numbered(SKILL_ATTACK_LAST_TURN_OVER_KILL_DAMAGE,
                        atMost(party.lastTurnOverkill, effect.args));
    case E::StockedDamage:
    case E::StockedAdditionalDamage:
        return numbered(SKILL_ATTACK_STOCK_DAMAGE,
                        atMost(member.status.totalStockDamage, effect.args));
    case E::KeepState: return keptState(member);
    default: return {};
    }
}

std::string textOf(SkillNote note) {
    switch (note) {
    case SkillNote::None: break;
    case SkillNote::UsesGone: return SKILL_ATTENTION_LIMIT_USING_SKILL_COUNT;
    case SkillNote::NoCondition: return SKILL_ATTENTION_NONECONDITION;
    case SkillNote::SomeConditions: return SKILL_ATTENTION_NONECONDITIONS;
    case SkillNote::NoTarget: return SKILL_ATTENTION_OBSTACLE;
    case SkillNote::InForce: return SKILL_ATTENTION_USED;
    case SkillNote::Sealed: return SKILL_ATTENTION_INVALID;
    }
    return {};
}

// The skill's effects as captains change them.
std::vector<SkillEffect> effectsNow(const Battle& battle, const Actor& member, int stage) {
    return changedByCaptains(battle, member, effectsOf(member.skill, stage));
}

// What the window warns of.
SkillNote warningNote(Battle& battle, const Actor& member, int stage) {
    // These effects come with others and aren't counted.
    constexpr std::array kBeside{E::OwnBind,      E::Transform,       E::OwnLeaderSkillBind,
                                 E::OwnSkillBind, E::ChooseTransform, E::GenericTransform};
    // This noteOn takes two arguments and gives one note for the whole skill. The one above, with
    // three, gives the text for a single condition.
    const SkillNote note = noteOn(battle, member);
    const bool isAboutAll = note == SkillNote::UsesGone || note == SkillNote::NoCondition;
    const std::vector<SkillEffect> all = effectsNow(battle, member, stage);
    // An effect outside kBeside together with OwnBind counts as 1, two effects outside it count as
    // 2.
    const auto effects = std::ranges::count_if(all, [&kBeside](const SkillEffect& effect) {
        return !contains(kBeside, static_cast<E>(effect.type));
    });
    const bool sharesUses =
        firstOfType(conditionsOf(member.skill, stage), SkillConditionType::UsesTogether);
    // Here NoCondition turns into SomeConditions, and the other notes pass unchanged. With at most
    // one counted effect and no shared uses, the last line lets just UsesGone and NoCondition
    // through, so that InForce, for example, becomes None.
    if (effects > 1 || sharesUses) {
        return note == SkillNote::NoCondition ? SkillNote::SomeConditions : note;
    }
    // A single effect speaks for itself, unless nothing of the skill would act.
    return isAboutAll ? note : SkillNote::None;
}

// Holds the addresses of the texts, so the wording is fetched when a note is made and not when the
// table is built.
struct ExceedTexts {
    const rzresource::StringResource* passed;
    const rzresource::StringResource* within;
    const rzresource::StringResource* tooLate;
    const rzresource::StringResource* partlyTooLate;
};

}  // namespace

std::string skillNotes(const Battle& battle, const Actor& member, int stage) {
    std::string notes;
    // The kinds of conditions already told, split by whether is_ally is there. So the state counts
    // of allies and enemies can both appear, but neither of them twice.
    std::set<std::pair<SkillConditionType, bool>> told;
    for (const SkillEffect& effect : effectsNow(battle, member, stage)) {
        const E type = static_cast<E>(effect.type);
        if (type == E::BaseAttackUp || type == E::BaseAttackByHp) {
            notes +=
                formatText(SKILL_BASE_ATTACKUP_VALUE.get(), baseAttackByHealth(battle, effect));
        }
    }
    for (const SkillCondition& condition : conditionsOf(member.skill, stage)) {
        // Both types of conditions count uses, and one of them is enough.
        const auto type = condition.is(SkillConditionType::UsesLeft)
                              ? SkillConditionType::Uses
                              : static_cast<SkillConditionType>(condition.type);
        if (told.emplace(type, condition.args.has("is_ally")).second) {
            notes += noteOn(battle, member, condition);
        }
    }
    if (battle.field.status.noAdvantages) {
        notes += SKILL_NOT_GET_ADVANTAGE_ATTENTION;
    } else if (hasAllAdvantages(battle)) {
        notes += SKILL_MAY_NOT_GET_ADVANTAGE_ATTENTION;
    }
    return notes;
}

std::string liveNotes(const Battle& battle, const Actor& member, int stage) {
    std::string notes;
    for (const SkillEffect& effect : effectsNow(battle, member, stage)) {
        // Each pass replaces the text, and the first that isn't empty ends the loop, so at most
        // one effect is told of. ChooseBuffs ends it even without a text, and the effects behind
        // it aren't looked at.
        notes = liveNote(battle, member, effect);
        if (!notes.empty() || static_cast<E>(effect.type) == E::ChooseBuffs) {
            break;
        }
    }
    return notes + liveNote(battle, member, conditionsOf(member.skill, stage));
}

SkillWarning warningOf(Battle& battle, const Actor& member, int stage) {
    const SkillNote note = warningNote(battle, member, stage);
    // The warning that nothing of the skill would act needs no numbers.
    return {textOf(note), note == SkillNote::NoCondition ? "" : liveNotes(battle, member, stage)};
}

std::string exceedNotes(const Battle& battle, const Actor& member) {
    // By kind, of which the first has the number 1.
    static const std::array kTexts{
        ExceedTexts{&EXCEED_ATTRIBUTE_SKILL_CONDITION_TURN_PASSED,
                    &EXCEED_ATTRIBUTE_SKILL_CONDITION_TURN_WITHIN,
                    &EXCEED_ATTRIBUTE_SKILL_CONDITION_TURN_WITHIN_ATTENTION,
                    &EXCEED_ATTRIBUTE_SKILL_CONDITION_TURN_WITHIN_ATTENTION_OR},
        ExceedTexts{&EXCEED_TYPE_SKILL_CONDITION_TURN_PASSED,
                    &EXCEED_TYPE_SKILL_CONDITION_TURN_WITHIN,
                    &EXCEED_TYPE_SKILL_CONDITION_TURN_WITHIN_ATTENTION,
                    &EXCEED_TYPE_SKILL_CONDITION_TURN_WITHIN_ATTENTION_OR},
        ExceedTexts{&EXCEED_MULTIPLE_SKILL_CONDITION_TURN_PASSED,
                    &EXCEED_MULTIPLE_SKILL_CONDITION_TURN_WITHIN,
                    &EXCEED_MULTIPLE_SKILL_CONDITION_TURN_WITHIN_ATTENTION,
                    &EXCEED_MULTIPLE_SKILL_CONDITION_TURN_WITHIN_ATTENTION_OR}};
    using C = ExceedConditionType;
    const Skill& skill = member.exceedSkill();
    if (skill.exceedSkillStatus != ExceedStatus::Wait) {
        return {};
    }
    // Kind 1 takes entry 0 and kind 3 the last one. Whoever adds a kind must add its entry here,
    // as the index has to stay inside the table.
    const ExceedTexts& texts = kTexts[static_cast<size_t>(exceedKindOf(member)) - 1];
    const bool isAnyEnough = firstOfType(skill.conditions, C::AnyIsEnough);
    std::string notes;
    for (const SkillCondition& condition : skill.conditions) {
        // One more than the argument says: with turn 3 and battleTurns 1, TurnsPassed shows 4 - 1
        // = 3, and it falls silent once battleTurns is 4. Both numbers are read ahead, but used
        // just where has() finds the argument.
        const int64_t turns = condition.args.integer("turn") + 1;
        const int64_t count = condition.args.integer("count");
        const bool hasTurn = condition.args.has("turn");
        const bool hasCount = condition.args.has("count");
        if (condition.is(C::TurnsPassed) && hasTurn && turns > battle.progress.battleTurns) {
            notes += formatText(texts.passed->get(), turns - battle.progress.battleTurns);
        } else if (condition.is(C::WithinTurns) && hasTurn) {
            // Counted by turnsSinceContinue and not by battleTurns as above. With turn 3, a count
            // of 1 leaves 3, and at 4 nothing is left, so a text for too late follows:
            // partlyTooLate if AnyIsEnough is among the conditions, otherwise tooLate.
            const int64_t left = turns - battle.progress.turnsSinceContinue;
            notes += left > 0      ? formatText(texts.within->get(), left)
                     : isAnyEnough ? texts.partlyTooLate->get()
                                   : texts.tooLate->get();
        } else if (condition.is(C::WeaknessAttacks) && hasCount) {
            // With a count of 5, a gotSlotCount of 2 leaves 3 and one of 7 leaves 0. The 0 is
            // still shown, unlike a TurnsPassed condition that has been met.
            notes += formatText(EXCEED_ATTRIBUTE_SKILL_CONDITION_WEAKNESS_ATTACK.get(),
                                std::max<int64_t>(0, count - skill.gotSlotCount));
        } else if (condition.is(C::UsedSkills) && hasCount) {
            notes += formatText(EXCEED_ATTRIBUTE_SKILL_CONDITION_USED_SKILL.get(),
                                std::max<int64_t>(0, count - skill.usedSkillCount));
        }
    }
    return notes;
}

}  // namespace Quest
