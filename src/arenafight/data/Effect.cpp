/*
 * Reads skills and their effects from the server's JSON into plain values that the rules can use
 * without checking them again for range. readSkill takes the outer object and hands its list to
 * readEffects, which builds an Effect from each entry; an Effect may carry an ability, which goes
 * through readSkill again. Numbers are clamped on the way in, and where a missing key means
 * something other than 0 it stays an empty optional or a default.
 */
#include "arenafight/data/Effect.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <utility>

#include "arenafight/data/SkillKinds.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

namespace arenafight {
namespace {

using Quest::Arguments;

// Harm, healing and throwing out reach further than they say.
constexpr float kStretch = 1.2f;

bool isStretched(int kind) {
    namespace K = SkillKinds;
    // Takes in every kind numbered from Harm to DrawnHealing, so a new kind placed between them is
    // stretched as well.
    return (kind >= K::Harm && kind <= K::DrawnHealing) || kind == K::PiercingHarm ||
           kind == K::ThrowOut || kind == K::DividedHarm || kind == K::FixedDividedHarm;
}

Arguments argumentsOf(const ServerObject& entry, const char* key) {
    Arguments arguments;
    arguments.read(entry.member(key));
    return arguments;
}

double numberOf(const Arguments& arguments, const char* key) {
    const double number = arguments.number(key);
    // NaN becomes 0 and the rest is held within int, infinities included, so later casts stay
    // defined.
    return std::isnan(number) ? 0 : std::clamp<double>(number, INT_MIN, INT_MAX);
}

std::optional<int> optionalNumber(const Arguments& arguments, const char* key) {
    return arguments.has(key) ? std::optional(wholeNumber(arguments, key)) : std::nullopt;
}

std::optional<Side> sideOf(const Arguments& arguments) {
    if (!arguments.has("team")) {
        return std::nullopt;
    }
    const std::string side = arguments.text("team");
    // An unknown word means either side, while a missing key gives no side at all. Whom treats
    // both alike, but Trigger keeps them apart.
    return side == "ALLY" ? Side::Ally : side == "ENEMY" ? Side::Enemy : Side::Either;
}

std::optional<int> goalOf(const Arguments& arguments) {
    constexpr std::pair<const char*, int> kGoals[]{{"value_greater_than", 1},
                                                   {"value_greater_than_or_equal_to", 0},
                                                   {"value_less_than_or_equal_to", 0},
                                                   {"value_less_than", -1},
                                                   {"value", 0}};
    // Strict bounds become inclusive ones: greater than 5 gives 6, less than 5 gives 4. The first
    // key found in this order wins. Clamping one short of the int limits leaves room for the step.
    // The direction of the comparison isn't part of the result.
    for (const auto& [key, step] : kGoals) {
        if (arguments.has(key)) {
            return std::clamp(wholeNumber(arguments, key), INT_MIN + 1, INT_MAX - 1) + step;
        }
    }
    return std::nullopt;
}

Range rangeOf(const Arguments& arguments, int kind) {
    Range range;
    range.shape = wholeNumber(arguments, "range_type");
    range.reach = static_cast<float>(std::max(0.0, numberOf(arguments, "range")));
    // The reach stays as written and the stretch is kept beside it; without a written range
    // nothing is stretched.
    range.stretch = arguments.has("range") && isStretched(kind) ? kStretch : 1;
    return range;
}

}  // namespace

int wholeNumber(const Arguments& arguments, const char* key, int fallback) {
    // Clamped before the cast: 3000000000 becomes 2147483647 and doesn't wrap round to a negative
    // number.
    return static_cast<int>(
        std::clamp<int64_t>(arguments.integer(key, fallback), INT_MIN, INT_MAX));
}

int ticksOf(const Arguments& arguments, const char* key) {
    // Negative seconds count as 0, and the upper bound is applied before multiplying.
    return std::clamp(wholeNumber(arguments, key), 0, MOST_SECONDS) * TICKS_PER_SECOND;
}

Traits::Traits(const Arguments& arguments)
    : attributes(arguments.integers("trademarks")),
      types(arguments.integers("character_types")),
      groups(arguments.integers("group_ids")),
      styles(arguments.integers("character_styles")),
      tags(arguments.integers("character_tags")),
      oneIsEnough(arguments.has("is_evaluate_or")) {}

Whom::Whom(const Arguments& arguments)
    : side(sideOf(arguments).value_or(Side::Either)),
      isSelf(arguments.has("target_self")),
      isNotSelf(arguments.has("ignore_target_self")),
      isWholeTeam(arguments.has("force_team")),
      traits(arguments),
      status(static_cast<Status>(wholeNumber(arguments, "character_status"))),
      limits(arguments),
      random(optionalNumber(arguments, "random_count")) {
    // Bounds are read only together with a status, and the upper one wins: with status_high 50 and
    // status_low 20, highest is 50 and lowest stays empty.
    if (arguments.has("character_status")) {
        highest = optionalNumber(arguments, "status_high");
        lowest = highest ? std::nullopt : optionalNumber(arguments, "status_low");
    }
}

Trigger::Trigger(const Arguments& arguments)
    : type(wholeNumber(arguments, "type")),
      side(sideOf(arguments)),
      traits(arguments),
      limits(arguments),
      state(wholeNumber(arguments, "id")),
      seconds(wholeNumber(arguments, "second")),
      goal(goalOf(arguments)) {
    const std::optional<int> copies = optionalNumber(arguments, "affect_count");
    // A negative count means no bound, but 0 is kept as a bound of its own.
    mostCopies = copies && *copies >= 0 ? copies : std::nullopt;
}

Effect::Effect(yajl_val source) {
    const ServerObject entry(source);
    // Read first, since rangeOf needs the kind to choose the stretch.
    kind = static_cast<int>(entry.object("effect").integer("type"));
    trigger = Trigger(argumentsOf(entry, "trigger"));
    for (const yajl_val more : entry.items("multi_trigger")) {
        Arguments arguments;
        arguments.read(more);
        moreTriggers.emplace_back(arguments);
    }
    oneTriggerIsEnough = entry.has("is_multi_trigger_or");
    whom = Whom(argumentsOf(entry, "target"));
    range = rangeOf(argumentsOf(entry, "range"), kind);

    const Arguments numbers = argumentsOf(entry, "effect");
    // gaugeShare keeps the full double; coefficient is the same number rounded to float.
    gaugeShare = numberOf(numbers, "coefficient");
    coefficient = static_cast<float>(gaugeShare);
    value = wholeNumber(numbers, "value");
    // Without the key the member's default stays, which a plain read would replace with 0.
    if (numbers.has("rate")) {
        rate = static_cast<float>(numberOf(numbers, "rate"));
    }
    rateWhenWeak = static_cast<float>(numberOf(numbers, "min_hp_rate"));
    rateWhenHealthy = static_cast<float>(numberOf(numbers, "max_hp_rate"));
    ticks = ticksOf(numbers, "second");
    periodTicks = ticksOf(numbers, "period_of_time");
    count = std::max(1, wholeNumber(numbers, "count"));
    span = numbers.integers("range");
    // Readers find either exactly two numbers or none.
    if (span.size() != 2) {
        span.clear();
    }
    healthKept = wholeNumber(numbers, "remain_hp_value");
    healthShareKept = static_cast<float>(numberOf(numbers, "remain_hp_percent"));
    statuses = numbers.integers("status_types");
    raises = numbers.integers("target_types");
    isUnattributed = numbers.has("unattributed");
    against = Traits(numbers);
    // Null if the entry has no ability with a list of effects. Abilities may nest as deep as the
    // data does.
    ability = readSkill(entry.member("ability"));
}

std::vector<Effect> readEffects(yajl_val list) {
    std::vector<Effect> effects;
    for (const yajl_val entry : arrayItems(list)) {
        effects.emplace_back(entry);
    }
    return effects;
}

std::shared_ptr<const Skill> readSkill(yajl_val object) {
    const ServerObject source(object);
    const ServerObject data = source.object("data_json");
    const yajl_val effects = data.member("data");
    // Without a list there is no skill; an empty list still gives one, just without effects.
    if (!YAJL_IS_ARRAY(effects)) {
        return nullptr;
    }
    const auto bounded = [](int64_t number) {
        // The upper bound is chosen so that the product with TICKS_PER_SECOND below can't
        // overflow. Negative numbers become 0.
        return static_cast<int>(std::clamp<int64_t>(number, 0, INT_MAX / TICKS_PER_SECOND));
    };
    Skill skill;
    skill.id = bounded(source.integer("id"));
    skill.interval = bounded(source.integer("interval"));
    // An interval of the skill's own is taken as it stands; only the period that replaces a
    // missing or zero one is converted from seconds to ticks.
    if (skill.interval == 0) {
        skill.interval = bounded(data.integer("period_of_time")) * TICKS_PER_SECOND;
    }
    skill.uses = bounded(source.integer("limit"));
    skill.usesLook = bounded(source.integer("limit_effect_type"));
    skill.effects = readEffects(effects);
    const auto conditions = source.object("condition").items("data");
    if (!conditions.empty()) {
        // Only the first condition counts, and one with an empty trigger leaves the skill without
        // a condition.
        const Arguments trigger = argumentsOf(ServerObject(conditions.front()), "trigger");
        if (!trigger.texts().empty()) {
            skill.condition = Trigger(trigger);
        }
    }
    return std::make_shared<const Skill>(std::move(skill));
}

}  // namespace arenafight
