/*
 * Builds a small sequence file in memory and plays it with steps of a chosen length. The fixture
 * listens to its own player and gathers what it hears in one string, so a test can compare the
 * order of events as well as their content. Further tests load damaged copies of the file, and run
 * the two load workers one after the other through the scheduler.
 */
#include "framework/ui/sequence/SSPlayer.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/TextureCache.h"
#include "framework/ui/sequence/SSLoadWorkers.h"
#include "tests/framework/ui/sequence/SequenceFiles.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"

namespace {

constexpr int kFrames = 10;

// A root that nobody sees, and on it a red square of 20 pixels that moves by 10 each frame. Frame 3
// has a mark.
std::string makeSquare(int parent = 0) {
    LinkedFile file;
    file.u32(0xFFFFFFFF).u32(0x53534241).u32(4).u32(8);
    const size_t parts = file.link();
    const size_t frames = file.link();
    const size_t images = file.link();
    // Two parts, then the number of frames and the frames a second: one frame lasts 0.1 seconds in
    // the tests below.
    file.u16(2).u16(kFrames).u16(10);
    file.leadHere(parts);
    file.text("root").u16(0).u16(0).u16(0).u16(1).u16(0).u16(0);
    file.text("square").u16(1).u16(parent).u16(0).u16(0).u16(0).u16(0);
    file.leadHere(images);
    file.text("square.png").u32(0);
    file.leadHere(frames);
    // The frame table is laid down whole, two links and two counts a row, so the poses and marks
    // have to wait until it is complete.
    std::vector<size_t> poses;
    std::vector<size_t> marks;
    for (int i = 0; i < kFrames; ++i) {
        poses.push_back(file.link());
        marks.push_back(file.link());
        file.u16(2).u16(i == 3);
    }
    for (int i = 0; i < kFrames; ++i) {
        file.leadHere(poses[i]);
        file.u32(0).u16(0).u16(0).u16(0).u16(0).u16(0).u16(200).u16(0);
        // Lengths are stored as twice the points, with y downwards: in frame 9 the 90 becomes 45
        // points, and -100 becomes 50 points up.
        file.u32(0x200).u16(1).u16(0).u16(0).u16(20).u16(20).u16(i * 10).u16(-100).u16(255);
    }
    file.leadHere(marks[3]);
    // The integer 7 and a text for part 1. The low byte goes first, so the pair of letters reads
    // "hi".
    file.u16(1 | 8).u16(1).u32(7).u16(2).u16('h' | 'i' << 8).u16(0);
    return file.finish();
}

class SequencePlayer : public testing::Test, public SSPlayerDelegate, public WeakTarget {
protected:
    SequencePlayer() {
        paint("square.png", 20, 20, engine::Color4{255, 0, 0, 255});
        player = SSPlayer::create();
        player->setAnimation(SSSequence::create(makeSquare()), "", 2);
        player->addDelegate(this);
        stage.scene()->addChild(player);
        player->unscheduleUpdate();
    }

    void onUserData(SSPlayer&, const SSUserData& data) override {
        told += data.part + std::to_string(data.frame) + ":" +
                std::to_string(data.integer.value_or(0)) + data.text.value_or("") + " ";
        if (jumps) {
            player->head();
        }
    }
    void onPlayEnd(SSPlayer&) override { told += "end "; }

