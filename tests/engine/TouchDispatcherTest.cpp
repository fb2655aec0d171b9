/*
 * Checks which layers get a touch, in which order, and for how long. Layers write the touch calls
 * they get into a shared record, and the stage plays the finger. A touch is first offered one by
 * one by priority; a layer that claims it when it begins gets the rest of it, and what nobody
 * claims goes to the all-touches layers. Further tests change the set of layers in the middle of a
 * touch.
 */
#include <gmock/gmock.h>

#include "engine/Layer.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using Record = std::vector<std::string>;

class TouchLayer : public Layer {
public:
    TouchLayer(std::string name, Record& record) : m_name(std::move(name)), m_record(record) {
        Layer::init();
        setTouchEnabled(true);
    }

    bool ccTouchBegan(Touch*) override {
        note(" began");
        act();
        return claims;
    }
    void ccTouchMoved(Touch*) override { note(" moved"); }
    void ccTouchEnded(Touch*) override {
        note(" ended");
        act();
    }
    void ccTouchCancelled(Touch*) override { note(" cancelled"); }
    void ccTouchesBegan(const TouchSet& touches) override { noteSet(" began ", touches); }
    void ccTouchesMoved(const TouchSet& touches) override { noteSet(" moved ", touches); }
    void ccTouchesEnded(const TouchSet& touches) override { noteSet(" ended ", touches); }

    void registerWithTouchDispatcher() override {
        // Read only when the layer registers, so a test that changes swallows must also make it
        // register again.
        if (swallows) {
            Layer::registerWithTouchDispatcher();
        } else {
            TouchDispatcher::instance().addOneByOne(this, getTouchPriority(), false);
        }
    }

    bool claims = true;
    bool swallows = true;
    std::function<void()> onCall;

private:
    void note(const std::string& what) { m_record.push_back(m_name + what); }
    void noteSet(const std::string& what, const TouchSet& touches) {
        note(what + std::to_string(touches.size()));
    }
    void act() {
        // The function is moved out before it runs. It therefore runs once, and it stays whole
        // even if it removes the layer that held it.
        if (const auto action = std::exchange(onCall, {})) {
            action();
        }
    }

    std::string m_name;
    Record& m_record;
};

class Touches : public testing::Test {
protected:
    TouchLayer* add(const char* name, int priority, TouchMode mode = TouchMode::OneByOne) {
        // The scene holds the layer from here on, so the bare pointer is good until the layer is
        // removed.
        const auto layer = Ref<TouchLayer>::adopt(new TouchLayer(name, record));
        layer->setTouchMode(mode);
        layer->setTouchPriority(priority);
        scene->addChild(layer);
        return layer;
    }
    Record take() { return std::exchange(record, {}); }

    // The order of these members matters: layers that end with the stage may still use the record,
    // and the scene comes from a stage that must already exist.
    Record record;
    Stage stage;
    Scene* scene = stage.scene();
};

}  // namespace

TEST_F(Touches, SmallerNumbersComeFirstAndTheNewestAmongEquals) {
    for (const auto& [name, priority] :
         {std::pair("five", 5), {"old", 0}, {"minus", -128}, {"new", 0}}) {
        // Nobody claims the touch, so it passes through the whole line and the record shows the
        // full order. "all" comes last in spite of its -900, because all-touches layers only get
        // what is left over.
        add(name, priority)->claims = false;
    }
    add("all", -900, TouchMode::AllTouches);
    stage.touchBegan(10, 10);
    EXPECT_THAT(take(),
                ElementsAre("minus began", "new began", "old began", "five began", "all began 1"));
}

TEST_F(Touches, AClaimEndsTheSearchOnlyWhenItSwallows) {
    add("list", -900, TouchMode::AllTouches);
    add("below", 1);
    TouchLayer* blocker = add("blocker", -600);
    stage.touchBegan(10, 10);
    stage.touchMoved(20, 10);
    stage.touchEnded(20, 10);
    // Not even an all-touches handler with a smaller number gets a swallowed touch.
    EXPECT_THAT(take(), ElementsAre("blocker began", "blocker moved", "blocker ended"));

    blocker->swallows = false;
    // The new priority makes the layer register again, which is when the changed swallows takes
    // effect. Now "below" is asked too and claims the touch as well, so both hear of the
    // cancelling; "below" still swallows, so "list" gets nothing.
    blocker->setTouchPriority(-601);
    stage.touchBegan(10, 10);
    stage.touchCancelled(10, 10);
    EXPECT_THAT(take(), ElementsAre("blocker began", "below began", "blocker cancelled",
                                    "below cancelled"));
}

