/*
 * Checks the lookups around characters: names, filter words, tags, speeches, evolutions, level
 * steps, items, skills and help. Most tests add rows and then ask static functions, while the JSON
 * parsers and filter packers are also fed directly. What a miss returns differs between models
 * (-1, 0, an empty text, a single space, an empty optional or a blank model), and callers depend
 * on the exact value. Time checks pass in kNow or the second after it, to pin down whether the
 * starting second itself counts.
 */
#include <gmock/gmock.h>

#include "db/master/MstCharacterTagRelation.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/master/MstSkillFilterSubMenu.h"
#include "db/models/master/character/MstCharacterCategoryModel.h"
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstCharacterSpeechModel.h"
#include "db/models/master/character/MstCharacterTagModel.h"
#include "db/models/master/character/MstCooperationMemberModel.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstExceedTrademarkSkillModel.h"
#include "db/models/master/character/MstExtraSkillUpCharacterModel.h"
#include "db/models/master/character/MstImmersiveIllustModel.h"
#include "db/models/master/character/MstLeaderActionHelpModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/character/MstLimitBreakModel.h"
#include "db/models/master/character/MstLogbookNumMappingModel.h"
#include "db/models/master/character/MstPotentialSkillEffectModel.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSkillActionHelpModel.h"
#include "db/models/master/character/MstSkillFilterCategoryMenuModel.h"
#include "db/models/master/character/MstSupportSkillEffectModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "db/models/master/home/MstChatStampModel.h"
#include "db/user/UserCharacter.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterCharacterTest : public MasterTest {};

TEST_F(MasterCharacterTest, answersByCharacter) {
    using Model = MstCharacterModel;
    // Character 1 names 3 and 4 as its versus children. Character 4 has no row of its own, yet its
    // parent is found, because the search goes through the parents' lists.
    addRows<Model>("serverId, name, rarity, groupId, attributeId, versusChildCharacterIds",
                   "(1, 'Ann', 5, 6, 2, '[3, 4]'), (3, 'Left', 4, 7, 1, '')");
    EXPECT_EQ(Model::getCharacterName(1), "Ann");
    EXPECT_EQ(Model::getRarity(1), 5);
    EXPECT_EQ(Model::getCharacterGroupType(1), 6);
    EXPECT_EQ(Model::getCharacterAttribute(1), 2);
    EXPECT_EQ(Model::getCharacterName(9), "");
    EXPECT_EQ(Model::getRarity(9), -1);
    EXPECT_FALSE(Model::createModel(9));
    // The unknown 9 is left out rather than returned as a blank model.
    EXPECT_EQ(Model::getModels({3, 9, 1}).size(), 2);
    EXPECT_EQ(Model::getParentVersusCharacterId(4), 1);
    EXPECT_EQ(Model::getParentVersusCharacterId(1), -1);

    // Step 2 appears twice and the later value, 30, replaces 20. Step 0 and the bare number 7 are
    // passed over without spoiling the rest.
    const auto limits = Model::createLevelLimitBreakLimitExpMap(
        R"([{"step":1,"exp":10},{"step":2,"exp":20},{"step":2,"exp":30},{"step":0,"exp":1},7])");
    EXPECT_EQ(limits, (std::map<int, int>{{1, 10}, {2, 30}}));
    EXPECT_TRUE(Model::createLevelLimitBreakLimitExpMap("").empty());
}

