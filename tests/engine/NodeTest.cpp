/*
 * Checks how nodes are ordered, placed, told of entering and leaving, timed and moved between
 * parents, and then the geometry helpers. Nodes of class Player write their name and a sign into a
 * shared string, so that a test can compare a whole sequence of hooks or draws at once: + for
 * entering, ! for the finished transition, - for leaving and x for cleanup. Tests that need a
 * running scene build a Stage; the others call the nodes directly.
 */
#include "engine/Node.h"

#include <gmock/gmock.h>

#include "engine/Layer.h"
#include "engine/Sprite.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Writes down when it is drawn and which hooks it gets.
class Player : public Node {
public:
    // Without a record the player stays silent. A record must outlive the player, which keeps only
    // the pointer.
    explicit Player(std::string name, std::string* record = nullptr)
        : m_name(std::move(name)), m_record(record) {}

    // Each hook is noted before the base class passes it on to the children, so a parent's mark
    // stands before theirs.
    void onEnter() override {
        note("+");
        Node::onEnter();
    }
    void onEnterTransitionDidFinish() override {
        note("!");
        Node::onEnterTransitionDidFinish();
    }
    void onExit() override {
        note("-");
        Node::onExit();
    }
    void cleanup() override {
        note("x");
        Node::cleanup();
    }
    // A draw leaves the bare name, so it can't be mistaken for a hook.
    void draw() override { note(""); }

private:
    void note(const char* what) {
        if (m_record) {
            *m_record += m_name + what + " ";
        }
    }

    std::string m_name;
    std::string* m_record;
};

// The pool holds the player for now; it lives on after the pool is drained only if a parent or a
// Ref has taken it.
Player* player(const char* name, std::string* record = nullptr) {
    return autoreleased(Ref<Player>::adopt(new Player(name, record)));
}

}  // namespace

TEST(NodeTest, DrawsByZOrderThenByArrival) {
    std::string drawn;
    const Ref<Node> parent = player("P", &drawn);
    for (const auto& [name, z] : {std::pair("a", 0), {"b", -1}, {"c", 0}, {"d", 3}, {"e", -1}}) {
        parent->addChild(player(name, &drawn), z);
    }
    const auto order = [&] {
        drawn.clear();
        parent->visit();
        return drawn;
    };
    // Children with a negative z order come before the parent itself, the others after it. Equal
    // ones keep the order in which they were added, as b and e do.
    EXPECT_EQ(order(), "b e P a c d ");
    // To its own z order means to the front of its equals.
    parent->reorderChild(parent->getChildren()[2], 0);
    // The children stood sorted as b e a c d, so index 2 was a, which now comes after c.
    EXPECT_EQ(order(), "b e P c a d ");
    // Index 0 is b, which moves to the end. That leaves e c a d b, so index 1, hidden next, is c.
    parent->getChildren()[0]->setZOrder(5);
    EXPECT_EQ(order(), "e P c a d b ");
    parent->getChildren()[1]->setVisible(false);
    EXPECT_EQ(order(), "e P a d b ");
    // Lets go of the pool's references while the string that the players write to still exists.
    drainAutoreleasePool();
}

TEST(NodeTest, PlacesByPositionAnchorScaleAndRotation) {
    const struct {
        const char* what;
        std::function<void(Node&)> change;
        Point corner;     // where (0, 0) lies in the parent
        Point farCorner;  // where (20, 10) lies
    } cases[] = {
        {"plain", [](Node& node) {}, {100, 50}, {120, 60}},
        {"anchor",
         [](Node& node) {
             node.setAnchorPoint({0.5f, 1});
         },
         {90, 40},
         {110, 50}},
        {"anchor ignored",
         [](Node& node) {
             // The anchor is ignored for the position but remains the centre of scaling. That
             // centre lies at (110, 55), and doubling the distances of 10 and 5 to the corner puts
             // it at (90, 45).
             node.setAnchorPoint({0.5f, 0.5f});
             node.setAnchorIgnored(true);
             node.setScale(2);
         },
         {90, 45},
         {130, 65}},
        {"scale", [](Node& node) { node.setScaleX(2); }, {100, 50}, {140, 60}},
        {"clockwise", [](Node& node) { node.setRotation(90); }, {100, 50}, {110, 30}},
        {"additional",
         [](Node& node) {
             // The last two numbers are the shift, here 5 to the right.
             node.setAdditionalTransform({1, 0, 0, 1, 5, 0});
         },
         {105, 50},
         {125, 60}},
        {"scaled, then turned",
         [](Node& node) {
             // Scaling comes first whatever the order of the calls: (20, 10) becomes (40, 10), a
             // quarter turn anticlockwise makes it (-10, 40), and the position brings it to (90,
             // 90). Turned first, it would end at (80, 70).
             node.setRotation(-90);
             node.setScaleX(2);
         },
         {100, 50},
         {90, 90}},
    };
    for (const auto& [what, change, corner, farCorner] : cases) {
        const Ref<Node> parent = Node::create();
        const Ref<Node> node = Node::create();
        parent->addChild(node);
        node->setContentSize({20, 10});
        node->setPosition({100, 50});
        change(*node);
        const AffineTransform& transform = node->getNodeToParentTransform();
        EXPECT_LT(transform.apply({0, 0}).distance(corner), 0.001f) << what;
        EXPECT_LT(transform.apply({20, 10}).distance(farCorner), 0.001f) << what;

        parent->setPosition({7, 8});
        parent->setScale(3);
        const Point inWorld = node->convertToWorldSpace({4, 5});
        // The parent scales before it shifts. In the plain case (4, 5) lies at (104, 55) in the
        // parent and so at (319, 173) in the world. The next line goes the same way back.
        EXPECT_LT(inWorld.distance(transform.apply({4, 5}) * 3 + Point{7, 8}), 0.001f) << what;
        EXPECT_LT(node->convertToNodeSpace(inWorld).distance({4, 5}), 0.001f) << what;
    }
    drainAutoreleasePool();
}

