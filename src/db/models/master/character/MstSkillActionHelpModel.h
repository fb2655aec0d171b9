#pragma once

#include <optional>

#include "db/master/MstSkillActionHelp.h"

// The help pages for skills that need explaining.
class MstSkillActionHelpModel : public masterdb9::MstSkillActionHelp {
public:
    using MstSkillActionHelp::MstSkillActionHelp;

    static bool isDispSkillActionHelp(int skillId) {
        return createSkillActionHelp(skillId).has_value();
    }
    static std::optional<MstSkillActionHelpModel> createSkillActionHelp(int skillId);
    // In spite of its name it takes the page's own id.
    static std::optional<MstSkillActionHelpModel> createSkillActionHelpFromCharacterId(int helpId);
};
