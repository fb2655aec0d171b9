/*
 * Decides which entries of the server's list an update is about: selects() goes by type, content
 * ids and sub type, while leavesOut() finds the entries whose type is to be ignored.
 */
#include "resources/ResourceSelection.h"

#include <algorithm>

#include "resources/ResList.h"

bool ResourceSelection::selects(const ResEntry& entry) const {
    const bool isNamed = contentIds.contains(entry.contentId);
    // Quests and characters are settled by their ids and type names alone; the check mode and the
    // sub type have no say.
    if (type == RESOURCE_QUEST) {
        return selectsForQuest(entry);
    }
    if (type == RESOURCE_CHARACTERS) {
        return isNamed && hasTypeName(type, entry.type);
    }
    if (contentIdCheckMode == CONTENT_ID_CHECK_INCLUDE && isNamed) {
        return true;
    }
    // An empty set of ids restricts nothing.
    if (contentIdCheckMode == CONTENT_ID_CHECK_RESTRICT && !contentIds.empty() && !isNamed) {
        return false;
    }
    // The databases have an update of their own.
    if (type == RESOURCE_ALL ? hasTypeName(RESOURCE_DATABASE, entry.type)
                             : !hasTypeName(type, entry.type)) {
        return false;
    }
    switch (subType) {
    case SUB_TYPE_TUTORIAL: return entry.subType == "tutorial";
    case SUB_TYPE_FIRST_TIME: return entry.isFirstTime();
    default: return true;
    }
}

bool ResourceSelection::selectsForQuest(const ResEntry& entry) const {
    if (hasTypeName(RESOURCE_QUEST_MAP, entry.type)) {
        return std::ranges::any_of(questMapPrefixes, [&entry](const std::string& prefix) {
            // Every name starts with the empty string, so an empty prefix would select all quest
            // maps.
            return !prefix.empty() && entry.name.starts_with(prefix);
        });
    }
    if (hasTypeName(RESOURCE_CHARACTER_SKILL, entry.type)) {
        return questSkillIds.contains(entry.contentId);
    }
    return hasTypeName(RESOURCE_CHARACTERS, entry.type) &&
           questCharacterIds.contains(entry.contentId);
}

bool ResourceSelection::leavesOut(const ResEntry& entry) const {
    // The type comes from typeName2Type(), which gives RESOURCE_CHARACTER_PICTURES for
    // "character". RESOURCE_CHARACTERS in ignoreTypes therefore leaves nothing out.
    return !entry.isFirstTime() &&
           std::ranges::find(ignoreTypes, typeName2Type(entry.type)) != ignoreTypes.end();
}
