#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// One question about a character: whether any of a list is his. A captain's own traits count only
// for triggers that ask for captains.
bool hasAttribute(const Fighter& fighter, const std::vector<int>& attributes);
bool hasType(const Fighter& fighter, const std::vector<int>& types);
bool hasStyle(const Fighter& fighter, const std::vector<int>& styles);
bool hasTag(const Fighter& fighter, const std::vector<int>& tags);
bool isOfGroup(const FightState& fight, const Fighter& fighter, const std::vector<int>& groups);

// Whether he fits all lists that ask for something, or one of them if that is enough.
bool matches(const FightState& fight, const Fighter& fighter, const Traits& traits);

}  // namespace arenafight
