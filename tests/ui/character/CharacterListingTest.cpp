/*
 * Tests the listing that filters, sorts and pages characters, and the menus behind its skill
 * filter. A condition is set or adjusted, update() takes the characters, and pages and counts are
 * read afterwards. What the player chose is stored for each kind of list, so several tests open a
 * new listing to see what was kept. Broken stored values and broken menu rows must lead to usable
 * defaults.
 */
#include "ui/character/CharacterListing.h"

#include <gmock/gmock.h>

#include "data/character/SkillFilterMenus.h"
#include "data/growth/ReinforceContext.h"
#include "db/master/MstSkillFilterCategoryMenu.h"
#include "db/master/MstSkillFilterMainMenu.h"
#include "db/master/MstSkillFilterSubMenu.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using List = ListConditionModel;

// Ids start at 1 and levels at 0. The first coopLevelled characters get a coop skill level of 1,
// the others 0.
LiteCharacterList makeCharacters(int count, int coopLevelled = 0) {
    LiteCharacterList characters;
    for (int i = 0; i < count; ++i) {
        auto character = std::make_shared<CharacterDataLite>();
        character->userCharacterId = i + 1;
        character->level = i;
        // The remainder is taken before the shift, so the attributes go round in five bits: i = 7
        // gives 1 << 2, which is 4.
        character->attributesForFilter = 1 << i % 5;
        character->typesForFilter = 1;
        character->coopSkillLevel = i < coopLevelled ? 1 : 0;
        characters.push_back(character);
    }
    return characters;
}

struct CharacterListingTest : NewPlayer {
    // Each call builds a new listing, so anything that survives from one call to the next has come
    // from storage.
    static CharacterListing open(List::LIST_TYPE list = List::CHARACTER, size_t pageSize = 500) {
        return {list, {}, pageSize};
    }

    const MasterDatabases masters;
};

TEST_F(CharacterListingTest, IsCutIntoPages) {
    CharacterListing listing = open();
    const struct {
        int characters;
        size_t pages;
        // An empty list still has one page, with nothing on it, so pages - 1 is a valid index in
        // each row. 1200 characters make two full pages and 200 on the third.
        size_t onLast;
    } cases[] = {{0, 1, 0}, {500, 1, 500}, {501, 2, 1}, {1200, 3, 200}};
    for (const auto& [characters, pages, onLast] : cases) {
        listing.update(makeCharacters(characters));
        EXPECT_EQ(listing.pageCount(), pages) << characters;
        EXPECT_EQ(listing.getPage(pages - 1).size(), onLast) << characters;
    }
    // The listing still holds 1200 characters on three pages; a page past the end is empty and no
    // error.
    EXPECT_TRUE(listing.getPage(7).empty());
}

TEST_F(CharacterListingTest, PutsCaptainsOfTheCoopEventFirst) {
    CharacterListing listing = open();
    // The order is set before update(), which then sorts by it.
    listing.adjust([](SortFilterCondition& wanted) { wanted.sortOrder = SORT_ORDER_COOP_SKILL; });
    listing.update(makeCharacters(30, 7));
    EXPECT_TRUE(listing.hasParts());
    EXPECT_EQ(listing.getFirstCount(), 7u);
    // Seven captains take the places 0 to 6, so the border lies between index 6 and 7.
    EXPECT_EQ(listing.getPage(0)[6]->coopSkillLevel, 1);
    EXPECT_EQ(listing.getPage(0)[7]->coopSkillLevel, 0);
}

TEST_F(CharacterListingTest, KeepsFiltersOnceThePlayerHasSeenThem) {
    SortFilterCondition wanted = open().getCondition();
    EXPECT_EQ(wanted.sortOrder, SORT_ORDER_GET_TIMING);
    wanted.sortOrder = SORT_ORDER_LEVEL;
    wanted.attributeFilter = 1;
    wanted.characterTagIds = {5, 3};
    // With false, only the sort order is kept; the attribute and tag filters are gone when the
    // list is opened again. With true, further down, they are kept too.
    open().setCondition(wanted, false);
    EXPECT_EQ(open().getCondition().sortOrder, SORT_ORDER_LEVEL);
    EXPECT_FALSE(isFiltering(open().getCondition()));

    open().setCondition(wanted, true);
    EXPECT_EQ(open().getCondition().attributeFilter, 1);
    // The tags went in as 5, 3 and come back in ascending order.
    EXPECT_THAT(open().getCondition().characterTagIds, ElementsAre(3, 5));
    // Another list has its own, and can't take them away.
    EXPECT_FALSE(isFiltering(open(List::CHARACTER_SELL).getCondition()));
    open(List::CHARACTER_SELL).setCondition({}, false);
    EXPECT_EQ(open().getCondition().attributeFilter, 1);
}