TEST(NodeTest, ALayerGrowsAboutTheWindowsMiddle) {
    const Ref<Node> layer = Layer::create();
    layer->setScale(2);
    // The window is 320 by 480 and its middle (160, 240) stays put, so the doubled layer starts at
    // 160 - 320 = -160 and 240 - 480 = -240. The position remains zero, as the next line shows.
    EXPECT_EQ(layer->getBoundingBox(), Rect(-160, -240, 640, 960));
    EXPECT_EQ(layer->getPosition(), Point());
    const Ref<Node> sprite = Sprite::create();
    EXPECT_EQ(sprite->getAnchorPoint(), Point(0.5f, 0.5f));
    EXPECT_EQ(sprite->getContentSize(), Size());
}

TEST(NodeTest, HooksReachChildrenWheneverTheyCome) {
    std::string record;
    Stage stage;
    Scene* scene = stage.scene();
    const Ref<Node> parent = player("P", &record);
    Node* early = player("e", &record);
    parent->addChild(early);
    scene->addChild(parent);
    Node* late = player("l", &record);
    parent->addChild(late);
    // The whole tree enters before any node hears that the transition is over. A child added to a
    // running parent gets both hooks at once.
    EXPECT_EQ(record, "P+ e+ P! e! l+ l! ");
    record.clear();
    // With false the child leaves without cleanup, so there is no x for e, while l below gets one.
    parent->removeChild(early, false);
    late->removeFromParent();
    EXPECT_EQ(record, "e- l- lx ");
    // The node has no parent any more, but the pool hasn't been drained and still holds it.
    EXPECT_EQ(late->getParent(), nullptr);
    record.clear();
    parent->addChild(player("o", &record));
    parent->removeAllChildren();
    EXPECT_EQ(record, "o+ o! o- ox ");
}

TEST(NodeTest, AHookThatRemovesItsNodeHidesNothingFromTheOthers) {
    // Leaves its parent in the first hook of the given kind.
    class Leaver : public Node {
    public:
        explicit Leaver(char hook) : m_hook(hook) {}
        void onEnter() override {
            Node::onEnter();
            leave('+');
        }
        void onEnterTransitionDidFinish() override {
            Node::onEnterTransitionDidFinish();
            leave('!');
        }
        void onExit() override {
            Node::onExit();
            leave('-');
        }
        void cleanup() override {
            Node::cleanup();
            leave('x');
        }

    private:
        void leave(char hook) {
            // Spends the hook before leaving, because removeFromParent sets off more hooks on the
            // same node, which come back here. With '+' the member turns into a blank and the old
            // value matches; the later '-' and 'x' then match nothing.
            if (std::exchange(m_hook, m_hook == hook ? ' ' : m_hook) == hook) {
                removeFromParent();
            }
        }
        char m_hook;
    };
    for (const char hook : {'+', '!', '-', 'x'}) {
        std::string record;
        Stage stage;
        const Ref<Node> parent = Node::create();
        parent->addChild(autoreleased(Ref<Node>::adopt(new Leaver(hook))));
        parent->addChild(player("n", &record));
        stage.scene()->addChild(parent);
        parent->removeFromParent();
        // The player comes after the leaver in the list, so it would miss a hook if the removal
        // shifted the children under a running loop.
        EXPECT_EQ(record, "n+ n! n- nx ") << hook;
        // Only the leaver is gone; taking the parent out of the scene leaves it its other child.
        EXPECT_EQ(parent->getChildrenCount(), 1u) << hook;
    }
}

