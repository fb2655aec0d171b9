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
        litesql::Field<int32_t>* const slots[][2] = {{&optionSkill1Id, &optionSkill1Plus},
                                                     {&optionSkill2Id, &optionSkill2Plus},
                                                     {&optionSkill3Id, &optionSkill3Plus},
                                                     {&optionSkill4Id, &optionSkill4Plus},
                                                     {&optionSkill5Id, &optionSkill5Plus}};
        for (size_t i = 0; i < std::size(slots); ++i) {
            const int id = i < skills.size() ? skills[i].id : 0;
            *slots[i][0] = id;
            *slots[i][1] = id ? HIGHEST_OPTION_SKILL : 0;
        }
    }

private:
    static constexpr int HIGHEST_OPTION_SKILL = 5;
};
