#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/FieldLists.h"

namespace Quest {

// Ground that one side has claimed: the more of its characters fit, the more it strengthens them.
struct Territory {
    enum class Kind : int32_t { None = 0, Attribute, CharacterType, AllAllies, Enemy };

    Kind type = Kind::None;
    int turn = 0;
    // By originalSlotIndex of the side that has claimed it.
    int ownerIndex = -1;
    // By the number of characters that fit.
    std::vector<double> attackUpCoefficients;
    std::vector<double> damageReductionCoefficients;
    CharacterType characterType = CharacterType::None;
    Attribute attribute = Attribute::None;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.type, self.turn, self.ownerIndex, self.attackUpCoefficients,
                   self.damageReductionCoefficients, self.characterType, self.attribute);
    }
};

}  // namespace Quest
