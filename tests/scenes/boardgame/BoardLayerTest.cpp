#include "scenes/boardgame/BoardLayer.h"

#include <ctime>

#include "data/boardgame/BoardGame.h"
#include "engine/Scheduler.h"
#include "engine/actions/ActionManager.h"
#include "tests/kit/LargeBoard.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct BoardLayerTest : FrameTest {
    ~BoardLayerTest() override { BoardRecord::getInstance().play() = {}; }
};

// A phone has 4 ms for it. What is drawn is left out, for here the processor draws, too.
TEST_F(BoardLayerTest, theLargestBoardMovesInTime) {
    constexpr int kTries = 5;
    constexpr int kFrames = 20;
    constexpr int kLargest = 400;
    addSampleRows();
    const auto game = beginVoyage(createBoardMap(kLargest));
    engine::Scene* const scene = engine::Scene::create();
    BoardLayer* const board = BoardLayer::create(*game);
    scene->addChild(board);
    engine::Director::instance().runScene(scene);
    phone.run(0.5);
    ASSERT_TRUE(board->spot(kLargest));
    double best = 1;
    for (int i = 0; i < kTries; ++i) {
        const std::clock_t start = std::clock();
        for (int frame = 0; frame < kFrames; ++frame) {
            engine::ActionManager::instance().step(1.0f / 60);
            engine::Scheduler::instance().step(1.0f / 60);
        }
        // The best one counts: other programs take the processor's memory away.
        best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    EXPECT_LT(best / kFrames, 0.004);
}

}  // namespace
