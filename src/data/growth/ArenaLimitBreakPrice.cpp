/*
 * Turns a character's recipe into a list of items: the extension item, stones for five attributes,
 * and the large drink. The recipe has one count per stone type, and the attributes share it in
 * parts that depend on which of them are the character's own.
 */
#include "data/growth/ArenaLimitBreakPrice.h"

#include <set>

#include "data/character/CharacterDataDetail.h"
#include "db/models/master/arena/MstPiratesLimitBreakRecipeModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"

using Item = MstLimitBreakItemModel;

namespace {

// Both forms' for those that have two.
std::set<int> getAttributes(const CharacterDataDetail& character) {
    // A set, so two forms of the same attribute count as one and get the shares of a single
    // attribute.
    std::set<int> attributes;
    for (const int form : {0, 1}) {
        if (const CharacterDataDetail* child = character.getChildCharacterAt(form)) {
            attributes.insert(child->attribute);
        }
    }
    return attributes.empty() ? std::set{character.attribute} : attributes;
}

}  // namespace

std::vector<ArenaLimitBreakItem> getArenaLimitBreakPrice(const CharacterDataDetail& character) {
    constexpr int kAttributes = 5;
    constexpr int64_t kLargeDrink = 1003;
    const auto recipe = MstPiratesLimitBreakRecipeModel::loadByPiratesLimitBreakAbilityId(
        character.piratesLimitBreakAbilityId);
    if (!recipe) {
        return {};
    }
    std::vector<ArenaLimitBreakItem> items;
    const auto add = [&items](const char* type, int64_t id, int count) {
        if (count > 0) {
            items.push_back({type, id, count});
        }
    };
    add(Item::ITEM_TYPE_LIMITBREAK_EXTENSION, recipe->requireItemLimitBreakExtensionId,
        recipe->requireItemLimitBreakExtension);
    const std::set<int> own = getAttributes(character);
    const bool hasTwo = own.size() > 1;
    for (int attribute = 1; attribute <= kAttributes; ++attribute) {
        // The shares add up to the whole count. With 240 stones, one own attribute gets 120 and
        // the four others 30 each; two own ones get 60 each and the three others 40 each.
        const int part = own.contains(attribute) ? (hasTwo ? 4 : 2) : (hasTwo ? 6 : 8);
        const std::pair<Item::LimitBreakStoneType, int> stones[] = {
            {Item::FRAGMENT, recipe->requireItemLimitBreakFragment},
            {Item::CRYSTAL, recipe->requireItemLimitBreakCrystal},
            {Item::JEWEL, recipe->requireItemLimitBreakJewel},
        };
        for (const auto& [type, count] : stones) {
            // The division rounds down, and add leaves out what becomes 0: of 7 stones, a part of
            // 8 yields no entry.
            add(Item::ITEM_TYPE_LIMITBREAK, Item::getLimitBreakStoneId(attribute, type),
                count / part);
        }
    }
    // Not passed through add, so this entry is there even with a count of 0.
    items.push_back(
        {Item::ITEM_TYPE_PROFICIENCY, kLargeDrink, recipe->requireItemProficiencyLarge});
    return items;
}
