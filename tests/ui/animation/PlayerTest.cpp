/*
 * Runs RZSSPlayer on tiny animations that the tests write as text, and checks the marks it tells,
 * the frames it reaches, the textures it holds and the pictures it draws. The fixture's put turns
 * a description into a file of the device storage, and play makes a player that adds the marks it
 * passes to m_marks, with a dot for the end. Some tests then call update with seconds, so that a
 * late frame can be given exactly; others add the player to a scene and let the stage run. Both
 * texture caches are shared by the whole process, so the fixture empties them before each test.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Director.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/TouchDispatcher.h"
#include "engine/gl/Renderer.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Stage.h"
#include "ui/animation/MultiSsdPlayer.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/RZSSUserDataManager.h"

using engine::Ref;

namespace {

class AnimationPlayer : public testing::Test {
protected:
    AnimationPlayer() {
        putPicture(m_storage, "red.png", 64, 32, {255, 0, 0});
        putPicture(m_storage, "blue.png", 64, 32, {0, 0, 255});
        // Textures are found by name. One left by an earlier test would hide the picture just
        // written, or make a check of what is loaded pass by chance.
        engine::TextureCache::instance().removeAll();
        RZSSTextureCache::removeAllTextures();
    }

    void put(const std::string& name, const std::string& description) {
        // Players name a file without the folder, so "assets/" is added only here.
        m_storage.put("assets/" + name, makeAnimation(description));
    }

    // A player that notes the first words of all marks up to "j".
    Ref<RZSSPlayer> play(const std::string& name, int loop) {
        Ref<RZSSPlayer> player = RZSSPlayer::create(name, loop);
        // Only the tags in this list are noted; a mark with another first word passes in silence.
        // A later setCallbackWithTag for the same tag takes the place of the note, which some
        // tests use.
        for (const char* tag : {"a", "b", "c", "d", "e", "loop", "key", "switch"}) {
            player->setCallbackWithTag(tag, [this, tag](engine::Node*) { m_marks += tag; });
        }
        player->setCallbackForEndOfAnimation([this](engine::Node*) { m_marks += "."; });
        return player;
    }

    DeviceStorage m_storage;
    Stage m_stage;
    std::string m_marks;
};

TEST_F(AnimationPlayer, TellsTheMarksOfTheFramesThatPass) {
    put("marks.ssd", "rate 30\nframes 10\nmark 1 a\nmark 4 b\nmark 4 c,1\nmark 9 d");
    struct Case {
        int loop;
        float step;
        std::vector<float> frames;  // how many pass in each update
        const char* marks;
        int frame;
    };
    // Parts of frames add up: 0.5 + 0.5 + 3 reaches frame 4. With loop 0 the animation goes round
    // without end: 9.4 + 1.2 = 10.6 wraps to 0.6, and one more frame gives 1.6, so "a" comes
    // again. Backwards, the first step from 0 lands on 9, but a player with a single round has
    // ended there and stays at 0. A step of 2 turns 2.5 frames into 5. Marks of the same frame
    // keep the order of the file even backwards, hence "dbca".
    const Case cases[] = {
        {1, 1, {0.5f, 0.5f, 3}, "abc", 4},
        {1, 1, {12}, "abcd.", 9},
        {1, 1, {9, 1, 5}, "abcd.", 9},
        {2, 1, {9, 2, 9}, "abcdabcd.", 9},
        {0, 1, {9.4f, 1.2f, 1}, "abcda", 1},
        {0, -1, {1, 6, 2}, "dbca", 1},
        {1, -1, {1}, ".", 0},
        {1, 2, {2.5f}, "abc", 5},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.marks);
        m_marks.clear();
        const Ref<RZSSPlayer> player = play("marks.ssd", test.loop);
        player->setStep(test.step);
        for (const float frames : test.frames) {
            // update takes seconds, and the animation has 30 frames in each.
            player->update(frames / 30);
        }
        EXPECT_EQ(m_marks, test.marks);
        EXPECT_EQ(player->getFrameNo(), test.frame);
        EXPECT_EQ(player->isEndOfAnimation(), m_marks.ends_with("."));
    }
}

TEST_F(AnimationPlayer, CommandsLeadThroughTheAnimation) {
    put("loop.ssd", "rate 30\nframes 10\nmark 3 a\nmark 5 loop,2\nmark 7 b");
    Ref<RZSSPlayer> player = play("loop.ssd", 1);
    player->update(4.0f / 30);
    // A late frame can't leave the loop, not even past the end.
    player->update(20.0f / 30);
    EXPECT_EQ(player->getFrameNo(), 2);
    EXPECT_EQ(m_marks, "aloop");
    EXPECT_FALSE(player->isEndOfAnimation());

    // At frame 5 the command goes back to 3, and the player waits in that round for a touch, which
    // leads to 8. With the wait over, a second touch changes nothing.
    put("key.ssd", "rate 30\nframes 10\nmark 5 key,3,8\nmark 9 e");
    player = play("key.ssd", 1);
    player->update(5.0f / 30);
    EXPECT_EQ(player->getFrameNo(), 3);
    EXPECT_TRUE(player->isSkipOfAnimation());
    player->touchEnded();
    EXPECT_EQ(player->getFrameNo(), 8);
    player->touchEnded();
    EXPECT_EQ(player->getFrameNo(), 8);

    put("switch.ssd", "rate 30\nframes 10\nmark 1 switch,[d03],5,6,7,99");
    // The list after [d03] is counted from 0, so work data "1" takes the second entry, 6, and
    // spaces around the number don't matter. "3" names frame 99, which this animation of 10 frames
    // lacks. That, a place outside the list and a text that is no number all leave the player at
    // the mark's own frame 1.
    const std::pair<const char*, int> choices[] = {{"1", 6}, {" 1 ", 6}, {"0", 5}, {"3", 1},
                                                   {"8", 1}, {"-1", 1},  {"", 1},  {"x", 1}};
    for (const auto& [choice, frame] : choices) {
        RZSSUserDataManager::setWorkData(3, choice);
        player = play("switch.ssd", 1);
        player->update(1.0f / 30);
        EXPECT_EQ(player->getFrameNo(), frame) << choice;
    }
}

// A greeting repeats between two marks until it is told to go on.
TEST_F(AnimationPlayer, ALateFrameDoesNotEndALoopOfItsOwn) {
    put("greeting.ssd", "rate 30\nframes 10\nmark 3 a\nmark 8 b");
    for (const int loop : {1, 2}) {
        const Ref<RZSSPlayer> player = play("greeting.ssd", loop);
        int rounds = 0;
        player->setCallbackWithTag("b", [&](engine::Node*) {
            // The first two passes of frame 8 go back to 2, and the third lets the player go on.
            // Each update of 4 frames from frame 6 would reach 10, past the end, so the jump has
            // to win over the end. With loop 2 the whole animation then runs once more, which adds
            // one "a" and one round.
            if (++rounds < 3) {
                player->setFrameNo(2);
            }
        });
        m_marks.clear();
        player->update(7.0f / 30);
        // The limit of 10 lets a player that never ends fail the test instead of hanging it.
        for (int i = 0; i < 10 && m_marks.find('.') == std::string::npos; ++i) {
            player->update(4.0f / 30);
        }
        EXPECT_EQ(rounds, loop + 2);
        EXPECT_EQ(m_marks, loop == 1 ? "aaa." : "aaaa.");
    }
}

TEST_F(AnimationPlayer, IsSteppedByHand) {
    put("steps.ssd", "frames 3\nmark 0 a\nmark 2 b");
    const Ref<RZSSPlayer> player = play("steps.ssd", 3);
    player->stop();
    EXPECT_EQ(player->next(), 1);
    EXPECT_EQ(player->next(), 2);
    // Going over an edge by hand uses up a round in either direction: here forwards, then
    // backwards with prev. The third crossing is the last of the three rounds, so the player stays
    // at 2 and has ended.
    EXPECT_EQ(player->next(), 0);
    EXPECT_EQ(player->prev(), 2);
    EXPECT_FALSE(player->isEndOfAnimation());
    EXPECT_EQ(player->next(), 2);
    EXPECT_TRUE(player->isEndOfAnimation());
    EXPECT_EQ(player->head(), 0);
    EXPECT_FALSE(player->isEndOfAnimation());
    EXPECT_EQ(player->tail(), 2);
    EXPECT_TRUE(player->isEndOfAnimation());
    // The notes come from the steps to 2, to 0 and back to 2. Neither head and tail nor an end
    // reached by hand calls anything, so there is no dot.
    EXPECT_EQ(m_marks, "bab");
    EXPECT_EQ(player->getFrameNoOfTag("b"), 2);
    EXPECT_EQ(player->getFrameNoOfTag("c"), -1);
}

TEST_F(AnimationPlayer, MayChangeInItsOwnCallbacks) {
    put("first.ssd", "rate 30\nframes 4\nmark 1 a\nmark 1 b\nmark 2 c");
    put("second.ssd", "rate 30\nframes 9\nmark 8 d");
    engine::Scene* scene = m_stage.scene();
    RZSSPlayer* player = play("first.ssd", 1);
    scene->addChild(player);
    // The animation changes while the marks of frame 1 are still being told. The old one's "b" on
    // the same frame and its "c" must not follow, so only "d" of the second file is noted.
    player->setCallbackWithTag("a", [](engine::Node* node) {
        static_cast<RZSSPlayer*>(node)->setAnimation("second.ssd", 1);
    });
    // The player leaves its parent from within its own call. It may be gone afterwards, so the
    // checks at the end ask only m_marks and the scene.
    player->setCallbackForEndOfAnimation([](engine::Node* node) { node->removeFromParent(); });
    m_stage.seconds(0.2f);
    EXPECT_EQ(player->getFileName(), "second.ssd");
    m_stage.seconds(0.5f);
    EXPECT_EQ(m_marks, "d");
    EXPECT_EQ(scene->getChildrenCount(), 0u);
}

TEST_F(AnimationPlayer, AMissingAnimationHasEnded) {
    m_storage.put("assets/bad.ssd", "no animation");
    for (const char* name : {"missing.ssd", "bad.ssd", ""}) {
        EXPECT_EQ(RZSSPlayer::create(name, 1), nullptr);
        // A name that can't be loaded gives null from create, so an empty player is needed to try
        // setAnimation. It must bear update and next without an animation.
        const Ref<RZSSPlayer> player = RZSSPlayer::create(true);
        EXPECT_FALSE(player->setAnimation(name, 1));
        EXPECT_TRUE(player->isEndOfAnimation());
        player->update(1);
        player->next();

        engine::TouchDispatcher::instance().setEnabled(false);
        int ends = 0;
        // Whoever waits for the end must not wait for ever: a player without an animation, and
        // even null, calls back at once. That makes two calls.
        playToEnd(player, [&](engine::Node*) { ++ends; });
        playToEnd(nullptr, [&](engine::Node*) { ++ends; });
        EXPECT_EQ(ends, 2);
    }
}

TEST_F(AnimationPlayer, AnEndThatHasPassedCounts) {
    put("short.ssd", "rate 30\nframes 3");
    const Ref<RZSSPlayer> player = RZSSPlayer::create("short.ssd", 1);
    player->update(1);
    int ends = 0;
    // The second that passed is 30 frames for an animation of 3, so the end came before anyone
    // listened. The callback still has to come, and only once.
    playToEnd(player, [&](engine::Node*) { ++ends; });
    EXPECT_EQ(ends, 1);
}

TEST_F(AnimationPlayer, KnowsItsColor) {
    put("short.ssd", "frames 1");
    const Ref<RZSSPlayer> player = RZSSPlayer::create("short.ssd", 1);
    player->setColor(128, 0, 300);
    // A channel is kept in a byte, so 300 becomes 300 - 256 = 44.
    EXPECT_EQ(player->getColor(), (engine::Color3{128, 0, 44}));
}

TEST_F(AnimationPlayer, IsColoredAsAnyOtherPicture) {
    put("flag.ssd", "frames 2\npart red red.png\nshow red 0-1 rect=0,0,64,32");
    constexpr engine::Color3 kGrey{96, 96, 96};
    engine::Scene* const scene = m_stage.scene();
    RZSSPlayer* const player = RZSSPlayer::create("flag.ssd", 1);
    scene->addChild(player);
    player->stop();
    player->setColor(kGrey);
    m_stage.frames();
    LTSSPartState state;
    // Stops the test on failure, as state.sprite is used in the next line.
    ASSERT_TRUE(player->getPartState(state, "red"));
    EXPECT_EQ(state.sprite->getColor(), kGrey);
}

TEST_F(AnimationPlayer, SharesAndReleasesTextures) {
    put("red.ssd", "part red red.png\nshow red 0-0 rect=0,0,64,32");
    const auto isLoaded = [](const char* name) {
        return engine::TextureCache::instance().get(name) != nullptr;
    };
    {
        const Ref<RZSSPlayer> one = RZSSPlayer::create("red.ssd", 0);
        const Ref<RZSSPlayer> other = RZSSPlayer::create("red.ssd", 0, {{"", "blue.png"}});
        EXPECT_TRUE(isLoaded("red.png"));
        EXPECT_TRUE(isLoaded("blue.png"));
        // Only this player gives up its texture when it goes. The other one's picture stays in the
        // cache until removeAllTextures, though its player is gone as well.
        one->setNoCache(true);
        // Must happen inside the block: once the pool has let go, the two Refs are the last owners
        // and the players die at the brace.
        engine::drainAutoreleasePool();
    }
    EXPECT_FALSE(isLoaded("red.png"));
    EXPECT_TRUE(isLoaded("blue.png"));
    RZSSTextureCache::removeAllTextures();
    m_stage.frames();
    EXPECT_FALSE(isLoaded("blue.png"));

    // The next animation has the same picture, which must not be read again.
    const Ref<RZSSPlayer> player = RZSSPlayer::create("red.ssd", 0);
    player->setNoCache(true);
    const engine::Texture* const red = engine::TextureCache::instance().get("red.png");
    player->setAnimation("red.ssd", 1);
    EXPECT_EQ(engine::TextureCache::instance().get("red.png"), red);
}

TEST_F(AnimationPlayer, PicturesGoWithTheLastScreenThatShowsThem) {
    put("red.ssd", "part red red.png\nshow red 0-0 rect=0,0,64,32");
    const auto isLoaded = [] { return engine::TextureCache::instance().get("red.png") != nullptr; };
    // The node is an argument, so the next player exists, and holds its picture, before the old
    // scene is replaced. The frames afterwards let the change of scenes take place.
    const auto goOn = [this](engine::Node* node) {
        engine::Scene* const next = engine::Scene::create();
        if (node) {
            next->addChild(node);
        }
        engine::Director::instance().replaceScene(next);
        m_stage.frames(2);
    };
    m_stage.scene();
    goOn(RZSSPlayer::create("red.ssd", 0));
    EXPECT_TRUE(isLoaded());
    goOn(RZSSPlayer::create("red.ssd", 0));
    EXPECT_TRUE(isLoaded());
    goOn(nullptr);
    EXPECT_FALSE(isLoaded());
    // It comes again like any other.
    goOn(RZSSPlayer::create("red.ssd", 0));
    EXPECT_TRUE(isLoaded());
}

TEST_F(AnimationPlayer, PicturesThatWereLostComeAnew) {
    engine::Texture* const red = RZSSTextureCache::addImage("red.png");
    EXPECT_EQ(RZSSTextureCache::addImage("red.png"), red);
    const std::string picture = m_storage.path("assets/red.png");
    // With the file away, restoreAll can't fill the texture again. addImage must then give null
    // instead of the lost texture, and must try the file anew once it is back.
    std::filesystem::rename(picture, picture + ".away");
    engine::Texture::restoreAll();
    EXPECT_FALSE(RZSSTextureCache::addImage("red.png"));
    std::filesystem::rename(picture + ".away", picture);
    ASSERT_TRUE(RZSSTextureCache::addImage("red.png"));
    EXPECT_EQ(RZSSTextureCache::addImage("red.png")->getPixelWidth(), 64);
}

TEST_F(AnimationPlayer, DrawsItsFrames) {
    // Positions here are in half points with y downwards, so at=0,300 is read back as y = -150 and
    // at=-160,0 as x = -80. The part named gap has no picture and must not disturb the others.
    put("flag.ssd", R"(
        rate 60
        frames 61
        part red red.png
        part blue blue.png
        part gap missing.png
        part UDAT_TXT
        show red 0-60 rect=0,0,64,32 at=0,-200>0,200 origin=32,16 turn=0>90 scale=2>4
        show gap 0-60 rect=0,0,64,32
        show blue 0-60 rect=0,0,32,32 at=-160,0 opacity=255>0
        show red 30-60 rect=0,0,64,16 at=100,0 origin=0,0
        show UDAT_TXT 0-60 at=0,300
        mark 10 font,1,30,yellow,Ahoy[br]number [d00]
        mark 50 dark
    )");
    // Has to be set before frame 10 passes, as the text of that mark takes its number from [d00].
    RZSSUserDataManager::setWorkData(0, 7);
    engine::Scene* scene = m_stage.scene();
    RZSSPlayer* player = RZSSPlayer::create("flag.ssd", 1);
    player->setPosition({160, 240});
    scene->addChild(player);
    // One frame lies before the text comes, one is where the second red piece begins, and one
    // follows the mark at 50.
    for (const int frame : {1, 30, 59}) {
        m_stage.frames(frame - player->getFrameNo());
        EXPECT_EQ(player->getFrameNo(), frame);
        expectPicture(*m_stage.picture(),
                      "tests/ui/pictures/animation-" + std::to_string(frame) + ".png");
    }
    // setReverse mirrors the picture; it doesn't run the animation backwards. The pause keeps
    // frame 59 while the stage draws once more.
    player->setReverse(true);
    player->pause();
    m_stage.frames();
    expectPicture(*m_stage.picture(), "tests/ui/pictures/animation-mirrored.png");

    LTSSPartState state;
    EXPECT_TRUE(player->getPartState(state, "UDAT_TXT"));
    EXPECT_EQ(state.y, -150);
    // Screens turn a mirrored player's parts round themselves.
    EXPECT_TRUE(player->getPartState(state, "blue"));
    EXPECT_EQ(state.x, -80);
    // getPartState wants the whole name, while getPartStatePrefix is content with its beginning.
    EXPECT_FALSE(player->getPartState(state, "UDAT"));
    EXPECT_TRUE(player->getPartStatePrefix(state, "UDAT"));
}

TEST_F(AnimationPlayer, CommandsPutTextsBesideThePicture) {
    struct Case {
        const char* command;
        int tag;  // of the label that comes, or 0
    };
    // The tag follows from the number after the command: -100000 + 1 for font, -110000 + 4 for
    // number. A command with a missing or unusable value, or with a picture path that leads out of
    // the folder, must add no label.
    const Case cases[] = {
        {"font,1,12,red,Ahoy", -99'999},
        {"font,1,12,red", 0},
        {"font,1,0,red,Ahoy", 0},
        {"font,x,12,red,Ahoy", 0},
        {"alignleft,2,12,blue,100,40,Ahoy", -99'998},
        {"textarea_font,3,12,red,Ahoy,100", -99'997},
        {"textarea_font,3,12,red,Ahoy", 0},
        {"number,4,red.png,14,18,white,12", -109'996},
        {"number,4,../red.png,14,18,white,12", 0},
        {"number,4,red.png,1,18,white,12", 0},
    };
    put("text.ssd", "frames 1");
    engine::Scene* scene = m_stage.scene();
    RZSSPlayer* player = RZSSPlayer::create("text.ssd", 0);
    scene->addChild(player);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.command);
        const std::string command = test.command;
        RZSSUserDataManager::userDataCtrl(scene, player, &command, nullptr);
        EXPECT_EQ(scene->getChildrenCount(), test.tag ? 2u : 1u);
        EXPECT_TRUE(!test.tag || scene->getChildByTag(test.tag));
        // Takes the one character after the first comma, so "font,1,12,red,Ahoy" is cleared by
        // "clear,1". The player itself must stay, hence one child.
        const std::string clear = "clear," + command.substr(command.find(',') + 1, 1);
        RZSSUserDataManager::userDataCtrl(scene, player, &clear, nullptr);
        EXPECT_EQ(scene->getChildrenCount(), 1u);
    }
}

TEST_F(AnimationPlayer, ManyAnimationsRunSideBySide) {
    put("buoy.ssd", "frames 4\npart red red.png\nshow red 0-3 rect=0,0,64,32 at=0,0>0,-60");
    // One missing file is enough to get null for the whole group.
    EXPECT_EQ(MultiSsdPlayer::create({"buoy.ssd", "missing.ssd"}), nullptr);
    engine::Scene* scene = m_stage.scene();
    MultiSsdPlayer* buoys = MultiSsdPlayer::create({"buoy.ssd", "buoy.ssd"}, {{50, 50}, {200, 50}});
    scene->addChild(buoys);
    buoys->setStep(0.5f);
    buoys->play();
    m_stage.frames(4);
    // Both buoys show the same texture, so they must be drawn together in a single call.
    EXPECT_EQ(engine::Renderer::instance().getDrawCallCount(), 1u);
    const Ref<engine::Image> picture = m_stage.picture();
    // Each point is 10 to the right of a buoy's place, 50 and 200. The same two heights are
    // checked for both, so they must have moved alike.
    for (const float x : {60.0f, 210.0f}) {
        EXPECT_EQ(colorAt(*picture, x, 80), "ff0000");
        EXPECT_EQ(colorAt(*picture, x, 65), "000000");
    }
}

}  // namespace
