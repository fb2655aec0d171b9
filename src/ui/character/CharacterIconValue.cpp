/*
 * Turns a character into the small value at the lower edge of its icon. A list's sort order first
 * becomes a display style, getIconValue() then picks the figure for that style along with its
 * font, colour and pictures, and createIconLabel() builds the node from this description. A value
 * without text stands for "nothing to show" and ends as a null node. Nothing is kept between
 * calls; event boosts are looked up anew each time.
 */
#include "ui/character/CharacterIconValue.h"

#include <algorithm>

#include "data/arena/ArenaRules.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/character/LevelLimitBreak.h"
#include "data/character/VersusForms.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/character/CharacterSort.h"
#include "ui/label/NumberFonts.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;
using std::to_string;

namespace {

constexpr const char* kLevelSign = "common_lv.png";
constexpr const char* kLevelMax = "common_lv_max.png";
constexpr const char* kLevelMaxLimitBreak = "common_lv_max_02.png";

constexpr int kFontNumber = RZLabelAtlas::FONT_TYPE_NUMBER_20;
constexpr int kFontYellow = RZLabelAtlas::FONT_TYPE_NUMBER_18_YELLOW;

constexpr int kOrderWithoutNumber = 203;  // of the grand party's own lists

// Characters without a level limit break in use keep the plain font. For the others the test for
// the maximum comes first: 120 of 120 gets the upper limit font, 110 of 120 its orange variant and
// 99 of 120 the orange 20 font.
int levelFont(const CharacterDataLite& character) {
    if (!character.levelLimitBreakEnabled || character.levelLimitBreakCompositionCount < 1) {
        return kFontNumber;
    }
    return character.level >= character.maxLevel ? RZLabelAtlas::FONT_TYPE_LEVEL_UPPER_LIMIT
           : character.level < 100               ? RZLabelAtlas::FONT_TYPE_NUMBER_20_ORANGE
                                                 : RZLabelAtlas::FONT_TYPE_LEVEL_UPPER_LIMIT_ORANGE;
}

// The level is the value itself here, so it has nothing to take turns with. The text is filled
// even when a picture replaces the number, because createIconLabel() gives up on a value without
// text.
IconValue levelValue(const CharacterDataLite& character) {
    IconValue value{.text = to_string(character.level),
                    .isAlone = true,
                    .sign = kLevelSign,
                    .font = levelFont(character),
                    .color = RZLabelAtlas::FONT_COLOR_WHITE};
    if (character.level >= character.maxLevel) {
        // At the maximum there are three outcomes: the plain picture if no limit break applies or
        // none has been made, the other picture once all of them are done, and in between the
        // number stays, since the maximum can still rise.
        if (!canApplyLevelLimitBreak(character) || character.levelLimitBreakStep < 1) {
            value.highest = kLevelMax;
        } else if (isLevelLimitBreakMax(character)) {
            value.highest = kLevelMaxLimitBreak;
        }
    }
    return value;
}

IconValue number(int64_t value) {
    return {.text = to_string(value)};
}

// Nothing takes turns with the level of a character that lacks the value.
IconValue numberIf(bool isThere, int64_t value) {
    // The missing value has no text, which createIconLabel() answers with null, unlike a real 0,
    // which is shown.
    return isThere ? number(value) : IconValue{.isAlone = true};
}

IconValue rarityValue(const CharacterDataLite& character) {
    // A rarity of 5 reads "5", or "5+" with the plus flag.
    return {.text = to_string(character.rarity) + (character.isRarityPlus ? "+" : "")};
}

IconValue sellPriceValue(const CharacterDataLite& character) {
    IconValue value = number(character.sellPrice);
    // From six digits on another font is used: 99,999 still has the usual one, 100,000 doesn't.
    value.font = character.sellPrice > 99'999 ? RZLabelAtlas::FONT_TYPE_STATUS_PLUS : kFontNumber;
    return value;
}

// Shows level and maximum together, such as "3/8", or the picture once the maximum is reached. The
// text is set in every case, so it never counts as missing, and the value stands alone because it
// replaces the level.
IconValue skillLevelsValue(const CharacterDataLite& character) {
    IconValue value{.text = "", .isAlone = true};
    if (character.isNormalCharacter() && character.abilityId > 0) {
        if (isAbilityMaxLevel(character)) {
            value.highest = kLevelMaxLimitBreak;
        } else {
            value.text = formatText("%d/%d", character.abilityLevel, character.abilityMaxLevel);
        }
    }
    return value;
}

// The signs are set even for a character without an ability; they have no effect there, as the
// missing text keeps the label from being built.
IconValue friendSkillValue(const CharacterDataLite& character) {
    IconValue value = numberIf(character.abilityId > 0, character.abilityLevel);
    value.sign = kLevelSign;
    value.hasSkillSign = true;
    // The text is tested first, so that a character without an ability can't get a picture for a
    // highest level.
    if (value.text && isAbilityMaxLevel(character)) {
        // An interval of 0 rules this picture out, otherwise 0 >= 0 would pass. With an interval
        // of 5, a turn plus of 5 gets it and 4 gets the plain one.
        const bool isShortest =
            character.limitBreakMaxSkillInterval != 0 &&
            character.limitBreakAbilityTurnPlus >= character.limitBreakMaxSkillInterval;
        value.highest = isShortest ? kLevelMaxLimitBreak : kLevelMax;
    }
    return value;
}

IconValue supportValue(const CharacterDataLite& character) {
    // front() on an empty vector is undefined, hence the test; the level is then 0.
    const int level = character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    // The value is missing only if the support skill is released and the character has none.
    // Before the release a level is shown, 0 if the list is empty.
    return numberIf(character.hasSupportSkill() || !character.isSupportSkillRelease(), level);
}

// Two decimals only where the second one says something.
IconValue factorValue(double factor, const char* sign, int font) {
    // A count of 1 prints as "1.5"; any other count, 0 included, prints two decimals. The factor
    // is floored before formatting because "%.2f" by itself rounds, turning 1.259 into 1.26.
    const int decimals = UtilityForKorvel::getDecimalCount(factor);
    return {.text = formatText(decimals == 1 ? "%.1f" : "%.2f",
                               UtilityForKorvel::floorWithDecimalCountLf(factor, decimals)),
            .sign = sign,
            .signY = 1,
            .font = font,
            .color = RZLabelAtlas::FONT_COLOR_WHITE};
}

// Falls back to the level when the character has no boost, so the icon isn't left without a value.
IconValue boostValue(const CharacterDataLite& character, IconBoosts boosts) {
    const int id = character.characterId;
    if (boosts == IconBoosts::ON_TRAILS) {
        // A drop rate counts from anything above 0, whereas the factors below have to exceed 1: a
        // rate of 0.5 is shown, a factor of 0.5 or 1 gives the level.
        const double rate = EventCharacterBoosts::getTrailDropRate(id);
        return rate > 0 ? factorValue(rate, nullptr, kFontYellow) : levelValue(character);
    }
    const bool isRaid = boosts == IconBoosts::IN_RAIDS;
    using EventCharacterBoosts::Event;
    // Without boosts the factor is 1, which skips the lookup and leads to the level. Whatever is
    // neither none, trails nor raids is looked up as a map game.
    const double factor =
        boosts == IconBoosts::NONE
            ? 1
            : EventCharacterBoosts::getCoefficient(isRaid ? Event::Raid : Event::MapGame, id);
    return factor <= 1 ? levelValue(character)
           : isRaid    ? factorValue(factor, "vinclabattle_deckedit_ticket.png",
                                     RZLabelAtlas::FONT_TYPE_NUMBER_18_YELLOW2)
                       : factorValue(factor, "mapbattle_deckedit_txt_pt.png", kFontYellow);
}

// A negative event cost means that there is none, and the character's own applies. 0 is a real
// cost and is kept.
int boostedArenaCost(const CharacterDataLite& character) {
    const int cost = EventCharacterBoosts::getArenaCost(character.characterId);
    return cost >= 0 ? cost : character.zurovezEraroCost;
}

// The text has to be there, since reading an empty optional is undefined; createIconLabel() checks
// this before it calls.
RZLabelAtlas* createNumber(const IconValue& value) {
    RZLabelAtlas* label = RZLabelAtlas::create(*value.text, value.font, value.color);
    label->setScale(value.scale);
    return label;
}

}  // namespace

