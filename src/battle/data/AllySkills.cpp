#include "battle/data/AllySkills.h"

#include "db/models/user/OptionSkills.h"

namespace Quest {

void AllySkills::read(yajl_val object) {
    readFields(*this, object);
    const FieldReader field(object);
    bool isAction = false;
    field(isAction, "ability/is_action_skill");
    field(isAction ? actionAbilityId : abilityId, "ability_id");
    field(isAction ? actionAbility : ability, "ability");
    const std::vector<TeamSkill> teamSkills = parseOptionSkill(object);
    // Another form begins with those of the first one.
    if (!teamSkills.empty()) {
        optionSkillIds.clear();
        optionSkillPlusValues.clear();
    }
    for (const TeamSkill& skill : teamSkills) {
        if (skill.id != 0) {
            optionSkillIds.push_back(skill.id);
            optionSkillPlusValues.push_back(skill.plus);
        }
    }
}

void AllySkills::readAsPartnersCaptain(yajl_val object) {
    const FieldReader field(object);
    field(abilityId, "ability_id");
    field(ability, "ability");
    field(leaderSkillId, "leader_skill_id");
    field(leaderSkill, "leader_skill");
    leaderSkillActive = true;
    field(coopAction, "coop_action");
    field(coopActionId, "coop_action/id");
    field(coopAbilityId, "coop_ability_id");
    field(coopLeaderSkillId, "coop_leader_skill_id");
}

}  // namespace Quest
