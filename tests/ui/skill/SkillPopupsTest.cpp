/*
 * Builds the popups that explain skills, levels and growth, and checks the texts they show. The
 * fixture fills the master tables with a few rows, and the sample characters carry ids that lead
 * to them, so a popup combines the character's own texts with looked-up ones. Showing a popup
 * clears the scene, lets it open, has its picture checked and returns its texts for comparison.
 * Tests that switch levels or ask for details tap a button by its tag and read the same popup
 * again.
 */
#include "ui/skill/SkillPopups.h"

#include <gmock/gmock.h>

#include "data/character/ArenaStatus.h"
#include "data/deck/TeamSkills.h"
#include "data/ship/ShipData.h"
#include "db/master/MstCharacterLevelLimitBreak.h"
#include "db/master/MstCharacterTag.h"
#include "db/master/MstCoopSkill.h"
#include "db/master/MstLevelLimitBreak.h"
#include "db/master/MstMemberSkill.h"
#include "db/master/MstPiratesActiveSkill.h"
#include "db/master/MstPiratesActiveSkillEffect.h"
#include "db/master/MstPiratesSuperActiveSkill.h"
#include "db/master/MstPotentialSkill.h"
#include "db/master/MstPotentialSkillEffect.h"
#include "db/master/MstPotentialSkillGroup.h"
#include "db/master/MstSupportSkill.h"
#include "db/master/MstSupportSkillEffect.h"
#include "db/master/MstTeamSkill.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/Screens.h"
#include "tests/kit/StageTest.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/skill/SkillPopup.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using engine::Node;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// Long enough to wrap over several lines, and used again as the text to search for in a popup.
const char* const kLong =
    "敵全体に攻撃力の50倍の大ダメージを与え、3ターンの間、味方全員の攻撃を1.75倍にし、"
    "体力を10000回復する。さらに自分のスロットを有利スロットに変換する。";

SkillInfo skill(const std::string& name, const std::string& description) {
    SkillInfo info;
    info.name = name;
    info.description = description;
    info.turn = 12;
    return info;
}

// A character with something for nearly every popup. The ids must match the fixture's rows: active
// skill 4, super skill 8, style 2 and option skill 1. Changing one side alone leaves a popup
// without its text.
CharacterDataDetail captain() {
    CharacterDataDetail character;
    character.characterId = 1;
    character.name = "若き船長アン";
    character.abilityLevel = 3;
    character.abilityMaxLevel = 9;
    character.ability = skill("嵐を呼ぶ大砲", kLong);
    character.leaderSkill = skill("波を越える船長の誓い", kLong);
    character.firstMemberSkill = skill("", "船員の攻撃を少し上げる");
    character.exceedTrademarkSkill = skill("", kLong);
    character.exceedTrademarkSkill->conditionDescription = "ターン開始時に体力が80%以上";
    character.maxLevel = character.baseMaxLevel = 99;
    character.levelLimitBreakEnabled = true;
    character.levelLimitBreakCompositionCount = 5;
    // One step is done, so the rows for steps 2 and 3 are still ahead.
    character.levelLimitBreakStep = 1;
    character.piratesActiveSkillId = 4;
    character.piratesActiveSkillLevel = 1;
    character.piratesActiveSkillMaxLevel = 2;
    character.piratesSuperActiveSkillId = 8;
    character.piratesStyle = 2;
    character.coopSkillLevel = 2;
    character.optionSkills = {{1, 3}};
    return character;
}

// Two forms in one character. The versus skill is set on the forms and not on the whole, so a
// popup has to look for it there.
CharacterDataDetail pair() {
    CharacterDataDetail whole = captain();
    whole.hasVersusChildCharacters = true;
    whole.childCharacters = {captain(), captain()};
    whole.childCharacters[1].name = "宿敵の海賊ボルト";
    for (CharacterDataDetail& form : whole.childCharacters) {
        form.versusSkill = skill("", "相手の攻撃を半分にする");
        form.versusSkill->conditionDescription = "ゲージが満タンのとき";
    }
    return whole;
}

