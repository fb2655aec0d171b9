/*
 * Joins the counters kept in a captain's PassiveSkillState into one string: first the notes on its
 * effects, in their order, then those on its conditions. captainNotes walks both lists; noteOn
 * picks a helper by effect type, and the helpers fill text resources with a counter and the limits
 * or bounds found in the arguments. Nothing is stored between calls and the battle is only read,
 * so the string holds the counts of the moment it was made. No separators are added between the
 * pieces, so a line break has to be part of the texts.
 */
#include "battle/signs/CaptainNotes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <set>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/PassiveEffects.h"
#include "battle/signs/StockTexts.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using C = CaptainEffect;
using N = PassiveConditionType;

// An effect without an entry has not acted yet and counts as 0.
int countAt(const std::map<int, int>& counts, size_t effect) {
    const auto found = counts.find(static_cast<int>(effect));
    return found == counts.end() ? 0 : found->second;
}

// The list may be shorter than that of the effects; an index beyond its end counts as 0 and is not
// read.
int countAt(const std::vector<int>& counts, size_t effect) {
    return effect < counts.size() ? counts[effect] : 0;
}

// How often an effect has acted, with its limits. Not all of them are counted by turns.
std::string usesOf(const Arguments& arguments, std::optional<int> inTurn, int inBattle) {
    std::string lines;
    bool isUsedUp = false;
    // A limit is told only if the arguments name it, and reaching one of them is enough for the
    // closing line. With a turn_limit of 1 and a limit of 5, the first use gives 1 of 1 and 1 of
    // 5, and the effect is marked as used up.
    const auto add = [&](const char* key, const rzresource::StringResource& text, int uses) {
        if (arguments.has(key)) {
            const int64_t limit = arguments.integer(key);
            lines += formatText(text.get(), uses, limit);
            isUsedUp |= uses >= limit;
        }
    };
    // Effects without a count by turn pass nothing here, and then a turn_limit among their
    // arguments is not shown. That differs from a count of 0, which is shown.
    if (inTurn) {
        add("turn_limit", LEADERSKILL_MEMBER_USED_SKILL_TRIGGER_TURN_USE_LIMIT, *inTurn);
    }
    add("limit", LEADERSKILL_MEMBER_USED_SKILL_TRIGGER_USE_LIMIT, inBattle);
    return isUsedUp ? lines + LEADERSKILL_MEMBER_USED_SKILL_TRIGGER__REACHED_USE_LIMIT.get()
                    : lines;
}

std::string specificCondition(const PassiveSkillState& skill, const Arguments& arguments) {
    std::string lines;
    const int64_t asked = arguments.integer("condition_type");
    // Damage within the turn is told only once there is some, while the total of type 2 is told
    // from 0 on.
    if (asked == 1 && skill.turnTotalAllyDamaged > 0) {
        lines += formatText(LEADERSKILL_SPECIFIC_CONDITION_ONE_TURN_DAMAGE.get(),
                            skill.turnTotalAllyDamaged);
    } else if (asked == 2) {
        lines += formatText(LEADERSKILL_SPECIFIC_CONDITION_TOTAL_DAMAGE.get(),
                            skill.specificConditionValue);
    }
    if (arguments.has("limit")) {
        const int64_t limit = arguments.integer("limit");
        lines += formatText(LEADERSKILL_SPECIFIC_CONDITION_USE_LIMIT.get(),
                            skill.specificConditionUsedCount, limit);
        if (skill.specificConditionUsedCount >= limit) {
            lines += LEADERSKILL_SPECIFIC_CONDITION_REACHED_USE_LIMIT.get();
        }
    }
    // Independent of the limit above: a condition can be told as activated and as used up at the
    // same time.
    return skill.satisfySpecificConditionCountFlag > 0
               ? lines + LEADERSKILL_SPECIFIC_CONDITION_ACTIVATED.get()
               : lines;
}

