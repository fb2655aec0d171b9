/*
 * Declares the quest information that is shown as lists of contents, ids and a text. The getters
 * are static and look up a row by quest id, so no model object is needed to call them.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "db/master/MstQuestInformation.h"

// What the player is told of a quest before it starts.
class MstQuestInformationModel : public masterdb3::MstQuestInformation {
public:
    using MstQuestInformation::MstQuestInformation;

    // The values count up from 0 without gaps, and the name table in the .cpp file relies on this:
    // its entry at index i has the value i + 1. A new type belongs in both lists at the same
    // place.
    enum ITEM_TYPE {
        ITEM_TYPE_NONE,
        ITEM_TYPE_SHIP_ENHANCE,
        ITEM_TYPE_LIMIT_BREAK,
        ITEM_TYPE_PROFICIENCY,
        ITEM_TYPE_TREASURE_TICKET,
        ITEM_TYPE_VINCLA_BOSS_TICKET,
        ITEM_TYPE_VINCLA_GACHA_TICKET,
        ITEM_TYPE_LIMIT_BREAK_EXTENSION,
        ITEM_TYPE_VINCLA_PROOF,
        ITEM_TYPE_STAMINA_RECOVER_MEAT,
        ITEM_TYPE_EFFECT_PENCIL,
        ITEM_TYPE_LUCK_DROP,
        ITEM_TYPE_COOP_BOOK,
        ITEM_TYPE_GREAT_FEAST_STONE_SPRING,
        ITEM_TYPE_GREAT_FEAST_STONE_SUMMER,
        ITEM_TYPE_GREAT_FEAST_STONE_AUTUMN,
        ITEM_TYPE_GREAT_FEAST_STONE_WINTER,
        ITEM_TYPE_COOP_MEDAL,
    };

    // A contentId of -1 means that the entry named no id.
    struct Content {
        ITEM_TYPE type = ITEM_TYPE_NONE;  // of items alone
        int64_t contentId = -1;
        int displayType = 0;
    };
    // questId stays 0 when the quest has no row, which tells that case from a quest with empty
    // lists.
    struct Information {
        int questId = 0;
        int recommendLevel = 0;
        std::vector<Content> bosses;
        std::vector<Content> drops;
        std::vector<Content> books;
        std::vector<Content> materials;
        std::vector<Content> items;
        std::vector<int64_t> enemyCharacterIds;
        std::vector<int64_t> stateIconIds;
        std::string gimmickText;
    };

    static Information getInformationFromQuestId(int64_t questId);
    static std::vector<int64_t> getEnemyCharacterIdsFromQuestId(int64_t questId);
    // -1 for none.
    static int64_t getQuestMainDropCharacterId(int64_t questId);
};
