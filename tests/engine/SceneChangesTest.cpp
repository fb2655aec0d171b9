/*
 * Checks when the director swaps scenes and what the scenes are told on the way. The fixture's
 * scenes write their hooks into one shared record. A test asks the director for a change, lets
 * frames pass with after(), and compares what was recorded since the last look. The running scene
 * changes only in a frame, so anything checked before after() still sees the old one. The later
 * tests count key presses, taps and updates instead, to tell which scene still gets them.
 */
#include <gmock/gmock.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Layer.h"
#include "engine/Menu.h"
#include "engine/MenuItem.h"
#include "engine/Scheduler.h"
#include "engine/Transition.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using Record = std::vector<std::string>;

// Writes down what happens to it.
class Actor : public Scene {
public:
    // make() builds actors with plain new, so the constructor runs Scene::init itself. The record
    // is only referred to and must outlive the actor, whose destructor still writes to it.
    Actor(std::string name, Record& record) : m_name(std::move(name)), m_record(record) {
        Scene::init();
    }
    ~Actor() override { note(" ends"); }

    void onEnter() override {
        // Noted ahead of the base call, as in the other hooks, so this entry stands before
        // whatever the base call sets off.
        note(" enters");
        Scene::onEnter();
    }
    void onEnterTransitionDidFinish() override {
        note(" is ready");
        Scene::onEnterTransitionDidFinish();
    }
    void onExit() override {
        note(" exits");
        Scene::onExit();
    }
    void cleanup() override {
        note(" cleans up");
        Scene::cleanup();
    }

private:
    void note(const char* what) { m_record.push_back(m_name + what); }

    std::string m_name;
    Record& m_record;
};

class SceneChanges : public testing::Test {
protected:
    // The reference from new goes to the autorelease pool. The caller gets a bare pointer that
    // stays good only if someone takes the scene before the pool is drained.
    Scene* make(const char* name) {
        return autoreleased(Ref<Scene>::adopt(new Actor(name, record)));
    }

    // Opens another scene.
    void addButton(Scene* scene, const Point& place) {
        // Forty points a side, so buttons placed 100 apart do not overlap.
        MenuItem* const item = MenuItem::create({this, &SceneChanges::openScene});
        item->setContentSize({40, 40});
        item->setPosition(place);
        Menu* const menu = Menu::create({item});
        menu->setPosition({0, 0});
        scene->addChild(menu);
    }
    // Tests read from getSceneCount whether a button was hit, since each hit adds one scene.
    void openScene(MenuItem*) { director.pushScene(Scene::create()); }

    // What is recorded until the next frames are over.
    Record after(int frames = 1) {
        stage.frames(frames);
        // Handing the record over also empties it, so each expectation sees only what is new.
        return std::exchange(record, {});
    }

    // Declared before the stage because members are destroyed in reverse order: a scene that ends
    // along with the stage still finds its record.
    Record record;
    Stage stage;
    Director& director = Director::instance();
};

}  // namespace

TEST_F(SceneChanges, HooksComeInOrder) {
    director.runScene(make("A"));
    // runScene only names the next scene; entering waits for the frame.
    EXPECT_EQ(director.getRunningScene(), nullptr);
    EXPECT_THAT(after(), ElementsAre("A enters", "A is ready"));

    director.replaceScene(make("B"));
    EXPECT_THAT(after(), ElementsAre("A exits", "A cleans up", "A ends", "B enters", "B is ready"));

    // B exits but is neither cleaned up nor ended, since it stays on the stack for popScene to
    // bring back.
    director.pushScene(make("C"));
    EXPECT_THAT(after(), ElementsAre("B exits", "C enters", "C is ready"));

    director.popScene();
    EXPECT_EQ(director.getNextScene(), director.getTopScene());
    EXPECT_THAT(after(), ElementsAre("C exits", "C cleans up", "C ends", "B enters", "B is ready"));

    director.pushScene(make("D"));
    after();
    // The stack holds B and D. B is not running, so topScene drops it at once; D is running and
    // has to wait for the frame.
    director.topScene(make("E"));
    EXPECT_EQ(director.getSceneCount(), 1u);
    EXPECT_THAT(record, ElementsAre("B cleans up", "B ends"));
    record.clear();
    EXPECT_THAT(after(), ElementsAre("D exits", "D cleans up", "D ends", "E enters", "E is ready"));
}

