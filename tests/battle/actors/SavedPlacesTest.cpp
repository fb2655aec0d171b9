/*
 * Pins how many fields each saved record visits, so that adding or removing one fails here before
 * it shifts the places after it. Two fields that trade places, or one that changes its type, leave
 * the count as it was and pass unnoticed.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"

using namespace Quest;

namespace {

// Adds one for each call of the visitor, however many arguments come with it. No value is looked
// at, so a record made by default will do.
template <class Record>
int places(Record record = {}) {
    int count = 0;
    Record::fields(record, [&count](auto&&...) { ++count; });
    return count;
}

}  // namespace

// Battles that players have interrupted hold these records as arrays without names.
TEST(SavedPlaces, AreAsManyAsInOlderSaves) {
    EXPECT_EQ(places<QuestData>(), 56);
    EXPECT_EQ(places<CharacterRecord>(), 46);
    EXPECT_EQ(places<CharacterParameters>(), 21);
    EXPECT_EQ(places<AllySkills>(), 52);
    EXPECT_EQ(places<SkillData>(), 15);
    EXPECT_EQ(places<EnemyAct>(), 23);
    EXPECT_EQ(places<Helper>(), 15);
    EXPECT_EQ(places<CoopBattle>(), 13);
    EXPECT_EQ(places<Progress>(), 15);
    EXPECT_EQ(places<TeamStatus>(), 56);
    EXPECT_EQ(places<TeamEffects>(), 29);
    EXPECT_EQ(places<FortressStatus>(), 6);
    EXPECT_EQ(places<ExceedEffects>(), 4);
    EXPECT_EQ(places<Territory>(), 7);
    EXPECT_EQ(places<AbnormalState>(), 56);
    // Younger wraps a state that has to exist first, so it is handed over instead of being made by
    // default.
    AbnormalState state;
    EXPECT_EQ(places(AbnormalState::Younger<AbnormalState>{state}), 47);
    EXPECT_EQ(places<CharacterParameter>(), 49);
    EXPECT_EQ(places<CharacterUniqueParameter>(), 19);
    EXPECT_EQ(places<CharacterStatus>(), 56);
    EXPECT_EQ(places<CharacterAbnormalState>(), 56);
    EXPECT_EQ(places<CharacterForm>(), 25);
    EXPECT_EQ(places<CharacterPlace>(), 9);
    EXPECT_EQ(places<Skill>(), 42);
    EXPECT_EQ(places<PassiveSkillState>(), 53);
    EXPECT_EQ(places<PassiveSkillTriggers>(), 8);
    EXPECT_EQ(places<VersusSkill>(), 14);
    EXPECT_EQ(places<LeaderShift>(), 3);
    EXPECT_EQ(places<EnemyAI>(), 34);
    EXPECT_EQ(places<CharacterDrop>(), 5);
}