// From 1 on the value is a factor, of which only what exceeds 1 strengthens.
std::string storedStrength(double stored) {
    // The subtraction leaves binary noise, so the share is rounded to five decimals before it
    // becomes a percentage. A stored 1.35 gives 0.35 and shows 35; a stored 0.2 is a share already
    // and shows 20; exactly 1 shows 0.
    const double share = stored >= 1 ? std::round((stored - 1) * 100'000) / 100'000 : stored;
    return formatText(LEADERSKILL_STORE_LAST_TAP_ENHANCE_DESCRIPTION.get(),
                      std::llround(share * 100));
}

// The index is the effect's place in skill.effects. Health bands and states are counted per effect
// and need it; the other counters exist once per skill. Types without a case add nothing.
std::string noteOn(const PassiveSkillState& skill, const SkillEffect& effect, size_t index) {
    const Arguments& arguments = effect.args;
    switch (static_cast<C>(effect.type)) {
    case C::SpecificCondition: return specificCondition(skill, arguments);
    case C::GotSlotBaseAttack:
        return formatText(GET_A_SLOT_COUNT.get(), skill.gotSlotBaseAttackUpValue);
    case C::MemberUsedSkill:
        return usesOf(arguments, skill.memberUsedSkillTriggerTurnCount,
                      skill.memberUsedSkillTriggerCount);
    case C::StoreLastTap: return storedStrength(skill.storedLastTapEnhanceCoefficient);
    case C::CriticalAttack: return usesOf(arguments, {}, skill.criticalAttackTriggerCount);
    case C::InHpBand:
        return usesOf(arguments, countAt(skill.hpConditionTriggerTurnCounts, index),
                      countAt(skill.hpConditionTriggerCounts, index));
    case C::OnState: return usesOf(arguments, {}, countAt(skill.abnormalStateTriggerCounts, index));
    case C::OnSkillUse: return usesOf(arguments, {}, skill.specificCharacterSkillUseCount);
    default: return {};
    }
}

// ---- conditions ----

std::string boundOf(const Arguments& arguments, const char* name, const std::string& text) {
    // A bound is given either as a share under its plain name or as an absolute number under the
    // same name after "value_". The share wins if both are there: 0.5 under "less_than" shows 50,
    // and "value_less_than" is then not looked at. An empty result means that the bound is not
    // set, which healthBand relies on.
    const std::string byValue = std::string("value_") + name;
    if (arguments.has(name)) {
        return formatText(text, formatText(CONDITION_HP_KEEP_TURN_VALUE1.get(),
                                           std::llround(arguments.number(name) * 100)));
    }
    return arguments.has(byValue.c_str())
               ? formatText(text, formatText(CONDITION_HP_KEEP_TURN_VALUE2.get(),
                                             arguments.integer(byValue.c_str())))
               : std::string();
}

std::string healthBand(const Arguments& arguments) {
    // On each side the strict bound goes before the inclusive one, which is asked only if the
    // strict one is missing. So at most one lower and one upper bound are told.
    std::string lower = boundOf(arguments, "greater_than", CONDITION_HP_KEEP_TURN_GREATER_THAN);
    if (lower.empty()) {
        lower = boundOf(arguments, "greater_than_or_equal_to",
                        CONDITION_HP_KEEP_TURN_GREATER_THAN_EQUAL_TO);
    }
    std::string upper = boundOf(arguments, "less_than", CONDITION_HP_KEEP_TURN_LESS_THAN);
    if (upper.empty()) {
        upper =
            boundOf(arguments, "less_than_or_equal_to", CONDITION_HP_KEEP_TURN_LESS_THAN_EQUAL_TO);
    }
    const std::string band = lower + upper;
    return CONDITION_HP_KEEP_TURN_STAMINA.get() +
           (band.empty() ? CONDITION_HP_KEEP_TURN_NO_CONDITION.get() : band);
}

std::string stockNote(const Battle& battle, const PassiveSkillState& skill,
                      const Arguments& arguments) {
    const StockText stock = stockTextOfCaptain(arguments);
    // For stock type 1 the number comes from resumeStockValue as long as the first attack is
    // requested. Otherwise the skill must hold an entry for the type, because at does not supply a
    // missing one.
    const int64_t value = stock.type == 1 && battle.marks.firstAttackRequested
                              ? skill.resumeStockValue
                              : skill.stockValues.at(stock.type);
    return formatText(stock.text, value);
}

std::vector<std::string> exceedCounts(const ExceedEffects& party, const Arguments& arguments) {
    const size_t attributes = party.exceedAttributes.size();
    const size_t types = party.exceedTypes.size();
    std::vector<std::string> lines;
    // A row whose key is missing still yields an empty string, which adds nothing to the notes.
    // With two attributes and one type exceeded, the rows count 3, 2 and 1.
    for (const auto& [key, text, count] :
         {std::tuple{"ex_count", &LEADERSKILL_EXCEED_CONDITION_EXCEED_COUNT, attributes + types},
          {"ex_trademarks_count", &LEADERSKILL_EXCEED_CONDITION_EXCEED_COUNT_ATTRIBUTE, attributes},
          {"ex_character_types_count", &LEADERSKILL_EXCEED_CONDITION_EXCEED_COUNT_TYPE, types}}) {
        lines.push_back(arguments.has(key) ? formatText(text->get(), count) : "");
    }
    return lines;
}

}  // namespace

