#pragma once

#include <vector>

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"

namespace Quest {

class BattleRun;

// Effects that come along without a cut-in: they are seen one after the other, and then all count.
class PlayEffectsStep : public Step {
public:
    // They may begin some ticks later.
    PlayEffectsStep(BattleRun& run, Actor& user, std::vector<SkillEffect> effects, int delay = 0)
        : m_run(run), m_user(&user), m_effects(std::move(effects)), m_ticksLeft(delay) {}

    bool tick() override;

private:
    BattleRun& m_run;
    engine::Ref<Actor> m_user;
    std::vector<SkillEffect> m_effects;
    size_t m_next = 0;
    int m_ticksLeft;
};

}  // namespace Quest
