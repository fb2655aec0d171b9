#include "battle/skills/SkillEngine.h"

#include "framework/core/Log.h"

namespace Quest {

void SkillEngine::use(Actor&, const SkillUse&, Outcome&) {
    notBuilt("skills in battle");
}

void SkillEngine::resume(Actor&, const std::vector<SkillEffect>&, const std::vector<int>&,
                         Outcome&) {
    notBuilt("skills in battle");
}

bool SkillEngine::apply(Actor&, const SkillEffect&, Outcome&) {
    notBuilt("skills in battle");
    return false;
}

bool SkillEngine::holds(std::span<const SkillCondition>, size_t, const Actor*) const {
    return false;
}

bool SkillEngine::hasTarget(const Actor&, const SkillEffect&) const {
    return false;
}

bool SkillEngine::canUse(const Actor&) const {
    return false;
}

}  // namespace Quest