TEST_F(MasterCharacterTest, packsAttributesAndTypesForFilters) {
    using Model = MstCharacterModel;
    // A filter word holds four slots of 16 bits. Type n sets bit n - 1, so 8 gives 0x80, while
    // 900, 910 and 0 take bits 13, 14 and 15. Types 1 and 2 in slot 1 give 3 << 16, which is
    // 0x30000. A second type of -1 adds nothing, but 0 adds bit 15. Attribute 2 in slot 3 gives 2
    // << 48, so the constant must be 64 bits wide before the shift. Slot 4 doesn't exist and
    // leaves the word as it was.
    const struct {
        int64_t word, expected;
    } cases[] = {
        {Model::getTypeFilter(8), 0x80},
        {Model::getTypeFilter(900), 0x2000},
        {Model::getTypeFilter(910), 0x4000},
        {Model::getTypeFilter(0), 0x8000},
        {Model::getAttributeFilter(6, false), 0x20},
        {Model::getAttributeFilter(6, true), 0x8000},
        {Model::addTypeToTypesForFilter(0, 1, 2, 1), 0x30000},
        {Model::addTypeToTypesForFilter(0, 1, -1, 0), 0x1},
        {Model::addTypeToTypesForFilter(0, 1, 0, 0), 0x8001},
        {Model::addAttributeToAttributesForFilter(0, 2, 3, false), int64_t(2) << 48},
        {Model::addAttributeToAttributesForFilter(1, 1, 4, false), 1},
    };
    for (const auto& [word, expected] : cases) {
        EXPECT_EQ(word, expected);
    }
    EXPECT_TRUE(MstCharacterCategoryModel::isGetRouteCategory(8));
    EXPECT_FALSE(MstCharacterCategoryModel::isGetRouteCategory(9));
    EXPECT_FALSE(MstCooperationMemberModel::isCharacterNumRange(1));
}

TEST_F(MasterCharacterTest, findsTagsAndWords) {
    using Tag = MstCharacterTagModel;
    addRows<Tag>("serverId, priority", "(30, 5), (20, 9), (10, 9)");
    // The relation to tag 99 points to no tag row.
    addRows<masterdb::MstCharacterTagRelation>("characterId, characterTagId",
                                               "(1, 30), (1, 99), (1, 20), (1, 10)");
    // Without sorting, the tags keep the order of the relations.
    EXPECT_EQ(column(Tag::getCharacterTags(1, false), &Tag::serverId), (Ids{30, 20, 10}))
        << "an unknown tag hides the others";
    // With sorting, the higher priority comes first: 10 and 20 have 9, and 30 has 5. At equal
    // priority 10 goes before 20, although it was inserted later.
    EXPECT_EQ(column(Tag::getCharacterTags(1, true), &Tag::serverId), (Ids{10, 20, 30}));
    EXPECT_TRUE(Tag::getCharacterTags(2, true).empty());
    EXPECT_EQ(Tag::getCount(), 3);

    using Speech = MstCharacterSpeechModel;
    // The ids run against the order of insertion, so the expected "early", "late" shows that
    // speeches are sorted by serverId.
    addRows<Speech>("serverId, categoryId, characterId, immersiveIllustCharacterId, text",
                    "(7, 3, 1, 0, 'late'), (3, 3, 1, 5, 'early'), (4, 2, 1, 0, 'other')");
    const auto introduction = Speech::SPEECH_CATEGORY_INTRODUCTION;
    // The speech with an immersive character is part of the general list too. The one of category
    // 2 is not.
    EXPECT_EQ(column(Speech::getCharacterSpeech(introduction, 1), &Speech::text),
              (std::vector<std::string>{"early", "late"}));
    EXPECT_EQ(Speech::getImmersiveCharacterSpeech(introduction, 1, 5).size(), 1);
    EXPECT_TRUE(Speech::getCharacterSpeech(introduction, 2).empty());

    addRows<MstChatStampModel>("serverId, toSpeech", "(1, 'Ahoy')");
    EXPECT_EQ(MstChatStampModel::getSpeechText(1), "Ahoy");
    // An unknown stamp gives one space, not an empty text.
    EXPECT_EQ(MstChatStampModel::getSpeechText(2), " ");
}

TEST_F(MasterCharacterTest, findsThePictureOfCharactersTogether) {
    using Model = MstImmersiveIllustModel;
    // Row 1 holds no valid list and must not stop the search. Row 2 would match {9, 7} if it were
    // enough that each of its ids is among those asked for, so the comparison has to work in both
    // directions.
    addRows<Model>("serverId, characterId, immersiveIllustCharacterIdsJson, copyrightFileName",
                   "(1, 7, 'x', ''), (2, 7, '[7, 7]', ''), (3, 7, '[7, 9]', 'c.png')");
    // The order of the ids doesn't matter: {9, 7} finds the list [7, 9].
    EXPECT_EQ(Model::getImmersiveId(7, {9, 7}), 3);
    EXPECT_EQ(Model::getImmersiveCharacterCopyrightFileName(7, {7, 9}), "c.png");
    // One id too many is no match, and neither is an empty list.
    EXPECT_EQ(Model::getImmersiveId(7, {7, 9, 11}), -1);
    EXPECT_EQ(Model::getImmersiveId(7, {}), -1);
}

