/*
 * Measures how long a frame takes to move a board of 400 spots and holds it to a limit. The voyage
 * is begun first, for the layer is made from its game.
 */
#include "scenes/boardgame/BoardLayer.h"

#include <ctime>

#include "data/boardgame/BoardGame.h"
#include "engine/Scheduler.h"
#include "engine/actions/ActionManager.h"
#include "tests/kit/BestSeconds.h"
#include "tests/kit/LargeBoard.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct BoardLayerTest : FrameTest {
    ~BoardLayerTest() override { BoardRecord::getInstance().play() = {}; }
};

// A phone has 4 ms for it. What is drawn is left out, for here the processor draws, too.
TEST_F(BoardLayerTest, theLargestBoardMovesInTime) {
    constexpr int kFrames = 20;
    constexpr int kLargest = 400;
    addSampleRows();
    const auto game = beginVoyage(createBoardMap(kLargest));
    engine::Scene* const scene = engine::Scene::create();
    BoardLayer* const board = BoardLayer::create(*game);
    scene->addChild(board);
    engine::Director::instance().runScene(scene);
    phone.run(0.5);
    // Makes sure that the last spot exists, or a smaller board would be measured.
    ASSERT_TRUE(board->spot(kLargest));
    // Only actions and scheduled updates are stepped, each by a sixtieth of a second.
    const auto move = [] {
        for (int frame = 0; frame < kFrames; ++frame) {
            engine::ActionManager::instance().step(1.0f / 60);
            engine::Scheduler::instance().step(1.0f / 60);
        }
    };
    // The best run of 20 frames must stay under 80 ms, which is 4 ms a frame.
    EXPECT_LT(bestSeconds(move) / kFrames, 0.004);
}

}  // namespace
