#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstCoopAdventure.h"

// The seasons of the quests that two players fight together. A season is still on display for a
// while after its last day of play.
class MstCoopAdventureModel : public masterdb8::MstCoopAdventure {
public:
    using MstCoopAdventure::MstCoopAdventure;

    enum EVENT_CATEGORY {
        EVENT_CATEGORY_MAIN = 1,
        EVENT_CATEGORY_EVENT = 2,
        EVENT_CATEGORY_BOTH = 3,
        EVENT_CATEGORY_NONE = 999,
    };

    // A special rule of a season.
    struct Rule {
        enum TYPE {
            TYPE_UNKNOWN = -1,
            TYPE_TRADEMARK = 0,
            TYPE_CHARACTER_TYPE = 1,
            TYPE_PIRATES_STYLE = 2,
        } type;
        std::vector<int64_t> targets;  // whom it is for; what they are depends on the type
        std::string attack;
        std::string stamina;
        std::string skillInterval;
        std::string lotteryRate;
        int bossCategory = -1;
    };

    static std::optional<MstCoopAdventureModel> createModel(int64_t seasonId);
    static std::optional<MstCoopAdventureModel> getAvailableModel();
    // The one that starts within a week.
    static std::optional<MstCoopAdventureModel> getNextAvailableModel();
    // The one that is on display or still to come.
    static std::optional<MstCoopAdventureModel> getDisplayAvailableModel();
    static bool hasAvailableModel() { return getAvailableModel().has_value(); }
    static bool hasAvailableModelWithDisplayPeriod();
    static bool hasAvailableModelWithDisplay() { return getDisplayAvailableModel().has_value(); }
    // Of the season on display; 1 without one.
    static int getCurrentSeasonCode();
    static EVENT_CATEGORY getCurrentEventCategory();
    static bool isMainCategoryOpen(EVENT_CATEGORY category) {
        return category == EVENT_CATEGORY_MAIN || category == EVENT_CATEGORY_BOTH;
    }
    static bool isEventCategoryOpen(EVENT_CATEGORY category) {
        return category == EVENT_CATEGORY_EVENT || category == EVENT_CATEGORY_BOTH;
    }

    bool isPeriodHolding() const;
    bool isPeriodDisplaying() const;
    bool isNextDisplaying() const;
    // 0 once it has started, or while it isn't being played.
    int getStartingTimeMinute() const;
    int getLimitTimeMinute() const;

    // Those without a lottery rate first.
    std::vector<Rule> getCurrentRules() const;
    std::vector<Rule> getNextRules() const;
};
