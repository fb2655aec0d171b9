/*
 * Plays a quest in the real scene on the test phone. The fixture sets the quest's parameters,
 * hands the scene to the director and lets tests wait for a state of the quest logic. One test
 * goes from start to clear and takes pictures on the way; the other checks that a story holds up
 * the battle.
 */
#include "battle/scene/QuestScene.h"

#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Waits.h"
#include "battle/scene/QuestSceneParameter.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"

namespace Quest {
namespace {

// A battle on the phone, entered without the map and the screens before it.
class QuestSceneTest : public NewPlayer {
protected:
    QuestSceneTest() {
        auto& parameter = QuestSceneParameter::getInstance();
        parameter.setParameter(1, 101);
        // The director is one instance for all tests, so it is emptied before and after each;
        // otherwise a scene left running would go on into the next test.
        parameter.setParameter_DeckPosition(0, 1);
        engine::Director::instance().reset();
        m_scene = new QuestScene();
        engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(m_scene));
    }
    ~QuestSceneTest() override { engine::Director::instance().reset(); }

    bool waitFor(DirectorState state) {
        return phone.runUntil([&] { return m_scene->run().logic->state() == state; }, 30);
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("battle-" + name)));
    }

    // As a member it is there before the constructor's body makes the scene, and it goes only
    // after the destructor has reset the director.
    const DeliveredResources m_resources;
    QuestScene* m_scene;
};

TEST_F(QuestSceneTest, AQuestIsPlayedFromItsStartToItsClear) {
    EXPECT_TRUE(waitFor(DirectorState::WaitTitle));
    EXPECT_THAT(server.takePaths(),
                testing::ElementsAre("POST /quests/start.json", "POST /quests/execute.json"));
    phone.run(1);
    look("title");
    ASSERT_TRUE(waitFor(DirectorState::PlayerTurn));
    look("turn");
    // This one tap is the only touch between the party's turn and the end of the quest.
    phone.tap(230, 150);
    phone.run(0.7);
    look("attack");
    EXPECT_TRUE(waitFor(DirectorState::QuestEnd));
    phone.run(1);
    look("clear");
    EXPECT_TRUE(m_scene->run().logic->isCleared());
}

TEST_F(QuestSceneTest, StandsStillBehindAStoryAndGoesOnAfterIt) {
    ASSERT_TRUE(waitFor(DirectorState::StartTitle));
    BattleRun& battle = m_scene->run();
    // The first one can't be read and is over at once; the second one is still being fetched.
    Scenario brief;
    brief.timings = {{{85, 1}}};
    Scenario story{.scenarioName = "story"};
    story.timings = {{{70, 1}}};
    battle.battle->quest.scenarios = {brief, story};
    ASSERT_TRUE(waitFor(DirectorState::PlayerTurnStart));
    ASSERT_TRUE(battle.waits->any({Wait::Story}));
    // The elements must not tick while the story is awaited, though the phone runs on.
    const int ticks = battle.elements->tickCount();
    phone.run(0.5);
    EXPECT_EQ(battle.elements->tickCount(), ticks);
}

}  // namespace
}  // namespace Quest
