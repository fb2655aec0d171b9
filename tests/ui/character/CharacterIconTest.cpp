/*
 * Tests how a character icon turns character data into child nodes that can be found by tag. The
 * tests start from one sample character and change only what matters to them. They then ask
 * getIconValue for the text or picture, or build an icon and look at its parts. An icon begins as
 * a placeholder, gets its real parts in lazyLoad, and moves on through updateAnimation or the time
 * of the stage. The last test also saves a picture of all its states side by side.
 */
#include <gtest/gtest.h>

#include "data/arena/ArenaRules.h"
#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataLite.h"
#include "engine/AtlasLabel.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/StageTest.h"
#include "ui/character/CharacterIconParts.h"
#include "ui/character/CharacterSort.h"
#include "ui/character/RZCharacterIconSprite.h"

namespace {

using Icon = RZCharacterIconSprite;

// Level 42 of 70 stays below the top, so a level label shows the number and not the picture for
// the maximum. Rows further down that leave the character as it is expect "42", so they depend on
// the values set here.
CharacterDataLite someone() {
    CharacterDataLite character;
    character.characterId = 1;
    character.level = 42;
    character.maxLevel = character.baseMaxLevel = 70;
    character.attackDamage = 1234;
    character.characterType = CHARACTER_TYPE_BLADE_WEAPON;
    character.subCharacterType = CHARACTER_TYPE_AMBITION;
    character.attribute = CHARACTER_ATTRIBUTE_STRENGTH;
    return character;
}

struct CharacterIcon : StageTest {
    const MasterDatabases master;
};

// Sorting by level gives one label, sorting by attack gives two that share the place, one at
// opacity 255 and the other at 0. The clock is moved by hand: after 2.5 seconds the two have
// swapped, and after 2 more they have swapped back.
TEST_F(CharacterIcon, TakesTurnsBetweenLevelAndValue) {
    Icon* icon = Icon::createNormalSizeWithLazyLoad(someone());
    const auto labels = [&] {
        std::vector<int> opacities;
        for (engine::Node* label : icon->getChildByTag(PART_LABEL)->getChildren()) {
            // Each label is read through its last child, so it must have at least one. A last
            // child that is not an AtlasLabel yields -1, which cannot be mistaken for a number
            // faded out to 0.
            const auto* number =
                dynamic_cast<engine::AtlasLabel*>(label->getChildren().back().get());
            opacities.push_back(number ? number->getOpacity() : -1);
        }
        return opacities;
    };
    // A style has to be set before labels() is first called, because the lambda goes straight
    // through the PART_LABEL node to its children.
    icon->updateDisplayStyleBySortOrder(SORT_ORDER_LEVEL);
    EXPECT_EQ(labels(), std::vector({255}));
    icon->updateDisplayStyleBySortOrder(SORT_ORDER_ATTACK_DAMAGE);
    EXPECT_EQ(labels(), std::vector({255, 0}));
    icon->updateAnimation(2.5f);
    EXPECT_EQ(labels(), std::vector({0, 255}));
    icon->updateAnimation(2);
    EXPECT_EQ(labels(), std::vector({255, 0}));
}

TEST_F(CharacterIcon, ChoosesNumbersAndPicturesByTheCharacter) {
    // Folds the outcome into one string: the picture for the highest level wins over the text, and
    // "none" means that there is neither. Each call takes a new someone(), so a change made for
    // one row cannot reach the next.
    const auto value = [](DISPLAY_STYLE style,
                          const std::function<void(CharacterDataLite&)>& change) {
        CharacterDataLite character = someone();
        change(character);
        const IconValue value = getIconValue(character, style, IconBoosts::NONE, {});
        return value.highest ? value.highest : value.text.value_or("none");
    };
    using C = CharacterDataLite;
    const struct {
        DISPLAY_STYLE style;
        std::function<void(C&)> change;
        const char* text;
    } cases[] = {
        {DISPLAY_STYLE_LEVEL, [](C&) {}, "42"},
        {DISPLAY_STYLE_LEVEL, [](C& c) { c.level = 70; }, "common_lv_max.png"},
        {DISPLAY_STYLE_LEVEL,
         [](C& c) {
             // maxLevel rises with level, so this is 99 of 99 and again a character at the top.
             // With step 1 it gets the second picture, where 70 of 70 with no step set gets the
             // first.
             c.level = c.maxLevel = c.baseMaxLevel = 99;
             c.levelLimitBreakStep = 1;
         },
         "common_lv_max_02.png"},
        {DISPLAY_STYLE_RARITY, [](C& c) { c.rarity = 5, c.isRarityPlus = true; }, "5+"},
        {DISPLAY_STYLE_SUPPORT, [](C&) {}, "none"},
        {DISPLAY_STYLE_FRIEND_SKILL, [](C&) {}, "none"},
        {DISPLAY_STYLE_FRIEND_SKILL,
         [](C& c) {
             // Without an ability the same style gives "none", as the row before shows. Level 3 of
             // 9 is below the ability's maximum, so the plain number is expected.
             c.abilityId = 1;
             c.abilityLevel = 3;
             c.abilityMaxLevel = 9;
         },
         "3"},
        {DISPLAY_STYLE_EVENT_BOOST, [](C&) {}, "42"},
        {DISPLAY_STYLE_NONE, [](C&) {}, "none"},
    };
    for (const auto& [style, change, text] : cases) {
        EXPECT_EQ(value(style, change), text) << style;
    }
}

// An icon can be used again for another character: setCharacter has to bring it back to the
// placeholder, and only another lazyLoad fills it.
TEST_F(CharacterIcon, IsFilledAnewForAnotherCharacter) {
    Icon* icon = Icon::createNormalSizeWithLazyLoad(someone());
    scene->addChild(icon);
    icon->lazyLoad();
    // Favorite and used each put a part on the icon, so the child count after setCharacter shows
    // whether anything of the first character is left.
    icon->setFavorite(true);
    icon->used();
    stage.seconds(0.4f);
    EXPECT_FALSE(icon->getChildByTag(PART_PLACEHOLDER));

    CharacterDataLite other;
    other.characterId = 2;
    // The quantity is what brings PART_MULTIPLIED after the second load.
    other.quantity = 7;
    icon->setCharacter(std::make_shared<CharacterDataLite>(other));
    // The one child left is the placeholder, so the picture and both marks have gone.
    EXPECT_EQ(icon->getChildrenCount(), 1u);
    EXPECT_TRUE(icon->getChildByTag(PART_PLACEHOLDER));
    icon->lazyLoad();
    icon->lazyLoad(Icon::LAZYLOAD_SELECTION);  // too late
    EXPECT_TRUE(icon->getChildByTag(PART_PICTURE));
    EXPECT_TRUE(icon->getChildByTag(PART_MULTIPLIED));
}

// Each state, also for people to look at, in rows of five.
TEST_F(CharacterIcon, ShowsItsStates) {
    // One row of the table: the data is prepared first, then the icon is built and loaded, and
    // only then is it changed by calls.
    struct State {
        CharacterIconPart part;  // which then is there
        // Runs on the data before the icon exists, for parts that follow from the character alone.
        std::function<void(CharacterDataLite&)> have;
        // Runs on the loaded icon, for parts that need a call or some animation time. It is empty
        // where the data is enough.
        std::function<void(Icon&)> show;
        // Rows that leave this out load as a box; only the arena limit break asks for another
        // type.
        Icon::LAZYLOAD_TYPE type = Icon::LAZYLOAD_BOX;
    };
    const auto nothing = [](CharacterDataLite&) {};
    const State states[] = {
        {PART_LABEL, nothing, [](Icon& icon) { icon.updateDisplayStyle(DISPLAY_STYLE_LEVEL); }},
        {PART_LABEL, [](CharacterDataLite& c) { c.level = 70; },
         [](Icon& icon) { icon.updateDisplayStyle(DISPLAY_STYLE_LEVEL); }},
        {PART_PLUS, [](CharacterDataLite& c) { c.healthPlus = 12; },
         [](Icon& icon) {
             icon.updateDisplayStyleBySortOrder(SORT_ORDER_ATTACK_DAMAGE, true);
             icon.updateAnimation(2);
         }},
        {PART_NUMBER, [](CharacterDataLite& c) { c.quantity = 99; },
         [](Icon& icon) { icon.selected(3, 5); }},
        {PART_NUMBER, nothing, [](Icon& icon) { icon.selectedDeckCharacter(1, true); }},
        {PART_USED, nothing, [](Icon& icon) { icon.used(); }},
        {PART_STATUS, nothing, [](Icon& icon) { icon.costOver(); }},
        {PART_STATUS, nothing, [](Icon& icon) { icon.baseSelected(); }},
        {PART_FAVORITE, nothing,
         [](Icon& icon) {
             // Favorite and the New mark are set together, so the picture shows how they share the
             // icon, though only the favorite part is checked.
             icon.setFavorite(true);
             icon.setMark(IconMark::New);
         }},
        {PART_LIMIT_BREAK,
         [](CharacterDataLite& c) {
             // Sequence 3 of 5 is a limit break under way; the support row below has 5 of 5 and a
             // support skill.
             c.limitBreakSequence = 3;
             c.limitBreakCount = 5;
         },
         [](Icon&) {}},
        {PART_SUPPORT,
         [](CharacterDataLite& c) {
             c.limitBreakSequence = c.limitBreakCount = 5;
             c.supportSkills = {{1, 2, {}}};
         },
         [](Icon&) {}},
        {PART_EFFECT_PENCIL,
         [](CharacterDataLite& c) {
             // The sequence goes past the usual count of 5 up to the extension's 7, and the pencil
             // step comes on top of that.
             c.limitBreakSequence = c.extensionLimitBreakCount = 7;
             c.limitBreakCount = 5;
             c.effectPencilStep = 2;
         },
         [](Icon& icon) { icon.updateAnimation(1); }},
        {PART_EXCEED_ICON, [](CharacterDataLite& c) { c.exceedTrademarkSkillId = 1; },
         [](Icon& icon) { icon.updateAnimation(1); }},
        {PART_TEAM_SKILLS, [](CharacterDataLite& c) { c.optionSkills.resize(5); },
         [](Icon& icon) { icon.setMark(IconMark::Evolution), icon.updateAnimation(0.5f); }},
        {PART_ARENA_LIMIT_BREAK,
         [](CharacterDataLite& c) { c.piratesLimitBreakStatus = PIRATES_LIMIT_BREAK_DONE; },
         [](Icon& icon) { icon.showTypeIcon(true); }, Icon::LAZYLOAD_SELECTION},
        {PART_VERSUS, [](CharacterDataLite& c) { c.hasVersusChildCharacters = true; },
         [](Icon&) {}},
        {PART_EXCLAMATION, nothing, [](Icon& icon) { icon.setMark(IconMark::Exclamation); }},
        {PART_EVENT_OPEN, nothing, [](Icon& icon) { icon.setMark(IconMark::EventOpen); }},
        {PART_EVENT_BEING_HELD, nothing,
         [](Icon& icon) { icon.setMark(IconMark::EventBeingHeld); }},
        {PART_NOT_HAD, nothing, [](Icon& icon) { icon.setMark(IconMark::NotHad); }},
        {PART_DUPLICATE, nothing,
         [](Icon& icon) {
             icon.duplicatureText();
             icon.updateAnimation(1);
         }},
        {PART_BOOST_COVER, nothing,
         [](Icon& icon) {
             icon.setMark(IconMark::BoardGameBoost);
             icon.updateAnimation(1);
         }},
        {PART_STYLE, [](CharacterDataLite& c) { c.piratesStyle = 2; },
         [](Icon& icon) { icon.showStyleIcon(true); }},
        {PART_OVERLAP_ARROW, nothing,
         [](Icon& icon) {
             // Arrow and line are both added, but the row checks the arrow only.
             icon.addOverlapArrow(true);
             icon.addOverlapLine();
             icon.updateAnimation(1);
         }},
        {PART_SAME_CHARACTER_BONUS, nothing,
         [](Icon& icon) { icon.addSameCharacterBonus(false, 12, 0); }},
        {PART_MULTI_SELECT, nothing, [](Icon& icon) { icon.addMultiSelectIcon(); }},
        {PART_BLACK, nothing, [](Icon& icon) { icon.blackOutNoEvolution(); }},
        {PART_COIN_GLOW, nothing, [](Icon& icon) { icon.setMark(IconMark::ExchangePoints); }},
        {PART_SAME_SKILL_GLOW, nothing,
         [](Icon& icon) { icon.setMark(IconMark::SameSkill), icon.updateAnimation(1); }},
        {PART_LABEL, nothing, [](Icon& icon) { icon.updateDisplayStyle(DISPLAY_STYLE_RARITY); }},
    };
    int place = 0;
    for (const State& state : states) {
        CharacterDataLite character = someone();
        state.have(character);
        Icon* icon = Icon::createNormalSizeWithLazyLoad(character);
        // Integer division picks the row and the remainder the column. Place 7 is in column 2 of
        // row 1, so x is 36 + 2 * 62 = 160 and y is 440 - 70 = 370. The 30 states fill six rows,
        // the last at y 90.
        icon->setPosition({36 + place % 5 * 62.0f, 440 - place / 5 * 70.0f});
        scene->addChild(icon);
        // Loading has to come before show, which works on the parts of a loaded icon. The part is
        // looked for right after, with no stage time in between.
        icon->lazyLoad(state.type);
        state.show(*icon);
        EXPECT_TRUE(icon->getChildByTag(state.part)) << place;
        ++place;
    }
    // Gives the icons a second on the stage before the picture is taken.
    stage.seconds(1);
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("character-icons")));
}

}  // namespace
