/*
 * Builds a StateQuery from the named arguments of a condition. A bound whose key is absent stays
 * empty, so it can be told from a bound of 0.
 */
#include "battle/data/StateQuery.h"

#include "battle/data/Arguments.h"

namespace Quest {
namespace {

StateQuery::Range rangeOf(const Arguments& arguments, const char* least, const char* most) {
    const auto bound = [&arguments](const char* key) {
        return arguments.has(key) ? std::optional(arguments.number(key)) : std::nullopt;
    };
    return {bound(least), bound(most)};
}

// A flag for "and" that one for "or" overrules.
bool needsAll(const Arguments& arguments, const char* andKey, const char* orKey) {
    // The "or" key decides by being there: with "or" at 0 all are needed, even if "and" is 0, too.
    return arguments.has(orKey) ? arguments.integer(orKey) == 0 : arguments.integer(andKey) != 0;
}

}  // namespace

StateQuery::StateQuery(const Arguments& arguments)
    : turns(rangeOf(arguments, "min", "max")),
      coefficient(rangeOf(arguments, "min_coefficient", "max_coefficient")),
      value(rangeOf(arguments, "min_value", "max_value")),
      needsAllStates(needsAll(arguments, "is_badstates_and", "is_badstates_or")),
      needsAllNumbers(needsAll(arguments, "is_parameter_and", "is_parameter_or")),
      isLongest(arguments.integer("maxturn") != 0),
      hasList(arguments.has("badstates")) {
    // Nothing is checked here, so a number beyond the table stays in the list; infoOf is what
    // reads it as no state.
    for (const int number : arguments.integers("badstates")) {
        states.push_back(static_cast<StateKind>(number));
    }
}

}  // namespace Quest
