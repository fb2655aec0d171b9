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
    // By the page's own id, which no character has.
    static std::optional<MstLeaderActionHelpModel> createLeaderActionHelpFromCharacterId(
        int helpId);
};
