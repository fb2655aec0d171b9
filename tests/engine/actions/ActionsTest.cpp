/*
 * Checks what actions do to a node and how they share out the time of a frame. Easings are stepped
 * by hand through walk(); the other tests run actions on a stage node and let frames pass. Calls
 * placed between actions append letters to one string, which shows what ran and in which order.
 * The frame counts rest on one rule: an action's first step is time zero, so a span of n frames is
 * over in frame n + 1. Some tests set a longer fixed frame to make several steps fall into one.
 */
#include "engine/Actions.h"

#include <gmock/gmock.h>

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

// Drives an action by hand and tells where the node's x is after each step.
std::vector<float> walk(IntervalAction* action, int steps) {
    const Ref<Node> node = Node::create();
    // Holds the action through the walk, since the caller may hand over a bare pointer.
    const Ref<Action> kept = action;
    std::vector<float> places;
    action->startWithTarget(node);
    for (int i = 0; i <= steps; ++i) {
        // The first step takes no time, as it does on the stage. With 4 steps and a duration of 1
        // the places are read at 0, 0.25, 0.5, 0.75 and 1.
        action->step(i == 0 ? 0 : action->getDuration() / steps);
        places.push_back(node->getPositionX());
    }
    EXPECT_TRUE(action->isDone());
    action->stop();
    return places;
}

class Actions : public testing::Test {
protected:
    void note(char letter) { order += letter; }
    Call* call(char letter) {
        // The letter is copied but the string is reached through the fixture, so the call must not
        // outlive the test.
        return Call::create([=, this] { order += letter; });
    }

    std::string order;
    Stage stage;
    Scene* scene = stage.scene();
    // Set up from the scene, which must therefore be declared above it.
    ColorLayer* layer = [this] {
        ColorLayer* layer = ColorLayer::create({10, 20, 30, 200});
        scene->addChild(layer);
        return layer;
    }();
};

}  // namespace

TEST(EasingTest, BendsTimeAsTheirNamesSay) {
    const auto move = [] { return MoveTo::create(1, {100, 0}); };
    const struct {
        const char* name;
        Ref<IntervalAction> action;
        std::vector<float> places;
    } cases[] = {
        {"linear", move(), {0, 25, 50, 75, 100}},
        {"in 2", EaseIn::create(move(), 2), {0, 6.25f, 25, 56.25f, 100}},
        // The usual one starts slowly: the rate is below 1.
        {"out 0.5", EaseOut::create(move(), 0.5f), {0, 6.25f, 25, 56.25f, 100}},
        {"in-out 2", EaseInOut::create(move(), 2), {0, 12.5f, 50, 87.5f, 100}},
        {"in-out 1", EaseInOut::create(move(), 1), {0, 25, 50, 75, 100}},
        {"sine out", EaseSineOut::create(move()), {0, 38.27f, 70.71f, 92.39f, 100}},
        {"back in", EaseBackIn::create(move()), {0, -6.41f, -8.77f, 18.26f, 100}},
        {"back out", EaseBackOut::create(move()), {0, 81.74f, 108.77f, 106.41f, 100}},
        {"bounce out", EaseBounceOut::create(move()), {0, 47.27f, 76.56f, 97.27f, 100}},
        {"eased easing",
         EaseIn::create(EaseIn::create(move(), 2), 2),
         {0, 0.39f, 6.25f, 31.64f, 100}},
        {"eased parallel",
         EaseBackOut::create(Parallel::create({move(), Delay::create(0.5f)})),
         {0, 81.74f, 108.77f, 106.41f, 100}},
    };
    for (const auto& [name, action, places] : cases) {
        EXPECT_THAT(walk(action, 4), Pointwise(FloatNear(0.01f), places)) << name;
    }
}

