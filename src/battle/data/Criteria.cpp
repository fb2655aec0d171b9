/*
 * Turns the loosely keyed arguments of effects and conditions into typed restrictions: lists and
 * flags in Criteria, optional limits in Bounds, AskedTags and Uses. A missing limit stays an empty
 * optional rather than 0, so that holds() and allow() can tell no limit from a limit of 0. The
 * constructors and factories read everything at once, and the questions asked later no longer need
 * the arguments.
 */
#include "battle/data/Criteria.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "battle/data/Arguments.h"
#include "battle/data/Contains.h"

namespace Quest {

// "character_groups" goes before "character_group_ids": when both are there, the second isn't
// read.
Criteria::Criteria(const Arguments& arguments)
    : characterTypes(arguments.integers("character_types")),
      mainTypes(arguments.integers("character_main_types")),
      exceptTypes(arguments.integers("except_character_types")),
      trademarks(arguments.integers("trademarks")),
      exceptTrademarks(arguments.integers("except_trademarks")),
      positions(arguments.integers("positions")),
      characterCosts(arguments.integers("character_costs")),
      characterRarities(arguments.integers("character_rarities")),
      characterGroups(arguments.integers(
          arguments.has("character_groups") ? "character_groups" : "character_group_ids")),
      characterTags(arguments.integers("character_tags")),
      slots(arguments.integers("slot_range")),
      isLeader(arguments.has("is_leader")),
      isFriend(arguments.has("is_friend")),
      targetSelf(arguments.has("target_self")),
      needsAllTags(arguments.has("is_chara_tags_and")),
      isEvaluateOr(arguments.has("is_evaluate_or")) {}

// Overwrites what "is_evaluate_or" said: "is_evaluate_and" alone decides here.
Criteria Criteria::ofPassive(const Arguments& arguments) {
    Criteria criteria(arguments);
    criteria.isEvaluateOr = !arguments.has("is_evaluate_and");
    return criteria;
}

namespace {

std::optional<double> bound(const Arguments& arguments, const std::string& key) {
    return arguments.has(key.c_str()) ? std::optional(arguments.number(key.c_str())) : std::nullopt;
}

std::optional<int> limit(const Arguments& arguments, const char* key) {
    return arguments.has(key) ? std::optional(static_cast<int>(arguments.integer(key)))
                              : std::nullopt;
}

}  // namespace

Bounds Bounds::range(const Arguments& arguments) {
    Bounds bounds;
    bounds.m_least = bound(arguments, "min");
    bounds.m_most = bound(arguments, "max");
    return bounds;
}

Bounds Bounds::comparisons(const Arguments& arguments, const char* prefix) {
    const std::string start = prefix;
    Bounds bounds;
    bounds.m_least = bound(arguments, start + "greater_than_or_equal_to");
    bounds.m_most = bound(arguments, start + "less_than_or_equal_to");
    bounds.m_above = bound(arguments, start + "greater_than");
    bounds.m_below = bound(arguments, start + "less_than");
    return bounds;
}

// Without bounds even NaN passes, but a single bound is enough to refuse it. So the share 0 / 0 in
// Limits::hold() fails as soon as shares are limited. With "greater_than_or_equal_to" 0.25 and
// "less_than" 0.5, 0.25 passes and 0.5 doesn't.
bool Bounds::holds(double value) const {
    return isEmpty() || (!std::isnan(value) && (!m_least || value >= *m_least) &&
                         (!m_most || value <= *m_most) && (!m_above || value > *m_above) &&
                         (!m_below || value < *m_below));
}

AskedTags::AskedTags(const Arguments& arguments)
    : tags(arguments.integers("character_tags")), needsAll(arguments.has("is_chara_tags_and")) {
    // Both ends are needed: with "min" alone, members stays empty.
    if (!arguments.text("min").empty() && !arguments.text("max").empty()) {
        members = Bounds::range(arguments);
    }
}

// With nothing asked for, the answer is true if needsAll is set and false otherwise.
bool carriesTags(const std::vector<int>& own, const std::vector<int>& asked, bool needsAll) {
    const auto has = [&own](int tag) { return contains(own, tag); };
    return needsAll ? std::ranges::all_of(asked, has) : std::ranges::any_of(asked, has);
}

Uses::Uses(const Arguments& arguments)
    : inBattle(limit(arguments, "limit")), inTurn(limit(arguments, "turn_limit")) {}

}  // namespace Quest
