/*
 * Copies the arguments of a skill's effect into a state, field by field. readState binds one
 * Reader to the effect's arguments, lends it to the helpers for numbers, flags and criteria, then
 * reads the remaining fields itself. A field is written only if its key is present, so an
 * unmentioned one keeps whatever the caller's state held before. Some lists are cut, padded or
 * extended once they are read, so those steps have to follow their reads.
 */
#include "battle/rules/StateFields.h"

#include <algorithm>

#include "battle/actors/AbnormalState.h"
#include "battle/data/Arguments.h"
#include "battle/data/Contains.h"

namespace Quest {
namespace {

constexpr size_t kMostWeakTypes = 7;

// Only keys that are there change a field.
struct Reader {
    const Arguments& args;

    // The field's own type picks the overload of read, so a field of a new type needs an overload
    // below.
    template <class Field>
    void operator()(const char* key, Field& field) const {
        if (args.has(key)) {
            read(key, field);
        }
    }

private:
    void read(const char* key, int& field) const { field = static_cast<int>(args.integer(key)); }
    void read(const char* key, int64_t& field) const { field = args.integer(key); }
    void read(const char* key, double& field) const { field = args.number(key); }
    // Being there is enough: the argument's value isn't looked at, so an effect can't set a flag
    // back to false through this.
    void read(const char*, bool& field) const { field = true; }
    void read(const char* key, std::string& field) const { field = args.text(key); }
    void read(const char* key, std::vector<int>& field) const { field = args.integers(key); }
    void read(const char* key, std::vector<double>& field) const { field = args.numbers(key); }
    void read(const char* key, std::vector<float>& field) const {
        const std::vector<double> numbers = args.numbers(key);
        field.assign(numbers.begin(), numbers.end());
    }
};

// Who names a state means its other forms, too.
void addForms(std::vector<int>& states) {
    const auto holds = [&states](StateKind kind) { return contains(states, kind); };
    // Goes one way only: {Burn} becomes {Burn, SuperBurn}, while {SuperBurn} stays alone. A list
    // that an earlier effect has left in the state comes through here again, which is why a form
    // already there isn't added twice.
    for (const auto& [kind, form] : {std::pair{StateKind::Burn, StateKind::SuperBurn},
                                     {StateKind::DamageCut, StateKind::CountedDamageCut}}) {
        if (holds(kind) && !holds(form)) {
            states.push_back(static_cast<int>(form));
        }
    }
}

void readWhom(const Reader& read, Criteria& whom) {
    read("character_types", whom.characterTypes);
    read("character_tags", whom.characterTags);
    read("trademarks", whom.trademarks);
    read("positions", whom.positions);
    read("character_costs", whom.characterCosts);
    read("character_rarities", whom.characterRarities);
    read("character_groups", whom.characterGroups);
    read("target_self", whom.targetSelf);
    read("is_evaluate_or", whom.isEvaluateOr);
}

void readFlags(const Reader& read, AbnormalState& state) {
    read("obliterate_link_transform", state.obliterateLinkTransform);
    read("versus", state.versus);
    read("is_debuff", state.isDebuff);
    read("is_battle", state.isBattle);
    read("is_high", state.isHigh);
    read("is_duplication", state.isDuplication);
    read("is_use_value_key", state.isUseValueKey);
    read("is_zema_zema", state.isRelatedToCharacter);
    read("is_related_to_chara", state.isRelatedToCharacter);
    read("ignore_obliterate", state.ignoreObliterate);
}

void readNumbers(const Reader& read, AbnormalState& state) {
    read("value", state.value);
    read("coefficient", state.coefficient);
    read("min_coefficient", state.minCoefficient);
    read("alt_trademark", state.altTrademark);
    read("count", state.count);
    read("turn_coefficient", state.turnCoefficient);
    read("max_damage", state.maxDamage);
    read("percent_coefficient", state.percentCoefficient);
    read("max_value", state.maxValue);
    read("max_coefficient", state.maxCoefficient);
    read("main_to", state.mainTo);
    read("sub_to", state.subTo);
    read("attak_value", state.attackValue);
    read("attak_coefficient", state.attackCoefficient);
    read("plus_coefficient", state.plusCoefficient);
    read("fixed_coefficient", state.fixedCoefficient);
    read("plus_value", state.plusValue);
    read("fixed_value", state.fixedValue);
    const char* const kWays[] = {"character_types", "trademarks", "positions", "character_groups"};
    // The index is the one that matchesBy in StateValues.cpp uses, so the order of the ways has to
    // agree in both. Indexing doesn't lengthen a list: four entries must exist before this runs.
    for (size_t i = 0; i < std::size(kWays); ++i) {
        read((std::string("value_at_") + kWays[i]).c_str(), state.valuesAt[i]);
        read((std::string("coefficient_at_") + kWays[i]).c_str(), state.coefficientsAt[i]);
    }
}

}  // namespace

void readState(const SkillEffect& effect, AbnormalState& state) {
    const Reader read{effect.args};
    readNumbers(read, state);
    readFlags(read, state);
    readWhom(read, state.whom);
    read("location", state.location);
    read("file_name", state.effectFileName);
    read("range", state.range);
    read("slots", state.slots);
    read("rates", state.rates);
    read("from", state.from);
    read("to", state.to);
    read("main_from", state.mainFrom);
    read("sub_from", state.subFrom);
    read("count_rates", state.countRates);
    read("coefficients", state.coefficients);
    read("character_weak_types", state.characterWeakTypes);
    // A shorter list stays as long as it is. A plain resize to seven would pad it with zeros, and
    // weakTypeFactor takes 0 for any type.
    state.characterWeakTypes.resize(std::min(state.characterWeakTypes.size(), kMostWeakTypes));
    read("badstates", state.badStates);
    addForms(state.badStates);
    read("target_abnormal_types", state.targetAbnormalTypes);
    addForms(state.targetAbnormalTypes);
    if (contains(state.targetAbnormalTypes, StateKind::AilmentDamageUp)) {
        state.targetAbnormalTypes.push_back(static_cast<int>(StateKind::SecondAilmentDamageUp));
    }
    if (effect.args.has("condition_coefficient")) {
        read("condition_coefficient", state.conditionCoefficients);
        // Missing entries become 0 and extra ones are dropped, so there are four whatever the
        // effect gave: {1.5, 2} becomes {1.5, 2, 0, 0}.
        state.conditionCoefficients.resize(4);
        state.whom.isEvaluateOr = true;
    }
}

}  // namespace Quest