TEST_F(Touches, WhatNobodyClaimsGoesToAllTouchesHandlers) {
    TouchLayer* button = add("button", 0);
    add("first", 1, TouchMode::AllTouches);
    add("second", 2, TouchMode::AllTouches);
    button->claims = false;
    stage.touchBegan(10, 10);
    // The claim is settled when a touch begins. The button takes finger 1 from here on, but finger
    // 0 stays with the all-touches layers and ends there.
    button->claims = true;
    stage.touchBegan(20, 20, 1);
    stage.touchMoved(30, 30, 1);
    stage.touchEnded(10, 10);
    EXPECT_THAT(take(),
                ElementsAre("button began", "first began 1", "second began 1", "button began",
                            "button moved", "first ended 1", "second ended 1"));
}

TEST_F(Touches, AHiddenLayerStillBlocksAndAnAbsentOneDoesNot) {
    TouchLayer* blocker = add("blocker", -600);
    blocker->setVisible(false);
    stage.tap(10, 10);
    EXPECT_THAT(take(), ElementsAre("blocker began", "blocker ended"));
    blocker->setTouchEnabled(false);
    stage.tap(10, 10);
    blocker->setTouchEnabled(true);
    // Touches are enabled again at this point, so only the missing place on the stage keeps the
    // layer from getting the tap.
    blocker->removeFromParent();
    stage.tap(10, 10);
    EXPECT_THAT(take(), ElementsAre());
}

TEST_F(Touches, HandlersMayRemoveThemselvesAndEachOther) {
    add("last", 3)->claims = false;
    TouchLayer* victim = add("victim", 2);
    TouchLayer* first = add("first", 1);
    first->claims = false;
    // The change comes while the touch is being handed round. The victim is skipped although its
    // turn was still ahead, and the newcomer, though placed before "last", has to wait for the
    // next touch.
    first->onCall = [=, this] {
        victim->removeFromParent();
        first->removeFromParent();
        add("newcomer", 2);
    };
    stage.touchBegan(10, 10);
    EXPECT_THAT(take(), ElementsAre("first began", "last began"));
    stage.touchEnded(10, 10);
    EXPECT_THAT(take(), ElementsAre());

    // The object lives until its call has returned, whoever held it.
    TouchLayer* gone = add("gone", -1);
    gone->onCall = [=, this] {
        gone->removeFromParent();
        // Drops the pool's references while the layer's own call is still running. Its claim still
        // swallows the touch, so "newcomer" gets nothing, and the end of the tap reaches nobody.
        drainAutoreleasePool();
    };
    stage.tap(10, 10);
    EXPECT_THAT(take(), ElementsAre("gone began"));
}

TEST_F(Touches, SwitchingOffAndOnDropsTheClaim) {
    TouchLayer* button = add("button", 0);
    stage.touchBegan(10, 10);
    // Switching on again makes a fresh start: the layer gets no end for a touch that began before.
    button->setTouchEnabled(false);
    button->setTouchEnabled(true);
    stage.touchEnded(10, 10);
    EXPECT_THAT(take(), ElementsAre("button began"));
}

TEST(TouchTest, KeepsItsPlacesInPoints) {
    Stage stage;
    Touch touch(3, {100, 80});
    // The touch is given with y counted from the top and reports it from the bottom: 480 - 80 =
    // 400.
    EXPECT_EQ(touch.getLocation(), Point(100, 400));
    touch.moveTo({110, 90});
    touch.moveTo({130, 90});
    EXPECT_EQ(touch.getStartLocation(), Point(100, 400));
    // Only the last move counts, from 110 to 130, not the whole way from 100.
    EXPECT_EQ(touch.getDelta(), Point(20, 0));
    EXPECT_EQ(findTouch({&touch}, 3), &touch);
    EXPECT_EQ(findTouch({&touch}, 4), nullptr);
}
