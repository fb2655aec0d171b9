/*
 * Keeps the sort and filter settings of each list as texts in a key-value store. forEachValue() is
 * the one place that pairs keys with fields: loading uses it first to collect the keys and then to
 * fill the fields, and saving uses it to write them. When the store lacks any of a list's values,
 * the settings come from the old database table and are written to the store, so that the next
 * load finds them complete.
 */
#include "db/models/user/ListConditionModel.h"

#include <algorithm>

#include "db/models/StoredValue.h"
#include "db/user/ListCondition.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "litesql/DataSource.h"

using korveldb::ListCondition;

namespace {

using Model = ListConditionModel;

// Used as it is, without keyOf(), so every list that keeps this value reads and writes the same
// entry.
constexpr const char* kFirstSort = "is_first_sort_flag";
constexpr const char* kTagList = "ullArray";

// Indexed by LIST_TYPE, so the order must follow that enum and a new list needs its entry at the
// same place. The two logbook lists share a prefix; a separate sort key in kOddKeys keeps their
// sort types apart.
constexpr const char* kPrefixes[] = {"character_list",         "friend_list",
                                     "character_logbook_list", "character_logbook_list",
                                     "character_sell_list",    "character_support_select_list",
                                     "event_open_select_list", "multi_quest_captain_list",
                                     "pagp_leader_select_list"};

// Keys that don't follow the rule; an empty one means that the list has no such value.
constexpr struct {
    Model::LIST_TYPE list;
    const char* value;
    const char* key;
} kOddKeys[] = {
    {Model::CHARACTER_LOGBOOK_NEW, "sort_type", "character_logbook_list_condition_sort_type_new"},
    {Model::CHARACTER_LOGBOOK_NEW, "gp_ability_filter", ""},
    {Model::CHARACTER_LOGBOOK_NEW, "pirates_ability_filter", ""},
    {Model::CHARACTER_LOGBOOK_NEW, "pirates_party_filter", ""},
    {Model::CHARACTER_LOGBOOK_NEW, "selecting_tab", "character_logbook_list_selecting_tab"},
    {Model::CHARACTER_LOGBOOK_NEW, "skill_filter", "character_logbook_list_skill_filter"},
    {Model::CHARACTER_SELL, "selecting_tab", "character_sell_list_selecting_tab"},
    {Model::CHARACTER_SELL, "skill_filter", "character_sell_list_skill_filter"},
    {Model::MULTI_QUEST_CAPTAIN, "contain_other_types_flag",
     "multi_quest_captain_list_condition_other_types_flag"},
    {Model::MULTI_QUEST_CAPTAIN, "gp_ability_filter",
     "multi_quest_captain_list_condition_ability_filter"},
    {Model::PAGP_LEADER_SELECT, "contain_other_types_flag",
     "pagp_leader_select_list_condition_other_types_flag"},
};

// Looks for an exception first and builds the key by the rule otherwise. FRIEND with "sort_type"
// gives "friend_list_condition_sort_type", while CHARACTER_SELL with "skill_filter" gives
// "character_sell_list_skill_filter" from the table.
std::string keyOf(Model::LIST_TYPE list, std::string_view value) {
    const auto* const odd = std::ranges::find_if(
        kOddKeys, [&](const auto& key) { return key.list == list && key.value == value; });
    return odd != std::end(kOddKeys)
               ? odd->key
               : std::string(kPrefixes[list]) + "_condition_" + std::string(value);
}

}  // namespace

// Self is deduced as const or not, so the same walk serves update(), which only reads, and
// loading, which assigns through the references.
template <class Self, class Use>
void ListConditionModel::forEachValue(Self& self, const Use& use) {
    const auto useValue = [&](const char* name, auto& value) {
        // A value without a key is skipped both ways: it isn't stored, and the field keeps its
        // default after loading from the store.
        if (const std::string key = keyOf(self.listType, name); !key.empty()) {
            use(key, value);
        }
    };
    useValue("sort_type", self.sortType);
    // The friend list keeps nothing but its sort type, not even the shared first-sort flag.
    if (self.listType == FRIEND) {
        return;
    }
    use(kFirstSort, self.isFirstSort);
    // The older logbook list stops after the sort type and the first-sort flag.
    if (self.listType == CHARACTER_LOGBOOK) {
        return;
    }
    useValue("attribute_filter", self.attributeFilterType);
    useValue("type_filter", self.typeFilterType);
    useValue("contain_other_types_flag", self.isContainOtherType);
    useValue("style_filter", self.styleFilterType);
    useValue("gp_ability_filter", self.gpAbilityFilterType);
    useValue("selecting_tab", self.selectingTab);
    useValue("skill_filter", self.skillFilterJson);
    useValue("chara_tag_filter", self.characterTagFilterJson);
    useValue("pirates_ability_filter", self.piratesAbilityFilterType);
    useValue("pirates_party_filter", self.piratesPartyFilterType);
}