TEST_F(SceneChanges, TheLastChangeOfAFrameCounts) {
    director.runScene(make("A"));
    after();
    // B is replaced before it ever entered, so it is cleaned up on the spot and never exits. It
    // ends after A because make() left it a pool reference that outlasts the swap.
    director.replaceScene(make("B"));
    director.replaceScene(make("C"));
    EXPECT_THAT(after(), ElementsAre("B cleans up", "A exits", "A cleans up", "A ends", "B ends",
                                     "C enters", "C is ready"));
    EXPECT_EQ(director.getSceneCount(), 1u);
}

TEST_F(SceneChanges, TransitionsBringOneSceneInAndTakeTheOtherOut) {
    director.runScene(make("A"));
    after();
    // A quarter of a second is 15 frames of a sixtieth, and the first step counts as time zero. So
    // one frame brings B in, 14 more are silent, and the 17th at the latest ends it. Until then
    // both scenes are on stage and the running scene is the Transition, not B.
    director.pushScene(Transition::moveInFromRight(0.25f, make("B")));
    EXPECT_THAT(after(), ElementsAre("B enters"));
    EXPECT_NE(dynamic_cast<Transition*>(director.getRunningScene()), nullptr);
    EXPECT_THAT(after(14), ElementsAre());
    EXPECT_THAT(after(2), ElementsAre("A exits", "B is ready"));

    // The function gets the scene that comes back and wraps it. B has left the stack, so unlike A
    // above it is also cleaned up and ended, before A hears that it is ready.
    director.popScene([](Scene* next) { return Transition::moveOutToRight(0.25f, next); });
    EXPECT_THAT(after(), ElementsAre("A enters"));
    EXPECT_THAT(after(16), ElementsAre("B exits", "B cleans up", "B ends", "A is ready"));
    EXPECT_EQ(director.getRunningScene()->getPosition(), Point());
}

TEST_F(SceneChanges, ATransitionEndsThoughItsSceneStopsItsActions) {
    director.runScene(make("A"));
    after();
    Scene* const next = make("B");
    director.pushScene(Transition::moveInFromRight(0.25f, next));
    after(3);
    // The transition must not depend on actions that anyone can stop on the incoming scene. The 20
    // frames here are more than the 17 it needs.
    next->stopAllActions();
    after(17);
    EXPECT_EQ(director.getRunningScene(), next);
}

TEST_F(SceneChanges, ATransitionGivesWayToAnotherChange) {
    director.runScene(make("A"));
    after();
    director.replaceScene(Transition::moveInFromRight(0.25f, make("B")));
    after(3);
    // Three frames in, both A and B are on stage, so C's arrival has to take both out. B goes
    // without ever having been ready.
    director.replaceScene(make("C"));
    EXPECT_THAT(after(), ElementsAre("A exits", "A cleans up", "A ends", "B exits", "B cleans up",
                                     "B ends", "C enters", "C is ready"));
}

TEST_F(SceneChanges, TopNeedsAFirstSceneAndPoppingTheLastOneEnds) {
    // With no scene to take the place of, A is turned away without any hook and merely ends.
    director.topScene(make("A"));
    EXPECT_THAT(after(), ElementsAre("A ends"));
    director.runScene(make("first"));
    director.topScene(make("only"));
    EXPECT_THAT(after(),
                ElementsAre("first cleans up", "first ends", "only enters", "only is ready"));
    director.reset();
    after();
    director.runScene(make("B"));
    after();
    // Popping the last scene ends the director. By the time reset returns, B has exited, cleaned
    // up and ended without another frame.
    director.popScene();
    EXPECT_TRUE(director.hasEnded());
    director.reset();
    EXPECT_EQ(director.getRunningScene(), nullptr);
    EXPECT_THAT(record, ElementsAre("B exits", "B cleans up", "B ends"));
}

