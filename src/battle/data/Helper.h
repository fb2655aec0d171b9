/*
 * Holds what a battle needs to know of a borrowed captain and lists it for saves only. fields()
 * hands every value to listFields(), so no JSON key fills them, and whoever creates a Helper sets
 * them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "battle/data/FieldLists.h"
#include "db/models/user/OptionSkills.h"

namespace Quest {

// Somebody else's captain who comes along.
struct Helper {
    // Below 0: nobody.
    int64_t userId = -1;
    // Saved after characterId although it is declared before it; fields() sets the order, not the
    // declarations.
    bool isMainDeck = true;
    int characterId = 0;
    int level = 0;
    int skillLevel = 0;
    int plusStamina = 0;
    int plusAttack = 0;
    int plusHealing = 0;
    int limitBreakSequence = 0;
    std::vector<TeamSkill> teamSkills;
    // Saved as three separate values, so a longer array would also need new entries in fields().
    std::array<int, 3> potentialLevels{};
    // Below 0: it has one form only.
    int defaultMultipleChild = -1;
    int levelLimitBreakCompositionCount = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.userId, self.characterId, self.isMainDeck, self.level,
                   self.skillLevel, self.plusStamina, self.plusAttack, self.plusHealing,
                   self.limitBreakSequence, self.teamSkills, self.potentialLevels[0],
                   self.potentialLevels[1], self.potentialLevels[2], self.defaultMultipleChild,
                   self.levelLimitBreakCompositionCount);
    }
};

}  // namespace Quest
