#pragma once

#include <span>

#include "battle/data/Meanwhile.h"
#include "battle/rules/Outcome.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

struct Battle;
struct EffectRun;

// Whether there is anybody or anything that the effect would change now.
bool findsTarget(const Battle& battle, const Actor& user, const SkillEffect& effect);
// Whether at least one of the effects whose conditions hold would change something.
bool wouldAct(const Battle& battle, const Actor& user, std::span<const SkillCondition> conditions,
              std::span<const SkillEffect> effects);
// Whether it may act on this one.
bool mayTouch(const Battle& battle, const Actor& user, const SkillEffect& effect,
              const Actor& target);
// Who can't be chosen for it, since he is bound or has fainted.
bool isOutOfReach(const SkillEffect& effect, const Actor& ally);

// As long as this lives its user aims as an effect for one needs it when no skill has aimed: an
// ally at the marked enemy, or at the one that he has just struck.
class AimWithoutSkill {
public:
    AimWithoutSkill(Battle& battle, Actor& user, const SkillEffect& effect,
                    Actor* struck = nullptr);

private:
    engine::Ref<Actor> m_user;
    // Gives him back whom he aimed at before: an attack of his may be under way.
    Meanwhile<WeakPointer<Actor>> m_target;
    Meanwhile<bool> m_isWithoutSkill;
};

// How an effect is seen that is about to come without a skill.
Came cameOf(Battle& battle, Actor& user, const SkillEffect& effect, Came::Look look = {});

// Whether an effect that fells outright fells this enemy, by his health or by chance.
bool diesAtOnce(EffectRun& run, const Actor& enemy);

}  // namespace Quest