struct SkillPopupsTest : StageTest {
    SkillPopupsTest() {
        addRows<masterdb2::MstPotentialSkill>("uniqueId, groupId, maxLevel", "(11, 7, 3)");
        addRows<masterdb9::MstPotentialSkillGroup>("uniqueId, name", "(7, '被ダメージ軽減')");
        // The levels differ in every text, so a single phrase tells which one is shown: 50% for
        // level 1, 40% for level 2 and 30% for level 3.
        addRows<masterdb2::MstPotentialSkillEffect>(
            "skillId, level, description, conditionDescription, effectDescription",
            "(11, 1, '受けるダメージを3%減らす', '体力が50%以上', '一'),"
            "(11, 2, '受けるダメージを4%減らす', '体力が40%以上', '二'),"
            "(11, 3, '受けるダメージを5%減らす', '体力が30%以上', '三')");
        // The target's tag 5 is the row added to the tag table below.
        addRows<masterdb::MstSupportSkill>("serverId, maxLevel, targetJson, targetDescription",
                                           R"((21, 2, '[{"type":9,"character_tag_ids":[5]}]', )"
                                           "'力属性のキャラ')");
        addRows<masterdb::MstSupportSkillEffect>(
            "serverId, supportSkillId, level, description",
            "(1, 21, 1, '攻撃の5%を加える'), (2, 21, 2, '攻撃の9%を加える')");
        addRows<masterdb::MstCharacterTag>("serverId, name, category", "(5, '大砲の名手', 1)");
        addRows<masterdb9::MstTeamSkill>(
            "serverId, optionSkillId, level, requiredPlus, description",
            "(1, 1, 1, 1, '受けるダメージを1%減らす'), (2, 1, 2, 5, '受けるダメージを3%減らす')");
        // Step 2 stands before step 1, so the order of the rows says nothing about the order of
        // the steps.
        addRows<masterdb2::MstLevelLimitBreak>("step, compositionCount, maxLevel, startAt",
                                               "(2, 6, 110, 5), (1, 3, 105, 5), (3, 10, 120, 5)");
        // The replacement is named by type and JSON: member skill 31 takes the second place and
        // super skill 9 follows 8. The row with unreadable JSON must not keep the others from
        // being shown.
        addRows<masterdb2::MstCharacterLevelLimitBreak>(
            "serverId, characterId, step, characterLevelLimitBreakType, skillReplaceJson, startAt",
            R"((1, 1, 2, 'CharacterLevelLimitBreak::MemberSkill', '{"id":31,"number":2}', 5),)"
            R"((2, 1, 2, 'CharacterLevelLimitBreak::PiratesSuperActiveSkill', '{"id":9}', 5),)"
            // The same once more, and a damaged one.
            R"((3, 1, 3, 'CharacterLevelLimitBreak::PiratesSuperActiveSkill', '{"id":9}', 5),)"
            R"((4, 1, 3, 'CharacterLevelLimitBreak::PiratesSuperActiveSkill', '{', 5))");
        addRows<masterdb2::MstMemberSkill>("serverId, description", "(31, '攻撃を大きく上げる')");
        addRows<masterdb2::MstPiratesActiveSkill>("serverId, name, maxLevel", "(4, '連撃', 2)");
        addRows<masterdb2::MstPiratesActiveSkillEffect>(
            "piratesActiveSkillId, level, description, chargeIntervalTime",
            "(4, 1, '相手1人を攻撃する', 30), (4, 2, '相手全員を攻撃する', 25)");
        addRows<masterdb2::MstPiratesSuperActiveSkill>(
            "serverId, effectDescription, conditionDescription",
            "(8, '相手全員を吹き飛ばす', '味方が2人倒れた'), (9, '船ごと吹き飛ばす', '1人倒れた')");
        addRows<masterdb2::MstCoopSkill>("piratesStyle, level, description, interval",
                                         "(2, 1, '仲間を守る', 12), (2, 2, '仲間を癒す', 10)");
    }

