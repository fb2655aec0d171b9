#include "battle/data/AllySkills.h"

#include "framework/json/ServerObject.h"

namespace Quest {
namespace {

constexpr int kTeamSkills = 5;

}  // namespace

void AllySkills::read(yajl_val object) {
    readFields(*this, object);
    const FieldReader field(object);
    const ServerObject json(object);
    if (json.has("ability")) {
        // One of several characters in one has a skill of his own, in place of the whole's.
        abilityId = actionAbilityId = 0;
        ability = actionAbility = {};
    }
    bool isAction = false;
    field(isAction, "ability/is_action_skill");
    field(isAction ? actionAbilityId : abilityId, "ability_id");
    field(isAction ? actionAbility : ability, "ability");
    // None counts behind an empty slot.
    for (int slot = 1; slot <= kTeamSkills; ++slot) {
        const std::string name = "option_skill_" + std::to_string(slot);
        const auto id = static_cast<int>(json.integer((name + "_id").c_str()));
        if (id == 0) {
            break;
        }
        // Another form begins with those of the first one.
        if (slot == 1) {
            optionSkillIds.clear();
            optionSkillPlusValues.clear();
        }
        optionSkillIds.push_back(id);
        optionSkillPlusValues.push_back(static_cast<int>(json.integer((name + "_plus").c_str())));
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
