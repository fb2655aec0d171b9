/*
 * Answers questions about the conditions attached to a quest. On import, importOthers turns the
 * type's text into a number, and the later checks compare only that number. They share one table
 * keyed by quest, reached through conditionsOf, so a quest without conditions is simply an empty
 * range.
 */
#include "db/models/master/quest/MstQuestConditionModel.h"

#include "db/models/MasterTable.h"
#include "db/models/TextCode.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstQuestConditionModel;

// In the order of their numbers.
static constexpr const char* kTypes[] = {
    "QuestCondition::ClearLimit",
    "QuestCondition::ContinueLimit",
    "QuestCondition::DisableCooperation",
    "QuestCondition::SlotLimit",
    "QuestCondition::DisableLeaderSkill",
    "QuestCondition::DisableShip",
    "QuestCondition::TrademarkLimit",
    "QuestCondition::CharacterTypeLimit",
    "QuestCondition::DisableSupporterSameCharacter",
    "QuestCondition::MaxCostLimit",
    "QuestCondition::TotalCostLimit",
    "QuestCondition::DisableSkill",
    "QuestCondition::MapEffect",
    "QuestCondition::MustReview",
    "QuestCondition::RequiredKey",
    "QuestCondition::CharacterBoost",
    "QuestCondition::TurnLimit",
    "QuestCondition::MultipleLimit",
    "QuestCondition::SupportCharacter",
    "QuestCondition::SupportCharacterGroup",
    "QuestCondition::StartPopup",
    "QuestCondition::DisableCharacter",
};

static KeyedRows<Model> conditionsOf(int questId) {
    static MasterTable<Model, &Model::questId> table;
    return table.of(questId);
}

bool Model::hasCondition(int questId, CONDITION_TYPE type) {
    return std::ranges::any_of(conditionsOf(questId),
                               [&](const Model& row) { return row.conditionType == type; });
}

// The position in kTypes gives the number, counted from CONDITION_TYPE_CLEAR_LIMIT:
// "QuestCondition::SlotLimit" at index 3 gets that plus 3. The first-clear type isn't in the list
// and is therefore matched by itself. Inserting a name in the middle would shift all the types
// after it.
Model::CONDITION_TYPE Model::getConditinTypeWithString(std::string_view text) {
    return text == "QuestCondition::ReduceStaminaFirstClear"
               ? CONDITION_TYPE_REDUCE_STAMINA_FIRST_CLEAR
               : codeOf(text, kTypes, CONDITION_TYPE_CLEAR_LIMIT, CONDITION_TYPE_UNKNOWN);
}

// Any row counts, even one whose type was not recognised.
bool Model::isConditionQuest(int questId) {
    return !conditionsOf(questId).empty();
}

std::vector<Model> Model::getConditionData(int questId) {
    const auto conditions = conditionsOf(questId);
    return {conditions.begin(), conditions.end()};
}

int Model::getNumberOfAdventureKey(int questId) {
    for (const Model& condition : conditionsOf(questId)) {
        if (condition.conditionType == CONDITION_TYPE_REQUIRED_KEY) {
            const JsonTree tree(condition.effectsJson);
            const int64_t keys = ServerObject(tree).integer("value", -1);
            // -1 stands for a missing value, so such a condition is passed over and the search
            // goes on to the quest's next one.
            if (keys != -1) {
                return static_cast<int>(keys);
            }
        }
    }
    return -1;
}

bool Model::isStartPopupConditionQuest(int questId) {
    return hasCondition(questId, CONDITION_TYPE_START_POPUP);
}

bool Model::isExistReduceStaminaFirstClearModel(int questId) {
    return hasCondition(questId, CONDITION_TYPE_REDUCE_STAMINA_FIRST_CLEAR);
}

// A type that isn't known becomes CONDITION_TYPE_UNKNOWN instead of stopping the import.
void Model::importOthers(yajl_val json) {
    conditionType = getConditinTypeWithString(ServerObject(json).text("type"));
}
