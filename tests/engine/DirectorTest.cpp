/*
 * Tests the director's frames, projections, back key and drawing order, then the view, the
 * notification center and the pausing of an application. Callbacks append to a string or a list
 * whose order is compared, or single pixels of a picture are looked at. DirectorTest holds the
 * clock so that tests can move it by exact amounts. Director, view and center are shared by all
 * tests, so several put back what they have set.
 */
#include "engine/Director.h"

#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "engine/Application.h"
#include "engine/ColorLayer.h"
#include "engine/GLView.h"
#include "engine/NotificationCenter.h"
#include "engine/gl/MatrixStack.h"
#include "framework/core/Clock.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

class Watch : public Node {
public:
    void update(float dt) override { times.push_back(dt); }
    std::vector<float> times;
};

// Shows everything at half its size, in the lower left quarter.
struct HalfSize : ProjectionDelegate {
    // The window is 320 by 480 points; stretching 640 by 960 units over it halves everything, so x
    // = 160 lands where 80 was.
    void updateProjection() override {
        ++calls;
        MatrixStack::projection().load(Matrix::orthographic(0, 640, 0, 960, -1, 1));
        MatrixStack::modelView().loadIdentity();
    }
    int calls = 0;
};

class DirectorTest : public testing::Test {
protected:
    DirectorTest() {
        Clock::hold(1'700'000'000'000'000);
        scene->addChild(watch);
        watch->scheduleUpdate();
    }
    ~DirectorTest() override { Clock::release(); }

    Stage stage;
    Director& director = Director::instance();
    Scene* scene = stage.scene();
    Ref<Watch> watch = Ref<Watch>::adopt(new Watch());
};

}  // namespace

TEST_F(DirectorTest, FramesLastAsLongAsTheyDid) {
    // Without a fixed step, a frame's length is taken from the clock. It advances in microseconds,
    // so 20 * 1000 arrives in update() as 0.02 s.
    director.setFixedDelta({});
    director.restartClock();
    for (const int milliseconds : {900, 20, 500}) {
        Clock::advance(milliseconds * 1000);
        director.drawFrame();
    }
    // The first frame after a break counts nothing, a long one counts in full.
    EXPECT_THAT(watch->times, Pointwise(FloatNear(1e-4f), {0.0f, 0.02f, 0.5f}));
}

// The timer replaces the scene in mid-frame: the old clerk must end before the new one enters, and
// the new one is drawn in the same frame. It has nothing scheduled, so it neither acts nor
// updates.
TEST_F(DirectorTest, AFrameGoesThroughItsStepsInOrder) {
    class Clerk : public Node {
    public:
        explicit Clerk(std::string& order) : m_order(order) {}
        ~Clerk() override { m_order += " ends"; }
        void onEnter() override {
            m_order += " enters";
            Node::onEnter();
        }
        void act() { m_order += " acts"; }
        void update(float) override { m_order += " updates"; }
        void tick(float) {
            m_order += " ticks";
            Scene* next = Scene::create();
            next->addChild(autoreleased(Ref<Clerk>::adopt(new Clerk(m_order))));
            Director::instance().replaceScene(next);
        }
        void draw() override { m_order += " draws"; }

    private:
        std::string& m_order;
    };
    std::string order;
    Clerk* clerk = autoreleased(Ref<Clerk>::adopt(new Clerk(order)));
    scene->addChild(clerk);
    clerk->scheduleOnce(&Clerk::tick, 0);
    clerk->scheduleUpdate();
    clerk->runAction(Call::create(clerk, &Clerk::act));
    order.clear();
    stage.frames();
    EXPECT_EQ(order, " acts updates ticks ends enters draws");
    // Clerks write to order when they end, so the last must go while the string still lives.
    stage.scene();
}

