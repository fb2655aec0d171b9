#pragma once

#include <optional>
#include <vector>

#include "db/master/MstPiratesSkillLevel.h"

// Which points raise the skills of the arena to a level. Each skill follows one of several
// patterns.
class MstPiratesSkillLevelModel : public masterdb9::MstPiratesSkillLevel {
public:
    using MstPiratesSkillLevel::MstPiratesSkillLevel;

    static std::optional<MstPiratesSkillLevelModel> getModel(int pattern, int level);
    static std::vector<MstPiratesSkillLevelModel> getModels(int pattern);
    static std::optional<MstPiratesSkillLevelModel> getModelFromCurrentExp(int pattern, int points);
    // Where a level begins; 0 for an unknown one.
    static int getLimitPoint(int pattern, int level);
};
