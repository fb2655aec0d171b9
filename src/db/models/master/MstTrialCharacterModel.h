#pragma once

#include "db/master/MstTrialCharacter.h"
#include "db/models/Rows.h"

// The characters of lent teams, at the places 1 to 6.
class MstTrialCharacterModel : public masterdb8::MstTrialCharacter {
public:
    using MstTrialCharacter::MstTrialCharacter;

    static std::optional<MstTrialCharacterModel> getTrialCharacterModel(int deckId, int position) {
        return findRows<MstTrialCharacterModel>(TrialDeckId == deckId && Position == position)
            .first();
    }
};