TEST_F(SceneChanges, WhatTheOldSceneRemovesEndsBeforeTheNewOneEnters) {
    class Tidy : public Node {
    public:
        void cleanup() override {
            // The child goes during the old scene's cleanup, so its end has to be recorded before
            // B enters.
            removeAllChildren();
            Node::cleanup();
        }
    };
    Scene* scene = stage.scene();
    const auto tidy = Ref<Node>::adopt(new Tidy());
    tidy->addChild(make("menu"));
    scene->addChild(tidy);
    // Throws away what the menu recorded while entering.
    after();
    director.replaceScene(make("B"));
    EXPECT_THAT(after(),
                ElementsAre("menu exits", "menu cleans up", "menu ends", "B enters", "B is ready"));
}

TEST_F(SceneChanges, WithoutANewSceneTheOldOneGoesOn) {
    director.runScene(make("A"));
    after();
    director.replaceScene(nullptr);
    director.pushScene(nullptr);
    director.topScene(nullptr);
    // A transition around no scene counts as no scene too: the stack and the running scene stay as
    // they were.
    director.pushScene(Transition::moveInFromRight(0.1f, nullptr));
    EXPECT_THAT(after(), ElementsAre());
    EXPECT_EQ(director.getSceneCount(), 1u);
}

// ---- what reaches which scene ----

namespace {

class KeyLayer : public Layer {
public:
    void keyBackClicked() override { ++presses; }
    int presses = 0;
};

}  // namespace

TEST_F(SceneChanges, OnlyTheRunningSceneGetsTheBackKey) {
    const auto addKeyLayer = [](Scene* scene, bool isEnabled) {
        const auto layer = Ref<KeyLayer>::adopt(new KeyLayer());
        layer->setKeyEnabled(isEnabled);
        scene->addChild(layer);
        // The returned reference keeps the counter readable whatever becomes of the scene.
        return layer;
    };
    Scene* below = stage.scene();
    const auto enabled = addKeyLayer(below, true);
    const auto disabled = addKeyLayer(below, false);
    director.keyBackClicked();
    EXPECT_EQ(enabled->presses, 1);
    EXPECT_EQ(disabled->presses, 0);

    Scene* above = Scene::create();
    const auto other = addKeyLayer(above, true);
    director.pushScene(Transition::moveInFromRight(0.1f, above));
    // The transition takes a tenth of a second, six frames, so it is still running after two. The
    // sum of both counters shows that neither scene got the key.
    stage.frames(2);
    director.keyBackClicked();
    EXPECT_EQ(enabled->presses + other->presses, 1);
    stage.frames(10);
    // The second of two quick presses was meant for the scene before.
    director.keyBackClicked();
    EXPECT_EQ(enabled->presses + other->presses, 1);
    // Forgets the earlier press, so the next one counts as a first press and reaches the upper
    // scene alone.
    GLView::instance().cancelTouches();
    director.keyBackClicked();
    EXPECT_EQ(enabled->presses, 1);
    EXPECT_EQ(other->presses, 1);
}

// The first input of each case pushes a scene, yet the lower one stays the running one until the
// next frame. What comes in between must be lost: a second hit would make three scenes instead of
// two, and the key would raise presses.
TEST_F(SceneChanges, ASceneThatIsLeftHearsNoMoreTaps) {
    Scene* const below = stage.scene();
    addButton(below, {50, 100});
    addButton(below, {150, 100});
    const auto key = Ref<KeyLayer>::adopt(new KeyLayer());
    key->setKeyEnabled(true);
    below->addChild(key);

    const struct {
        const char* name;
        std::function<void()> act;
    } kCases[] = {
        {"two taps",
         [this] {
             stage.tap(50, 100);
             stage.tap(150, 100);
         }},
        {"two fingers on two buttons",
         [this] {
             stage.touchBegan(50, 100, 0);
             stage.touchBegan(150, 100, 1);
             stage.touchEnded(50, 100, 0);
             stage.touchEnded(150, 100, 1);
         }},
        {"a tap and the key",
         [this] {
             stage.tap(50, 100);
             director.keyBackClicked();
         }},
    };
    for (const auto& given : kCases) {
        given.act();
        EXPECT_EQ(director.getSceneCount(), 2) << given.name;
        stage.frames();
        director.popScene();
        stage.frames();
        // The next tap is the first one.
        GLView::instance().cancelTouches();
    }
    EXPECT_EQ(key->presses, 0);
}

