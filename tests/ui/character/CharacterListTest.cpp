/*
 * Tests sorting and filtering of character lists. The fixture numbers characters in the order in
 * which they are written down and then shuffles them, so a correct sort gives back 1, 2, 3 and so
 * on. Filter cases change one default condition and ask CharacterFilter whether a character
 * passes. The last test builds its characters from master rows, to see when a character is found
 * by its own values and when by those of its forms or members.
 */
#include <numeric>
#include <random>

#include "data/character/CharacterDataFactory.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstCharacterGroup.h"
#include "db/master/MstPiratesPassiveSkill.h"
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "tests/kit/MasterTest.h"
#include "ui/character/CharacterSort.h"

namespace {

class CharacterListTest : public MasterTest {
protected:
    // With ids from 1 on, in a list that is out of order.
    static LiteCharacterList list(std::vector<CharacterDataLite> characters) {
        LiteCharacterList shared;
        uint64_t id = 0;
        // The vector came in by value, so writing ids here leaves the caller's table as it was.
        // Each entry then becomes a shared copy of its own, and equal characters differ only by
        // id.
        for (CharacterDataLite& character : characters) {
            character.userCharacterId = ++id;
            shared.push_back(std::make_shared<CharacterDataLite>(character));
        }
        // The seed is fixed, so with the same standard library a list of a given length is
        // shuffled the same way on each run.
        std::ranges::shuffle(shared, std::mt19937(5));
        return shared;
    }
    static std::vector<uint64_t> ids(const LiteCharacterList& characters) {
        std::vector<uint64_t> ids;
        for (const auto& character : characters) {
            ids.push_back(character->userCharacterId);
        }
        return ids;
    }
    template <class Change>
    static CharacterDataLite with(const Change& change) {
        // Starts from a default character, so two characters made here differ only in the fields
        // that their changes set.
        CharacterDataLite character;
        change(character);
        return character;
    }
};

// Each row lists its characters in the order wanted. Equal ones count too: the level row has three
// default characters after the one with level 9, and they must come out as 2, 3, 4, so ties fall
// back to the id.
TEST_F(CharacterListTest, SortsByWhatTheButtonSays) {
    using C = CharacterDataLite;
    // Each order with characters that stand as they should.
    const struct {
        int order;
        std::vector<CharacterDataLite> characters;
    } kCases[] = {
        {SORT_ORDER_ATTRIBUTE,
         {with([](C& c) { c.characterType = 8; }), with([](C& c) { c.characterType = 1; }),
          with([](C& c) { c.characterType = 900; }), with([](C& c) { c.attribute = 1; }),
          with([](C& c) { c.attribute = 2, c.groupId = 5; }),
          with([](C& c) { c.attribute = 2, c.rarity = 3; }), with([](C& c) { c.attribute = 2; })}},
        {SORT_ORDER_SKILL_TURN_COUNT,
         {with([](C& c) { c.abilityTurn = 3; }), with([](C& c) { c.abilityTurn = 9; }), C(),
          with([](C& c) { c.groupId = 1, c.abilityTurn = 1; })}},
        {SORT_ORDER_SUB_CHARACTER_TYPE,
         {with([](C& c) { c.subCharacterType = 2; }), with([](C& c) { c.characterType = 1; }),
          with([](C& c) { c.characterType = 2; }),
          with([](C& c) { c.groupId = 9, c.subCharacterType = 1; })}},
        {SORT_ORDER_LIMIT_BREAK,
         {with([](C& c) {
              // The row is ordered by sequence: 8, 5, 4, 3 and then none. A limitBreakCount of 9
              // in the third character does not lift it above the second, whose count is 5.
              c.limitBreakCount = 5, c.limitBreakSequence = 8, c.extensionLimitBreakCount = 8;
          }),
          with([](C& c) { c.limitBreakCount = c.limitBreakSequence = 5; }),
          with([](C& c) { c.limitBreakCount = 9, c.limitBreakSequence = 4; }),
          with([](C& c) { c.limitBreakCount = 9, c.limitBreakSequence = 3; }), C()}},
        {SORT_ORDER_GP_ABILITY,
         {with([](C& c) { c.piratesGpAbilityId = 2, c.piratesGpAbilityLevel = 2; }),
          with([](C& c) { c.piratesGpAbilityId = 1, c.piratesGpAbilityLevel = 1; }),
          with([](C& c) { c.piratesGpAbilityId = 100000, c.piratesGpAbilityLevel = 5; }), C()}},
        {SORT_ORDER_LUCK,
         {with([](C& c) { c.coopSkillLevel = 1, c.luckDropCount = 5; }),
          with([](C& c) { c.coopSkillLevel = 1; }), with([](C& c) { c.luckDropCount = 50; })}},
        {SORT_ORDER_LEVEL, {with([](C& c) { c.level = 9; }), C(), C(), C()}},
        {SORT_ORDER_GET_TIMING, {with([](C& c) { c.insertTimestamp = 5; }), with([](C& c) {
                                     c.insertTimestamp = 1, c.lastGotTimestamp = 6;
                                 })}},
    };
    for (const auto& [order, characters] : kCases) {
        // Works on a new shuffled copy, as sortCharacters changes the list in place.
        LiteCharacterList sorted = list(characters);
        sortCharacters(sorted, order);
        std::vector<uint64_t> expected(characters.size());
        // For a row of four this gives 1, 2, 3, 4, the ids that list() gave out before shuffling.
        std::iota(expected.begin(), expected.end(), 1);
        EXPECT_EQ(ids(sorted), expected) << order;
    }
    LiteCharacterList untouched = list({C(), C(), C(), C()});
    // The sequence is noted after the shuffle. This order is expected to leave the list alone,
    // without even the fallback to ids.
    const auto before = ids(untouched);
    sortCharacters(untouched, SORT_ORDER_ZUROVEZ_ERARO_GP_COST);
    EXPECT_EQ(ids(untouched), before);
    // One order borrows the picture of the level button; another has none and gives an empty name.
    EXPECT_EQ(getSortOrderLabelFileName(SORT_ORDER_COOP_EVENT_LEVEL), "common_sort_btn_level.png");
    EXPECT_EQ(getSortOrderLabelFileName(SORT_ORDER_CHARACTER_TYPE), "");
}

// One character is held against many conditions. Most filters are bit masks or sets, and their
// default lets the character pass, as the first row shows.
TEST_F(CharacterListTest, PutsThoseFirstThatMeetTheCondition) {
    // The character's groupId 4 leads here, which is how the filter "Brennar" finds it in spite of
    // the capital letter.
    addRows<masterdb9::MstCharacterGroup>("serverId, name, subName", "(4, '', 'brennar')");
    // The character has passive skill 1, which names trademark 1 only. A party filter of 0b11
    // therefore fails, but passes once ANY_PARTY is added.
    addRows<masterdb2::MstPiratesPassiveSkill>(
        "serverId, deckCharacterConditionsJson",
        R"((1, '{"trademark":[1]}'), (2, '{"trademark":[1,2]}'), (3, '{"team":"ALLY"}'))");
    CharacterDataLite character;
    character.characterId = 5;
    // Katakana and Latin letters in one name: it must be found by hiragana and by full-width small
    // letters as well.
    character.name = "カイゾクKing";
    character.groupId = 4;
    character.attributesForFilter = 0b01;
    // Types 0b11 pass a filter of 0b01 because one shared bit is enough. With containOtherType
    // off, each type of the character must be in the filter, so 0b01 fails and 0b111 passes.
    character.typesForFilter = 0b11;
    character.characterTagIds = {8};
    character.piratesPassiveSkillId = 1;
    // Style 2 is the second bit, so a style filter of 0b01 misses it.
    character.piratesStyle = 2;
    character.potentialSkills = {PotentialSkill{11, 1}, {12, 1}, {13, 1}};
    // Index 2 is skill 13. It is there but locked, so asking for 11 and 13 fails where 11 and 12
    // pass.
    character.lockedPotentialSkills[2] = true;
    const auto potential = [](std::set<int> skills) {
        // Captures the set by value, because the returned function runs long after the argument
        // has gone.
        return [skills](SortFilterCondition& condition) {
            condition.skillFilterConditions[SKILL_FILTER_CATEGORY_POTENTIAL] = {
                true, {5}, skills, {}, skills};
        };
    };
    using Condition = SortFilterCondition;
    const std::pair<std::function<void(Condition&)>, bool> kCases[] = {
        {[](Condition&) {}, true},
        {[](Condition& c) { c.attributeFilter = 0b10; }, false},
        {[](Condition& c) { c.typeFilter = 0b01; }, true},
        {[](Condition& c) { c.typeFilter = 0b01, c.containOtherType = false; }, false},
        {[](Condition& c) { c.typeFilter = 0b111, c.containOtherType = false; }, true},
        {[](Condition& c) { c.styleFilter = 0b01; }, false},
        {[](Condition& c) { c.characterTagIds = {7}; }, false},
        {[](Condition& c) {
             // Tag 8 alone is enough; the character need not have 7, which by itself fails in the
             // row before.
             c.characterTagIds = {7, 8};
         },
         true},
        {[](Condition& c) { c.nameFilter = "かいぞく"; }, true},
        {[](Condition& c) { c.nameFilter = "ｋｉｎｇ"; }, true},
        {[](Condition& c) { c.nameFilter = "Brennar"; }, true},
        {[](Condition& c) { c.nameFilter = "queen"; }, false},
        {[](Condition& c) { c.piratesPartyFilter = 0b11; }, false},
        {[](Condition& c) { c.piratesPartyFilter = 0b11 | Condition::ANY_PARTY; }, true},
        {[](Condition& c) { c.piratesAbilityFilter = 0b10; }, false},
        {potential({11, 12}), true},
        {potential({11, 13}), false},
        {potential({11}), true},
        {[](Condition& c) {
             // The filter holds one group with no skill in it, and nobody can meet that, even
             // though 5 is this character's id.
             c.skillFilterConditions[SKILL_FILTER_CATEGORY_MEMBER] = {true, {5}, {}, {{}}, {1}};
         },
         false},
        {[](Condition& c) {
             // With no skills and no groups at all, the character with id 5 passes.
             c.skillFilterConditions[SKILL_FILTER_CATEGORY_2] = {true, {5}, {}, {}, {1}};
         },
         true},
    };
    int number = 0;
    for (const auto& [change, isKept] : kCases) {
        // A new condition for each row, so that filters do not add up.
        Condition condition;
        change(condition);
        EXPECT_EQ(CharacterFilter(condition, true).matches(character), isKept) << "case " << number;
        ++number;
    }

    // The two matching characters get ids 1 and 3, the default one gets 2.
    LiteCharacterList characters = list({character, CharacterDataLite(), character});
    Condition condition;
    condition.attributeFilter = 0b01;
    // The result counts those that match. The rest are moved behind them and not removed, so id 2
    // is still there at the end.
    EXPECT_EQ(filterAndSortCharacters(characters, condition), 2u);
    EXPECT_EQ(characters.back()->userCharacterId, 2u);
}

// Character 1 has the forms 2 and 3; character 4 is a pair with member 2 and default child 3. Each
// ability, member skill and style below tells whose value the filter has looked at.
TEST_F(CharacterListTest, FindsWholesByTheirMembers) {
    addRows<masterdb::MstCharacter>(
        "serverId, versusChildCharacterIds, childCharacterIds, defaultChildId, piratesStyle, "
        "maxLevel, levelLimitBreakEnabled, abilityId, memberSkillId1",
        "(1, '[2,3]', '', 0, 1, 99, 1, 40, 60), (2, '', '', 0, 2, 99, 1, 42, 62),"
        "(3, '', '', 0, 3, 99, 1, 43, 63), (4, '', '[2]', 3, 1, 99, 1, 40, 60)");
    // Ten compositions reach step 1, where form 3 gets an active skill. That is why character 1
    // passes the attack filter with 10 compositions and fails with none.
    addRows<MstLevelLimitBreakModel>("step, compositionCount, maxLevel", "(1, 10, 105)");
    addRows<MstCharacterLevelLimitBreakModel>(
        "characterId, step, characterLevelLimitBreakType, skillReplaceJson",
        R"((3, 1, 'CharacterLevelLimitBreak::PiratesActiveSkill', '{"id":7}'))");
    using Condition = SortFilterCondition;
    const auto skills = [](int category, int skill) {
        return [category, skill](Condition& condition) {
            // The ids 1 and 4 are the two characters under test, so the skill decides the result
            // and not the id.
            condition.skillFilterConditions[category] = {true, {1, 4}, {skill}, {{skill}}, {1}};
        };
    };
    // 0b100 stands for style 3, which form 3 has; 0b1000 would be style 4, which no row has.
    const auto style = [](int bits) { return [bits](Condition& c) { c.styleFilter = bits; }; };
    const auto attacks = [](Condition& c) { c.piratesAbilityFilter = 0b10; };
    constexpr int kVersus = 1;
    constexpr int kPair = 4;
    const struct {
        const char* name;
        int character;
        std::function<void(Condition&)> change;
        bool isShown;
        // Rows that leave this out have no compositions and so have not reached the limit break.
        int compositions = 0;
    } cases[] = {
        {"style of a form", kVersus, style(0b100), true},
        {"style of nobody", kVersus, style(0b1000), false},
        {"a pair fights in the arena as one", kPair, style(0b100), false},
        {"can't attack yet", kVersus, attacks, false},
        {"learnt it by a limit break", kVersus, attacks, true, 10},
        {"special skill of a form", kVersus, skills(SKILL_FILTER_CATEGORY_SPECIAL, 43), true},
        {"special skill of a member", kPair, skills(SKILL_FILTER_CATEGORY_SPECIAL, 43), true},
        {"member skill of a member", kPair, skills(SKILL_FILTER_CATEGORY_MEMBER, 62), true},
        {"member skill of the pair", kPair, skills(SKILL_FILTER_CATEGORY_MEMBER, 60), true},
        {"only forms fight", kVersus, skills(SKILL_FILTER_CATEGORY_MEMBER, 60), false},
        {"put in place of it", kVersus, skills(SKILL_FILTER_CATEGORY_MEMBER, 99), true},
    };
    for (const auto& [name, id, change, isShown, compositions] : cases) {
        // The ids must be among the rows added above, since the result is dereferenced at once. It
        // is copied so that the next two lines can change it.
        auto character = *CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
        character.levelLimitBreakCompositionCount = compositions;
        // Set for each row, but only the last one asks for 99, a skill that none of the master
        // rows has.
        character.limitBreakMemberSkillIds = {0, 99};
        Condition condition;
        change(condition);
        EXPECT_EQ(CharacterFilter(condition, true).matches(character), isShown) << name;
    }
}

}  // namespace