    // Declared before the player, so it is built first and torn down last.
    Stage stage;
    engine::Ref<SSPlayer> player;
    std::string told;
    bool jumps = false;
};

TEST_F(SequencePlayer, PlaysItsLoopsAndRestsOnTheLastFrame) {
    player->update(1);
    EXPECT_EQ(player->getFrame(), 0) << "it waits for play()";
    player->play();
    // 2.5 seconds, past two loops of 1 second each: the mark is told once a loop and the end once.
    // A step slightly over 0.1 keeps rounding from falling short of a frame.
    for (int i = 0; i < 25; ++i) {
        player->update(0.1001f);
    }
    EXPECT_EQ(player->getFrame(), 9);
    EXPECT_EQ(told, "square3:7hi square3:7hi end ");
}

TEST_F(SequencePlayer, GoesOnFromWhereAListenerPutsIt) {
    jumps = true;
    player->play();
    // This step would reach frame 5, but the listener called for frame 3 goes back to the head,
    // and update() must not carry on from its old place.
    player->update(0.55f);
    EXPECT_EQ(player->getFrame(), 0);
    EXPECT_EQ(told, "square3:7hi ");
}

TEST_F(SequencePlayer, PartsMoveWithTheirParents) {
    player->tail();
    player->update(0);
    // The root stands at 100 points, the square on it at 45, 50 points up.
    EXPECT_EQ(colorAt(*stage.picture(), 145, 50), "ff0000");
    EXPECT_EQ(colorAt(*stage.picture(), 45, 50), "000000");
    const auto state = player->getPartState("square");
    ASSERT_TRUE(state && state->sprite);
    EXPECT_EQ(state->position, (engine::Point{45, 50}));
    EXPECT_FALSE(player->getPartState("root")->sprite);
}

TEST_F(SequencePlayer, DamagedFilesAreRefusedOrHarmless) {
    EXPECT_FALSE(SSSequence::create(makeSquare(1))) << "a part that hangs on itself";
    const std::string whole = makeSquare();
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string changed = whole;
        changed[i] = static_cast<char>(changed[i] ^ 0x9D);
        // The file cut at each length, and with each byte changed in turn. Loading may fail, but
        // what loads must name parts that exist. At most 20 frames are read, since a changed count
        // can be large.
        for (const std::string& bytes : {whole.substr(0, i), changed}) {
            if (const auto sequence = SSSequence::create(bytes)) {
                for (int frame = 0; frame < std::min(sequence->getFrameCount(), 20); ++frame) {
                    for (const auto& pose : sequence->getPoses(frame)) {
                        ASSERT_LT(size_t(pose.part), sequence->getParts().size());
                    }
                    sequence->getUserData(frame);
                }
            }
        }
    }
}

TEST(SequenceWorkers, LoadPicturesAndThenPlayersOneAfterTheOther) {
    using lussetApp::util::WNScheduler;
    // Once a phone has run in this program, work for the main thread goes by way of it.
    Phone& phone = testPhone();
    Stage stage;
    stage.scene();
    const DeviceStorage device;
    device.put("assets/square.sequence", makeSquare());
    device.put("assets/broken.sequence");
    putPicture(device, "square.png", 20, 20, {255, 0, 0});
    // An earlier test may have left it in the cache, and then a "+" would not show that the worker
    // loaded it.
    engine::TextureCache::instance().remove("square.png");

    std::string events;
    std::vector<WNScheduler::Worker> workers;
    workers.push_back(std::make_unique<SSTextureLoadWorker>(
        std::vector<SSPlayerRequest>{{"square.sequence"}, {"broken.sequence"}, {"square.sequence"}},
        [&](const std::string& picture) {
            events += picture + (engine::TextureCache::instance().get(picture) ? "+ " : "- ");
        }));
    workers.push_back(std::make_unique<SSPlayerLoadWorker>(
        std::vector<SSPlayerRequest>{{"square.sequence"}, {"broken.sequence"}, {"square.sequence"}},
        [&](size_t index, SSPlayer* player) {
            events += std::to_string(index) + (player ? "+ " : "- ");
        }));
    WNScheduler::start(std::move(workers), nullptr);
    // The texture worker comes first and tells nothing for the broken file. The player worker
    // tells every request by its index, with null for the broken one.
    const std::string all = "square.png+ square.png+ 0+ 1- 2+ ";
    for (int i = 0; i < 5000 && events.size() < all.size(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        phone.run(0.02);
    }
    EXPECT_EQ(events, all);
}

}  // namespace
