#include "battle/presentations/SpecialMarks.h"

#include <array>

#include "battle/actors/Actor.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/presentations/HitEffect.h"

namespace Quest {

void showSpecialMarks(BattleRun& run, Actor& user, const Skill& skill) {
    // By the types of special effects.
    constexpr std::array<const char*, 11> kMarks{
        "", "", "lite_attack_up", "lite_damage_plus", "lite_chain_upper_limit", "lite_chain_up",
        "lite_chain_up", "lite_whole_attack", "", "lite_base_attack_up", "lite_base_attack_up"};
    constexpr int kTicksBetween = 10;
    int delay = 0;
    for (const SkillEffect& effect : skill.effects) {
        const auto type = static_cast<size_t>(effect.type);
        if (type < kMarks.size() && *kMarks[type]) {
            run.elements->add<HitEffect>(engine::Ref<Actor>(&user),
                                         HitEffect::Look{kMarks[type], &user, {}, delay}, Report());
            delay += kTicksBetween;
        }
    }
}

}  // namespace Quest