TEST_F(Actions, ChangeWhatTheyAreNamedAfter) {
    // The cases share one layer and build on each other, so their order matters. The jump starts
    // where the move ended, at (10, 20): halfway it is at x = 15 and 8 above 20. The turn to 10
    // starts at 350 and goes on to 370 instead of back. The fade to 100 starts at 200, but fading
    // in starts from 0 whatever the opacity was.
    const struct {
        const char* name;
        Ref<IntervalAction> action;
        std::function<std::vector<float>()> value;
        std::vector<float> half;
        std::vector<float> end;
    } cases[] = {
        {"move by",
         MoveBy::create(1, {10, 20}),
         [&] {
             return std::vector{layer->getPositionX(), layer->getPositionY()};
         },
         {5, 10},
         {10, 20}},
        {"jump by",
         JumpBy::create(1, {10, 0}, 8, 1),
         [&] {
             return std::vector{layer->getPositionX(), layer->getPositionY()};
         },
         {15, 28},
         {20, 20}},
        {"scale to",
         ScaleTo::create(1, 3, 5),
         [&] {
             return std::vector{layer->getScaleX(), layer->getScaleY()};
         },
         {2, 3},
         {3, 5}},
        {"rotate by",
         RotateBy::create(1, 350),
         [&] { return std::vector{layer->getRotation()}; },
         {175},
         {350}},
        // The short way over the top.
        {"rotate to",
         RotateTo::create(1, 10),
         [&] { return std::vector{layer->getRotation()}; },
         {360},
         {370}},
        {"fade to",
         FadeTo::create(1, 100),
         [&] { return std::vector{float(layer->getOpacity())}; },
         {150},
         {100}},
        {"fade in",
         FadeIn::create(1),
         [&] { return std::vector{float(layer->getOpacity())}; },
         {127.5f},
         {255}},
        {"fade out",
         FadeOut::create(1),
         [&] { return std::vector{float(layer->getOpacity())}; },
         {127.5f},
         {0}},
        {"tint to",
         TintTo::create(1, {110, 120, 30}),
         [&] {
             return std::vector<float>{float(layer->getColor().r), float(layer->getColor().b)};
         },
         {60, 30},
         {110, 30}},
        {"hide", Hide::create(), [&] { return std::vector{float(layer->isVisible())}; }, {0}, {0}},
        {"show", Show::create(), [&] { return std::vector{float(layer->isVisible())}; }, {1}, {1}},
    };
    for (const auto& [name, action, value, half, end] : cases) {
        layer->runAction(action);
        // One frame at time zero and 30 of a sixtieth make half a second; 30 more complete the
        // second.
        stage.frames(31);
        // Opacities are whole numbers.
        EXPECT_THAT(value(), Pointwise(FloatNear(0.51f), half)) << name;
        stage.frames(30);
        EXPECT_THAT(value(), Pointwise(FloatNear(0.01f), end)) << name;
        // A finished action is taken off its node, which also keeps it from disturbing the next
        // case.
        EXPECT_EQ(layer->getRunningActionCount(), 0u) << name;
    }
}

TEST_F(Actions, AFadeOnANodeWithoutOpacityTakesItsTime) {
    Node* node = Node::create();
    scene->addChild(node);
    node->runAction(Sequence::create({FadeOut::create(0.05f), call('x')}));
    // The fade lasts three frames, 0.05 s. After three frames only two have been counted, so the
    // call comes in the fourth, though there is nothing to fade.
    stage.frames(3);
    EXPECT_EQ(order, "");
    stage.frames();
    EXPECT_EQ(order, "x");
}

TEST_F(Actions, InstantStepsTakeNoFrameAndLeftOverTimeGoesOn) {
    layer->runAction(Sequence::create({call('a'), call('b'), Delay::create(0.05f), call('c'),
                                       call('d'), MoveBy::create(0.1f, {100, 0}), call('e')}));
    EXPECT_EQ(layer->getRunningActionCount(), 1u);
    stage.frames();
    EXPECT_EQ(order, "ab");
    // Of this 0.1 s the delay uses 0.05. The calls c and d take nothing, and the other 0.05 goes
    // to the move, which gets half its way to x = 50.
    Director::instance().setFixedDelta(0.1f);
    stage.frames();
    EXPECT_EQ(order, "abcd");
    EXPECT_NEAR(layer->getPositionX(), 50, 0.01f);
    stage.frames();
    EXPECT_EQ(order, "abcde");
}

TEST_F(Actions, AFadeInShowsNothingBeforeItBegins) {
    // The layer was visible with an opacity of 200. It has to be set to 0 right here, before any
    // frame, or it would flash up in the first picture.
    layer->runAction(FadeIn::create(1));
    EXPECT_EQ(layer->getOpacity(), 0);
}

