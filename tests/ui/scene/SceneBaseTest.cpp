/*
 * Checks how RZScene passes control between scenes and which of them hears of it. TestScene and
 * KeyLayer write each call to g_sceneEvents, and takeEvents hands over what has gathered since the
 * last look. Scenes are told at once when another is pushed, popped or replaced, whereas a scene
 * that was shown is destroyed some frames later, so the tests run frames before they expect an
 * end. The last test follows the back key through layers of different touch priority down to the
 * scene.
 */
#include <gmock/gmock.h>

#include "engine/Director.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZScene.h"

namespace {

using engine::Director;
using Events = std::vector<std::string>;

Events g_sceneEvents;

// Empties the log while reading it, so each comparison covers just the events since the one
// before.
Events takeEvents() {
    return std::exchange(g_sceneEvents, {});
}

class TestScene : public RZScene<TestScene> {
public:
    explicit TestScene(std::string name, bool succeeds = true)
        : m_name(std::move(name)), m_succeeds(succeeds) {}
    ~TestScene() override { g_sceneEvents.push_back(m_name + " ends"); }

    // The base is initialised even for a scene that is to fail, so "init" is in the log before the
    // failure is reported.
    bool init() override { return RZScene::init() && m_succeeds; }
    void initScene() override { g_sceneEvents.push_back(m_name + " init"); }
    void termScene() override { g_sceneEvents.push_back(m_name + " left"); }
    void callbackFromPopScene() override {
        // Asks during the callback itself, to prove that the scene is active again by the time it
        // is told.
        g_sceneEvents.push_back(m_name + (isActive() ? " back, active" : " back"));
    }
    void keyBackClickedForScene() override { g_sceneEvents.push_back(m_name + " key"); }

private:
    std::string m_name;
    bool m_succeeds;
};

// The first scene of a test, running.
TestScene* show(Stage& stage, const char* name) {
    // Ends of scenes from an earlier stage may still be in the log. It is cleared again below, so
    // that the test doesn't see the start of its own first scene.
    g_sceneEvents.clear();
    auto* scene = new TestScene(name);
    runScreen(scene);
    stage.frames();
    g_sceneEvents.clear();
    return scene;
}

class KeyLayer : public engine::Layer {
public:
    KeyLayer(std::string name, bool takesKey) : m_name(std::move(name)), m_takesKey(takesKey) {}

