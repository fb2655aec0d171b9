/*
 * Checks that become puts the saved uses aside under the old number: 5 has two, 6 starts empty,
 * and 5 finds its two again.
 */
#include <gtest/gtest.h>

#include "battle/actors/ActorSkills.h"

using namespace Quest;

TEST(PassiveSkillState, CountsTheUsesOfEachFormsSkillByItself) {
    PassiveSkillState skill;
    skill.become(5);
    skill.memberSkillSaveData = {{.used = 2}};
    skill.become(6);
    EXPECT_TRUE(skill.memberSkillSaveData.empty());
    skill.memberSkillSaveData = {{.used = 1}};
    skill.become(5);
    ASSERT_EQ(skill.memberSkillSaveData.size(), 1u);
    EXPECT_EQ(skill.memberSkillSaveData[0].used, 2);
}
