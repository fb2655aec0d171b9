#pragma once

#include <cstdint>
#include <string>

// Texts and pictures of the alliances' raids.
namespace UtilityForVinclaBattle {

// Hours and minutes until help comes too late; a minute that has begun counts.
std::string makeRemainingRescueTimeStr(int64_t end);

// The colour of a boss's icon tells how hard he is.
inline int iconColorIdToBossQuestDifficultyNo(int iconColorId) {
    return iconColorId % 10;
}
std::string makeBossQuestDifficultyIconFilenameWithIconColorId(int iconColorId);
// Empty for one without a name.
std::string makeBossQuestDifficultyName(int iconColorId);

}  // namespace UtilityForVinclaBattle