TEST_F(DirectorTest, TheFrameIntervalThrottles) {
    const auto framesInASecond = [&](int microsecondsPerCall) {
        int frames = 0;
        for (int time = 0; time < 1'000'000; time += microsecondsPerCall) {
            Clock::advance(microsecondsPerCall);
            frames += director.mainLoop();
        }
        return frames;
    };
    // Steps of 16667 make 60 calls and steps of 16500 make 61, so nearly every call must draw;
    // steps of 8333 make 121, of which every second one should.
    EXPECT_NEAR(framesInASecond(16'667), 60, 1);
    // A screen that is a little fast loses no frames.
    EXPECT_NEAR(framesInASecond(16'500), 60, 1);
    EXPECT_NEAR(framesInASecond(8'333), 60, 1);
    // A host may ask at any time.
    EXPECT_NEAR(framesInASecond(1'000), 60, 1);
    director.setFrameInterval(0.05f);
    EXPECT_NEAR(framesInASecond(16'667), 20, 1);
}

// Who takes it hands it on to the layers inside as he likes.
TEST_F(DirectorTest, TheBackKeyComesOnceToWhoTakesIt) {
    struct Taker : Layer {
        void keyBackClicked() override { ++times; }
        int times = 0;
    };
    const auto outer = Ref<Taker>::adopt(new Taker());
    const auto inner = Ref<Taker>::adopt(new Taker());
    const auto beside = Ref<Taker>::adopt(new Taker());
    for (Taker* taker : {outer.get(), inner.get(), beside.get()}) {
        taker->setKeyEnabled(true);
    }
    outer->addChild(inner);
    // This layer takes no keys, so the search must pass through it to reach beside, while outer
    // keeps the key from inner.
    Layer* const plain = make<Layer>();
    plain->addChild(beside);
    scene->addChild(outer);
    scene->addChild(plain);
    director.keyBackClicked();
    EXPECT_EQ(outer->times, 1);
    EXPECT_EQ(inner->times, 0);
    EXPECT_EQ(beside->times, 1);
}

TEST_F(DirectorTest, BothProjectionsFillTheWindowAlike) {
    scene->addChild(ColorLayer::create({255, 0, 0, 255}, {160, 480}));
    for (const Projection projection : {Projection::Flat, Projection::Perspective}) {
        director.setProjection(projection);
        const Ref<Image> picture = stage.picture();
        EXPECT_EQ(colorAt(*picture, 1, 1), "ff0000");
        EXPECT_EQ(colorAt(*picture, 159, 478), "ff0000");
        EXPECT_EQ(colorAt(*picture, 161, 478), "000000");
    }
}

TEST_F(DirectorTest, TheCustomProjectionIsAskedForWhenItIsChosen) {
    HalfSize camera;
    // Custom is chosen before and after the delegate is set; camera must be asked just once in
    // all.
    director.setProjection(Projection::Custom);
    director.setProjectionDelegate(&camera);
    director.setProjection(Projection::Custom);
    EXPECT_EQ(camera.calls, 1);
    // It stays in force for the frames to come.
    scene->addChild(ColorLayer::create({255, 0, 0, 255}));
    stage.frames(2);
    const Ref<Image> picture = stage.picture();
    EXPECT_EQ(colorAt(*picture, 100, 100), "ff0000");
    EXPECT_EQ(colorAt(*picture, 200, 100), "000000");
    director.setProjection(Projection::Perspective);
    EXPECT_EQ(colorAt(*stage.picture(), 200, 100), "ff0000");
}

TEST_F(DirectorTest, AProjectionHoldsForWhatIsDrawnAfterIt) {
    class Switch : public Node {
    public:
        // Changes the projection between its two siblings, which are drawn in the order they were
        // added. Red keeps its 100 points, blue shrinks to 50, so (40, 40) is blue and (90, 90)
        // still red.
        void draw() override { Director::instance().setProjection(Projection::Custom); }
    };
    HalfSize camera;
    director.setProjectionDelegate(&camera);
    scene->addChild(ColorLayer::create({255, 0, 0, 255}, {100, 100}));
    scene->addChild(autoreleased(Ref<Node>::adopt(new Switch())));
    scene->addChild(ColorLayer::create({0, 0, 255, 255}, {100, 100}));
    director.setProjection(Projection::Perspective);
    const Ref<Image> picture = stage.picture();
    EXPECT_EQ(colorAt(*picture, 40, 40), "0000ff");
    EXPECT_EQ(colorAt(*picture, 90, 90), "ff0000");
    // Switch has left Custom in force, and the director outlives this test.
    director.setProjection(Projection::Perspective);
}

TEST_F(DirectorTest, OverlayAndDrawerComeLastAndOutliveScenes) {
    // Static because a local class can't reach automatic variables of the function around it;
    // cleared because it keeps its text between runs.
    static std::string order;
    order.clear();
    class Mark : public Node {
    public:
        void draw() override { order += getTag() == 1 ? 's' : 'o'; }
    };
    struct Drawer : PostSceneDrawer {
        void draw() override { order += 'd'; }
    } drawer;
    const auto mark = [](int tag) {
        Node* node = autoreleased(Ref<Node>::adopt(new Mark()));
        node->setTag(tag);
        return node;
    };
    scene->addChild(mark(1));
    director.setOverlayNode(mark(2));
    director.setPostSceneDrawer(&drawer);
    stage.frames();
    EXPECT_EQ(order, "sod");
    // Setting a new scene plays a frame too: the mark with s is gone, overlay and drawer add "od".
    stage.scene();
    EXPECT_EQ(order, "sodod");
    // The drawer lives in this function, so the director has to let go of it first.
    director.setPostSceneDrawer(nullptr);
}

// The scale is the smaller of width / 320 and height / 480, and what is left over is split between
// both sides. For 640 by 1136 that is min(2, 2.37) = 2, leaving (1136 - 960) / 2 = 88; for 1000 by
// 960, (1000 - 640) / 2 = 180.
TEST(GLViewTest, ShowsTheDesignSpaceWholeAndCentred) {
    Stage stage;
    GLView& view = GLView::instance();
    const struct {
        Size frame;
        float scale;
        Rect viewport;
    } cases[] = {
        {{640, 960}, 2, {0, 0, 640, 960}},
        {{640, 1136}, 2, {0, 88, 640, 960}},
        {{1000, 960}, 2, {180, 0, 640, 960}},
    };
    for (const auto& [frame, scale, viewport] : cases) {
        view.setFrameSize(frame.width, frame.height);
        EXPECT_EQ(view.getScale(), scale);
        EXPECT_EQ(view.getViewport(), viewport);
        EXPECT_EQ(Director::instance().getWindowSize(), Size(320, 480));
    }
    view.setFrameSize(640, 1136);
    // Moves the viewport by a quarter of the 88 pixels below it, from 88 to 110.
    view.setVerticalShift(0.25f);
    EXPECT_EQ(view.getHeightMargin(), 22);
    EXPECT_EQ(view.getViewport(), Rect(0, 110, 640, 960));
    // The view is shared, and the next test counts on a centred viewport.
    view.setVerticalShift(0);
}

TEST(GLViewTest, TouchesArriveInPoints) {
    class Finger : public Layer {
    public:
        void ccTouchesBegan(const TouchSet& touches) override {
            places.push_back(touches[0]->getLocation());
        }
        std::vector<Point> places;
    };
    Stage stage;
    const auto layer = Ref<Finger>::adopt(new Finger());
    layer->setTouchEnabled(true);
    stage.scene()->addChild(layer);
    GLView& view = GLView::instance();
    view.setFrameSize(640, 1136);
    // Pixels count from the top of the screen, points from the bottom: x is 20 / 2 = 10, y is 480
    // - (188 - 88) / 2 = 430.
    const int id = 0;
    const float x = 20;
    const float y = 88 + 100;
    view.touchesBegan(1, &id, &x, &y);
    // A finger can't land twice.
    view.touchesBegan(1, &id, &x, &y);
    EXPECT_THAT(layer->places, ElementsAre(Point(10, 430)));
}

TEST(NotificationCenterTest, TellsWhoIsThere) {
    class Observer : public Object {
    public:
        void hear(Object* object) {
            ++heard;
            last = object;
            if (onCall) {
                onCall();
            }
        }
        int heard = 0;
        Object* last = nullptr;
        std::function<void()> onCall;
    };
    NotificationCenter& center = NotificationCenter::instance();
    Observer first;
    Observer second;
    {
        // Dies while still registered; the posts below must not reach it.
        Observer gone;
        center.addObserver(&gone, &Observer::hear, "setShakeA");
    }
    center.addObserver(&first, &Observer::hear, "setShakeA");
    // Registering the same pair again must not double the call: first.heard is 1 after one post.
    center.addObserver(&first, &Observer::hear, "setShakeA");
    center.addObserver(&second, &Observer::hear, "setShakeA");
    center.post("setShakeB");
    center.post("setShakeA", &second);
    EXPECT_EQ(first.heard, 1);
    EXPECT_EQ(first.last, &second);
    // Added before second, first hears the post first and takes second out in the middle of it, so
    // second stays at 1.
    first.onCall = [&] { center.removeAllObservers(&second); };
    center.post("setShakeA");
    EXPECT_EQ(second.heard, 1);
    center.removeObserver(&first, "setShakeA");
    center.post("setShakeA");
    EXPECT_EQ(first.heard, 2);
}

TEST(ApplicationTest, PausesAndResumes) {
    class Game : public Application, public Object {
    public:
        bool applicationDidFinishLaunching() override { return true; }
        void applicationDidEnterBackground() override { order += 'b'; }
        void applicationWillEnterForeground() override { order += 'f'; }
        void hear(Object*) { order += 'n'; }
        std::string order;
    };
    Stage stage;
    Application* before = Application::instance();
    {
        Game game;
        NotificationCenter::instance().addObserver(&game, &Game::hear, kEventComeToBackground);
        // The second pause must change nothing: the application's own hook comes first (b), then
        // the notification (n), each once.
        game.pause();
        game.pause();
        game.resume();
        EXPECT_EQ(game.order, "bnf");
    }
    // Whoever was the instance before game must be it again once game is gone.
    EXPECT_EQ(Application::instance(), before);
}