TEST(NodeTest, NobodyEntersWithAParentThatHasLeft) {
    class Closer : public Node {
    public:
        void onEnter() override {
            Node::onEnter();
            // Takes the parent out of the scene while that is still passing onEnter to its
            // children.
            getParent()->removeFromParent();
        }
    };
    std::string record;
    Stage stage;
    const Ref<Node> parent = Node::create();
    parent->addChild(autoreleased(Ref<Node>::adopt(new Closer())));
    parent->addChild(player("n", &record));
    stage.scene()->addChild(parent);
    // The player was never entered, so it gets neither + nor -, only the cleanup.
    EXPECT_EQ(record, "nx ");
}

TEST(NodeTest, TimersEndWithCleanupAndWaitWithout) {
    class Ticker : public Node {
    public:
        void tick(float) { ++ticks; }
        int ticks = 0;
    };
    Stage stage;
    Scene* scene = stage.scene();
    const auto node = Ref<Ticker>::adopt(new Ticker());
    scene->addChild(node);
    node->schedule(&Ticker::tick);
    stage.frames(2);
    // Without cleanup the timer merely waits: the count stays at 2 over these frames and goes on
    // to 4 once the node is back.
    scene->removeChild(node, false);
    stage.frames(2);
    EXPECT_EQ(node->ticks, 2);
    scene->addChild(node);
    stage.frames(2);
    EXPECT_EQ(node->ticks, 4);
    // Here cleanup runs and ends the timer for good, so coming back doesn't start it again.
    scene->removeChild(node);
    scene->addChild(node);
    stage.frames(2);
    EXPECT_EQ(node->ticks, 4);
}

TEST(NodeTest, FindsChildrenAndMovesThemBetweenParents) {
    const ExpectedErrors errors("taken from its parent");
    const Ref<Node> first = Node::create();
    const Ref<Node> second = Node::create();
    const Ref<Node> child = Node::create();
    child->setTag(4);
    child->setZOrder(2);
    first->addChild(child);
    EXPECT_EQ(first->getChildByTag(4), child);
    EXPECT_EQ(first->getChildByTag(5), nullptr);
    // The child is still in the first parent: it is taken out there, which logs the expected
    // error, and the z order 1 and tag 9 given here replace its own 2 and 4.
    second->addChild(child, 1, 9);
    EXPECT_EQ(first->getChildrenCount(), 0u);
    EXPECT_EQ(second->getChildByTag(9), child);
    EXPECT_EQ(child->getZOrder(), 1);
    // A null child is passed over and the count stays as it was.
    second->addChild(nullptr);
    EXPECT_EQ(second->getChildrenCount(), 1u);
    drainAutoreleasePool();
}

TEST(GeometryTest, RectanglesIncludeTheirEdges) {
    const Rect rect(10, 10, 20, 20);
    EXPECT_TRUE(rect.contains({30, 10}));
    EXPECT_FALSE(rect.contains({30.1f, 10}));
    // The two share only the corner (30, 30), and that is enough.
    EXPECT_TRUE(rect.intersects({30, 30, 5, 5}));
    EXPECT_FALSE(rect.intersects({31, 10, 5, 5}));
    // From the larger of the starts, 25 and 10, to the smaller of the ends, 30 and 15, which
    // leaves 5 by 5.
    EXPECT_EQ(rect.intersection({25, 0, 10, 15}), Rect(25, 10, 5, 5));
    EXPECT_EQ(rect.intersection({40, 40, 10, 10}).size(), Size());
}

TEST(GeometryTest, TextsBecomePointsOrNothing) {
    const std::pair<const char*, Point> cases[] = {
        {"{1.5,-2}", {1.5f, -2}}, {"{ 3 , 4 }", {3, 4}}, {"{1,2", {}}, {"1,2", {}}, {"{1;2}", {}},
        {"{1,2}x", {}},           {"{nan,1}", {}},       {"", {}},
    };
    // A text that is wrong anywhere gives the default point and no half-read one: "{1,2" has both
    // numbers but lacks its brace.
    for (const auto& [text, point] : cases) {
        EXPECT_EQ(pointFromText(text), point) << text;
    }
    EXPECT_EQ(sizeFromText("{5,6}"), Size(5, 6));
}
