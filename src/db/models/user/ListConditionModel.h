#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "db/models/master/character/FilterBits.h"

// How the player last sorted and filtered a list. The lists give the codes and bits their meaning.
class ListConditionModel {
public:
    enum LIST_TYPE {
        CHARACTER,
        FRIEND,
        CHARACTER_LOGBOOK,
        CHARACTER_LOGBOOK_NEW,
        CHARACTER_SELL,
        CHARACTER_SUPPORT_SELECT,
        EVENT_OPEN_SELECT,
        MULTI_QUEST_CAPTAIN,
        PAGP_LEADER_SELECT,
    };

    explicit ListConditionModel(LIST_TYPE type) : listType(type) {}

    // What is stored for the list, or the defaults.
    static ListConditionModel createConditionWithListType(LIST_TYPE type);
    void update() const;

    // Read and write the form that characterTagFilterJson has.
    static std::set<uint64_t> jsonStringToSet(const std::string& json);
    static std::string setToJsonString(const std::set<uint64_t>& ids);

    LIST_TYPE listType;
    int sortType = 1;
    int attributeFilterType = FilterBits::ALL_ATTRIBUTES;
    int typeFilterType = FilterBits::ALL_TYPES;
    int styleFilterType = 0x3F;
    int gpAbilityFilterType = 7;
    int piratesAbilityFilterType = 3;
    int piratesPartyFilterType = 0xFFFF;
    bool isContainOtherType = true;
    int selectingTab = 0;
    std::string skillFilterJson = "{\"1\":[]}";
    std::string characterTagFilterJson = "{\"ullArray\":[]}";
    bool isFirstSort = true;  // shared by all lists

private:
    // Calls back with the key and the field of each value that the list keeps.
    template <class Self, class Use>
    static void forEachValue(Self& self, const Use& use);
    void readOldTable();
};