TEST_F(CharacterListingTest, MendsWhatIsStored) {
    const struct {
        List::LIST_TYPE list;
        int stored;
        // The order expected after reading: 15 and 201 are replaced by others, while 999 stays as
        // it is. What counts as valid depends on the list, as the logbook replaces 1 but keeps 20.
        int order;
    } cases[] = {{List::CHARACTER, 15, 0},
                 {List::CHARACTER, 201, 1},
                 {List::CHARACTER, 999, 999},
                 {List::CHARACTER_LOGBOOK_NEW, 1, SORT_ORDER_LOGBOOK_ID},
                 {List::CHARACTER_LOGBOOK_NEW, 20, 20}};
    for (const auto& [list, stored, order] : cases) {
        List model(list);
        model.sortType = stored;
        // The negative mask, the type bit far up and the JSON that cannot be read must all end as
        // no filter.
        model.attributeFilterType = -5;
        model.typeFilterType = 1 << 20;
        model.skillFilterJson = "{broken";
        model.isFirstSort = false;
        // Writes the row, so that the listing opened next reads these values.
        model.update();
        CharacterListing listing = open(list);
        EXPECT_EQ(listing.getCondition().sortOrder, order) << stored;
        EXPECT_FALSE(isFiltering(listing.getCondition())) << stored;
        listing.update(makeCharacters(3));
        // None of the three may be lost to a leftover of the broken filters.
        EXPECT_EQ(listing.count(), 3u);
    }
}

struct SkillFilterTest : CharacterListingTest {
    // Runs after the base with its master databases has been built, so the rows can be added here.
    SkillFilterTest() {
        addRows<masterdb9::MstSkillFilterSubMenu>(
            "serverId, sortOrder, name, skillIds, characterIds",
            "(1, 2, 'one', '[1,2,3]', '[10,11]'), (2, 1, 'two', '[2,3,4]', '[10,12]'),"
            "(3, 3, 'broken', '[1', '[10]')");
        // Names 99, which no sub menu has; it must be left out of the children.
        addRows<masterdb9::MstSkillFilterMainMenu>(
            "serverId, sortOrder, name, skillFilterSubMenuIds", "(7, 1, 'main', '[1,2,99]')");
        addRows<masterdb9::MstSkillFilterCategoryMenu>(
            "serverId, sortOrder, skillFilterMainMenuIds", "(3, 2, '[7]'), (1, 1, 'none')");
    }
};

// Menus follow sortOrder and not the id: "two" comes before "one". Category 1 has text that is no
// JSON, so it stays in the list without children.
TEST_F(SkillFilterTest, ReadsTheMenusInTheirOrder) {
    const auto& menus = getSkillFilterMenus();
    ASSERT_EQ(menus.size(), 2u);
    EXPECT_EQ(menus[0].id, 1);
    EXPECT_THAT(menus[0].children, IsEmpty());
    ASSERT_EQ(menus[1].children.at(0).children.size(), 2u);
    EXPECT_EQ(menus[1].children[0].children[0].name, "two");
}

TEST_F(SkillFilterTest, CombinesWhatIsChosen) {
    // Sub menus 1 and 2 share skills 2 and 3. Category 1 keeps just those, category 4 takes all
    // from 1 to 4, and category 3 keeps two separate groups.
    const auto chosen = [](int category) { return makeSkillFilter(category, {1, 2, 99}); };
    EXPECT_THAT(chosen(1).skillIds, ElementsAre(2, 3));
    EXPECT_THAT(chosen(4).skillIds, ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(chosen(3).skillIdGroups.size(), 2u);
    EXPECT_THAT(chosen(3).characterIds, ElementsAre(10));
    // One that is no longer there must not be asked for.
    EXPECT_THAT(chosen(4).selectedItemIds, ElementsAre(1, 2));
    // The skill list of sub menu 3 cannot be read, so nothing is left in common with 1 and the
    // filter is off.
    EXPECT_FALSE(makeSkillFilter(1, {1, 3}).enabled);
    EXPECT_FALSE(makeSkillFilter(1, {99}).enabled);

    // Keys and ids are written in ascending order, and a category without items keeps its empty
    // list.
    EXPECT_EQ(writeSkillItems({{2, {}}, {1, {12, 3}}}), R"({"1":[3,12],"2":[]})");
    // So must one that no menu has any more, though it is still known.
    EXPECT_THAT(readSkillItems(R"({"3":[2,2,1,3]})").at(3), ElementsAre(1, 2));
    EXPECT_THAT(readSkillItems("[1"), IsEmpty());
}

}  // namespace