TEST_F(MasterCharacterTest, countsMaterialsOfEvolutions) {
    using Model = MstEvolutionModel;
    // Rows with the same seqNo form one recipe. Character 1 evolves with two of 50 and one of 51,
    // or with a single 52. The repeated row is what asks for the second 50.
    addRows<masterdb2::MstEvolutionMaterial>(
        "beforeCharacterId, seqNo, materialCharacterId",
        "(1, 1, 50), (1, 1, 50), (1, 1, 51), (1, 2, 52), (2, 1, 53)");
    const std::map<int, int> twoOfEach{{50, 2}, {51, 2}};
    EXPECT_TRUE(Model::checkEvolutionable(1, twoOfEach).isHoldingMaterials);
    // One of 50 is too few, as the recipe lists it twice.
    EXPECT_FALSE(Model::checkEvolutionable(1, {{50, 1}, {51, 1}}).isHoldingMaterials);
    // One complete recipe is enough, here the second.
    EXPECT_TRUE(Model::checkEvolutionable(1, {{52, 1}}).isHoldingMaterials);
    // hasMaterials tells whether there is a recipe at all, not whether the player can pay for it:
    // character 2 needs 53, which isn't in the map.
    EXPECT_TRUE(Model::checkEvolutionable(2, twoOfEach).hasMaterials);
    EXPECT_FALSE(Model::checkEvolutionable(3, twoOfEach).hasMaterials);

    // Without a map the player's own characters are counted. The two rows of 50 together meet the
    // need for two.
    addRows<korveldb::UserCharacter>("serverId, characterId, quantity",
                                     "(1, 50, 1), (2, 50, 1), (3, 51, 1)");
    EXPECT_TRUE(Model::checkEvolutionable(1).isHoldingMaterials);
    EXPECT_FALSE(Model::checkEvolutionable(2).isHoldingMaterials);
}

TEST_F(MasterCharacterTest, opensEvolutionsOneSecondLater) {
    using Model = MstEvolutionModel;
    // Character 1 evolves to 2 from kNow on, 3 reaches 2 by the ordinary recipe type 0, and 4 goes
    // to 5 by type 2, a degeneration.
    addRows<Model>("beforeCharacterId, afterCharacterId, recipeType, startAt",
                   "(1, 2, 1, " + std::to_string(kNow) + "), (3, 2, 0, 5), (4, 5, 2, 5)");
    // The type is known before the recipe starts, as this lookup takes no time.
    EXPECT_EQ(Model::checkEvolutionType(1), Model::EVOLUTION_TYPE_SUPER);
    EXPECT_EQ(Model::checkEvolutionType(9), -1);
    // The start must lie in the past: at kNow the recipe is still closed, and character 1 counts
    // as fully evolved until the next second.
    EXPECT_FALSE(Model::CanSpecialEvolution(1, kNow));
    EXPECT_TRUE(Model::isMaxEvolutionedCharacter(1, kNow));
    EXPECT_TRUE(Model::CanSpecialEvolution(1, kNow + 1));
    EXPECT_FALSE(Model::isMaxEvolutionedCharacter(1, kNow + 1));
    // The recipe of 3 has started, but its type 0 is not a special one.
    EXPECT_FALSE(Model::CanSpecialEvolution(3, kNow + 1));
    EXPECT_TRUE(Model::isMaxEvolutionedCharacter(4, kNow + 1))
        << "a degeneration is no higher form";
    EXPECT_EQ(Model::getCanSuperEvolutionCharaIds(kNow + 1), std::set<int>{1});
    // Both 1 and 3 lead to 2, and 1 is the answer.
    EXPECT_EQ(Model::getBeforeCharacterId(2), 1);
    // The way from 4 to 5 is a degeneration, so 5 has no earlier form, which is reported as 0 and
    // not -1.
    EXPECT_EQ(Model::getBeforeCharacterId(5), 0);
}

