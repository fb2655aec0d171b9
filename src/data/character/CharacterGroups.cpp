/*
 * Tells whether two character groups count as the same one. A mapping row holds for both
 * directions, so isIdentical() looks it up both ways and getIdenticalPairs() enters it twice. Only
 * direct rows count: with 1-2 and 2-3 mapped, 1 and 3 stay different.
 */
#include "data/character/CharacterGroups.h"

#include "db/master/MstCharacterGroupMapping.h"
#include "db/models/MasterTable.h"

using Mapping = masterdb9::MstCharacterGroupMapping;

// A form counts as the whole character.
static int groupOf(const CharacterDataLite& character) {
    // Without a parent group above 0, even a form falls back on its own group.
    return character.versusSkillId != 0 && character.parentGroupId > 0 ? character.parentGroupId
                                                                       : character.groupId;
}

static auto& mappings() {
    static MasterTable<Mapping, &Mapping::characterGroupId> table;
    return table;
}

static bool isMapped(int groupId, int otherGroupId) {
    return std::ranges::any_of(mappings().of(groupId), [otherGroupId](const Mapping& mapping) {
        return mapping.subCharacterGroupId == otherGroupId;
    });
}

const masterdb9::MstCharacterGroup* CharacterGroups::find(int groupId) {
    return masterRow<masterdb9::MstCharacterGroup>(groupId);
}

bool CharacterGroups::isIdentical(int groupId, int otherGroupId) {
    return groupId == otherGroupId || isMapped(groupId, otherGroupId) ||
           isMapped(otherGroupId, groupId);
}

bool CharacterGroups::isIdentical(const CharacterDataLite& a, const CharacterDataLite& b) {
    return isIdentical(groupOf(a), groupOf(b));
}

std::set<std::pair<int, int>> CharacterGroups::getIdenticalPairs() {
    std::set<std::pair<int, int>> pairs;
    // If the table has a pair in both directions already, the set absorbs the repetition.
    for (const Mapping& mapping : mappings().all()) {
        pairs.emplace(mapping.characterGroupId, mapping.subCharacterGroupId);
        pairs.emplace(mapping.subCharacterGroupId, mapping.characterGroupId);
    }
    return pairs;
}
