#pragma once

namespace Quest {

class Actor;
struct Battle;
struct EffectRun;
struct SkillEffect;

// Whether there is anybody or anything that the effect would change now.
bool findsTarget(Battle& battle, Actor& user, const SkillEffect& effect);

// Whether it may act on this one.
bool mayTouch(Battle& battle, Actor& user, const SkillEffect& effect, Actor& target);

// Whether an effect that fells outright fells this enemy, by his health or by chance.
bool diesAtOnce(EffectRun& run, const Actor& enemy);

}  // namespace Quest
