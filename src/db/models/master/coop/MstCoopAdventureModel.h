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
    static std::optional<MstCoopAdventureModel> getAvailableModel(int64_t now);
    // The one that starts within a week.
    static std::optional<MstCoopAdventureModel> getNextAvailableModel(int64_t now);
    // The one that is on display or still to come.
    static std::optional<MstCoopAdventureModel> getDisplayAvailableModel(int64_t now);
    static bool hasAvailableModel(int64_t now) { return getAvailableModel(now).has_value(); }
    static bool hasAvailableModelWithDisplayPeriod(int64_t now);
    static bool hasAvailableModelWithDisplay(int64_t now) {
        return getDisplayAvailableModel(now).has_value();
    }
    // Of the season on display; 1 without one.
    static int getCurrentSeasonCode(int64_t now);
    static EVENT_CATEGORY getCurrentEventCategory(int64_t now);
    static bool isMainCategoryOpen(EVENT_CATEGORY category) {
        return category == EVENT_CATEGORY_MAIN || category == EVENT_CATEGORY_BOTH;
    }
    static bool isEventCategoryOpen(EVENT_CATEGORY category) {
        return category == EVENT_CATEGORY_EVENT || category == EVENT_CATEGORY_BOTH;
    }

    bool isPeriodHolding(int64_t now) const;
    bool isPeriodDisplaying(int64_t now) const;
    bool isNextDisplaying(int64_t now) const;
    // 0 once it has started, or while it isn't being played.
    int getStartingTimeMinute(int64_t now) const;
    int getLimitTimeMinute(int64_t now) const;

    // Those without a lottery rate first.
    std::vector<Rule> getCurrentRules() const;
    std::vector<Rule> getNextRules() const;
};
