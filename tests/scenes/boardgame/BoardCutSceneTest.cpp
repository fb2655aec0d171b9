/*
 * Checks that a cut scene without films still ends once and leaves its parent, and that a lesson
 * holds this end back until endLesson() is called.
 */
#include "engine/Scene.h"
#include "scenes/boardgame/BoardCutScene.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "ui/animation/RZSSPlayer.h"

namespace {

// The phone has none of the films.
struct BoardCutSceneTest : NewPlayer {
    BoardCutSceneTest() {
        // Makes sure that the film really can't be loaded, or the tests below would prove nothing.
        EXPECT_FALSE(RZSSPlayer::create("mapgame_encounter_result.ssd", 1));
        engine::Scene* const scene = engine::Scene::create();
        cut = BoardCutScene::create({}, 0, 1, [this] { ++ends; });
        scene->addChild(cut);
        engine::Director::instance().runScene(scene);
    }
    ~BoardCutSceneTest() override { engine::Director::instance().reset(); }

    const MasterDatabases masters;
    // Keeps the cut scene alive after it has left its parent, so that a test can still ask it for
    // getParent().
    engine::Ref<BoardCutScene> cut;
    int ends = 0;
};

TEST_F(BoardCutSceneTest, endsWithoutItsFilms) {
    phone.run(0.2);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(cut->getParent()) << "it would keep all touches";
}

TEST_F(BoardCutSceneTest, waitsForItsLessonWithoutFilms) {
    cut->beginLesson();
    phone.run(0.5);
    phone.tap(160, 240);
    // Neither the time that has passed nor the tap may end it while the lesson lasts.
    EXPECT_EQ(ends, 0);
    cut->endLesson();
    phone.run(0.2);
    EXPECT_EQ(ends, 1);
}

}  // namespace
