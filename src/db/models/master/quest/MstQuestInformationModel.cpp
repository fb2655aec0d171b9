/*
 * Reads the information row of a quest and turns its JSON columns into lists. readContents handles
 * the columns that share the Content form, while plain id lists go through readIds. The two
 * narrower getters read a single column and spare the caller the full Information.
 */
#include "db/models/master/quest/MstQuestInformationModel.h"

#include "db/models/MissingText.h"
#include "db/models/Rows.h"
#include "db/models/TextCode.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstQuestInformationModel;
using rizud::alt_json::readIds;

// Must keep the order of ITEM_TYPE, because codeOf gets the table with ITEM_TYPE_SHIP_ENHANCE as
// its first code: "Item::LimitBreak" at index 1 stands for 1 + 1 = 2, ITEM_TYPE_LIMIT_BREAK. A
// name added in the middle of one list alone would shift the types after it.
static constexpr const char* kItemTypes[] = {
    "Item::ShipEnhance",
    "Item::LimitBreak",
    "Item::Proficiency",
    "Item::TreasureTicket",
    "Item::VinclaBossTicket",
    "Item::VinclaEventGachaTicket",
    "Item::LimitBreakExtension",
    "Item::VinclaProof",
    "Item::StaminaRecoverMeat",
    "Item::EffectPencil",
    "Item::LuckDrop",
    "Item::CoopBook",
    "Item::GreatFeastStone::Spring",
    "Item::GreatFeastStone::Summer",
    "Item::GreatFeastStone::Autumn",
    "Item::GreatFeastStone::Winter",
    "Item::CoopMedal",
};

static std::vector<Model::Content> readContents(const std::string& json) {
    const JsonTree tree(json);
    std::vector<Model::Content> contents;
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject content(item);
        // ITEM_TYPE_NONE is passed as the fallback for types that are not in the table, such as
        // those of contents that are no items. A missing content_id becomes -1, as in a default
        // Content.
        contents.push_back({codeOf(content.text("content_type"), kItemTypes,
                                   Model::ITEM_TYPE_SHIP_ENHANCE, Model::ITEM_TYPE_NONE),
                            content.integer("content_id", -1),
                            static_cast<int>(content.integer("display_type"))});
    }
    return contents;
}

Model::Information Model::getInformationFromQuestId(int64_t questId) {
    const auto row = findRows<Model>(QuestId == questId).first();
    if (!row) {
        return {};
    }
    // Designated initializers must follow the order in which Information declares its fields.
    return {.questId = row->questId,
            .recommendLevel = row->recommendLevel,
            .bosses = readContents(row->questInformationBosses),
            .drops = readContents(row->questInformationDrops),
            .books = readContents(row->questInformationBooks),
            .materials = readContents(row->questInformationMaterials),
            .items = readContents(row->questInformationItems),
            .enemyCharacterIds = readIds(row->questInformationEnemyCharacterIds),
            .stateIconIds = readIds(row->questInformationStateIconIds),
            .gimmickText = textOrNothing(row->questInformationGimmickText)};
}

std::vector<int64_t> Model::getEnemyCharacterIdsFromQuestId(int64_t questId) {
    return readIds(
        findRows<Model>(QuestId == questId).first(&Model::questInformationEnemyCharacterIds, ""));
}

int64_t Model::getQuestMainDropCharacterId(int64_t questId) {
    const std::vector<Content> drops =
        readContents(findRows<Model>(QuestId == questId).first(&Model::questInformationDrops, ""));
    // The first entry of the drop list counts as the main one. The result is -1 without a row,
    // with an empty list, or when that entry itself has no content_id.
    return drops.empty() ? -1 : drops.front().contentId;
}