    static std::vector<std::string> textsOf(const Node& popup) {
        std::vector<std::string> texts;
        for (const RZTextArea* const area : findAll<RZTextArea>(popup)) {
            texts.push_back(area->getString());
        }
        return texts;
    }
    // The popup belongs to the scene after this, so a test may go on using its pointer until the
    // next call clears the scene.
    std::vector<std::string> show(const std::string& name, RZPopupWindow* popup) {
        scene->removeAllChildren();
        scene->addChild(popup);
        // The opening has to be over before the picture is taken.
        stage.seconds(0.35f);
        lookTidy("skill-" + name);
        return textsOf(*popup);
    }

    void tap(Node* popup, int tag) {
        // Buttons are told apart by tag alone, and the search covers everything below the popup.
        const Node* const button = LessonTargets::findBelow<engine::MenuItem>(
            *popup, [tag](const Node& item) { return item.getTag() == tag; });
        // A failure here leaves just this method; the test goes on and fails at its own checks.
        ASSERT_TRUE(button) << tag;
        const engine::Size size = button->getContentSize();
        // The button's middle, turned from its own coordinates into the window's, where touches
        // are given.
        const engine::Point at = button->convertToWorldSpace({size.width / 2, size.height / 2});
        stage.tap(at.x, at.y);
        stage.seconds(0.5f);
    }

    // Members are built before the constructor's body runs, so the databases are there when the
    // rows are added.
    const MasterDatabases master;
};

TEST_F(SkillPopupsTest, ExplainTheSkillsOfQuests) {
    using namespace SkillPopups;
    CharacterDataDetail staged = captain();
    // A first stage with its own text and turn makes this a skill that grows in stages.
    staged.ability->sub1Description = "さらに大きなダメージを与える";
    staged.ability->sub1Turn = 20;
    EXPECT_THAT(show("special", createSkillDetailPopup(captain(), {}, -200)), Contains(kLong));
    const auto stages = show("stages", createSkillDetailPopup(staged, {}, -200));
    const auto first = std::ranges::find(stages, "さらに大きなダメージを与える");
    EXPECT_NE(first, stages.end());
    // The search starts at the stage's text, so it proves the order and not just that both are
    // there.
    EXPECT_NE(std::find(first, stages.end(), kLong), stages.end()) << "the whole skill comes last";
    show("versus-special", createSkillDetailPopup(pair(), {}, -200));
    show("captain", createCaptainDetailPopup(captain(), {}, -200));
    show("member", createMemberSkillDetailPopup(captain(), 1, {}, -200));
    // The level is 2, but the text of level 3 is expected, so the popup lists levels still to be
    // reached.
    EXPECT_THAT(show("potential", createPotentialSkillDetailPopup(11, 2, true, {}, -200)),
                Contains("受けるダメージを5%減らす"));
    // No row has id 99. The popup must still open and look tidy without a skill to tell.
    show("potential-unknown", createPotentialSkillDetailPopup(99, 0, false, {}, -200));
    EXPECT_THAT(show("support", createSupportSkillDetailPopup(21, 0, false, {}, -200)),
                Contains("攻撃の9%を加える"));
    show("exceed", createExceedAttributeSkillDetailPopup(captain(), {}, -200));
    EXPECT_THAT(show("versus", createVersusSkillDetailPopup(pair(), {}, -200)),
                Contains("ゲージが満タンのとき"));
    show("team", createTeamSkillDetailPopup(1, 3, false, {}, -200));
    TeamSkills skills;
    // Level 2 asks for a plus of 5, so 7 is more than the highest row needs.
    skills.setSkillPlus(TEAM_SKILL_DAMAGE_CUT, 7);
    show("team-list", createTeamSkillListPopup(skills, {}, {}, -200));
    ShipData ship;
    ship.boostPhase = 1;
    ship.boostPhase1Description = "船の速さを上げる";
    ship.boostPhase2Description = "船員全員を強くする";
    EXPECT_THAT(show("ship", createShipLevelBoostDetailPopup(ship, 1, {}, -200)),
                Contains("船の速さを上げる"));
    // The ship is in phase 1, and what phase 2 will bring is told all the same.
    EXPECT_THAT(show("ship-locked", createShipLevelBoostDetailPopup(ship, 2, {}, -200)),
                Contains("船員全員を強くする"));
}