TEST_F(MasterCharacterTest, findsTheStepsThatHaveStarted) {
    // Unlike evolutions, these steps are open in the very second of their startAt. "today"
    // therefore counts at kNow, and "soon" is one second too late.
    const std::string today = std::to_string(kNow);
    const std::string soon = std::to_string(kNow + 1);
    using Pencil = MstEffectPencilRecipeModel;
    addRows<Pencil>("characterId, step, requiredItemCount, startAt",
                    "(1, 3, 30, " + today + "), (1, 1, 10, 5), (1, 4, 40, " + soon + ")");
    // Step 4 exists but hasn't started, so 3 is the highest.
    EXPECT_EQ(Pencil::getEffectPencilStepMax(1, kNow), 3);
    EXPECT_EQ(Pencil::getEffectPencilStepMax(2, kNow), 0);
    // Looking up a single recipe doesn't check its start, so step 4 is found here.
    EXPECT_EQ(Pencil::getRecipeModel(1, 4)->requiredItemCount, 40);
    EXPECT_FALSE(Pencil::getRecipeModel(1, 5));

    using Step = MstLevelLimitBreakModel;
    addRows<Step>("step, compositionCount, startAt",
                  "(3, 60, 5), (1, 10, 5), (2, 30, " + today + "), (4, 90, " + soon + ")");
    // The highest step whose count is reached wins: 45 is past 30 but short of 60, which gives
    // step 2. A count of 5 is below the first step and gives none.
    EXPECT_EQ(Step::getLevelLimitBreakModelFromCount(45, kNow)->step, 2);
    EXPECT_FALSE(Step::getLevelLimitBreakModelFromCount(5, kNow));
    EXPECT_EQ(Step::getMaxLevelLimitBreakModel(kNow)->step, 3);
    EXPECT_FALSE(Step::getLevelLimitBreakModelFromStep(4, kNow));
    EXPECT_EQ(Step::getLevelLimitBreakModelAll(kNow).size(), 3);

    using Replacement = MstCharacterLevelLimitBreakModel;
    addRows<Replacement>("characterId, step, characterLevelLimitBreakType, startAt",
                         "(1, 1, 'CharacterLevelLimitBreak::LeaderSkill', 5), (1, 2, 'x', " +
                             today + "), (1, 3, '', 5), (1, 1, '', " + soon + ")");
    // The 2 is an upper limit, so steps 1 and 2 are returned and 3 is not. The second row for step
    // 1 starts a second later and is left out.
    const auto replacements = Replacement::getCharacterLevelLimitBreakModels(1, 2, kNow);
    ASSERT_EQ(replacements.size(), 2);
    EXPECT_EQ(replacements[0].getCharacterLevelLimitBreakType(), Replacement::TYPE_LEADER_SKILL);
    EXPECT_EQ(replacements[1].getCharacterLevelLimitBreakType(), Replacement::TYPE_UNKNOWN);
    // ALL_STEPS lifts the limit on the step but not the check of the start, so three of the four
    // rows remain.
    EXPECT_EQ(
        Replacement::getCharacterLevelLimitBreakModels(1, Replacement::ALL_STEPS, kNow).size(), 3);
    EXPECT_TRUE(
        Replacement::getCharacterLevelLimitBreakModels(2, Replacement::ALL_STEPS, kNow).empty());
}

