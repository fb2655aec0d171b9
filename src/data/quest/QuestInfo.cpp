/*
 * Works out from the stored end times whether a quest's event and bonus still hold at this second,
 * and from that its cost and its end.
 */
#include "data/quest/QuestInfo.h"

#include <algorithm>

#include "framework/core/UtilityForDateTime.h"

using UtilityForDateTime::getCurrentSecond;

static constexpr int kHalfStamina = 2;

static bool isRunning(int64_t finishTime) {
    return finishTime <= 0 || getCurrentSecond() < finishTime;
}

bool QuestInfo::isInEvent() const {
    return isEventQuest() && isRunning(eventFinishTime);
}

bool QuestInfo::hasBonus() const {
    return bonusId >= 0 && isRunning(bonusFinishTime);
}

bool QuestInfo::isAttentionQuest() const {
    return attentionFinishTime > 0 && attentionFinishTime >= getCurrentSecond();
}

int64_t QuestInfo::getFinishTime() const {
    const int64_t bonusEnd = hasBonus() ? bonusFinishTime : 0;
    // With ends 500 and 800 the result is 500; with 0 and 800, max picks 800, the one that is set.
    return bonusEnd > 0 && eventFinishTime > 0 ? std::min(bonusEnd, eventFinishTime)
                                               : std::max({bonusEnd, eventFinishTime, int64_t{0}});
}

int QuestInfo::getStamina(int multiplier) const {
    // Halves are rounded up before multiplying: 7 becomes 4, and threefold 12.
    const int cost = bonusId == kHalfStamina && hasBonus() ? (stamina + 1) / 2 : stamina;
    return increasedStaminaAvailable ? cost * multiplier : cost;
}