TEST_F(SkillPopupsTest, SwitchBetweenLevels) {
    CharacterDataDetail character = captain();
    character.potentialSkills[1] = {11, 2};
    // The slot ties the skill to the second potential skill, whose level of 2 decides what is
    // shown first.
    character.lastTap.slot = 1;
    for (int level = 1; level <= 3; ++level) {
        character.lastTap.levels.push_back(*SkillInfo::potentialSkill(11, level));
    }
    RZPopupWindow* popup = SkillPopups::createSpecialPotentialSkillDetailPopup(
        character, &CharacterDataDetail::lastTap, {}, -200);
    EXPECT_THAT(show("levels", popup), Contains("体力が40%以上")) << "the character's own level";
    // Tags count the levels from 0, so 2 stands for the third, and its text replaces the one shown
    // before.
    tap(popup, 2);
    const std::vector<std::string> texts = textsOf(*popup);
    EXPECT_THAT(texts, Contains("体力が30%以上"));
    EXPECT_THAT(texts, Not(Contains("体力が40%以上")));
}

TEST_F(SkillPopupsTest, TellMoreOnRequest) {
    CharacterDataDetail character = captain();
    character.potentialSkills[0] = {11, 1};
    // The brief text of this level is the single character in the first row, and the long one is
    // added below as its detail.
    character.rushAttack = {.slot = 0, .levels = {*SkillInfo::potentialSkill(11, 1)}};
    character.rushAttack.levels[0].effectDescriptionDetail = kLong;
    RZPopupWindow* popup = SkillPopups::createSpecialPotentialSkillDetailPopup(
        character, &CharacterDataDetail::rushAttack, {}, -200);
    EXPECT_THAT(show("rush", popup), Not(Contains(kLong)));
    // The same button works both ways: the first tap brings the long text, the second the brief
    // one again.
    for (const char* const expected : {kLong, "一"}) {
        tap(popup, SkillPopup::DETAIL_TAG);
        EXPECT_THAT(textsOf(*popup), Contains(expected));
    }
}

TEST_F(SkillPopupsTest, ExplainGrowth) {
    using namespace SkillPopups;
    const auto steps = show("limit", createLevelLimitBreakDetailPopup(captain(), {}, -200));
    // This text stands just in the member skill table, so it proves that the id in the
    // replacement's JSON was followed.
    EXPECT_THAT(steps, Contains(HasSubstr("攻撃を大きく上げる")));
    show("limit-luck", createLevelLimitBreakAndLuckDetailPopup(captain(), {}, -200));
    show("arena", createActiveSkillDetailWindow(captain(), SuperSkill::Waiting, false, {}, -200));
    CharacterDataDetail plain = captain();
    // Without a super skill the popup must do with the active skill, and it names the highest
    // level though the character is at level 1.
    plain.piratesSuperActiveSkillId = 0;
    EXPECT_THAT(show("arena-plain",
                     createActiveSkillDetailWindow(plain, SuperSkill::None, false, {}, -200)),
                Contains("相手全員を攻撃する"));
    // How far a stranger's skills can grow is known by the skill alone.
    plain.piratesActiveSkillMaxLevel = 0;
    EXPECT_THAT(show("arena-stranger",
                     createActiveSkillDetailWindow(plain, SuperSkill::None, false, {}, -200)),
                Contains("相手全員を攻撃する"));
    // Style 2 and level 2 lead to this row together, as the table has no id that the character
    // could carry.
    EXPECT_THAT(show("coop", createCoopSkillDetailPopup(captain(), {}, -200)),
                Contains("仲間を癒す"));
}

}  // namespace
