/*
 * Gives names to the ids of five potential skill groups, for comparing with a skill's group id.
 */
#pragma once

#include "db/master/MstPotentialSkillGroup.h"

// The kinds of potential skills. Some have rules of their own.
class MstPotentialSkillGroupModel : public masterdb9::MstPotentialSkillGroup {
public:
    using MstPotentialSkillGroup::MstPotentialSkillGroup;

    static constexpr int POTENTIAL_SKILL_GROUP_ID_LASTTAP = 100;
    static constexpr int POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION = 25;
    // A group of its own: a comparison with 25 or 100 does not catch its skills.
    static constexpr int POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION_AND_LASTTAP = 27;
    static constexpr int POTENTIAL_SKILL_GROUP_ID_ONE_TRILLION_PENETRATE_ATTRIBUTE = 30;
    static constexpr int POTENTIAL_SKILL_GROUP_ID_ONE_TRILLION_PENETRATE_TYPE = 31;
};
