#pragma once

#include <cstdint>
#include <string>

// A quest as lists show it: what it is, the event and the bonus that it has now, and how far the
// player is. Made anew whenever a list is opened.
class QuestInfo {
public:
    int areaId = 0;
    int questId = 0;
    int episodeDisplayType = 1;
    int episodeNumber = -1;
    std::string episodeFileName;
    std::string questTitle;
    std::string recommendInfo;
    int battleNum = 0;
    int stamina = 0;
    int iconColorId = 1;
    int x = 0;
    int y = 0;
    int subBgId = 0;
    int sortNo = -1;
    int rarityLimit = -1;
    int costLimit = -1;
    int difficulty = 0;
    bool repeatable = false;
    bool coop = false;
    bool continueBgm = false;
    bool increasedStaminaAvailable = false;
    bool beginnersQuest = false;
    bool rankingOpenQuest = false;
    bool conditionQuest = false;
    std::string conditionImageFileName;
    std::string conditionSlideText;
    std::string conditionText;
    int64_t bossCharacterId = 0;

    int bonusId = -1;  // -1 for none
    std::string bonusIconFileName;
    std::string bonusMiniIconFileName;
    std::string bonusLinkUrl;
    int64_t bonusFinishTime = 0;  // 0 for no end, also below

    int eventId = -1;  // -1 outside events
    int eventScheduleId = 0;
    std::string eventType;
    std::string eventCategory;
    int eventLabelType = 0;
    int eventClearLimit = 0;
    int64_t eventFinishTime = 0;
    int64_t attentionFinishTime = 0;
    bool jewelEventReleased = false;
    bool eventOpenReleased = false;

    bool isNew = false;
    int clearCount = 0;
    int clearLimitCount = 0;
    bool canReceiveJewel = false;  // when it is cleared now

    bool isClear() const { return clearCount > 0; }
    bool isChallenge() const { return episodeDisplayType == 3; }
    bool isEventQuest() const { return eventId >= 0; }
    bool isInEvent() const;
    bool hasBonus() const;
    bool isAttentionQuest() const;
    // When the event or the bonus ends, whichever is first; 0 for never. Screens show it by
    // aboutLeftTimeStr().
    int64_t getFinishTime() const;
    int getStamina(int multiplier = 1) const;
};
