/*
 * Finds items in the limit break item table and hands them out as copies. One static table, made
 * at the first call of table(), serves the whole code here. The lists scan it by item type through
 * itemsOf, while lookups of a single item go by its id. A lookup that finds nothing yields an
 * empty list, an empty record, false, 0 or an empty text, so callers get no null pointer.
 */
#include "db/models/master/character/MstLimitBreakItemModel.h"

#include <map>

#include "db/models/MasterTable.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstLimitBreakItemModel;

static auto& table() {
    static MasterTable<Model, &Model::uniqueId> table;
    return table;
}

// Keeps the order of the table. The test for an empty otherType stops an item without a type from
// matching when just one type is asked for.
static std::vector<Model> itemsOf(std::string_view type, std::string_view otherType = {}) {
    std::vector<Model> items;
    for (const Model& item : table().all()) {
        if (item.itemType == type || (!otherType.empty() && item.itemType == otherType)) {
            items.push_back(item);
        }
    }
    return items;
}

Model Model::getItemModel(const std::string& itemType, int64_t itemId) {
    // The id alone does not settle it: an item of another type under the same id counts as
    // unknown.
    for (const Model& item : table().of(itemId)) {
        if (item.itemType == itemType) {
            return item;
        }
    }
    return {};
}

std::vector<Model> Model::getAllProficiencyItemModels() {
    return itemsOf(ITEM_TYPE_PROFICIENCY);
}

std::vector<Model> Model::getAllExtensionItemModels() {
    return itemsOf(ITEM_TYPE_LIMITBREAK_EXTENSION);
}

std::vector<Model> Model::getAllLimitBreakItemModels() {
    return itemsOf(ITEM_TYPE_LIMITBREAK);
}

std::vector<Model> Model::getAllStaminaRecoverItemModels() {
    return itemsOf(ITEM_TYPE_STAMINA_RECOVER_MEAT);
}

std::vector<Model> Model::getAllCoopItemsModels() {
    return itemsOf(ITEM_TYPE_COOP_BOOK, ITEM_TYPE_LUCK_DROP);
}

bool Model::isExtensionItem(int64_t itemId) {
    // Looks at the first row of the id and no further, unlike getItemModel.
    const Model* const item = table().first(itemId);
    return item && item->itemType == ITEM_TYPE_LIMITBREAK_EXTENSION;
}

int64_t Model::getLevelTurboItemId() {
    const std::vector<Model> items = itemsOf(ITEM_TYPE_LEVEL_TURBO);
    // When several items have this type, the first in the table wins.
    return items.empty() ? 0 : items.front().uniqueId.value();
}

std::string Model::tobbleErrandBonusTypeToLimitBreakItemType(const std::string& bonusType) {
    static const std::map<std::string, const char*> types{
        {"item_great_feast_stone_spring", ITEM_GREAT_FEAST_STONE_SPRING},
        {"item_great_feast_stone_summer", ITEM_GREAT_FEAST_STONE_SUMMER},
        {"item_great_feast_stone_autumn", ITEM_GREAT_FEAST_STONE_AUTUMN},
        {"item_great_feast_stone_winter", ITEM_GREAT_FEAST_STONE_WINTER},
        {"item_luck_drop", ITEM_TYPE_LUCK_DROP},
        {"item_coop_book", ITEM_TYPE_COOP_BOOK},
    };
    // The text must match a key exactly: "item_coop_book" gives "Item::CoopBook".
    const auto found = types.find(bonusType);
    return found == types.end() ? "" : found->second;
}

int Model::getProficiencyValuePerOne() const {
    const JsonTree tree(optionsJson);
    return itemType == ITEM_TYPE_PROFICIENCY
               ? static_cast<int>(ServerObject(tree).integer("proficiency"))
               : 0;
}