TEST_F(Actions, TheFirstStepIsTimeZero) {
    layer->runAction(MoveTo::create(0.1f, {100, 0}));
    // A frame twenty times as long as the move: were its time counted at once, the start would
    // never be seen.
    Director::instance().setFixedDelta(2);
    stage.frames();
    EXPECT_EQ(layer->getPositionX(), 0);
    stage.frames();
    EXPECT_EQ(layer->getPositionX(), 100);
}

TEST_F(Actions, NoDurationEndsInOneStepEvenForEver) {
    for (const float duration : {0.0f, 0.0001f}) {
        order.clear();
        layer->runAction(Sequence::create({MoveTo::create(duration, {7, 0}), call('x')}));
        stage.frames(2);
        EXPECT_EQ(order, "x");
        EXPECT_EQ(layer->getPositionX(), 7);

        order.clear();
        // An endless round that takes no time must not spin within a frame. One round a frame is
        // the limit: 0.0001 s would fit into a sixtieth over 160 times, but 11 frames may bring no
        // more than 11 letters.
        layer->runAction(
            RepeatForever::create(Sequence::create({Delay::create(duration), call('r')})));
        stage.frames(11);
        EXPECT_GE(order.size(), 10u);
        EXPECT_LE(order.size(), 11u);
        layer->stopAllActions();
    }
}

TEST_F(Actions, RepeatsRunEachRoundWhole) {
    layer->runAction(Repeat::create(Sequence::create({Delay::create(0.1f), call('x')}), 5));
    // The first frame is time zero. The second reaches 0.25 s, which holds two whole rounds of 0.1
    // s, and the third reaches 0.5 s and completes all five.
    Director::instance().setFixedDelta(0.25f);
    stage.frames(2);
    EXPECT_EQ(order, "xx");
    stage.frames();
    EXPECT_EQ(order, "xxxxx");
    EXPECT_EQ(layer->getRunningActionCount(), 0u);

    // An endless one keeps its beat through a long frame.
    layer->runAction(RepeatForever::create(MoveTo::create(1, {100, 0})));
    Director::instance().setFixedDelta(0);
    stage.frames();
    layer->setPosition({});
    // Three rounds end inside this frame. Each has to run to its end, so x reaches 100 in the
    // first and the later ones start from there; merely jumping ahead to a quarter of a round
    // would leave x short of 100.
    Director::instance().setFixedDelta(3.25f);
    stage.frames();
    Director::instance().setFixedDelta(0.25f);
    stage.frames();
    EXPECT_EQ(layer->getPositionX(), 100);
}

TEST_F(Actions, ASequenceOutlivesTheRemovalOfItsNode) {
    Node* blocker = Node::create();
    scene->addChild(blocker);
    layer->runAction(Sequence::create(
        {FadeOut::create(0.05f), Call::create([this] { layer->removeFromParent(); }), call('a'),
         Call::create([=] { blocker->removeFromParent(); }), call('b'), Delay::create(0.1f),
         call('c')}));
    // The fade ends in the fourth frame, and its layer is removed in the middle of that step. The
    // calls that take no time still run, so b is noted and the blocker goes too, but the delay is
    // never resumed and c never comes.
    stage.frames(4);
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(scene->getChildrenCount(), 0u);
    stage.frames(20);
    EXPECT_EQ(order, "ab");
}

TEST_F(Actions, CallsMayStopAndStartActions) {
    Node* other = Node::create();
    scene->addChild(other);
    // This sequence was started first, so it runs before x and y in the same frame and both are
    // stopped before their turn. The new call n counts as running at once but waits for the next
    // frame.
    layer->runAction(Sequence::create({call('a'), Call::create([=, this] {
                                           layer->stopAllActions();
                                           other->stopAllActions();
                                           layer->runAction(call('n'));
                                       })}));
    layer->runAction(call('x'));
    other->runAction(call('y'));
    stage.frames();
    EXPECT_EQ(order, "a");
    EXPECT_EQ(layer->getRunningActionCount(), 1u);
    stage.frames();
    EXPECT_EQ(order, "an");
}

