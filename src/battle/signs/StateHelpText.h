#pragma once

#include <string>

namespace Quest {

class Actor;
struct AbnormalState;
struct TeamStatus;

// What a state does, with its numbers as they are now. Those that single enemies keep are told
// about the bearer.
std::string helpTextOf(const AbnormalState& state, const TeamStatus& status, const Actor* bearer);

}  // namespace Quest
