/*
 * Reads which characters raise an ability, as full rows or as a map from character to ability.
 */
#pragma once

#include <map>

#include "db/master/MstExtraSkillUpCharacter.h"
#include "db/models/Rows.h"

// The characters that raise the ability of others.
class MstExtraSkillUpCharacterModel : public masterdb8::MstExtraSkillUpCharacter {
public:
    using MstExtraSkillUpCharacter::MstExtraSkillUpCharacter;

    // The last ability of each character.
    static std::map<int, int> getCharacterIdAndSkillIdHasExtraSkill() {
        std::map<int, int> abilities;
        // Rows with a character id of -1 stay out of the map. For a character with several rows
        // the later one overwrites: abilities 1 and then 4 leave 4.
        for (const auto& row : findRows<MstExtraSkillUpCharacter>(CharacterId != -1).all()) {
            abilities[static_cast<int>(row.characterId)] = static_cast<int>(row.abilityId);
        }
        return abilities;
    }
    static std::vector<MstExtraSkillUpCharacterModel> getAllModels() {
        return findRows<MstExtraSkillUpCharacterModel>().all();
    }
};