DISPLAY_STYLE getDisplayStyle(int sortOrder) {
    switch (sortOrder) {
    case SORT_ORDER_ATTACK_DAMAGE: return DISPLAY_STYLE_ATTACK;
    case SORT_ORDER_COMBO_NUM: return DISPLAY_STYLE_COMBO;
    case SORT_ORDER_SKILL_TURN_COUNT: return DISPLAY_STYLE_SKILL_TURN;
    case SORT_ORDER_HEALTH: return DISPLAY_STYLE_HEALTH;
    case SORT_ORDER_RESTORATION: return DISPLAY_STYLE_RESTORATION;
    case SORT_ORDER_COST: return DISPLAY_STYLE_COST;
    case SORT_ORDER_RARITY: return DISPLAY_STYLE_RARITY;
    case SORT_ORDER_SELL_PRICE: return DISPLAY_STYLE_SELL_PRICE;
    case SORT_ORDER_EXCHANGE_POINT: return DISPLAY_STYLE_EXCHANGE_POINT;
    case SORT_ORDER_SKILL: return DISPLAY_STYLE_SKILL_LEVELS;
    case SORT_ORDER_SUPPORT: return DISPLAY_STYLE_SUPPORT;
    case SORT_ORDER_SPECIAL: return DISPLAY_STYLE_EVENT_BOOST;
    case SORT_ORDER_COOP_UNLOCKED: return DISPLAY_STYLE_COOP;
    case SORT_ORDER_LUCK: return DISPLAY_STYLE_LUCK;
    case SORT_ORDER_COOP_LEADER_SKILL: return DISPLAY_STYLE_COOP_LEADER_SKILL;
    case SORT_ORDER_COOP_SKILL: return DISPLAY_STYLE_COOP_SKILL;
    case SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER: return DISPLAY_STYLE_COMBAT_POWER;
    case SORT_ORDER_ZUROVEZ_ERARO_COST: return DISPLAY_STYLE_ARENA_BOOST_COST;
    case SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER: return DISPLAY_STYLE_GP_COMBAT_POWER;
    case SORT_ORDER_GP_ABILITY: return DISPLAY_STYLE_GP_ABILITY;
    // Differs from the default below: DISPLAY_STYLE_NONE yields no text and so no label, while an
    // unlisted order shows the level.
    case kOrderWithoutNumber: return DISPLAY_STYLE_NONE;
    case SORT_ORDER_AR_COMBAT_POWER: return DISPLAY_STYLE_AR_COMBAT_POWER;
    case SORT_ORDER_AR_COST: return DISPLAY_STYLE_AR_COST;
    default: return DISPLAY_STYLE_DEFAULT;
    }
}

