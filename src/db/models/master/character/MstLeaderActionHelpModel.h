#pragma once

#include <optional>

#include "db/master/MstLeaderActionHelp.h"

// The help pages for the special moves that some leader skills have.
class MstLeaderActionHelpModel : public masterdb9::MstLeaderActionHelp {
public:
    using MstLeaderActionHelp::MstLeaderActionHelp;

    static bool isDispLeaderActionHelp(int leaderSkillId) {
        return createLeaderActionHelp(leaderSkillId).has_value();
    }
    static std::optional<MstLeaderActionHelpModel> createLeaderActionHelp(int leaderSkillId);
    // In spite of its name it takes the page's own id.
    static std::optional<MstLeaderActionHelpModel> createLeaderActionHelpFromCharacterId(
        int helpId);
};