    void keyBackClicked() override {
        g_sceneEvents.push_back(m_name);
        // Marking the key as done keeps it from the layers behind and from the scene. The removal
        // comes last, since the parent may hold the last reference to this layer.
        if (m_takesKey) {
            BackKeyExecuteStatus::instance()->setIsDone(true);
            removeFromParent();
        }
    }

private:
    std::string m_name;
    bool m_takesKey;
};

TEST(SceneBase, TellsEachSceneAboutItsChanges) {
    Stage stage;
    TestScene* first = show(stage, "first");

    auto* second = new TestScene("second");
    EXPECT_EQ(first->pushScene(second), second);
    EXPECT_FALSE(first->isActive());
    // Both events are there before any frame has run: the old scene is left first, then the new
    // one is set up.
    EXPECT_EQ(takeEvents(), (Events{"first left", "second init"}));
    stage.frames();
    EXPECT_EQ(TestScene::current(), second);

    second->popScene();
    EXPECT_EQ(takeEvents(), (Events{"second left", "first back, active"}));
    // The popped scene isn't destroyed within popScene; its end shows up after these frames.
    stage.frames(2);
    EXPECT_EQ(takeEvents(), Events{"second ends"});
    EXPECT_EQ(TestScene::current(), first);

    first->replaceScene(new TestScene("third"));
    stage.frames(2);
    EXPECT_EQ(takeEvents(), (Events{"first left", "third init", "first ends"}));
    // The scene that ended last was not the one that the pointer names.
    EXPECT_EQ(TestScene::thisInstance, TestScene::current());

    TestScene::current()->pushScene(new TestScene("fourth"));
    stage.frames();
    // topScene clears away everything below as well. Of the scenes "third", "fourth" and "fifth"
    // one is left.
    TestScene::current()->topScene(new TestScene("fifth"));
    stage.frames(2);
    EXPECT_EQ(Director::instance().getSceneCount(), 1);
}

TEST(SceneBase, StaysWhenTheNextSceneFails) {
    Stage stage;
    TestScene* scene = show(stage, "old");
    // Without a next scene nothing happens at all; the running one isn't even told that it is
    // left.
    EXPECT_EQ(scene->pushScene(nullptr), nullptr);
    EXPECT_EQ(takeEvents(), Events());
    EXPECT_EQ(scene->replaceScene(new TestScene("bad", false)), nullptr);
    // The old scene hears that it is left before the new one fails, and still has to be active at
    // the end. The failed scene was never shown and is destroyed at once, without a frame.
    EXPECT_EQ(takeEvents(), (Events{"old left", "bad init", "bad ends"}));
    stage.frames(2);
    EXPECT_EQ(TestScene::current(), scene);
    EXPECT_TRUE(scene->isActive());
}

// What waits there is gone, or important news come first.
TEST(SceneBase, LeadsOnFromAScreenThatIsStillBeingMade) {
    class Passage : public TestScene {
    public:
        explicit Passage(std::function<void(TestScene&)> lead)
            : TestScene("passage"), m_lead(std::move(lead)) {}
        // Leads on while the push that brought this scene is still going on. It replaces the
        // noting initScene, so no "passage init" appears in the lists.
        void initScene() override { m_lead(*this); }

    private:
        std::function<void(TestScene&)> m_lead;
    };
    // The number waiting counts the scenes left with the Director. From start and passage, a push
    // makes 3, a replacement keeps 2, and topScene or a pop leaves 1. A goal that fails leaves
    // start and passage, also 2.
    const struct {
        std::function<void(TestScene&)> lead;
        size_t waiting;
        Events events;
    } kCases[] = {
        {[](TestScene& passage) { passage.replaceScene(new TestScene("goal")); },
         2,
         {"start left", "passage left", "goal init", "passage ends"}},
        {[](TestScene& passage) { passage.pushScene(new TestScene("goal")); },
         3,
         {"start left", "passage left", "goal init"}},
        {[](TestScene& passage) { passage.topScene(new TestScene("goal")); },
         1,
         {"start left", "passage left", "goal init", "start ends", "passage ends"}},
        {[](TestScene& passage) { passage.popScene(); },
         1,
         {"start left", "passage left", "start back, active", "passage ends"}},
        // Whoever can't be led on stays.
        {[](TestScene& passage) { passage.replaceScene(new TestScene("bad", false)); },
         2,
         {"start left", "passage left", "bad init", "bad ends"}},
    };
    for (const auto& given : kCases) {
        Stage stage;
        TestScene* const start = show(stage, "start");
        start->pushScene(new Passage(given.lead));
        stage.frames(2);
        // Compares which events happened, not their order.
        EXPECT_THAT(takeEvents(), testing::UnorderedElementsAreArray(given.events));
        EXPECT_EQ(Director::instance().getSceneCount(), given.waiting);
        EXPECT_TRUE(TestScene::current()->isActive());
    }
}

TEST(SceneBase, OffersTheBackKeyByTouchPriority) {
    struct Given {
        const char* name;
        int priority;
        bool takesKey;
    };
    // The lower number is asked first, so -601 comes before -600 and -128 before 0. In the fourth
    // case b takes the first key and is gone; the second goes to a, which lets it pass, and then
    // to c, which takes it, so the scene hears neither.
    const struct {
        std::vector<Given> layers;
        Events firstKey;
        Events secondKey;
    } kCases[] = {
        {{}, {"scene key"}, {"scene key"}},
        {{{"a", 0, false}, {"b", -128, false}}, {"b", "a", "scene key"}, {"b", "a", "scene key"}},
        // What closes itself is gone at the second press.
        {{{"a", 0, true}, {"b", -128, true}}, {"b"}, {"a"}},
        {{{"a", -600, false}, {"b", -601, true}, {"c", 0, true}}, {"b"}, {"a", "c"}},
        // The front one of two equals comes first.
        {{{"a", -128, true}, {"b", -128, true}}, {"b"}, {"a"}},
    };
    Stage stage;
    for (const auto& given : kCases) {
        TestScene* scene = show(stage, "scene");
        engine::Node* parent = scene;
        for (const Given& layer : given.layers) {
            // The Ref takes over the reference that new has created. After addChild the parent
            // keeps the layer, and the Ref may go at the end of the round.
            const auto added =
                engine::Ref<KeyLayer>::adopt(new KeyLayer(layer.name, layer.takesKey));
            added->init();
            added->setTouchPriority(layer.priority);
            // Being invisible doesn't keep a layer from being offered the key.
            added->setVisible(false);
            parent->addChild(added);
        }
        Director::instance().keyBackClicked();
        EXPECT_EQ(takeEvents(), given.firstKey);
        // Holds in all cases, even where no layer takes the key: once it has reached the scene, it
        // counts as done.
        EXPECT_TRUE(BackKeyExecuteStatus::instance()->isDone());
        Director::instance().keyBackClicked();
        EXPECT_EQ(takeEvents(), given.secondKey);
        // One Stage serves all rounds, so the scenes of this round are cleared here and the step
        // of 1/60 second is set anew after the reset.
        Director::instance().reset();
        Director::instance().setFixedDelta(1.0f / 60);
    }
}

}  // namespace
