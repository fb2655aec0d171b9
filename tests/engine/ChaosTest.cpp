/*
 * Plays 3000 frames on a stage whose layers change it at random from inside their own callbacks.
 * An Imp rolls in its callbacks and now and then calls Chaos::change, which picks two living imps
 * from the shared list Imp::all and moves, removes or schedules them, or switches scenes. After
 * each frame the test compares what the imps say of their running with their place in the tree.
 * One generator with a fixed seed makes all the rolls.
 */
#include <gmock/gmock.h>

#include <random>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Layer.h"
#include "engine/Menu.h"
#include "engine/MenuItem.h"
#include "engine/Transition.h"
#include "tests/kit/Stage.h"

using namespace engine;

// Random changes from inside of every kind of callback. They must neither crash nor leave anything
// on the stage that doesn't belong there.

namespace {

class Chaos {
public:
    // Gives 0 to sides - 1, so roll(5) - 2 lies between -2 and 2. Sides must be above zero, or the
    // remainder divides by zero; change() turns back on an empty list for that reason.
    int roll(int sides) { return static_cast<int>(m_random() % sides); }
    void change();

    int changes = 0;

private:
    std::minstd_rand m_random{7};
};

Chaos chaos;

// Counts the hooks of its life and makes changes in all of its callbacks.
class Imp : public Layer {
public:
    // The list holds bare pointers and owns nothing; the destructor takes the imp out again, so
    // change() finds only living ones.
    Imp() { all.push_back(this); }
    ~Imp() override {
        EXPECT_FALSE(isRunning());
        std::erase(all, this);
    }
    bool init() override {
        setTouchMode(chaos.roll(2) ? TouchMode::OneByOne : TouchMode::AllTouches);
        setTouchEnabled(true);
        return Layer::init();
    }

    void onEnter() override {
        // Asked before the base class call, since that is what changes the answer; onExit does the
        // same the other way round.
        EXPECT_FALSE(isRunning());
        Layer::onEnter();
        act(8);
    }
    void onEnterTransitionDidFinish() override {
        EXPECT_TRUE(isRunning());
        Layer::onEnterTransitionDidFinish();
        act(8);
    }
    void onExit() override {
        EXPECT_TRUE(isRunning());
        Layer::onExit();
        act(8);
    }
    void cleanup() override {
        Layer::cleanup();
        act(16);
    }
    void update(float) override { act(4); }
    void tick(float) { act(4); }
    void called() { act(2); }
    void tapped(MenuItem*) { act(1); }
    bool ccTouchBegan(Touch*) override {
        act(3);
        return chaos.roll(3);
    }
    void ccTouchMoved(Touch*) override { act(3); }
    void ccTouchEnded(Touch*) override { act(2); }
    void ccTouchesBegan(const TouchSet&) override { act(3); }
    void ccTouchesEnded(const TouchSet&) override { act(3); }

    static inline std::vector<Imp*> all;

private:
    // Makes a change one time in seldom: act(1) always does, act(16) rarely. The change may set
    // off further callbacks that roll in their turn, so calls can nest.
    static void act(int seldom) {
        if (chaos.roll(seldom) == 0) {
            chaos.change();
        }
    }
};

Scene* sceneWithImps() {
    Scene* scene = Scene::create();
    for (int i = 0; i < 4; ++i) {
        scene->addChild(make<Imp>());
    }
    return scene;
}

// Climbs from the second node to the root. A node counts as its own ancestor, and a null on either
// side gives false.
bool isAncestor(const Node* node, const Node* of) {
    while (of && of != node) {
        of = of->getParent();
    }
    return of;
}

void Chaos::change() {
    if (Imp::all.empty()) {
        return;
    }
    ++changes;
    // Both may be the same imp, and either may be off the stage, as the list holds all that live.
    Imp* one = Imp::all[roll(Imp::all.size())];
    Imp* other = Imp::all[roll(Imp::all.size())];
    Director& director = Director::instance();
    switch (roll(20)) {
    case 0: one->removeFromParent(); break;
    case 1: one->removeFromParent(false); break;
    case 2: one->removeAllChildren(); break;
    case 3: {
        // The references keep both alive while the removal runs callbacks. Those may have given
        // other a new parent, so that is asked again; the ancestor check prevents a loop in the
        // tree and also covers one and other being the same.
        const Ref<Node> kept = other;
        const Ref<Node> parent = one;
        other->removeFromParent(false);
        if (!other->getParent() && !isAncestor(other, one)) {
            one->addChild(other, roll(5) - 2);
        }
        break;
    }
    case 4:
    case 5:
        if (Imp::all.size() < 60) {
            one->addChild(make<Imp>(), roll(5) - 2);
        }
        break;
    case 6: one->scheduleUpdate(roll(3)); break;
    case 7: one->schedule(&Imp::tick, roll(3) * 0.02f, roll(4)); break;
    case 8: one->scheduleOnce(&Imp::tick, roll(2) * 0.05f); break;
    case 9: one->unscheduleAll(); break;
    case 10:
        one->runAction(
            Sequence::create({MoveBy::create(roll(3) * 0.02f, {1, 1}),
                              Call::create(one, &Imp::called), Call::create(other, &Imp::called)}));
        break;
    case 11:
        one->runAction(RepeatForever::create(
            Sequence::create({Delay::create(0.01f), Call::create(one, &Imp::called)})));
        break;
    case 12: one->stopAllActions(); break;
    case 13: one->setTouchEnabled(roll(2)); break;
    case 14: one->setTouchPriority(roll(3)); break;
    case 15: one->setZOrder(roll(5) - 2); break;
    case 16: {
        Menu* menu = Menu::create({MenuItem::create({other, &Imp::tapped})});
        menu->getChildren()[0]->setContentSize({300, 400});
        one->addChild(menu);
        break;
    }
    case 17:
        if (roll(4) == 0) {
            director.replaceScene(sceneWithImps());
        } else if (roll(9) == 0) {
            director.topScene(sceneWithImps());
        }
        break;
    case 18:
        if (director.getSceneCount() < 4) {
            director.pushScene(Transition::moveInFromRight(0.05f, sceneWithImps()));
        }
        break;
    case 19:
        if (director.getSceneCount() > 1) {
            director.popScene();
        }
        break;
    }
}

}  // namespace

TEST(Chaos, CallbacksMayChangeAnything) {
    Stage stage;
    Director& director = Director::instance();
    director.runScene(sceneWithImps());
    for (int frame = 0; frame < 3000; ++frame) {
        stage.frames();
        // Removals can thin out the imps faster than they grow, and with none left change() does
        // nothing.
        if (Imp::all.size() < 20) {
            director.getTopScene()->addChild(make<Imp>());
        }
        const auto x = static_cast<float>(chaos.roll(320));
        const int finger = chaos.roll(2);
        switch (chaos.roll(4)) {
        case 0: stage.touchBegan(x, 240, finger); break;
        case 1: stage.touchMoved(x, 240, finger); break;
        case 2: stage.touchEnded(x, 240, finger); break;
        case 3: chaos.change(); break;
        }
        const Scene* running = director.getRunningScene();
        for (const Imp* imp : Imp::all) {
            if (!dynamic_cast<const Transition*>(running)) {
                ASSERT_EQ(imp->isRunning(), isAncestor(running, imp)) << frame;
            }
        }
    }
    // Shows that the run wasn't idle; picks that a condition then turns down count too.
    EXPECT_GT(chaos.changes, 1000);
}