TEST_F(Actions, ALongFrameRunsNothingThatWasStopped) {
    const auto stopAtTwo = [this] {
        order += 'r';
        if (order == "rr") {
            layer->stopAllActions();
        }
    };
    const struct {
        const char* name;
        std::function<IntervalAction*()> create;
    } kCases[] = {
        {"a repeat",
         [&] {
             return Repeat::create(Sequence::create({Delay::create(0.1f), Call::create(stopAtTwo)}),
                                   5);
         }},
        {"a sequence",
         [&] {
             return Sequence::create({Call::create(stopAtTwo), Call::create(stopAtTwo),
                                      Delay::create(0.1f), Call::create(stopAtTwo)});
         }},
    };
    for (const auto& given : kCases) {
        order.clear();
        // Half a second holds all five rounds of the repeat. The second call stops the action from
        // inside that long step, and the rounds left in it must not run. In the sequence both
        // calls fall into the first step, and the third must never come.
        Director::instance().setFixedDelta(0.5f);
        layer->runAction(given.create());
        stage.frames(3);
        EXPECT_EQ(order, "rr") << given.name;
    }
}

TEST_F(Actions, CanBeFoundStoppedAndCopied) {
    Action* action = layer->runAction(Sequence::create(
        {EaseOut::create(MoveBy::create(0.1f, {10, 0}), 0.5f),
         Repeat::create(ScaleTo::create(0.1f, 2), 2),
         Parallel::create({FadeTo::create(0.1f, 9), RotateBy::create(0.05f, 5)})}));
    action->setTag(5);
    EXPECT_EQ(layer->getActionByTag(5), action);
    EXPECT_EQ(layer->getActionByTag(6), nullptr);

    ColorLayer* second = ColorLayer::create();
    scene->addChild(second);
    // The copy is taken before the original is stopped and must have a life of its own, with every
    // nested action copied too.
    second->runAction(action->copy());
    layer->stopActionByTag(5);
    // The parts take 0.1, twice 0.1 and 0.1 s, 24 frames in all, so 30 are enough.
    stage.frames(30);
    EXPECT_EQ(layer->getPositionX(), 0);
    EXPECT_NEAR(second->getPositionX(), 10, 0.01f);
    EXPECT_EQ(second->getScale(), 2);
    EXPECT_EQ(second->getOpacity(), 9);
    EXPECT_NEAR(second->getRotation(), 5, 0.01f);
}

TEST_F(Actions, RestWhileTheirNodeIsOffTheStage) {
    const Ref<Node> node = Node::create();
    node->runAction(MoveTo::create(0.1f, {100, 0}));
    stage.frames(10);
    EXPECT_EQ(node->getPositionX(), 0);
    scene->addChild(node);
    // The ten frames off the stage did not count. Time zero and three frames make 0.05 s, half the
    // way.
    stage.frames(4);
    EXPECT_NEAR(node->getPositionX(), 50, 0.01f);
    // false leaves out the cleanup, so the action stays with the node and rests.
    scene->removeChild(node, false);
    stage.frames(10);
    scene->addChild(node);
    // Three frames complete the 0.1 s. The action goes on from where it stood, without a new step
    // at time zero.
    stage.frames(3);
    EXPECT_NEAR(node->getPositionX(), 100, 0.01f);
}

TEST_F(Actions, ACallKeepsItsTargetAliveUntilThen) {
    struct Helper : Object {
        explicit Helper(std::string& order) : order(order) {}
        ~Helper() override { order += '~'; }
        void run() { order += 'r'; }
        // The node passed in is the one that runs the action; tag 3 tells it apart from others.
        void runWith(Node* node) { order += node->getTag() == 3 ? 'n' : '?'; }
        std::string& order;
    };
    const auto helper = Ref<Helper>::adopt(new Helper(order));
    layer->setTag(3);
    layer->runAction(
        Sequence::create({Delay::create(0.1f), Call::create(helper.get(), &Helper::run),
                          Call::create(helper.get(), &Helper::runWith)}));
    const_cast<Ref<Helper>&>(helper) = nullptr;
    stage.frames(3);
    EXPECT_EQ(order, "");
    stage.frames(8);
    // Both calls come first and the helper ends after them, when the finished sequence lets go of
    // it.
    EXPECT_EQ(order, "rn~");
}
