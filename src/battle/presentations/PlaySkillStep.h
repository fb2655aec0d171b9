#pragma once

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/rules/Outcome.h"

namespace Quest {

class BattleRun;

// A character uses a skill: plays it, lets it take effect and tells so.
class PlaySkillStep : public Step {
public:
    PlaySkillStep(BattleRun& run, engine::Ref<Actor> user, SkillKind kind)
        : m_run(run), m_user(std::move(user)), m_kind(kind) {}

    void start() override;
    bool tick() override;

private:
    void takeEffect();

    BattleRun& m_run;
    engine::Ref<Actor> m_user;
    SkillKind m_kind;
    int m_ticks = 0;
};

// The characters stand still meanwhile.
void playSkill(BattleRun& run, Actor& user, SkillKind kind);

}  // namespace Quest
