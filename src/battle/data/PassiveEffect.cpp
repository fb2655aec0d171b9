/*
 * Turns the loosely keyed arguments of passive skills into PassiveEffect records with typed
 * fields. readPassives() takes the effects in order; for each, readEffect() fills the record and
 * addConditions() then attaches the conditions that belong to it, each parsed by readCondition().
 * The family of the skill decides which restrictions are kept and how conditions are shared out.
 * Several keys can stand for one field, and then the order in which they are tried decides. The
 * helpers share no state, but an effect must know its place before conditions are matched to it.
 */
#include "battle/data/PassiveEffect.h"

#include <algorithm>
#include <initializer_list>
#include <string>

#include "battle/data/StateKinds.h"
#include "framework/json/UtilityForJson.h"

namespace Quest {
namespace {

// Clamps instead of wrapping round: 3000000000 becomes 2147483647.
int whole(int64_t number) {
    return static_cast<int>(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX));
}

// Keeps a missing key apart from a 0 that was given: "turn" of 0 yields 0, no "turn" yields
// nothing.
std::optional<int> countIn(const Arguments& arguments, const char* key) {
    return arguments.has(key) ? std::optional(whole(arguments.integer(key))) : std::nullopt;
}

// Parses the text itself to keep 64 bits, as the lists from integers() hold plain ints.
std::vector<int64_t> amountsIn(const Arguments& arguments, const char* key) {
    return UtilityForJson::json2vector<int64_t>(arguments.text(key));
}

// The first of the keys that is there.
template <class Read>
auto firstOf(const Arguments& arguments, std::initializer_list<const char*> keys,
             const Read& read) {
    const auto* const found =
        std::ranges::find_if(keys, [&arguments](const char* key) { return arguments.has(key); });
    // With none of the keys there, the first one is still read, so the reader's own fallback
    // decides the result. The list of keys must therefore not be empty. Presence alone picks a
    // key: an empty "slots" still wins over a filled "from".
    return read(found == keys.end() ? *keys.begin() : *found);
}

std::vector<int> listIn(const Arguments& arguments, std::initializer_list<const char*> keys) {
    return firstOf(arguments, keys, [&](const char* key) { return arguments.integers(key); });
}

std::vector<double> ratesIn(const Arguments& arguments, std::initializer_list<const char*> keys) {
    return firstOf(arguments, keys, [&](const char* key) { return arguments.numbers(key); });
}

// Yields 1 rather than 0 when none of the keys is there.
double strengthIn(const Arguments& arguments, std::initializer_list<const char*> keys) {
    return firstOf(arguments, keys, [&](const char* key) { return arguments.number(key, 1); });
}

// Drops numbers that infoOf() does not know as a state, so the result may be shorter than the
// list, or empty although the list was not.
std::vector<StateKind> statesIn(const Arguments& arguments, const char* key) {
    std::vector<StateKind> states;
    for (const int number : arguments.integers(key)) {
        if (infoOf(static_cast<StateKind>(number)).kind != StateKind::None) {
            states.push_back(static_cast<StateKind>(number));
        }
    }
    return states;
}

// Looks at these four lists only. Positions, slots, costs and rarities do not count here, which is
// why answeredIn() checks them itself.
bool isRestricted(const Criteria& whom) {
    return !(whom.trademarks.empty() && whom.characterTypes.empty() && whom.mainTypes.empty() &&
             whom.characterTags.empty());
}

// Effects that grow with the number of certain members touch those alone. Nobody named is
// everybody.
Criteria allOf(const Arguments& arguments) {
    // Serves as a source only: restrictions that are not copied below, such as groups or slots,
    // have no say for these effects.
    const Criteria full(arguments);
    Criteria whom;
    whom.trademarks = full.trademarks;
    whom.characterTypes = full.characterTypes;
    whom.mainTypes = full.mainTypes;
    whom.characterTags = full.characterTags;
    whom.needsAllTags = full.needsAllTags;
    // True exactly when all four lists are empty, which is how everybody is expressed.
    whom.isEvaluateOr = !isRestricted(whom);
    return whom;
}

// Who counts is told by the first entry of each list.
Criteria countedBy(const Arguments& arguments) {
    Criteria whom = allOf(arguments);
    for (std::vector<int>* list :
         {&whom.trademarks, &whom.characterTypes, &whom.mainTypes, &whom.characterTags}) {
        // Character types {3, 4} shrink to {3}. A leading 0 stands for no restriction, so {0, 4}
        // becomes empty.
        if (!list->empty()) {
            list->resize(list->front() == 0 ? 0 : 1);
        }
    }
    // Has to be worked out again, because a list that held only a leading 0 restricted in allOf()
    // but is empty by now.
    whom.isEvaluateOr = !isRestricted(whom);
    return whom;
}

// Type numbers belong to their family, so the cast means something for captains only and the
// family is checked along with it.
bool growsWithMembers(PassiveFamily family, int type) {
    const auto effect = static_cast<CaptainEffect>(type);
    return family == PassiveFamily::Captain &&
           (effect == CaptainEffect::AttackByMembers || effect == CaptainEffect::HealingByMembers ||
            effect == CaptainEffect::StaminaByMembers);
}

// Each family knows some restrictions only.
Criteria reachOf(PassiveFamily family, const Arguments& arguments) {
    Criteria whom = Criteria::ofPassive(arguments);
    // Captains keep everything. Members lose groups and main types, and the other families lose
    // the tags as well.
    if (family != PassiveFamily::Captain) {
        whom.characterGroups.clear();
        whom.mainTypes.clear();
        if (family != PassiveFamily::Member) {
            whom.characterTags.clear();
            whom.needsAllTags = false;
        }
    }
    return whom;
}

// Whose skill an effect answers; said with the same words and a prefix.
Criteria answeredIn(const Arguments& arguments) {
    // "invoker_character_types" becomes "character_types", so the usual parsing can be used. Keys
    // without the prefix are left out; otherwise the restrictions on whom the effect touches would
    // also limit whose skill it answers.
    const std::string prefix = "invoker_";
    Arguments::Texts texts;
    for (const auto& [key, text] : arguments.texts()) {
        if (key.starts_with(prefix)) {
            texts[key.substr(prefix.size())] = text;
        }
    }
    Criteria whom = reachOf(PassiveFamily::Member, Arguments(std::move(texts)));
    // Without a restriction everybody's is meant, also where all of them have to hold. Where it
    // asks for captains that is one, unless all have to hold.
    if (!isRestricted(whom) && whom.positions.empty() && whom.slots.empty() &&
        whom.characterCosts.empty() && whom.characterRarities.empty()) {
        // Asks the original arguments, where the keys still have their prefix. With invoker_leader
        // at 1 this is false, unless invoker_is_evaluate_and is there too.
        whom.isEvaluateOr =
            arguments.integer("invoker_leader") == 0 || arguments.has("invoker_is_evaluate_and");
    }
    return whom;
}

bool touchesAll(PassiveFamily family, const SkillEffect& effect) {
    switch (family) {
    case PassiveFamily::Captain:
        // A captain's effect without any arguments has nothing that could narrow it, so it touches
        // all whatever its type is.
        return effect.args.texts().empty() || isForAll(static_cast<CaptainEffect>(effect.type));
    case PassiveFamily::Member: return isForAll(static_cast<MemberEffect>(effect.type));
    case PassiveFamily::Supporter: return isForAll(static_cast<SupporterEffect>(effect.type));
    default: return false;
    }
}

// Pairs the types with the parts by position and stops at the shorter list: two types and three
// parts give two attacks.
std::vector<CombinedAttack> combinedIn(const Arguments& arguments) {
    const std::vector<int> types = arguments.integers("character_types");
    std::vector<CombinedAttack> attacks;
    for (const SkillEffect& part : arguments.effects("effects")) {
        // Must come before the types are indexed below, since the number of attacks so far is the
        // index.
        if (attacks.size() == types.size()) {
            break;
        }
        attacks.push_back({types[attacks.size()], whole(part.args.integer("attack_type")),
                           part.args.number("coefficient", 1), part.args.text("sub_location"),
                           part.args.number("sub_coefficient", 1)});
    }
    return attacks;
}

PassiveCondition readCondition(const SkillCondition& source, int place) {
    const Arguments& arguments = source.args;
    PassiveCondition condition;
    condition.type = static_cast<PassiveConditionType>(source.type);
    condition.place = place;
    condition.share = Bounds::comparisons(arguments);
    condition.number = Bounds::comparisons(arguments, "value_");
    condition.turns = countIn(arguments, "turn");
    // Only the first key that is there is used, so the order of the rows matters: with both
    // "trademarks" and "except_trademarks" given, the second is ignored. Without any of them the
    // list stays empty and the way keeps its default.
    const struct {
        const char* key;
        PassiveCondition::Way way;
    } kLists[]{{"trademarks", PassiveCondition::Way::All},
               {"character_types", PassiveCondition::Way::All},
               {"except_trademarks", PassiveCondition::Way::NotAll},
               {"except_character_types", PassiveCondition::Way::NotAll},
               {"except_trademarks_or", PassiveCondition::Way::None},
               {"skill_ids", PassiveCondition::Way::All},
               {"orders", PassiveCondition::Way::All},
               {"badstates", PassiveCondition::Way::All},
               {"ally_characters_costs", arguments.integer("exclude_friend") != 0
                                             ? PassiveCondition::Way::NotAll
                                             : PassiveCondition::Way::All},
               {"target_character_types", PassiveCondition::Way::All},
               {"trigger_skill_types", PassiveCondition::Way::All},
               {"trigger_skill_type", PassiveCondition::Way::All}};
    for (const auto& [key, way] : kLists) {
        if (arguments.has(key)) {
            condition.listed = arguments.integers(key);
            condition.way = way;
            break;
        }
    }
    // Comes after the table and after the comparisons because it replaces both the list and the
    // number found there. The way chosen by the table stays.
    if (arguments.has("stock_type")) {
        condition.listed = {whole(arguments.integer("stock_type"))};
        condition.number = Bounds::range(arguments);
    }
    condition.attributes = arguments.integers("target_trademarks");
    condition.tags = AskedTags(arguments);
    // A condition on a wave uses the same lower limit: "wave" of 3 gives 3, unless "min" is there
    // as well.
    condition.least = firstOf(arguments, {"min", "wave"},
                              [&](const char* key) { return countIn(arguments, key); });
    condition.most = countIn(arguments, "max");
    condition.needsAll = arguments.has("is_evaluate_and");
    // The key is_ally settles the side even when the text says "ENEMY". Any other text without
    // that key means no side.
    const std::string side = arguments.text("target_territory_other");
    condition.side = side == "ALLY" || arguments.has("is_ally") ? Team::Allies
                     : side == "ENEMY"                          ? Team::Enemies
                                                                : Team::None;
    condition.exceed = ExceedNeeds(arguments);
    condition.stateQuery = StateQuery(arguments);
    return condition;
}

// Either each effect has the condition at its own place, or conditions name their effect.
void addConditions(PassiveEffect& effect, std::span<const SkillCondition> conditions,
                   bool areShared) {
    constexpr const char* kPlace = "effect_index";
    // One condition with an index is enough to switch the whole list to naming. Those without an
    // index then get -1, which no effect has as its place, so they are attached only where
    // conditions are shared.
    const bool areNamed = std::ranges::any_of(
        conditions, [](const SkillCondition& each) { return each.args.has(kPlace); });
    for (size_t i = 0; i < conditions.size(); ++i) {
        const auto place =
            areNamed ? conditions[i].args.integer(kPlace, -1) : static_cast<int64_t>(i);
        if (areShared || place == effect.place) {
            // Only the first condition attached to an effect can set this, so it has to run before
            // push_back() makes the list non-empty.
            effect.needsOneCondition |=
                effect.conditions.empty() && conditions[i].args.has("is_or_multiple_condition");
            // The place stored in a condition is its position in the skill's list of conditions,
            // not that of the effect.
            effect.conditions.push_back(readCondition(conditions[i], static_cast<int>(i)));
        }
    }
}

// Fills everything but the conditions. Where a key is missing, a field keeps its default or gets
// the fallback named here.
PassiveEffect readEffect(PassiveFamily family, const SkillEffect& source, int place) {
    const Arguments& arguments = source.args;
    PassiveEffect effect;
    effect.type = source.type;
    effect.place = place;
    if (family == PassiveFamily::Captain) {
        // The type is a CaptainEffect only in this family; for others the trigger keeps its
        // default.
        effect.trigger = triggerOf(static_cast<CaptainEffect>(source.type));
    }
    effect.isForAll = touchesAll(family, source);
    // Effects that grow with members ignore restrictions such as slots and costs; the others
    // follow the rules of their family.
    effect.whom =
        growsWithMembers(family, source.type) ? allOf(arguments) : reachOf(family, arguments);
    effect.uses = Uses(arguments);

    // The first key that is there wins, and without any the default stays.
    for (const char* const key :
         {"coefficient", "attack_coefficient", "addition_attack_coefficient"}) {
        if (arguments.has(key)) {
            effect.coefficient = arguments.number(key);
            break;
        }
    }
    if (arguments.has("value")) {
        effect.value = arguments.integer("value");
    }
    effect.weakest =
        strengthIn(arguments, {"min_hp_coefficient", "min_coefficient", "start_coefficient"});
    effect.strongest =
        strengthIn(arguments, {"max_hp_coefficient", "max_coefficient", "end_coefficient"});
    effect.turns = countIn(arguments, "turn");
    effect.count = countIn(arguments, "count");
    effect.limit = arguments.integer("max_value");
    effect.range = firstOf(arguments, {"value_range", "range"},
                           [&](const char* key) { return amountsIn(arguments, key); });
    effect.bounds = amountsIn(arguments, "heal_range");
    // Used only when "heal_range" gave nothing and both ends are there: min 100 and max 300 give
    // {100, 300}. One end alone is not enough.
    if (effect.bounds.empty() && arguments.has("min") && arguments.has("max")) {
        effect.bounds = {arguments.integer("min"), arguments.integer("max")};
    }
    effect.rates = ratesIn(arguments, {"rates", "coefficients", "min_hp_rates", "penetrate"});
    effect.ratesAtFullHealth = arguments.numbers("max_hp_rates");
    effect.amounts = amountsIn(arguments, "values");
    // Holds two different things: for members, whose skill sets the effect off; for other
    // families, which members are counted.
    effect.counted = family == PassiveFamily::Member ? answeredIn(arguments) : countedBy(arguments);
    effect.slots = listIn(arguments, {"slots", "from", "slot"});
    // "slot" may also hold a single number. When reading it as a list gave nothing, 2 becomes {2}.
    if (effect.slots.empty() && arguments.has("slot")) {
        effect.slots = {whole(arguments.integer("slot"))};
    }
    effect.newSlots = arguments.integers("to");
    effect.taps = arguments.integers("taps");
    effect.tapTiming = countIn(arguments, "tap_timing");
    // States the game does not know are dropped here and below, so an empty list does not prove
    // that the key was missing.
    effect.badStates = statesIn(arguments, "badstates");
    effect.states =
        statesIn(arguments, arguments.has("target_abnormal_types") ? "target_abnormal_types"
                                                                   : "abnormal_types");
    effect.attributes = arguments.integers("target_attributes");
    effect.groups = arguments.integers("target_character_groups");
    effect.exceed = ExceedNeeds(arguments);
    effect.health = Bounds::comparisons(arguments);
    // Falls back to -1, so that a given 0 can be told from a missing key.
    effect.occasion = whole(arguments.integer("condition_type", -1));
    // Shares its key with the rate further down: 0.25 is kept here as 0.25 and there as 25.
    effect.lowHealth = arguments.number("rate");
    effect.usedSlots = arguments.integers("used");
    effect.isForMeat = arguments.has("is_meat");
    effect.isForSorbel = arguments.has("is_sorbel");
    effect.hindrances = arguments.integers("resist_skill_types");
    effect.checks = arguments.integers("check_type");
    // Flags read with has() depend on the key alone, so its value makes no difference.
    effect.endsStates = arguments.has("clear");
    effect.isForOneEnemy = arguments.text("location") == "single";
    effect.ignoresDefence = arguments.has("is_all_penetration_defence");
    // Must be set before isForOneAttack, which reads it: with both keys given, isForOneAttack
    // stays false.
    effect.endsWithAttack = arguments.has("no_leader_attack");
    // One that ends with the captain's own attack holds against all until then.
    effect.isForOneAttack = arguments.has("one_attack_only") && !effect.endsWithAttack;
    effect.isWithoutAttribute = arguments.has("unattributed");
    if (arguments.has("rate")) {
        effect.rate = static_cast<float>(arguments.number("rate")) * 100;
    }
    // For this type "effects" lists the parts of a joint attack, so they go to combined, and the
    // effect's own list of effects is left alone.
    if (family == PassiveFamily::Captain &&
        source.type == static_cast<int>(CaptainEffect::Combine)) {
        effect.combined = combinedIn(arguments);
        if (arguments.has("damage_reduce_coefficient")) {
            effect.reduction = arguments.number("damage_reduce_coefficient");
        }
    } else {
        effect.effects = arguments.effects("effects");
    }
    // Keeps the raw effect, so arguments without a field of their own can still be looked up.
    effect.source = source;
    return effect;
}

}  // namespace