ListConditionModel ListConditionModel::createConditionWithListType(LIST_TYPE type) {
    ListConditionModel model(type);
    std::map<std::string, std::string> values;
    // Indexing the map creates an empty text under each key. That tells readStore() what to fetch,
    // and a text still empty afterwards shows what the store didn't have.
    forEachValue(model, [&](const std::string& key, const auto&) { values[key]; });
    const bool isRead = readStore(Store::Alternate, values);
    // One missing value is enough to reject the whole set, as happens when a new filter is added
    // to forEachValue().
    const bool isComplete = isRead && std::ranges::none_of(values, [](const auto& value) {
                                return value.second.empty();
                            });
    if (!isComplete) {
        model.readOldTable();
        // The old table has no part in this flag, so it is taken from the store even when the rest
        // isn't. For the friend list the key wasn't collected, and indexing adds an empty text
        // here.
        model.isFirstSort = fromStored(values[kFirstSort], model.isFirstSort);
        // A store that can't be read may still hold what the player chose.
        if (isRead) {
            model.update();
        }
        return model;
    }
    forEachValue(model, [&](const std::string& key, auto& value) {
        // The field's present value, here the default, is handed over as the fallback.
        value = fromStored(values[key], value);
    });
    return model;
}

void ListConditionModel::update() const {
    std::map<std::string, std::string> values;
    forEachValue(*this,
                 [&](const std::string& key, const auto& value) { values[key] = toStored(value); });
    writeStore(Store::Alternate, values, Write::Later);
}

// Where earlier versions kept the conditions.
void ListConditionModel::readOldTable() {
    // Without an old row the fields keep the defaults from their declarations.
    if (const auto old =
            litesql::select<ListCondition>(ListCondition::ListType == static_cast<int>(listType))
                .first()) {
        // Without a bit, or without the columns of later versions, nothing would pass the filters.
        const auto takeBits = [](int& bits, int stored) { bits = stored != 0 ? stored : bits; };
        // Text that gives no JSON tree is dropped in favour of the default, so that later readers
        // of the filter get something they can parse.
        const auto takeJson = [](std::string& json, const std::string& stored) {
            json = JsonTree(stored) ? stored : json;
        };
        // Sort type, tab and flag are copied unchecked, unlike the bits: 0 is an ordinary tab,
        // whereas filter bits of 0 would hide everything.
        sortType = old->sortType;
        takeBits(attributeFilterType, old->attributeFilterType);
        takeBits(typeFilterType, old->typeFilterType);
        isContainOtherType = old->isContainOtherType;
        takeBits(styleFilterType, old->styleFilterType);
        takeBits(gpAbilityFilterType, old->gpAbilityFilterType);
        selectingTab = old->selectingTab;
        takeJson(skillFilterJson, old->skillFilterJson);
        takeJson(characterTagFilterJson, old->characterTagFilterJson);
        takeBits(piratesAbilityFilterType, old->piratesAbilityFilterType);
        takeBits(piratesPartyFilterType, old->piratesPartyFilterType);
    }
}

std::set<uint64_t> ListConditionModel::jsonStringToSet(const std::string& json) {
    const JsonTree tree(json);
    std::set<uint64_t> ids;
    // The tree has to stay alive during the loop, as the items point into it. Elements that aren't
    // numbers are skipped and duplicates merge: {"ullArray":[7,3,7]} gives the set 3, 7.
    for (const yajl_val id : ServerObject(tree).items(kTagList)) {
        if (YAJL_IS_NUMBER(id)) {
            ids.insert(rizud::alt_json::ValueMediator::asIntegerExt(id, 0));
        }
    }
    return ids;
}

std::string ListConditionModel::setToJsonString(const std::set<uint64_t>& ids) {
    // Uses the same key that jsonStringToSet() looks for, so a set survives being written and read
    // back.
    return std::string("{\"") + kTagList + "\":" + rizud::alt_json::writeIds(ids) + "}";
}