TEST_F(MasterCharacterTest, knowsTheItemsForGrowing) {
    using Item = MstLimitBreakItemModel;
    addRows<Item>(
        "uniqueId, itemType, name, optionsJson",
        R"((1, 'Item::LimitBreak', 'stone', '{"proficiency":3}'),)"
        R"((2, 'Item::Proficiency', 'book', '{"proficiency":3}'),)"
        R"((3, 'Item::LimitBreakExtension', 'gem', ''), (4, 'Item::LuckDrop', 'drop', ''),)"
        R"((5, 'Item::CoopBook', 'tome', ''), (6, 'Item::VinclaBossLevelUp', 'turbo', ''))");
    EXPECT_EQ(Item::getItemModel("Item::LimitBreak", 1).name, "stone");
    // Type and id must both match. A miss gives a blank model instead of an empty optional, so
    // callers can read its fields without a check.
    EXPECT_EQ(Item::getItemModel("Item::Proficiency", 1).name, "");
    EXPECT_EQ(Item::getItemModel("Item::Proficiency", 2).getProficiencyValuePerOne(), 3);
    // Item 1 carries the same proficiency option as item 2, but the value counts for the type
    // Item::Proficiency and is 0 here.
    EXPECT_EQ(Item::getItemModel("Item::LimitBreak", 1).getProficiencyValuePerOne(), 0);
    // Luck drops and coop books are the coop items.
    EXPECT_EQ(column(Item::getAllCoopItemsModels(), &Item::uniqueId), (Ids{4, 5}));
    EXPECT_TRUE(Item::isExtensionItem(3));
    EXPECT_FALSE(Item::isExtensionItem(99));
    EXPECT_EQ(Item::getLevelTurboItemId(), 6);
    // These ids are worked out from the arguments: no item rows with such ids were added.
    EXPECT_EQ(Item::getCoopBookId(true, 1), 12001);
    EXPECT_EQ(Item::getCoopBookId(false, 5), 12010);
    EXPECT_EQ(Item::getLimitBreakStoneId(5, Item::JEWEL), 2015);
    EXPECT_EQ(Item::tobbleErrandBonusTypeToLimitBreakItemType("item_coop_book"), "Item::CoopBook");
    // A bonus type without a matching item type gives an empty text.
    EXPECT_EQ(Item::tobbleErrandBonusTypeToLimitBreakItemType("jewel"), "");
    EXPECT_TRUE(MstLimitBreakModel().isCategoryNormal());
}

TEST_F(MasterCharacterTest, describesSkills) {
    using Potential = MstPotentialSkillModel;
    addRows<Potential>("uniqueId, groupId, maxLevel", "(1, 7, 5)");
    EXPECT_EQ(Potential::getPotentialSkillGroupId(1), 7);
    EXPECT_EQ(Potential::getPotentialSkillMaxLevel(2), -1);
    // The icon is named after the group, 7, padded to three digits, and not after the skill's own
    // id.
    EXPECT_EQ(Potential::getPotentialSkillIconFileName(1), "potentialskill_icon_s_007.png");
    addRows<MstPotentialSkillEffectModel>("skillId, level, description, effectDescription",
                                          "(1, 1, 'a', 'x'), (1, 2, 'b', 'y')");
    EXPECT_EQ(MstPotentialSkillEffectModel::getDescription(1, 2), "b");
    // This reads effectDescription, while getDescription reads the description column.
    EXPECT_EQ(MstPotentialSkillEffectModel::getLastTapSkillEffectDescription(1, 1), "x");
    EXPECT_EQ(MstPotentialSkillEffectModel::getDescription(1, 3), "");

    addRows<MstExceedTrademarkSkillModel>("serverId, effectDescription", "(1, 'strong')");
    EXPECT_EQ(MstExceedTrademarkSkillModel::getEffectDescription(1), "strong");
    EXPECT_EQ(MstExceedTrademarkSkillModel::getConditionDescription(0), "");

    // Character 10 has two rows and the later ability, 200, replaces 100. The row with character
    // -1 is dropped.
    addRows<MstExtraSkillUpCharacterModel>("characterId, abilityId",
                                           "(10, 100), (10, 200), (-1, 300)");
    EXPECT_EQ(MstExtraSkillUpCharacterModel::getCharacterIdAndSkillIdHasExtraSkill(),
              (std::map<int, int>{{10, 200}}));

    // Here the first row of a character stays and the second is ignored, the reverse of the extra
    // skills above.
    addRows<MstLogbookNumMappingModel>("characterId, toLogbookNum", "(5, 20), (5, 30)");
    EXPECT_EQ(MstLogbookNumMappingModel::getLogbookNumMapppingDatas(),
              (std::map<int, int>{{5, 20}}));
}