// Clamps the counts to the range of int. The two flags need a number above 0, so a key with 0
// leaves them false, unlike the flags in readEffect() that ask only whether the key is there.
ExceedNeeds::ExceedNeeds(const Arguments& arguments)
    : count(whole(arguments.integer("ex_count"))),
      attributeCount(whole(arguments.integer("ex_trademarks_count"))),
      typeCount(whole(arguments.integer("ex_character_types_count"))),
      attributes(arguments.integers("ex_trademarks")),
      types(arguments.integers("ex_character_types")),
      needsWholeLists(arguments.number("is_array_and") > 0),
      needsAll(arguments.number("is_kinds_and") > 0) {}

std::vector<PassiveEffect> readPassives(PassiveFamily family, std::span<const SkillEffect> effects,
                                        std::span<const SkillCondition> conditions) {
    std::vector<PassiveEffect> passives;
    for (const SkillEffect& source : effects) {
        // The size before the push is the index of the effect, so places start at 0 and have no
        // gaps, which matching by index relies on.
        passives.push_back(readEffect(family, source, static_cast<int>(passives.size())));
        // Supporters get every condition on every effect; for the other families each effect gets
        // only those that match its place.
        addConditions(passives.back(), conditions, family == PassiveFamily::Supporter);
    }
    return passives;
}

// Works in one direction: a list with a state whose same is X covers X, but a list with X does not
// cover that state by this link. None is ruled out first, since an entry whose same is None would
// otherwise match it.
bool means(std::span<const StateKind> states, StateKind state) {
    return state != StateKind::None && std::ranges::any_of(states, [state](StateKind each) {
               return each == state || infoOf(each).same == state;
           });
}

}  // namespace Quest
