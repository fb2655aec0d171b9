/*
 * Tests whether a fighter has the traits that an effect or condition lists. Each small function
 * answers for one list, and matches() puts the lists that aren't empty to them and joins the
 * answers with "and" or with "or".
 */
#include "arenafight/rules/Matches.h"

#include <algorithm>
#include <utility>

#include "battle/data/Contains.h"

namespace arenafight {

using Quest::contains;

bool hasAttribute(const Fighter& fighter, const std::vector<int>& attributes) {
    return contains(attributes, fighter.description->attribute);
}

// Either of his two types is enough.
bool hasType(const Fighter& fighter, const std::vector<int>& types) {
    return contains(types, fighter.description->type) ||
           contains(types, fighter.description->subType);
}

bool hasStyle(const Fighter& fighter, const std::vector<int>& styles) {
    return contains(styles, fighter.description->style);
}

bool hasTag(const Fighter& fighter, const std::vector<int>& tags) {
    return std::ranges::any_of(
        tags, [&fighter](int tag) { return contains(fighter.description->tags, tag); });
}

// Groups are compared through the facts of the fight and not by number, so two different numbers
// may count as the same group.
bool isOfGroup(const FightState& fight, const Fighter& fighter, const std::vector<int>& groups) {
    return std::ranges::any_of(
        groups, [&](int group) { return fight.facts->isSame(fighter.groupId, group); });
}

// If he fits the attributes but not the types, and the other lists are empty, the answer is true
// with oneIsEnough and false without it. With no list filled it is the other way round: false with
// oneIsEnough, true without.
bool matches(const FightState& fight, const Fighter& fighter, const Traits& traits) {
    bool isAsked = false;
    bool fitsAll = true;
    bool fitsOne = false;
    // An empty list asks for nothing and leaves the three flags as they are.
    const auto ask = [&](const std::vector<int>& list, auto&& test) {
        if (!list.empty()) {
            const bool fits = test(fighter, list);
            isAsked = true;
            fitsAll &= fits;
            fitsOne |= fits;
        }
    };
    ask(traits.attributes, hasAttribute);
    ask(traits.types, hasType);
    ask(traits.groups, [&fight](const Fighter& each, const std::vector<int>& list) {
        return isOfGroup(fight, each, list);
    });
    ask(traits.styles, hasStyle);
    ask(traits.tags, hasTag);
    return traits.oneIsEnough ? isAsked && fitsOne : fitsAll;
}

}  // namespace arenafight
