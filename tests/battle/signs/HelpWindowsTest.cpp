/*
 * Checks the windows that explain things during a battle: a skill, a character and the list of
 * what captains and cooperations do. Each test fills in the data of the battle that the fixture
 * has opened, adds a window or touches the screen, and lets the phone run so that the window can
 * appear or go. It then looks for texts, or takes a picture and checks that no text on the screen
 * layer is untidy.
 */
#include <gmock/gmock.h>

#include "battle/elements/ScreenElementManager.h"
#include "battle/signs/CharacterPanel.h"
#include "battle/signs/InForceMenu.h"
#include "battle/signs/SkillTexts.h"
#include "battle/signs/SkillWindow.h"
#include "phone/Screen.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/Tidiness.h"

namespace Quest {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

class HelpWindowsTest : public BattleScreen {
protected:
    HelpWindowsTest() {
        open(battleAnswer());
        phone.run(0.5);
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("signs-" + name)));
        // A picture alone fails no test when a text leaves its place, so the layout is checked
        // along with it.
        EXPECT_THAT(untidyTexts(&run().elements->screenLayer()), IsEmpty()) << name;
    }
};

// One who has everything at once, to see that all of it has room.
void teachEverything(Actor& ally) {
    Skill& skill = ally.skill;
    ally.hasSkill = skill.skillEnabled = true;
    skill.name = "大波の一撃";
    skill.description =
        "敵全体に攻撃力の10倍のダメージを与え、3ターンの間、味方の攻撃力を2倍にする";
    skill.sub1Description = "敵全体に攻撃力の3倍のダメージを与える";
    skill.sub2Description = "敵全体に攻撃力の6倍のダメージを与える";
    skill.interval = 20;
    skill.sub1Interval = 8;
    skill.sub2Interval = 14;
    skill.remainingTurns = 9;
    ally.parameter.characterName = "波乗りのとても長い名前を持つ海賊見習い";
    ally.subName = "新しい海へ";
    ally.hasChangeAction = true;
    ally.changeSkill.description = "入れ替わると味方のスロットを一つずつしまっておく";
    const SkillEffect stock = effect(EffectType::StockSlots);
    ally.changeSkill.effects = {stock};
    ally.skill.slotStock = {1, 4, 15, -1, -1, -1};
    ally.leaderShift = {.description = "船長の座をゆずる", .positions = {1, 1}, .useLimit = 2};
    for (Skill* other : {&ally.exceedAttributeSkill, &ally.lastTapSkill}) {
        other->description = "力属性のキャラの攻撃力が大きく上がり、受けるダメージが減る";
        other->conditionDescription = "3ターン経過する";
    }
    ally.usesExceedAttributeSkill = ally.hasLastTapSkill = true;
}

TEST_F(HelpWindowsTest, ExplainASkillAndWhatComesWithIt) {
    teachEverything(ally(0));
    ally(0).skill.sub1Conditions = {condition(17, {{"stock_type", "12"}}), condition(29, {})};
    battle().field.status.damageSinceAttack = 4321;
    auto* const window = run().elements->add<SkillWindow>(ally(0));
    phone.run(0.3);
    EXPECT_TRUE(isShown("必殺技"));
    look("skill");
    // Nothing is touched in between: the second picture shows the same window after time alone has
    // passed.
    phone.run(2.5);
    look("skill-shift");
    window->end();
    // The first window needs a moment to go before the next is added, or both would be on the
    // screen layer.
    phone.run(0.1);

    ally(0).hasChangeAction = false;
    ally(0).exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
    ally(0).exceedAttributeSkill.conditions = {condition(8, {{"turn", "4"}}),
                                               condition(9, {{"turn", "-1"}}), condition(999, {})};
    run().elements->add<SkillWindow>(ally(0));
    phone.run(0.3);
    look("skill-exceed");
}

TEST_F(HelpWindowsTest, CountWhatASkillDependsOn) {
    Actor& member = ally(0);
    member.skill.usedSkillCount = 2;
    member.uniqueParameter.mealsEaten = 3;
    ally(1).skill.usedSkillCount = 3;
    battle().field.status.damageSinceAttack = 4321;
    // Each condition type has a number of its own to tell. Type 15 gives the member's own 2 uses,
    // and with is_contain_others also the 3 of ally(1), which makes 5. Type 16 shows how far its
    // count has come, here 0 of 7.
    const struct {
        int type;
        Arguments::Texts arguments;
        const char* note;
    } cases[]{
        {11, {}, "獲得した[肉]の数:3"},
        {15, {}, "必殺技使用回数:2"},
        {15, {{"is_contain_others", "1"}}, "必殺技使用回数:5"},
        {17, {{"stock_type", "12"}}, "直前のターンの被ダメージ: 4321"},
        {29, {}, "サポートなし"},
        {16, {{"count", "7"}}, "0/7"},
    };
    for (const auto& each : cases) {
        member.skill.conditions = {condition(each.type, each.arguments)};
        // The two texts are joined because a note may come from either of them; the table doesn't
        // say from which.
        EXPECT_THAT(skillNotes(battle(), member, 3) + liveNotes(battle(), member, 3),
                    HasSubstr(each.note));
    }
    // With both conditions on one skill, the progress of the second must not be among the notes of
    // the skill.
    member.skill.conditions = {condition(15, {}), condition(16, {{"count", "7"}})};
    EXPECT_THAT(skillNotes(battle(), member, 3), testing::Not(HasSubstr("0/7")));
}

