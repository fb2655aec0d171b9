/*
 * Checks that skills which change a character also change the animation files on the screen, by
 * having two allies use such skills and searching the running scene for a player of the expected
 * file.
 */
#include <algorithm>

#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/TapRequests.h"
#include "tests/battle/BattleScreen.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

// One who changes by his skill, one who makes a toy of the third.
class LooksTest : public BattleScreen {
protected:
    LooksTest() {
        open(battleAnswer(skill(R"({"type":100,"turn":1},{"type":5,"value":1})"),
                          skill(R"({"type":167,"turn":2,"positions":"[2,1]"})")));
    }
    // Which files are on the screen.
    bool isShown(const std::string& file) {
        // Searches the whole scene anew each time, as players may be replaced while the game runs.
        return phone.runUntil(
            [&] { return isPlaying(*engine::Director::instance().getRunningScene(), file); }, 3);
    }
    static bool isPlaying(const engine::Node& node, const std::string& file) {
        const auto* const player = dynamic_cast<const RZSSPlayer*>(&node);
        // Settles two cases at once: a hidden node gives false and rules out its whole subtree, a
        // visible player of the file gives true. Other nodes pass the question on to their
        // children.
        if (!node.isVisible() || (player && player->getFileName() == file)) {
            return node.isVisible();
        }
        return std::ranges::any_of(node.getChildren(),
                                   [&](const auto& child) { return isPlaying(*child, file); });
    }
};

TEST_F(LooksTest, ChangeWithTheirCharacters) {
    EXPECT_TRUE(isShown("motion_0001_wait.ssd"));
    EXPECT_TRUE(run().taps->skill(ally(0)));
    ASSERT_TRUE(waitForEnd());
    EXPECT_TRUE(isShown("motion_c_0001_wait.ssd"));
    EXPECT_TRUE(run().taps->skill(ally(1)));
    ASSERT_TRUE(waitForEnd());
    EXPECT_TRUE(isShown("motion_1_wait_toy.ssd"));
    look("changed-looks");
}

}  // namespace
}  // namespace Quest
