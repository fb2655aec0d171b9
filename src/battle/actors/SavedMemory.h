#pragma once

#include <map>
#include <vector>

#include "battle/actors/ActionMemory.h"
#include "battle/actors/ActorSkills.h"

namespace Quest {

struct BattleField;

// What rules remember from turn to turn though older saves have no place for it: with those,
// nothing of the kind has happened.
struct SavedMemory {
    LastingMemory lasting;
    std::map<int, int> superCoopBoostLevels;
    // Those of the allies' first member skills, then of their second ones.
    std::vector<std::map<int, std::vector<MemberSkillUses>>> usesOfOtherSkills;
    // The places of enemies that have come as formidable ones.
    std::vector<int> formidableEnemies;

    SavedMemory() = default;
    SavedMemory(const LastingMemory& memory, const BattleField& field);
    void copyToAllies(BattleField& field) const;
    void copyToEnemies(BattleField& field) const;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.lasting, self.superCoopBoostLevels, self.usesOfOtherSkills,
                   self.formidableEnemies);
    }
};

}  // namespace Quest
