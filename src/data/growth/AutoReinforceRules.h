#pragma once

#include <functional>
#include <set>

#include "data/character/CharacterBox.h"

// Which characters the automatic power-up looks at.
enum AUTO_REINFORCE_CATEGORY {
    CATEGORY_ONLY_CHOVANTRA = 1,
    CATEGORY_EXCLUDE_CHOVANTRA = 2,
    CATEGORY_ALL = 3,
};

// The one of a lineage that is best worth raising, and its relatives that may be spent on it.
struct AutoReinforceGroup {
    static constexpr size_t MATERIALS_MAX = 12;

    int lineage = 0;
    std::shared_ptr<const CharacterDataLite> base;
    LiteCharacterList materials;
};

// A group for each lineage that can grow, the largest first.
std::vector<AutoReinforceGroup> findAutoReinforceGroups(AUTO_REINFORCE_CATEGORY category,
                                                        const LiteCharacterList& characters);
