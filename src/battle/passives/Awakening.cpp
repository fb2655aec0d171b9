#include "battle/passives/Awakening.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Outcome.h"

namespace Quest {

void awaken(Battle& battle, Actor& captain, int score, Outcome& outcome) {
    constexpr int AWAKES = 27;
    PassiveSkillState& skill = captain.leaderSkill;
    if (!captain.parameter.isLeader || skill.awakenCount > 0) {
        return;
    }
    const auto condition = std::ranges::find_if(skill.conditions, [&](const auto& each) {
        return each.type == AWAKES && each.args.has("turn") &&
               Bounds::comparisons(each.args, "value_").holds(score);
    });
    if (condition != skill.conditions.end()) {
        skill.awakenCount = static_cast<int>(condition->args.integer("turn"));
        outcome.entries.push_back(Acted{&captain, SkillKind::Captain});
        refreshBonuses(battle, outcome);
    }
}

}  // namespace Quest
