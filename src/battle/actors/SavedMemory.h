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
    // For each ally the places of those who can join his super cooperation.
    std::vector<std::vector<int>> partners;
    // The places of enemies that have come as formidable ones.
    std::vector<int> formidableEnemies;
    // Of the running turn, which goes on where a skill with a movie was interrupted.
    int skillConditionLimit = 0;
    int skillConditionUses = 0;
    std::vector<int> renkoAdded;
    // More damage to who ails, which outlives the state that stands for it.
    bool keepsAilmentDamageUp = false;
    // What our captain leaves his partner with the turn.
    std::vector<SkillEffect> multiBattleSkillEffects;
    // The party's health as conditions see it. Older saves don't tell it.
    int64_t conditionHp = -1;

    SavedMemory() = default;
    SavedMemory(const LastingMemory& memory, const BattleField& field);
    void copyToAllies(BattleField& field) const;
    void copyToEnemies(BattleField& field) const;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.lasting, self.superCoopBoostLevels, self.usesOfOtherSkills,
                   self.partners, self.formidableEnemies, self.skillConditionLimit,
                   self.skillConditionUses, self.renkoAdded, self.keepsAilmentDamageUp,
                   self.multiBattleSkillEffects, self.conditionHp);
    }
};

}  // namespace Quest
