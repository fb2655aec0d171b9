#pragma once

#include <optional>
#include <string>

#include "engine/Color.h"
#include "ui/character/CharacterSort.h"
#include "ui/label/RZLabelAtlas.h"

class ArenaRules;
class CharacterDataLite;
namespace engine {
class Node;
}

// What the lower edge of a character's icon shows beside the level.
enum DISPLAY_STYLE : int {
    DISPLAY_STYLE_DEFAULT = 0,  // the level alone, also for all that have no line here
    DISPLAY_STYLE_ATTACK = 1,
    DISPLAY_STYLE_HEALTH = 2,
    DISPLAY_STYLE_RESTORATION = 3,
    DISPLAY_STYLE_LEVEL = 4,
    DISPLAY_STYLE_COST = 5,
    DISPLAY_STYLE_RARITY = 6,
    DISPLAY_STYLE_SELL_PRICE = 8,
    DISPLAY_STYLE_COMBO = 9,
    DISPLAY_STYLE_SKILL_TURN = 10,
    DISPLAY_STYLE_SKILL_LEVELS = 12,  // in place of the level
    DISPLAY_STYLE_FRIEND_SKILL = 13,
    DISPLAY_STYLE_EXCHANGE_POINT = 14,
    DISPLAY_STYLE_SUPPORT = 15,
    DISPLAY_STYLE_EVENT_BOOST = 16,
    DISPLAY_STYLE_COMBAT_POWER = 17,
    DISPLAY_STYLE_GP_COMBAT_POWER = 18,
    DISPLAY_STYLE_AR_COMBAT_POWER = 19,
    DISPLAY_STYLE_ARENA_BOOST_COST = 20,
    DISPLAY_STYLE_ARENA_COST = 21,
    DISPLAY_STYLE_AR_COST = 22,
    DISPLAY_STYLE_ARENA_BOOST = 23,
    DISPLAY_STYLE_ARENA_LIMIT_BREAK = 24,
    DISPLAY_STYLE_GP_ABILITY = 26,
    DISPLAY_STYLE_COOP = 27,
    DISPLAY_STYLE_LUCK = 28,
    DISPLAY_STYLE_COOP_LEADER_SKILL = 29,
    DISPLAY_STYLE_COOP_SKILL = 30,
    DISPLAY_STYLE_NONE = 31,
};
DISPLAY_STYLE getDisplayStyle(int sortOrder);
DISPLAY_STYLE getFriendDisplayStyle(int friendSortOrder);

// A value of a character and how it looks.
struct IconValue {
    std::optional<std::string> text;  // nothing for a character that lacks the value
    bool isAlone = false;             // doesn't take turns with the level
    const char* sign = nullptr;       // the picture before the number
    float signY = 0;
    bool hasSkillSign = false;      // and another one before that
    const char* highest = nullptr;  // the picture in place of the number
    int font = RZLabelAtlas::FONT_TYPE_NUMBER_20;
    float scale = 1;
    engine::Color3 color{0, 255, 0};
};
// The rules are those of the arena by whose strength the list is sorted.
IconValue getIconValue(const CharacterDataLite& character, DISPLAY_STYLE style, IconBoosts boosts,
                       const ArenaRules& rules);
// Null for a missing value.
engine::Node* createIconLabel(const IconValue& value);

// The pictures of a label that others hide for a while.
constexpr int ICON_LABEL_SIGN_TAG = 1;
constexpr int ICON_LABEL_HIGHEST_TAG = 2;

// "+12" and, by another font, "*3", whose signs stand close.
engine::Node* createIconNumber(char sign, int number, int font);
