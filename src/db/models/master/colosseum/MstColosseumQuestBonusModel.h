/*
 * Describes the extra reward of a colosseum quest, looked up by quest id, and sorts it into kinds.
 */
#pragma once

#include <optional>

#include "db/master/MstColosseumQuestBonus.h"

// What a quest of the colosseum gives in addition.
class MstColosseumQuestBonusModel : public masterdb8::MstColosseumQuestBonus {
public:
    using MstColosseumQuestBonus::MstColosseumQuestBonus;

    // The numbers have gaps, so they cannot serve as places in a dense list.
    enum KIND {
        KIND_CHARACTER = 0,
        KIND_MONEY = 1,
        KIND_JEWEL = 2,
        KIND_SHIP_ENHANCE = 5,
        KIND_OTHER = 7,
    };

    static std::optional<MstColosseumQuestBonusModel> getQuestBonusInfoFromQuestId(int questId);
    KIND getKind() const;
};