TEST_F(HelpWindowsTest, ShowWhoIsHeld) {
    teachEverything(ally(0));
    ally(0).hasChangeAction = false;
    // While this state is in force, enemies can be looked at too; further down it is set to 0 to
    // forbid that.
    battle().field.status.state(StateKind::PeepingMind).turn = 2;
    enemy(0).parameter.characterName = "沈まぬ亡霊船長";
    enemy(0).parameter.weakCharacterType = CharacterType::Shot;
    enemy(0).parameter.maxHealth = 12'345'678;
    // Puts the finger down and leaves it there, since the panel comes by holding and not by
    // tapping. Whoever calls this has to end the touch.
    const auto hold = [this](const Actor& actor) {
        phone.touchBegan(0, actor.transform.currentX, actor.transform.currentY + 8);
        phone.run(0.6);
    };
    hold(ally(0));
    EXPECT_TRUE(run().elements->find<CharacterPanel>());
    look("panel-ally");
    // On to somebody else.
    phone.touchMoved(0, enemy(0).transform.currentX, enemy(0).transform.currentY + 8);
    phone.run(0.6);
    look("panel-enemy");
    // Where the finger is lifted makes no difference; lifting it anywhere closes the panel.
    phone.touchEnded(0, 0, 0);
    phone.run(0.1);
    EXPECT_FALSE(run().elements->find<CharacterPanel>());

    // Enemies keep their secrets, but everybody knows the boss.
    battle().field.status.state(StateKind::PeepingMind).turn = 0;
    hold(enemy(0));
    EXPECT_FALSE(run().elements->find<CharacterPanel>());
    phone.touchEnded(0, 0, 0);
    battle().quest.raid.isVinclaBattle = true;
    // The boss is recognised by this number, which has to be that of the enemy. With it the panel
    // opens although PeepingMind is over.
    battle().quest.raid.bossQuestEnemyId = static_cast<int>(enemy(0).parameter.userCharacterId);
    hold(enemy(0));
    EXPECT_TRUE(run().elements->find<CharacterPanel>());
    look("panel-boss");
}

TEST_F(HelpWindowsTest, TellAsMuchStrengthAsTheShipLeaves) {
    // Of the 560 expected below, 500 come from the ship, which leaves 60 for the member himself.
    battle().quest.shipReinforcement.attackBuff = 500;
    run().elements->add<CharacterPanel>(ally(0), false);
    phone.run(0.1);
    // A raised value has a colour, and so a label, of its own.
    EXPECT_TRUE(isShown("   560   "));
}

TEST_F(HelpWindowsTest, ListWhatCaptainsAndCooperationsDo) {
    PassiveSkillState& skill = ally(0).leaderSkill;
    skill.skillId = 1;
    skill.name = "力の号令";
    skill.description = "力属性の仲間の攻撃が2倍になり、体力が減るほど強くなる。";
    const SkillEffect limited =
        effect(CaptainEffect::MemberUsedSkill, {{"turn_limit", "1"}, {"limit", "5"}});
    skill.effects = {limited};
    // The effect has worked once: that uses up its limit of 1 for the turn, but only one of the 5
    // in all.
    skill.memberUsedSkillTriggerTurnCount = skill.memberUsedSkillTriggerCount = 1;
    skill.conditions = {condition(20, {{"stock_type", "8"}}), condition(20, {{"stock_type", "7"}}),
                        condition(1, {{"turn", "3"}, {"greater_than_or_equal_to", "0.5"}})};
    // The index is that of the condition: 2 is the third one, which asks for health of at least
    // 0.5 over 3 turns.
    skill.hpBorderCounts[2] = 2;
    ally(1).hasSuperCooperation = ally(2).hasFellowEffect = true;
    ally(1).superCooperation.conditionDescription = "格闘タイプの仲間と続けてタップする";
    ally(1).superCooperation.description = "チェイン係数が大きく上がる";
    // The crew has the members; that it isn't weak enough now changes nothing.
    ally(1).superCooperation.conditions = {condition(6, {{"trademarks", "[1]"}}),
                                           condition(2, {{"less_than", "0.1"}})};
    run().elements->add<InForceMenu>();
    phone.run(1);
    look("captains");
    // The tap changes the page, and going back at once, before any time has passed, must not close
    // the menu. Only the second goBack does, after the picture.
    phone.tap(215, 358);
    goBack();
    ASSERT_TRUE(run().elements->find<InForceMenu>()) << "the page has only just come";
    look("cooperations");
    EXPECT_TRUE(isShown("超連携技1"));
    goBack();
    EXPECT_FALSE(run().elements->find<InForceMenu>());
}

}  // namespace
}  // namespace Quest
