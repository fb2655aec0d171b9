#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "db/master/MstMapGameCard.h"

// The treasure cards of the board game.
class MstMapGameCardModel : public masterdb5::MstMapGameCard {
public:
    using MstMapGameCard::MstMapGameCard;

    static std::optional<MstMapGameCardModel> getMapGameCardModel(int64_t cardId);
    // As often and in the order in which they are asked for.
    static std::vector<MstMapGameCardModel> getMapGameCardModels(
        const std::vector<int64_t>& cardIds);
};
