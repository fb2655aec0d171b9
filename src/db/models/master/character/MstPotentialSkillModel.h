/*
 * Gives the group, the highest level and the icon of a potential skill by its id, and the whole
 * list. The numbers are plain ints, so a caller has to check for -1 before using them as a level
 * or an id.
 */
#pragma once

#include <string>
#include <vector>

#include "db/master/MstPotentialSkill.h"

// The skills that characters unlock with potential stones.
class MstPotentialSkillModel : public masterdb2::MstPotentialSkill {
public:
    using MstPotentialSkill::MstPotentialSkill;

    static constexpr const char* POTENTIAL_SKILL_TYPE_NORMAL = "PotentialSkill::Normal";
    static constexpr const char* POTENTIAL_SKILL_TYPE_LASTTAP = "PotentialSkill::LastTap";
    static constexpr const char* POTENTIAL_SKILL_TYPE_SUPER_COOPERATION =
        "PotentialSkill::SuperCooperation";
    static constexpr const char* POTENTIAL_SKILL_TYPE_RUSH_ATTACK = "PotentialSkill::RushAttack";
    static constexpr const char* POTENTIAL_SKILL_TYPE_SUPER_COOPERATION_BOOST =
        "PotentialSkill::SuperCooperationBoost";

    // -1 for an unknown skill.
    static int getPotentialSkillGroupId(int skillId);
    static int getPotentialSkillMaxLevel(int skillId);
    // Skills of the same group share an icon, as the name is made from the group id.
    static std::string getPotentialSkillIconFileName(int skillId);
    // Copies the whole table at each call.
    static std::vector<MstPotentialSkillModel> getAllModels();
};