TEST_F(MasterCharacterTest, readsWhomSupportSkillsAreFor) {
    using Skill = MstSupportSkillModel;
    using Targets = std::vector<Skill::Target>;
    // Lists turn into targets in two ways. Character types are packed into one value, where type n
    // sets bit n - 1: [1, 3] gives 1 + 4 = 5. Ids and tags give one target per number, and "x" is
    // skipped. Type 3 needs no list and carries 0, while types 15 and 0 and the bare 4 yield
    // nothing.
    const struct {
        const char* json;
        Targets targets;
    } cases[] = {
        {R"([{"type":7,"character_types":[1,3]}])", {{7, 5}}},
        {R"([{"type":2,"character_ids":[10,"x",20]}])", {{2, 10}, {2, 20}}},
        {R"([{"type":5,"character_cost":30},{"type":13,"character_tags":[4,9]}])",
         {{5, 30}, {13, 4}, {13, 9}}},
        {R"([{"type":3}])", {{3, 0}}},
        {R"([{"type":15},{"type":0},4])", {}},
        {R"([{"type":4,"trademarks":[33]}])", {{4, 1}}},
        {"no json", {}},
    };
    for (const auto& [json, targets] : cases) {
        Skill skill;
        skill.targetJson = json;
        EXPECT_EQ(skill.getSupportTarget(), targets) << json;
    }
    addRows<Skill>("serverId, targetJson, targetDescription, maxLevel",
                   R"((1, '[{"type":14,"character_tags":[4,9]}]', 'all', 5))");
    EXPECT_EQ(Skill::getCharacterTagSupportTargets(1), (Ids{4, 9}));
    EXPECT_EQ(Skill::getSupportTargetDescription(1), "all");
    EXPECT_TRUE(Skill::getSupportTarget(2).empty());
    // An unknown support skill has the maximum level 0, whereas an unknown potential skill gives
    // -1.
    EXPECT_EQ(Skill::getSupportSkillMaxLevel(2), 0);
    addRows<MstSupportSkillEffectModel>("supportSkillId, level, description", "(1, 2, 'more')");
    EXPECT_EQ(MstSupportSkillEffectModel::getDescription(1, 2), "more");
    EXPECT_EQ(MstSupportSkillEffectModel::getDescription(1, 3), "");
}

TEST_F(MasterCharacterTest, findsHelpAndFilterMenus) {
    using Help = MstLeaderActionHelpModel;
    // Skill 102 is in both lists, and the first row wins.
    addRows<Help>("serverId, title, dispLeaderSkillIds",
                  "(7, 'first', '[101, 102]'), (8, 'second', '[102, 103]')");
    EXPECT_EQ(Help::createLeaderActionHelp(102)->title, "first");
    EXPECT_TRUE(Help::isDispLeaderActionHelp(103));
    EXPECT_FALSE(Help::isDispLeaderActionHelp(104));
    // This lookup goes by the row's serverId, 8, and not by the skills in its list.
    EXPECT_EQ(Help::createLeaderActionHelpFromCharacterId(8)->title, "second");
    addRows<MstSkillActionHelpModel>("serverId, title, dispSkillIds", "(7, 'skill', '[42]')");
    EXPECT_EQ(MstSkillActionHelpModel::createSkillActionHelp(42)->title, "skill");
    EXPECT_FALSE(MstSkillActionHelpModel::isDispSkillActionHelp(0));
    EXPECT_FALSE(MstSkillActionHelpModel::createSkillActionHelpFromCharacterId(9));

    // Menu 1 sorts last with 30, while 2 and 3 share the place 10.
    addRows<MstSkillFilterMainMenuModel>("serverId, sortOrder, skillFilterSubMenuIds",
                                         "(1, 30, '[5]'), (2, 10, ''), (3, 10, '')");
    addRows<masterdb9::MstSkillFilterSubMenu>("serverId", "(5)");
    MstSkillFilterCategoryMenuModel category;
    // The unknown 99 is dropped and the repeated 3 is kept, which leaves 1, 3, 2, 3. A stable sort
    // by sortOrder turns this into 3, 2, 3, 1.
    category.skillFilterMainMenuIds = "[1, 99, 3, 2, 3]";
    const auto menus = category.getSkillFilterMainMenus();
    ASSERT_EQ(menus.size(), 4) << "an unknown menu is passed over";
    // The fourth menu is identified below by its sub menu, as menu 1 is the one that lists 5.
    const int order[] = {menus[0].serverId, menus[1].serverId, menus[2].serverId};
    EXPECT_THAT(order, testing::ElementsAre(3, 2, 3)) << "at equal places the list's order counts";
    EXPECT_EQ(menus[3].getSkillFilterSubMenus().size(), 1);
    EXPECT_TRUE(menus[0].getSkillFilterSubMenus().empty());
}

}  // namespace
