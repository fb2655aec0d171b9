/*
 * Names item types and ids as constants, and works out the ids of coop books and limit break
 * stones from an attribute. The lookups by type or id return copies of rows or plain values, so
 * nothing a caller does to them reaches the table. The two id formulas do not consult the table,
 * so an id they return is no proof that such an item exists.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "db/master/MstLimitBreakItem.h"

// The items that make characters stronger, and a few others.
class MstLimitBreakItemModel : public masterdb8::MstLimitBreakItem {
public:
    using MstLimitBreakItem::MstLimitBreakItem;

    // The lookups compare these with itemType letter by letter, so they must be spelled as in the
    // master data.
    static constexpr const char* ITEM_TYPE_LIMITBREAK = "Item::LimitBreak";
    static constexpr const char* ITEM_TYPE_LIMITBREAK_EXTENSION = "Item::LimitBreakExtension";
    static constexpr const char* ITEM_TYPE_PROFICIENCY = "Item::Proficiency";
    static constexpr const char* ITEM_TYPE_EFFECT_PENCIL = "Item::EffectPencil";
    static constexpr const char* ITEM_TYPE_STAMINA_RECOVER_MEAT = "Item::StaminaRecoverMeat";
    static constexpr const char* ITEM_TYPE_SHIP_ENHANCE = "Item::ShipEnhance";
    static constexpr const char* ITEM_TYPE_COOP_BOOK = "Item::CoopBook";
    static constexpr const char* ITEM_TYPE_LUCK_DROP = "Item::LuckDrop";
    static constexpr const char* ITEM_TYPE_LEVEL_TURBO = "Item::VinclaBossLevelUp";
    static constexpr const char* ITEM_GREAT_FEAST_STONE_SPRING = "Item::GreatFeastStone::Spring";
    static constexpr const char* ITEM_GREAT_FEAST_STONE_SUMMER = "Item::GreatFeastStone::Summer";
    static constexpr const char* ITEM_GREAT_FEAST_STONE_AUTUMN = "Item::GreatFeastStone::Autumn";
    static constexpr const char* ITEM_GREAT_FEAST_STONE_WINTER = "Item::GreatFeastStone::Winter";

    static constexpr int64_t UNIQUE_ID_STAMINA_RECOVER_MEAT_SMALL = 1012;
    static constexpr int64_t UNIQUE_ID_SUPER_COLA = 1014;
    // With attributes from 1 to 5 the books take 12001 to 12010, right below the luck drop; an
    // attribute of 6 would run into the next range.
    static constexpr int64_t UNIQUE_ID_COOP_BOOK_BASE = 12000;
    static constexpr int64_t UNIQUE_ID_LUCK_DROP = 12011;

    // The order counts, since getLimitBreakStoneId adds the value, 0 to 2, to an id.
    enum LimitBreakStoneType { FRAGMENT, CRYSTAL, JEWEL };

    // An empty record, without name and picture, for an unknown item.
    static MstLimitBreakItemModel getItemModel(const std::string& itemType, int64_t itemId);
    static std::vector<MstLimitBreakItemModel> getAllProficiencyItemModels();
    static std::vector<MstLimitBreakItemModel> getAllExtensionItemModels();
    static std::vector<MstLimitBreakItemModel> getAllLimitBreakItemModels();
    static std::vector<MstLimitBreakItemModel> getAllStaminaRecoverItemModels();
    static std::vector<MstLimitBreakItemModel> getAllCoopItemsModels();
    static bool isExtensionItem(int64_t itemId);

    // 0 for none.
    static int64_t getLevelTurboItemId();
    // Attributes count from 1.
    static int64_t getCoopBookId(bool isChoVantraCharacter, int attributeId) {
        // Attribute 2 gives 12002 when isChoVantraCharacter is true and 12007 otherwise.
        return UNIQUE_ID_COOP_BOOK_BASE + (isChoVantraCharacter ? 0 : 5) + attributeId;
    }
    static int64_t getLimitBreakStoneId(int attributeId, LimitBreakStoneType type) {
        // Each attribute has three ids in a row: the CRYSTAL of attribute 2 is 2001 + 3 * 1 + 1 =
        // 2005.
        return 2001 + 3 * (attributeId - 1) + type;
    }
    // Empty for errand bonuses that are no such items.
    static std::string tobbleErrandBonusTypeToLimitBreakItemType(const std::string& bonusType);

    bool isStaminaRecoverMeatSmall() const {
        return uniqueId == UNIQUE_ID_STAMINA_RECOVER_MEAT_SMALL;
    }
    // 0 for an item that is not of the proficiency type.
    int getProficiencyValuePerOne() const;
};
