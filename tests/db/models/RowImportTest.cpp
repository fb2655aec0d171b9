/*
 * These tests hand JSON objects to importRow and read the stored rows back from the master
 * database, which pins how fields become columns: defaults, values of the wrong type, renamed
 * fields and columns worked out from several fields. A shared helper does both steps and returns
 * the last row of the table. Rows stay for the rest of a test, so later imports into the same
 * table see earlier ones.
 */
#include "db/models/RowImport.h"

#include <gtest/gtest.h>

#include "db/master/MstArea.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstGasha.h"
#include "db/master/MstQuest.h"
#include "db/master/MstShipLevel.h"
#include "db/master/MstZurovezEraro.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstTrialCharacterModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/MasterTest.h"

namespace {

// Imports the object and returns the last row that the table then yields, or a default Model if it
// has none. A refused import is reported but doesn't stop the test, so the checks that follow
// still run.
template <class Model>
Model imported(const char* json) {
    EXPECT_TRUE(importRow<Model>(JsonTree(json))) << json;
    const auto rows = litesql::select<Model>().all();
    return rows.empty() ? Model() : rows.back();
}

class RowImportTest : public MasterTest {};

TEST_F(RowImportTest, fillsColumnsByTheirNames) {
    using masterdb9::MstArea;
    // An object without fields still makes an area row, with -1 as its id and an unset start time.
    const auto empty = imported<MstArea>("{}");
    EXPECT_EQ(empty.areaId, -1);
    EXPECT_EQ(empty.x, 0);
    EXPECT_EQ(empty.enable, 0);
    EXPECT_EQ(empty.name, "");
    EXPECT_EQ(empty.startAt->timeStamp(), UtilityForDateTime::getUnsetTime());

    // The id is 2^32 + 1, which would shrink to 1 in 32 bits. The sort number 1.5 isn't whole and
    // is not taken, so the column stays at -1, while true becomes 1.
    auto area = imported<MstArea>(
        R"({"id":4294967297,"map_type_id":3,"sort_no":1.5,"enabled":true,"name":"Bay",
            "area_type":"Area::Story","start_at":"2024/01/31 12:00:00"})");
    EXPECT_EQ(area.areaId, 4294967297);
    EXPECT_EQ(area.mapTypeId, 3);
    EXPECT_EQ(area.sortNo, -1);
    EXPECT_EQ(area.enable, 1);
    EXPECT_EQ(area.areaType, "");
    EXPECT_EQ(area.startAt->timeStamp(),
              UtilityForDateTime::timeStrToSecond("2024/01/31 12:00:00"));
    area = imported<MstArea>(R"({"id":4294967297,"name":"Reef"})");
    EXPECT_EQ(area.name, "Reef");
    // The two rows are the one from the empty object, with id -1, and this one: importing the same
    // id again replaced the row.
    EXPECT_EQ(litesql::select<MstArea>().count(), 2) << "the row is there twice";

    EXPECT_EQ(
        imported<masterdb9::MstShipLevel>(R"({"required_ship_parts_2":7})").requiredShipParts2, 7);
    // No data at all is refused, and so is an empty object for this table, although an empty
    // object was enough for an area.
    EXPECT_FALSE(importRow<masterdb10::MstZurovezEraro>(nullptr));
    EXPECT_FALSE(importRow<masterdb10::MstZurovezEraro>(JsonTree("{}")));
}

TEST_F(RowImportTest, readsColumnsOfOtherForms) {
    EXPECT_EQ(imported<masterdb2::MstEvolution>(R"({"type":"EvolutionRecipe::Super"})").recipeType,
              1);
    // The name counts only with its prefix: "EvolutionRecipe::Super" gives 1, a bare "Super" gives
    // 0.
    EXPECT_EQ(imported<masterdb2::MstEvolution>(R"({"type":"Super"})").recipeType, 0);
    // One array fills two columns, start first. With a single entry the end stays empty.
    const auto gasha = imported<masterdb6::MstGasha>(R"({"gacha_period":["today"]})");
    EXPECT_EQ(gasha.displayStartAt, "today");
    EXPECT_EQ(gasha.displayEndAt, "");
    const auto quest = imported<masterdb3::MstQuest>(
        R"({"id":5,"available_proficiency":3.7,"cost_limit":9,"novice":true})");
    EXPECT_EQ(quest.questId, 5);
    // This column accepts a fraction and cuts it, 3.7 to 3, unlike the area's sort number above.
    EXPECT_EQ(quest.availableProficiency, 3);
    EXPECT_EQ(quest.costLimit, -1);
    EXPECT_TRUE(quest.isBeginnersQuest);
    EXPECT_EQ(
        imported<MstQuestConditionModel>(R"({"type":"QuestCondition::SlotLimit"})").conditionType,
        3);
}

TEST_F(RowImportTest, joinsCharactersAndSkills) {
    const auto unit = imported<MstCharacterModel>(
        R"({"id":7,"trademark_id":7,"character_type_id":1,"child_characters":{
            "default_character_id":8,"characters":[
            {"character_id":8,"trademark_id":1,"character_type_id":2},{"character_id":9}]}})");
    EXPECT_EQ(unit.serverId, 7);
    EXPECT_EQ(unit.motionType, 1);
    EXPECT_EQ(unit.defaultChildId, 8);
    EXPECT_EQ(unit.childCharacterIds, "[8,9]");
    // Both masks take in the child characters too. For comparison, a character with the same
    // trademark 7 but no children gets just 0x20 below.
    EXPECT_EQ(unit.attributesForFilter, 0x2000018000);
    EXPECT_EQ(unit.typesForFilter, 0x800000020001);
    EXPECT_EQ(imported<MstCharacterModel>(R"({"id":8,"trademark_id":7})").attributesForFilter,
              0x20);

    const auto trial = imported<MstTrialCharacterModel>(
        R"({"option_skill_1_id":0,"option_skill_2_id":9,"option_skill_2_plus":1,"plus_attack":3})");
    EXPECT_EQ(trial.attackDamagePlus, 3);
    // The first skill id is 0, so the second skill moves up: slot 1 gets id 9, and slot 2 is left
    // with a plus of 0.
    EXPECT_EQ(trial.optionSkill1Id, 9);
    EXPECT_EQ(trial.optionSkill1Plus, 5);
    EXPECT_EQ(trial.optionSkill2Plus, 0);
}

}  // namespace