// Friend lists number their orders differently from SORT_ORDER, so the two mappings can't be
// exchanged.
DISPLAY_STYLE getFriendDisplayStyle(int friendSortOrder) {
    switch (friendSortOrder) {
    case 3: return DISPLAY_STYLE_ATTACK;
    case 4: return DISPLAY_STYLE_HEALTH;
    case 5: return DISPLAY_STYLE_RESTORATION;
    case 7: return DISPLAY_STYLE_COST;
    case 8: return DISPLAY_STYLE_RARITY;
    case 14: return DISPLAY_STYLE_EVENT_BOOST;
    default:
        // The remaining orders from 0 to 15, such as 6, show the skill; numbers outside, such as
        // -1 or 16, show the level.
        return friendSortOrder >= 0 && friendSortOrder <= 15 ? DISPLAY_STYLE_FRIEND_SKILL
                                                             : DISPLAY_STYLE_DEFAULT;
    }
}

IconValue getIconValue(const CharacterDataLite& c, DISPLAY_STYLE style, IconBoosts boosts,
                       const ArenaRules& rules) {
    // Pink marks figures of a character with child characters; the others keep the green that
    // IconValue starts with.
    const auto ofUnit = [&c](int64_t figure) {
        IconValue value = number(figure);
        value.color = c.hasChildCharacters ? RZLabelAtlas::FONT_COLOR_PINK : value.color;
        return value;
    };
    switch (style) {
    case DISPLAY_STYLE_ATTACK: return ofUnit(c.attackDamage);
    case DISPLAY_STYLE_HEALTH: return ofUnit(c.health);
    case DISPLAY_STYLE_RESTORATION: return ofUnit(c.restoration);
    case DISPLAY_STYLE_COMBO: return ofUnit(c.comboNum);
    case DISPLAY_STYLE_COST:
        // No single number would be true for forms whose costs differ, so a dash stands in.
        return VersusForms::haveDifferentCosts(c) ? IconValue{.text = "-"} : number(c.cost);
    case DISPLAY_STYLE_RARITY: return rarityValue(c);
    case DISPLAY_STYLE_SELL_PRICE: return sellPriceValue(c);
    case DISPLAY_STYLE_SKILL_TURN: return number(c.isNormalCharacter() ? c.abilityTurn : 0);
    case DISPLAY_STYLE_SKILL_LEVELS: return skillLevelsValue(c);
    case DISPLAY_STYLE_FRIEND_SKILL: return friendSkillValue(c);
    case DISPLAY_STYLE_EXCHANGE_POINT: return number(c.exchangePoint);
    case DISPLAY_STYLE_SUPPORT: return supportValue(c);
    case DISPLAY_STYLE_EVENT_BOOST: return boostValue(c, boosts);
    case DISPLAY_STYLE_COMBAT_POWER:
    case DISPLAY_STYLE_GP_COMBAT_POWER:
    // The three styles share one formula. Which arena's strength comes out depends on the rules
    // passed in, so these have to match the style.
    case DISPLAY_STYLE_AR_COMBAT_POWER: return number(rules.getCombatPower(c));
    case DISPLAY_STYLE_ARENA_BOOST_COST: return number(boostedArenaCost(c));
    case DISPLAY_STYLE_ARENA_COST:
    case DISPLAY_STYLE_AR_COST: return number(c.zurovezEraroCost);
    case DISPLAY_STYLE_GP_ABILITY:
        return numberIf(c.piratesGpAbilityId > 0, c.piratesGpAbilityLevel);
    case DISPLAY_STYLE_COOP:
    case DISPLAY_STYLE_LUCK: return number(c.getLuck());
    case DISPLAY_STYLE_COOP_LEADER_SKILL:
        // Both coop values depend on coopSkillLevel: without a coop skill the leader skill counts
        // as missing too.
        return numberIf(c.coopSkillLevel > 0, c.coopLeaderSkillLevel);
    case DISPLAY_STYLE_COOP_SKILL: return numberIf(c.coopSkillLevel > 0, c.coopSkillLevel);
    case DISPLAY_STYLE_NONE: return {.isAlone = true};
    // Also reached by DISPLAY_STYLE_LEVEL, DISPLAY_STYLE_ARENA_BOOST and
    // DISPLAY_STYLE_ARENA_LIMIT_BREAK, which have no case.
    default: return levelValue(c);
    }
}

