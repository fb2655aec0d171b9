#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/flow/Waits.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/scene/QuestScene.h"
#include "battle/scene/QuestSceneParameter.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"

namespace Quest {
namespace {

std::string fighter(int id, int column, int row, int x, const std::string& more) {
    return "{\"unique_id\":" + std::to_string(id) +
           ",\"character_id\":" + std::to_string(id > 9 ? 2 : 1) +
           ",\"column\":" + std::to_string(column) + ",\"row\":" + std::to_string(row) +
           ",\"x\":" + std::to_string(x) + ",\"y\":" + std::to_string(330 - row * 40) +
           R"(,"health":1000,"attack_damage":60,"scale":1,"level":1,"attribute":1,)"
           R"("character_type":1,"unit_size":1,"combo":1,"movement_speed":20,)"
           R"("tap_difficulty":"s","motion_ssd_prefix":"motion","attack_destination":1,)"
           R"("ai":{"attack_interval":9,"start_at":9})" +
           more + "}";
}

std::string ability(const std::string& effects) {
    return R"(,"ability":{"interval":5,"effects":[)" + effects + "]}";
}

// Three who can each do something else, against three.
const std::string kBattle =
    R"({"user_quest_id":1,"background":{"file_list":[]},"sounds":{"normal":"","boss":""},)"
    R"("chance_slot_rate":{"1":1,"2":1,"3":1},"allies":[)" +
    fighter(1, 1, 1, 90, ability(R"({"type":2,"value":300,"location":"all"})")) + "," +
    fighter(2, 1, 2, 70,
            ability(R"({"type":5,"value":900},{"type":22,"turn":0},{"type":17,"to":"[4]"})")) +
    "," +
    fighter(3, 2, 1, 30,
            ability(R"({"type":79,"value":50,"hit":4,"location":"single"},)"
                    R"({"type":8,"coefficient":2,"turn":2})")) +
    R"(],"enemies":[{"wave":1,"characters":[)" + fighter(11, 1, 1, 230, "") + "," +
    fighter(12, 1, 2, 250, "") + "," + fighter(13, 2, 1, 290, "") + "]}]}";

class PlaySkillTest : public NewPlayer {
protected:
    PlaySkillTest() {
        auto& parameter = QuestSceneParameter::getInstance();
        parameter.setParameter(1, 101);
        parameter.setParameter_DeckPosition(0, 1);
        server.answer("/quests/start.json", {.body = kBattle});
        open();
    }
    ~PlaySkillTest() override { engine::Director::instance().reset(); }

    void open() {
        engine::Director::instance().reset();
        m_scene = new QuestScene();
        engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(m_scene));
        ASSERT_TRUE(
            phone.runUntil([&] { return run().logic->state() == DirectorState::PlayerTurn; }, 30));
        battle().field.allies.each([](Actor& each) { each.skill.remainingTurns = 0; });
    }
    BattleRun& run() { return m_scene->run(); }
    Battle& battle() { return *run().battle; }
    Actor& ally(int place) { return *battle().field.allies.at(place); }
    Actor& enemy(int place) { return *battle().field.enemies.at(place); }
    bool playsSkill() { return run().waits->any({Wait::Skill}); }
    bool waitForEnd() {
        return phone.runUntil([&] { return !playsSkill(); }, 20);
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("skill-" + name)));
    }

    std::optional<DeliveredResources> m_resources{std::in_place};
    QuestScene* m_scene = nullptr;
};

TEST_F(PlaySkillTest, StrikesAllHealsFreesAndChangesSlots) {
    // Up from the chip, as a finger does it.
    const engine::Point chip = StatusChip::at(run(), 0)->touchPoint();
    phone.touchBegan(0, chip.x, chip.y);
    phone.run(0.1);
    phone.touchEnded(0, chip.x, chip.y + 70);
    phone.run(0.6);
    look("cutin");
    EXPECT_TRUE(playsSkill());
    EXPECT_EQ(enemy(0).parameter.health, 1000);
    ASSERT_TRUE(phone.runUntil([&] { return !run().elements->find<CutIn>(); }, 5));
    phone.run(0.25);
    look("hit");
    ASSERT_TRUE(waitForEnd());
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(enemy(i).parameter.health, 700) << i;
    }
    look("after");

    battle().field.status.teamHp = 1000;
    ally(2).abnormalState.bindTurns = 3;
    phone.run(0.3);
    look("bound");
    EXPECT_TRUE(run().taps->skill(ally(1)));
    phone.run(1.9);
    look("heal");
    ASSERT_TRUE(waitForEnd());
    phone.run(0.3);
    look("free");
    EXPECT_EQ(battle().field.status.teamHp, 1900);
    EXPECT_FALSE(ally(2).isBound());
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(ally(i).status.chanceSlot, Slot::Heart) << i;
    }
}

TEST_F(PlaySkillTest, EachBlowOfABarrageStrikesByItself) {
    enemy(0).setHealth(60);
    ASSERT_TRUE(run().taps->skill(ally(2)));
    ASSERT_TRUE(waitForEnd());
    int64_t lost = 0;
    battle().field.enemies.each([&](const Actor& each) {
        lost += (each.originalSlotIndex == 0 ? 60 : 1000) - each.parameter.health;
    });
    EXPECT_GE(lost, 160);
    EXPECT_LE(lost, 200);
    EXPECT_TRUE(battle().field.status.isInForce(StateKind::AttackUp));
}

TEST_F(PlaySkillTest, EndsWheneverItIsSkippedAndWhateverIsMissing) {
    const auto tapTwice = [&] {
        phone.tap(160, 240);
        phone.tap(160, 240);
    };
    for (int frame = 0; frame <= 60; frame += 10) {
        SCOPED_TRACE(frame);
        const int64_t before = enemy(2).parameter.health = 1000;
        ally(0).skill.remainingTurns = 0;
        ASSERT_TRUE(run().taps->skill(ally(0)));
        phone.run(frame / 45.0);
        tapTwice();
        ASSERT_TRUE(waitForEnd());
        EXPECT_EQ(enemy(2).parameter.health, before - 300);
        EXPECT_EQ(ally(0).status.actionState, ActionState::Idle);
        enemy(0).setHealth(1000);
        enemy(1).setHealth(1000);
        phone.run(0.5);
    }
    m_resources.reset();
    for (int i = 0; i < 3; ++i) {
        ally(i).skill.remainingTurns = 0;
        ASSERT_TRUE(run().taps->skill(ally(i)));
        ASSERT_TRUE(waitForEnd()) << i;
        phone.run(0.5);
    }
}

}  // namespace
}  // namespace Quest
