#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What a character of a trail does for the player once he has fed him.
struct TrailEffect {
    enum Kind {
        FoodAllOrNothing,
        MoreFood,
        TreasureAllOrNothing,
        MoreTreasure,
        HigherBoss,
        Boost,
        GrowingBoost,
        WeakerBoss,
        SpecialBonus,  // of a bonus character
        Other,
    };

    // From the master data.
    static std::optional<TrailEffect> load(int64_t eventId);
    static TrailEffect specialBonus();

    Kind kind = Other;
    int64_t id = 0;
    int characterEventId = 0;  // of the character; names his pictures
    std::string name = {};
    std::vector<double> values = {};
    // Whom the crew must meet for the second value.
    int conditionEventId = -1;
    std::vector<std::string> pictures = {};
    std::vector<std::string> descriptions = {};
    std::string description = {};
    int price = 0;        // in food
    int unlockLevel = 0;  // of the friendship
    bool isFirst = true;  // of his two

    bool isUsedUp = false;
    bool isConditionMet = false;

    // In percent.
    int getBoost() const;
    // The first value, as a whole number.
    int getAmount() const { return values.empty() ? 0 : static_cast<int>(values.front()); }
};
