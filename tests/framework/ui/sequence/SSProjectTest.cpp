/*
 * Builds a project file in memory whose animation contains itself, and plays it through the shared
 * SSProjectFiles. The player is stepped by hand and the fixture gathers its marks and its end in
 * one string. The turns of an instance are checked on their own with plain numbers, and damaged
 * copies of the file must be refused or give poses within range.
 */
#include <gtest/gtest.h>

#include "framework/core/SafeFile.h"
#include "framework/ui/sequence/SSProjectPlayer.h"
#include "tests/framework/ui/sequence/SequenceFiles.h"
#include "tests/kit/Stage.h"

namespace {

// A pack "crew" with the animation "wave": a root, and on it one that plays "wave" again. Each
// frame moves the second part by a point, and frame 1 is called "top".
std::string makeProject() {
    constexpr int kFrames = 3;
    LinkedFile file;
    file.u32(0).u32(0).u32(0).u32(0).u32(0);
    const size_t packs = file.link();
    file.u16(0).u16(1);
    file.leadHere(packs);
    file.text("crew");
    const size_t parts = file.link();
    const size_t animations = file.link();
    file.u16(2).u16(1);
    file.leadHere(parts);
    file.text("root").u16(0).u16(0).u16(0).u16(0).u16(0).u16(0).text("");
    // The last text names the animation this part plays. It is the one the part stands in, so a
    // player can't unfold the nesting without limit.
    file.text("inner").u16(0).u16(0).u16(3).u16(0).u16(0).u16(0).text("wave");
    file.leadHere(animations);
    file.text("wave");
    const size_t initial = file.link();
    const size_t frames = file.link();
    const size_t marks = file.link();
    const size_t labels = file.link();
    file.u16(kFrames).u16(10).u16(1).u16(0);
    file.leadHere(initial);
    for (int i = 0; i < 2; ++i) {
        file.u32(0).u32(0).u16(-1).u16(0).u16(0).u16(255);
        for (const float value :
             {0.f, 0.f, 0.f, 0.f, 0.f, 1.f, 1.f, 0.f, 0.f, 0.f, 0.f, 0.f, 1.f, 1.f, 0.f}) {
            file.f32(value);
        }
    }
    file.leadHere(labels);
    const size_t label = file.link();
    file.leadHere(label);
    file.text("top").u16(1).u16(0);
    file.leadHere(marks);
    // The table has a link for each frame, and zero means no mark, so frame 1 alone has one.
    file.u32(0);
    const size_t mark = file.link();
    file.u32(0);
    file.leadHere(mark);
    file.u16(1).u16(1).u16(1).u32(42);
    file.leadHere(frames);
    // Braces are evaluated from left to right, so these are the links of frames 0, 1 and 2 in that
    // order.
    const size_t poses[] = {file.link(), file.link(), file.link()};
    for (int i = 0; i < kFrames; ++i) {
        file.leadHere(poses[i]);
        file.u16(0).u32(0x20).u16(100);
        // Places count tenths of a point: the root's 100 is 10 points, and the 10 written here for
        // frame 1 is 1 point.
        file.u16(1).u32(0x20 | 0x8000000 | 0x10000000 | 0x40000000).u16(i * 10);
        file.u16(kFrames - 1).f32(1).u16(1);
    }
    return file.finish();
}

class ProjectPlayer : public testing::Test, public SSProjectPlayerDelegate, public WeakTarget {
protected:
    ProjectPlayer() {
        auto set = SSProject::create(makeProject());
        EXPECT_TRUE(set);
    }
    void onUserData(SSProjectPlayer&, const SSUserData& data) override {
        told += data.part + std::to_string(*data.integer) + " ";
    }
    void onPlayEnd(SSProjectPlayer&) override { told += "end "; }

    std::string told;
};

TEST(ProjectInstance, ShowsTheFramesOfItsTurns) {
    const SSProject::Instance instance{
        .keyFrame = 5, .start = 10, .end = 19, .speed = 1, .loops = 2, .isPingPong = true};
    EXPECT_EQ(instance.frameAt(4), -1);
    EXPECT_EQ(instance.frameAt(5), 10);
    // The first turn shows 10 to 19 on frames 5 to 14. The second begins on frame 15 at 19 and is
    // back at 10 on frame 24.
    EXPECT_EQ(instance.frameAt(15), 19);
    EXPECT_EQ(instance.frameAt(25), 10);
    EXPECT_EQ(instance.frameAt(500), 10) << "the last turn goes backwards and ends there";
}

TEST_F(ProjectPlayer, PlaysAnAnimationThatStandsInItself) {
    Stage stage;
    const std::string path = "build/wave.project";
    ASSERT_TRUE(writeFileSafely(path, makeProject()));
    SSProjectFiles& files = SSProjectFiles::getInstance();
    EXPECT_EQ(files.add("wave", path, ""), "wave");
    EXPECT_EQ(files.add("none", "no such file", ""), "");

    const engine::Ref<SSProjectPlayer> player = SSProjectPlayer::create();
    player->setData("wave");
    player->setDelegate(this);
    EXPECT_FALSE(player->play("crew/none"));
    ASSERT_TRUE(player->play("crew/wave", 1));
    EXPECT_EQ(player->getLabelToFrame("top"), 1);
    EXPECT_EQ(player->getLabelToFrame("bottom"), -1);
    player->setPosition({5, 0});
    player->update(0.1001f);
    EXPECT_EQ(player->getFrame(), 1);
    // 5 points from the player, 10 from the root and 1 from the part itself.
    EXPECT_EQ(player->getPartPosition("inner"), (engine::Point{16, 0}));
    SSProjectPlayer* inner = player->getInstancePartAnimation("inner");
    ASSERT_TRUE(inner);
    EXPECT_EQ(inner->getFrame(), 1);
    player->update(0.1001f);
    player->update(0.1001f);
    player->update(0.1001f);
    EXPECT_EQ(player->getFrame(), 2);
    EXPECT_FALSE(player->isPlaying());
    // The inner player passes the marked frame too, but the delegate hears of it once, from the
    // outer one.
    EXPECT_EQ(told, "inner42 end ");
    // The files are shared by the whole program, so "wave" must not stay behind for later tests.
    files.removeAll();
}

TEST(ProjectFile, DamagedOnesAreRefusedOrHarmless) {
    const std::string whole = makeProject();
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string changed = whole;
        changed[i] = static_cast<char>(changed[i] ^ 0x9D);
        for (const std::string& bytes : {whole.substr(0, i), changed}) {
            const auto project = SSProject::create(bytes);
            // The change may hit the name itself, so a project can load and still have no "wave".
            const SSProject::Animation* wave = project ? project->find("wave") : nullptr;
            for (int frame = 0; wave && frame < std::min(wave->frameCount, 20); ++frame) {
                for (const auto& pose : project->getPoses(*wave, frame)) {
                    ASSERT_LT(size_t(pose.part), wave->parts.size());
                }
                project->getUserData(*wave, frame);
            }
        }
    }
}

}  // namespace
