/*
 * Checks how a shake moves a node sideways, tick by tick, and that it adds to other movements
 * instead of overwriting them. Shakes are started on a node, ticked by hand and judged by the
 * node's x.
 */
#include "ui/elements/ShakeNode.h"

namespace {

std::vector<float> walk(ShakeNode& shake, engine::Node& node, int ticks) {
    std::vector<float> places;
    for (int i = 0; i < ticks; ++i) {
        shake.tick();
        places.push_back(node.getPositionX());
    }
    return places;
}

TEST(ShakeNodeTest, MovesAsItsKindSays) {
    struct Case {
        const char* name;
        Shake shake;
        // The x after each tick; the zeros at the end show that the node is back and stays there.
        std::vector<float> places;
    };
    // An unfaded Alternate moves one tick longer than its duration: 2 gives 3, -3, 3. The
    // repeating case waits two ticks, then takes its durations 1 and 2 in turn, with three zeros
    // between. Sweep goes out, back and to the other side, and a negative width starts to the
    // left.
    const std::vector<Case> cases{
        {"fading", {ShakeType::Alternate, {4}, 6, 0, true}, {6, -5, 4, -2, 0, 0, 0}},
        {"plain", {ShakeType::Alternate, {2}, 3, 0}, {3, -3, 3, 0, 0}},
        {"sweep", {ShakeType::Sweep, {8}, 8, 0}, {4, 8, 4, 0, -4, -8, -4, 0, 0, 0}},
        {"sweep to the left", {ShakeType::Sweep, {8}, -8, 0}, {-4, -8, -4, 0, 4, 8, 4, 0, 0}},
        {"no duration", {ShakeType::Alternate, {0}, 6, 0, true}, {0, 0}},
        {"again and again",
         {ShakeType::Alternate, {1, 2}, 3, 0, false, {2}, true},
         {0, 0, 3, -3, 0, 0, 0, 3, -3, 3, 0, 0, 0, 3, -3, 0}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        engine::Ref<engine::Node> node(engine::Node::create());
        ShakeNode shake;
        shake.start(node, one.shake);
        EXPECT_EQ(walk(shake, *node, static_cast<int>(one.places.size())), one.places);
    }
}

TEST(ShakeNodeTest, AddsToWhateverElseMovesTheNode) {
    engine::Ref<engine::Node> node(engine::Node::create());
    engine::Ref<engine::Node> held(engine::Node::create());
    node->addChild(held);
    ShakeNode wide;
    wide.start(node, {ShakeType::Alternate, {10}, 5, 0}, {held});
    {
        ShakeNode narrow;
        narrow.start(node, {ShakeType::Alternate, {10}, 1, 0});
        narrow.tick();
        wide.tick();
        // 5 from the wide shake and 1 from the narrow one. The held child moves against the wide
        // one only, as narrow wasn't given it.
        EXPECT_EQ(node->getPositionX(), 6);
        EXPECT_EQ(held->getPositionX(), -5);
        node->setPositionX(node->getPositionX() + 100);
    }
    // The narrow shake took its 1 back at the end of its block, and suspending takes back the 5.
    // Of 106 the foreign 100 remains.
    wide.suspend();
    EXPECT_EQ(node->getPositionX(), 100);
    EXPECT_EQ(held->getPositionX(), 0);
}

}  // namespace
