#pragma once

#include <yajl/yajl_tree.h>

#include <string_view>
#include <vector>

#include "db/master/MstQuestCondition.h"

// The special rules of quests.
class MstQuestConditionModel : public masterdb3::MstQuestCondition {
public:
    using MstQuestCondition::MstQuestCondition;

    enum CONDITION_TYPE {
        CONDITION_TYPE_UNKNOWN = -1,
        CONDITION_TYPE_CLEAR_LIMIT = 0,
        CONDITION_TYPE_CONTINUE_LIMIT = 1,
        CONDITION_TYPE_DISABLE_COOPERATION = 2,
        CONDITION_TYPE_SLOT_LIMIT = 3,
        CONDITION_TYPE_DISABLE_LEADER_SKILL = 4,
        CONDITION_TYPE_DISABLE_SHIP = 5,
        CONDITION_TYPE_TRADEMARK_LIMIT = 6,
        CONDITION_TYPE_CHARACTER_TYPE_LIMIT = 7,
        CONDITION_TYPE_DISABLE_SUPPORTER_SAME_CHARACTER = 8,
        CONDITION_TYPE_MAX_COST_LIMIT = 9,
        CONDITION_TYPE_TOTAL_COST_LIMIT = 10,
        CONDITION_TYPE_DISABLE_SKILL = 11,
        CONDITION_TYPE_MAP_EFFECT = 12,
        CONDITION_TYPE_MUST_REVIEW = 13,
        CONDITION_TYPE_REQUIRED_KEY = 14,
        CONDITION_TYPE_CHARACTER_BOOST = 15,
        CONDITION_TYPE_TURN_LIMIT = 16,
        CONDITION_TYPE_MULTIPLE_LIMIT = 17,
        CONDITION_TYPE_SUPPORT_CHARACTER = 18,
        CONDITION_TYPE_SUPPORT_CHARACTER_GROUP = 19,
        CONDITION_TYPE_START_POPUP = 20,
        CONDITION_TYPE_DISABLE_CHARACTER = 21,
        // Without it, a quest costs no stamina until it is cleared.
        CONDITION_TYPE_REDUCE_STAMINA_FIRST_CLEAR = 23,
    };

    // By the name that the server has for it ("QuestCondition::SlotLimit").
    static CONDITION_TYPE getConditinTypeWithString(std::string_view text);

    static bool isConditionQuest(int questId);
    static bool hasCondition(int questId, CONDITION_TYPE type);
    // Each with its type and its parameters (effectsJson).
    static std::vector<MstQuestConditionModel> getConditionData(int questId);
    // -1 when the quest needs none.
    static int getNumberOfAdventureKey(int questId);
    static bool isStartPopupConditionQuest(int questId);
    static bool isExistReduceStaminaFirstClearModel(int questId);

    // The type of an imported row.
    void importOthers(yajl_val json);
};
