#pragma once

#include <cstdint>

namespace Quest {

struct Battle;
struct SkillEffect;

// What a skill adds to the party's base attack by its health, as it is now.
int64_t baseAttackByHealth(const Battle& battle, const SkillEffect& effect);

}  // namespace Quest