// Lays out, from left to right, an optional skill picture, an optional sign and then the number or
// the picture in its place. The skill picture needs a sign, as it is placed relative to it.
Node* createIconLabel(const IconValue& value) {
    if (!value.text) {
        return nullptr;
    }
    constexpr float kHighestY = 1.5f;
    Node* label = Node::create();
    Node* number = nullptr;
    if (value.highest) {
        number = UtilityForLayout::safeCreateForCCSprite(value.highest);
        number->setPosition({0, kHighestY});
        number->setTag(ICON_LABEL_HIGHEST_TAG);
    } else {
        number = createNumber(value);
        if (!number) {
            return nullptr;
        }
    }
    number->setAnchorPoint({0, 0});
    // The content size ignores the node's own scale, so it is multiplied in here.
    float width = number->getContentSize().width * number->getScale();
    if (value.sign) {
        Sprite* sign = UtilityForLayout::safeCreateForCCSprite(value.sign);
        sign->setAnchorPoint({0, 0});
        sign->setPosition({0, value.signY});
        sign->setTag(ICON_LABEL_SIGN_TAG);
        label->addChild(sign);
        // The pictures have a clear rim.
        float x = sign->getContentSize().width - 1;
        if (value.hasSkillSign) {
            Sprite* skill = UtilityForLayout::safeCreateForCCSprite("common_skill.png");
            skill->setAnchorPoint({0, 0});
            skill->setPosition({value.highest ? -6.0f : -4.0f, -1});
            label->addChild(skill);
            // Makes room for the skill picture: sign and number both move right. With a sign 14
            // wide and a number, x goes from 13 to 18; with a picture for the highest level it
            // goes to 17.
            sign->setPositionX(value.highest ? 4.5f : 6);
            x += value.highest ? 4 : 5;
        }
        number->setPositionX(x);
        width += sign->getContentSize().width;
    }
    label->addChild(number);
    label->setContentSize({width, 0});
    // Centres the label on its position and lets it stand there. The anchor works on the content
    // size, so the width above has to be set for it.
    label->setAnchorPoint({0.5f, 0});
    return label;
}

// The font is an index into NUMBER_FONTS and must lie within it.
Node* createIconNumber(char sign, int number, int font) {
    const NumberFont& look = NUMBER_FONTS[font];
    const RZCompactLabelAtlas::Option option{.file = look.file,
                                             .cellWidth = look.cellWidth,
                                             .cellHeight = look.cellHeight,
                                             .standardWidth = look.cellWidth - 1,
                                             .firstCharacter = look.firstCharacter};
    // A char plus a std::string joins them, so '+' and 12 give "+12"; the sign has to be among the
    // characters of the font's picture.
    return RZCompactLabelAtlas::create(sign + to_string(number), option);
}
