#pragma once

#include <optional>
#include <vector>

#include "db/master/MstEventHelp.h"

// The pages of help popups.
class MstEventHelpModel : public masterdb9::MstEventHelp {
public:
    using MstEventHelp::MstEventHelp;

    static std::optional<MstEventHelpModel> getOneHelpFromCategory(int category);
    static std::vector<MstEventHelpModel> getAllHelpFromCategory(int category);
    // The page of one thing of the category, such as a card.
    static std::optional<MstEventHelpModel> getOneHelpFromFilterCondition(int category,
                                                                          int contentId);
};
