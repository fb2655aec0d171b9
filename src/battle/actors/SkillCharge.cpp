/*
 * Reckons how many stages of a skill's charge are complete, and brings its remaining turns down.
 */
#include "battle/actors/SkillCharge.h"

#include <algorithm>

namespace Quest {

SkillCharge::SkillCharge(const Skill& skill, int setBack)
    : m_exists(skill.skillEnabled),
      m_turns(skill.interval - std::max(0, skill.remainingTurns) - setBack) {
    // With an interval of 10, 4 turns remaining and only a sub1Interval of 5, the ends are 5 and
    // 10, m_turns is 6 and stage() is 1.
    for (const int end : {skill.sub1Interval, skill.sub2Interval}) {
        if (end > 0 && end < skill.interval) {
            m_stages.push_back(end);
        }
    }
    m_stages.push_back(std::max(0, skill.interval));
}

int SkillCharge::stage() const {
    return static_cast<int>(
        std::ranges::count_if(m_stages, [this](int end) { return m_turns >= end; }));
}

void chargeSkill(Skill& skill, int turns) {
    constexpr int kMostKept = 99;
    const int left = std::max(0, skill.remainingTurns);
    // Charging by 5 with 3 left keeps 2 more and leaves 0.
    skill.shortenedTurns = std::min(kMostKept, skill.shortenedTurns + std::max(0, turns - left));
    skill.remainingTurns = std::max(0, left - turns);
}

int SkillCharge::turnsToNextStage() const {
    // The number of complete stages is the index of the next one only while the ends ascend.
    return isFull() ? 0 : m_stages[static_cast<size_t>(stage())] - m_turns;
}

}  // namespace Quest