// Updates of equal priority run in the order of scheduling, so first asks for the change while
// second is still to come in the same pass. The steps of second must not grow, whether the change
// came from an update or before the frame began.
TEST_F(SceneChanges, ASceneThatIsLeftDoesNothingMoreInThatFrame) {
    struct Worker : Node {
        void update(float) override {
            ++steps;
            if (leaves) {
                Director::instance().replaceScene(Scene::create());
            }
        }
        bool leaves = false;
        int steps = 0;
    };
    const auto add = [this] {
        const auto worker = Ref<Worker>::adopt(new Worker);
        worker->scheduleUpdate();
        director.getRunningScene()->addChild(worker);
        return worker;
    };
    for (const bool isByTap : {false, true}) {
        SCOPED_TRACE(isByTap);
        director.runScene(Scene::create());
        // getRunningScene gives the new scene only after a frame, and add() relies on it.
        stage.frames();
        const auto first = add();
        const auto second = add();
        stage.frames();
        const int before = second->steps;
        if (isByTap) {
            director.replaceScene(Scene::create());
        } else {
            first->leaves = true;
        }
        stage.frames(2);
        EXPECT_EQ(second->steps, before);
    }
}

TEST_F(SceneChanges, TheSecondOfTwoQuickTapsIsNotForTheNextScene) {
    stage.scene();
    Scene* const next = Scene::create();
    addButton(next, {50, 100});
    addButton(next, {150, 100});
    // This tap is about 7 points from the next scene's first button, near enough for a tap there
    // to pass as the second of a pair. The one at 150 is some 95 points away and opens a third
    // scene.
    stage.tap(55, 95);
    director.pushScene(next);
    stage.frames();
    stage.tap(50, 100);
    EXPECT_EQ(director.getSceneCount(), 2);
    // Whoever is quick may tap elsewhere.
    stage.tap(150, 100);
    EXPECT_EQ(director.getSceneCount(), 3);
}

TEST_F(SceneChanges, ASceneThatComesBackInTheSameFrameHasNeverLeft) {
    director.runScene(make("A"));
    after();
    addButton(director.getRunningScene(), {50, 100});
    director.pushScene(make("B"));
    // The pop takes the push back before any frame has seen it. A gets no hooks, and its button
    // must still work although a change had been asked for.
    director.popScene();
    EXPECT_THAT(after(), ElementsAre("B cleans up", "B ends"));
    stage.tap(50, 100);
    EXPECT_EQ(director.getSceneCount(), 2);
}

namespace {

class CountingNode : public Node {
public:
    void update(float) override { ++updates; }
    void tick(float) { ++ticks; }
    int updates = 0;
    int ticks = 0;
};

}  // namespace

TEST_F(SceneChanges, ACoveredSceneStandsStill) {
    const auto node = Ref<CountingNode>::adopt(new CountingNode());
    stage.scene()->addChild(node);
    node->scheduleUpdate();
    node->schedule(&CountingNode::tick, 0.05f);
    // The first pass starts the timer's clock and three frames make 0.05 s, so the fourth brings
    // the first tick.
    stage.frames(4);
    int updates = node->updates;
    EXPECT_EQ(node->ticks, 1);

    // What is no node runs in every scene, and between them.
    class Loader : public Object {
    public:
        void update(float) override { ++updates; }
        int updates = 0;
    };
    const auto loader = Ref<Loader>::adopt(new Loader());
    Scheduler::instance().scheduleUpdate(loader);
    director.pushScene(Transition::moveInFromRight(0.1f, Scene::create()));
    stage.frames(30);
    EXPECT_EQ(loader->updates, 30);
    const int inTransition = node->updates - updates;
    // Six frames of movement leave room for one frame at time zero and one for the swap.
    EXPECT_LE(inTransition, 8);
    updates = node->updates;
    // The transition may have brought more ticks, so the count goes back to a known value.
    node->ticks = 1;
    stage.frames(30);
    EXPECT_EQ(node->updates, updates);
    director.popScene();
    stage.frames(4);
    // One of the four frames goes by before the node runs again. Any three passes hold exactly one
    // tick of a three-frame timer that kept its time; one begun anew would need a fourth.
    EXPECT_EQ(node->updates, updates + 3);
    EXPECT_EQ(node->ticks, 2);
}