std::string captainNotes(const Battle& battle, const Actor& captain) {
    const PassiveSkillState& skill = captain.leaderSkill;
    std::string notes;
    const auto add = [&notes](const std::string& line) { notes += line; };
    // Several conditions may lead to the same line, which is told once.
    std::set<std::string> lines;
    const auto addOnce = [&](const std::string& line) {
        if (lines.insert(line).second) {
            add(line);
        }
    };
    // Changed by the exchange below, which runs only for effects of type OnSkillUse, since the
    // comparison before it settles the matter for the others. The first such effect still finds
    // false and is told.
    bool tellsOfSkillUse = false;
    for (size_t i = 0; i < skill.effects.size(); ++i) {
        const SkillEffect& effect = skill.effects[i];
        // All effects of this type count the same uses, which are told once.
        if (static_cast<C>(effect.type) != C::OnSkillUse || !std::exchange(tellsOfSkillUse, true)) {
            add(noteOn(skill, effect, i));
        }
        // Stands directly after the note on the first effect, so a skill without effects does not
        // show its awakenings.
        if (i == 0 && skill.awakenCount > 0) {
            add(formatText(AWAKE_LEADER_SKILL_DESCRIPTION.get(), skill.awakenCount));
        }
    }
    std::set<int> told;
    for (size_t i = 0; i < skill.conditions.size(); ++i) {
        const SkillCondition& condition = skill.conditions[i];
        // Entered for every condition, whatever its branch does later. Stock and KillsAndTurns are
        // told for the first condition of their type only; the other branches compare finished
        // lines instead, because conditions of one type may ask for different things.
        const bool isFirst = told.insert(condition.type).second;
        // The counts are keyed by the condition's place in the list and not by its type, so two
        // health conditions each have their own.
        const auto border = skill.hpBorderCounts.find(static_cast<int64_t>(i));
        if (condition.is(N::Exceed)) {
            std::ranges::for_each(exceedCounts(battle.field.status, condition.args), addOnce);
        } else if (condition.is(N::Stock) && isFirst) {
            add(stockNote(battle, skill, condition.args));
        } else if (condition.is(N::KillsAndTurns) && isFirst) {
            add(formatText(LEADERSKILL_TURN_ELAPSED_AND_ENEMY_KILLED_COUNT.get(),
                           skill.turnElapsedAndEnemyKilledCount));
        } else if ((condition.is(N::HealthShare) || condition.is(N::Health)) &&
                   condition.args.has("turn") && border != skill.hpBorderCounts.end() &&
                   border->second >= 0) {
            // A count of 0 is told, a negative one is not. Two conditions with the same band and
            // the same count make one line; as soon as the counts differ, both appear.
            addOnce(formatText(CONDITION_HP_KEEP_TURN_TURN_NUM.get(), healthBand(condition.args),
                               border->second));
        }
    }
    return notes;
}

}  // namespace Quest
