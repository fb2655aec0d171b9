#pragma once

#include "battle/actors/ActorSkills.h"

namespace Quest {

// How far a skill is charged. Some can be used at earlier stages, too, and then do less.
class SkillCharge {
public:
    // As if the skill had been set back so many turns.
    explicit SkillCharge(const Skill& skill, int setBack = 0);

    // The turns at which the stages end; the last one is the whole charge.
    const std::vector<int>& stages() const { return m_stages; }
    int turns() const { return m_turns; }
    // How many stages are complete.
    int stage() const;
    bool isFull() const { return stage() == static_cast<int>(m_stages.size()); }
    bool isReady() const { return m_exists && stage() > 0; }
    int turnsToNextStage() const;

private:
    bool m_exists;
    std::vector<int> m_stages;
    int m_turns;
};

// The skill is ready so many turns sooner. What it no longer needs is kept; other skills ask for
// it.
void chargeSkill(Skill& skill, int turns);

}  // namespace Quest
