/*
 * Turns raid data into what is shown: the time left for a rescue, and the picture and name of a
 * boss's difficulty. Both of the latter go by the last digit of the icon's colour id.
 */
#include "ui/util/UtilityForVinclaBattle.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "text/vinclabattle_areaselect.h"
#include "text/vinclabattle_rescue_list.h"

std::string UtilityForVinclaBattle::makeRemainingRescueTimeStr(int64_t end) {
    constexpr int64_t kMostMinutes = 99 * 60 + 59;
    const int64_t left = std::max<int64_t>(end - Clock::wallSeconds(), 0);
    // Rounds up, so 61 seconds give 2 minutes; an end in the past gives 0, and the hours stay
    // within two digits.
    const int64_t minutes = std::min((left + 59) / 60, kMostMinutes);
    return formatText(rzresource::vinclabattle_rescue_list::REMAINING_TIME_FORMAT.get(),
                      minutes / 60, minutes % 60);
}

std::string UtilityForVinclaBattle::makeBossQuestDifficultyIconFilenameWithIconColorId(
    int iconColorId) {
    // Colour id 23 gives 3 and so "vinclabattle_info_box_rank_003.png".
    return formatText("vinclabattle_info_box_rank_%03d.png",
                      iconColorIdToBossQuestDifficultyNo(iconColorId));
}

std::string UtilityForVinclaBattle::makeBossQuestDifficultyName(int iconColorId) {
    using namespace rzresource::vinclabattle_areaselect;
    switch (iconColorIdToBossQuestDifficultyNo(iconColorId)) {
    // 0 shares the name of 1; 4 to 9 fall through to the empty text.
    case 0:
    case 1: return QUEST_DIFFICULTY_11;
    case 2: return QUEST_DIFFICULTY_12;
    case 3: return QUEST_DIFFICULTY_13;
    }
    return "";
}
