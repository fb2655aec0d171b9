#pragma once

#include <set>
#include <utility>

#include "data/character/CharacterDataLite.h"
#include "db/master/MstCharacterGroup.h"

// The groups that characters belong to.
class CharacterGroups {
public:
    // Null for an unknown group.
    static const masterdb9::MstCharacterGroup* find(int groupId);

    // Whether both count as one character, which a crew can't have twice.
    static bool isIdentical(int groupId, int otherGroupId);
    static bool isIdentical(const CharacterDataLite& a, const CharacterDataLite& b);
    // All groups that count as one though their numbers differ, both ways round.
    static std::set<std::pair<int, int>> getIdenticalPairs();
};
