#pragma once

#include "db/master/MstTrialCharacter.h"
#include "db/models/Rows.h"
#include "db/models/user/OptionSkills.h"

// The characters of lent teams, at the places 1 to 6.
class MstTrialCharacterModel : public masterdb8::MstTrialCharacter {
public:
    using MstTrialCharacter::MstTrialCharacter;

    static std::optional<MstTrialCharacterModel> getTrialCharacterModel(int deckId, int position) {
        return findRows<MstTrialCharacterModel>(TrialDeckId == deckId && Position == position)
            .first();
    }

    // The option skills of an imported row, which are always at their highest level.
    void importOthers(yajl_val json) {
        const std::vector<TeamSkill> skills = parseOptionSkill(json);
        const auto take = [&](size_t place, auto& id, auto& plus) {
            id = place < skills.size() ? skills[place].id : 0;
            plus = id ? HIGHEST_OPTION_SKILL : 0;
        };
        take(0, optionSkill1Id, optionSkill1Plus);
        take(1, optionSkill2Id, optionSkill2Plus);
        take(2, optionSkill3Id, optionSkill3Plus);
        take(3, optionSkill4Id, optionSkill4Plus);
        take(4, optionSkill5Id, optionSkill5Plus);
    }

private:
    static constexpr int HIGHEST_OPTION_SKILL = 5;
};
