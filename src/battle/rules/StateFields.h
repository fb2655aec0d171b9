#pragma once

namespace Quest {

struct AbnormalState;
struct SkillEffect;

// Takes over all that a skill's effect says about its state. What it doesn't mention stays: a state
// that piles up keeps it.
void readState(const SkillEffect& effect, AbnormalState& state);

}  // namespace Quest
