/*
 * Sends simulated touches to sliders, buttons and zoomable scroll views and checks what the
 * controls report afterwards. A test puts its control into the scene, touches the stage and reads
 * the control's state, while a listener or delegate counts the callbacks. Whatever goes on after a
 * touch, such as gliding or scaling, needs stage.frames to let time pass before it is checked.
 * Touches without a finger number share one default finger, so zooming, or touching while that
 * finger is still down, needs a number.
 */
#include <gmock/gmock.h>

#include "engine/ColorLayer.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "engine/controls/ControlButton.h"
#include "engine/controls/Slider.h"
#include "engine/controls/ZoomScrollView.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"

using namespace engine;

namespace {

class Controls : public testing::Test {
protected:
    Controls() {
        // The pictures have two pixels to a point: the 200 pixels of the track give a slider 100
        // points, and a frame of 40 gives a button 20.
        paint("track", 200, 20, {100, 100, 100, 255});
        paint("thumb", 40, 40, {255, 255, 255, 255});
    }

    template <class T>
    T* put(T* node, float x, float y) {
        node->setPosition({x, y});
        scene->addChild(node);
        return node;
    }

    Stage stage;
    Scene* scene = stage.scene();
};

class Listener : public Object {
public:
    void hear(Control*) { ++heard; }
    int heard = 0;
};

}  // namespace

TEST_F(Controls, SlidersFollowTheFingerWithinWhatIsAllowed) {
    // The track reaches from x 60 to 160.
    Slider* slider = put(Slider::create("track", "track", "thumb"), 110, 100);
    slider->setMaximumValue(100);
    slider->setValue(250);
    EXPECT_EQ(slider->getValue(), 100);
    slider->setMaximumAllowedValue(70);

    Listener listener;
    slider->addCallback(ControlEvent::ValueChanged, {&listener, &Listener::hear});
    stage.touchBegan(80, 100);
    EXPECT_TRUE(slider->isDragging());
    EXPECT_EQ(slider->getValue(), 20);
    // A value is x minus 60 here, so 150 would give 90, but the finger gets no further than 70.
    // Its y is far off the track and does not matter during a drag.
    stage.touchMoved(150, 300);
    EXPECT_EQ(slider->getValue(), 70);
    stage.touchMoved(0, 100);
    EXPECT_EQ(slider->getValue(), 0);
    stage.touchCancelled(0, 100);
    EXPECT_FALSE(slider->isDragging());
    // The three changes, to 20, 70 and 0, were told once each, and the cancelling told nothing.
    EXPECT_EQ(listener.heard, 3);
    // The allowed maximum binds only the finger: code may still set a value up to the maximum of
    // 100.
    slider->setValue(90);
    EXPECT_EQ(slider->getValue(), 90);
    EXPECT_EQ(slider->getProgress()->getContentSize().width, 90);

    const struct {
        const char* what;
        std::function<void()> change;
        std::function<void()> undo;
    } refusals[] = {
        {"disabled", [&] { slider->setEnabled(false); }, [&] { slider->setEnabled(true); }},
        {"hidden", [&] { scene->setVisible(false); }, [&] { scene->setVisible(true); }},
        {"hook", [&] { slider->checkCallback = [](Node*, const Point&) { return false; }; },
         [&] { slider->checkCallback = {}; }},
    };
    for (const auto& [what, change, undo] : refusals) {
        change();
        // If it were accepted, this tap would set 50, which is within the allowed 70, so a value
        // still at 90 shows that it was refused.
        stage.tap(110, 100);
        EXPECT_EQ(slider->getValue(), 90) << what;
        undo();
    }
    slider->setEnabled(false);
    EXPECT_NE(slider->getThumb()->getColor(), kWhite);
    slider->setEnabled(true);
    // The qualified call skips the slider's own setEnabled. The thumb keeps its colour, because
    // the dimming is done in that override.
    slider->Control::setEnabled(false);
    EXPECT_EQ(slider->getThumb()->getColor(), kWhite);
}

TEST_F(Controls, ButtonsTellAboutATapThatEndsInside) {
    paintFrame("frame", 40);
    ControlButton* button = put(ControlButton::create(NineSlice::create("frame")), 100, 100);
    EXPECT_EQ(button->getContentSize(), Size(20, 20));
    NineSlice* pressed = NineSlice::create("frame");
    button->setBackground(ControlButton::State::Highlighted, pressed);
    button->setPreferredSize({60, 30});
    EXPECT_EQ(pressed->getContentSize(), Size(60, 30));
    Listener listener;
    button->addCallback(ControlEvent::TouchUpInside, {&listener, &Listener::hear});

    // With its new width the button reaches from x 70 to 130; at its first 20 points it would have
    // ended at 110.
    stage.touchBegan(125, 100);
    EXPECT_TRUE(pressed->isVisible());
    stage.frames(6);
    EXPECT_GT(button->getScale(), 1);
    stage.touchMoved(200, 200);
    EXPECT_FALSE(pressed->isVisible());
    stage.touchEnded(200, 200);
    EXPECT_EQ(listener.heard, 0);
    stage.frames(6);
    EXPECT_EQ(button->getScale(), 1);
    stage.tap(125, 100);
    EXPECT_EQ(listener.heard, 1);
    button->setEnabled(false);
    stage.tap(125, 100);
    EXPECT_EQ(listener.heard, 1);
}

TEST_F(Controls, AreReadyAgainAfterATouchThatTheyLost) {
    paintFrame("frame", 40);
    Slider* slider = put(Slider::create("track", "track", "thumb"), 100, 50);
    ControlButton* button = put(ControlButton::create(NineSlice::create("frame")), 100, 150);
    ZoomScrollView* view = put(ZoomScrollView::create({100, 100}), 50, 200);
    view->setContentSize({500, 500});
    Layer* controls[] = {slider, button, view};
    const auto isHeld = [&](Layer* control) {
        return control == slider   ? slider->isDragging()
               : control == button ? button->isHighlighted()
                                   : view->isDragging() || view->isTouchMoved();
    };
    // Two ways to lose a touch without the stage ending or cancelling it. Both leave the control
    // in the scene and touchable, as the next round needs it.
    const std::function<void(Layer*)> losses[] = {
        [](Layer* control) {
            control->setTouchEnabled(false);
            control->setTouchEnabled(true);
        },
        [this](Layer* control) {
            control->removeFromParent();
            scene->addChild(control);
        },
    };
    // The Ref keeps the control alive between removeFromParent and addChild, when the scene no
    // longer holds it.
    for (const Ref<Layer> control : controls) {
        const Rect box = control->getBoundingBox();
        for (const auto& lose : losses) {
            stage.touchBegan(box.midX(), box.midY());
            stage.touchMoved(box.midX() + 5, box.midY());
            EXPECT_TRUE(isHeld(control));
            lose(control);
            EXPECT_FALSE(isHeld(control));
            stage.touchEnded(box.midX(), box.midY());
            stage.frames(10);
            EXPECT_EQ(control->getScale(), 1);
        }
    }
}

// ---- the zoom view ----

TEST_F(Controls, AMapFollowsTheFingerGlidesAndSettles) {
    ZoomScrollView* view = put(ZoomScrollView::create({100, 100}), 0, 0);
    view->setContentSize({1000, 100});
    view->setDirection(ZoomScrollView::Direction::Horizontal);
    view->setBounceable(false);
    stage.touchBegan(90, 50);
    stage.touchMoved(80, 60);
    EXPECT_EQ(view->getContentOffset(), Point(-10, 0));
    EXPECT_TRUE(view->isTouchMoved());
    stage.touchEnded(80, 60);
    stage.frames(2);
    // After the 10 points that were dragged, the glide repeats the last step of the finger, then
    // slows down: 10 in the first frame, 9.5 in the second.
    EXPECT_NEAR(view->getContentOffset().x, -10 - 10 - 9.5f, 0.01f);
    // About 45 steps from 10 down to 1 add up to some 180 points, which with the 10 dragged makes
    // about -190. The glide is over well within these 60 frames.
    stage.frames(60);
    const float rest = view->getContentOffset().x;
    // Points per frame fall from 10 to 1 by a twentieth each.
    EXPECT_NEAR(rest, -200, 15);
    stage.frames(10);
    EXPECT_EQ(view->getContentOffset().x, rest);

    // Without bouncing, the offset is kept between 100 - 1000 = -900 and 0, so 500 becomes 0.
    view->setContentOffset({500, 0});
    EXPECT_EQ(view->getContentOffset(), Point(0, 0));
    view->setContentOffsetInDuration({-900, 0}, 0.1f);
    stage.frames(8);
    EXPECT_EQ(view->getContentOffset(), Point(-900, 0));
    stage.touchBegan(150, 50);
    EXPECT_FALSE(view->isDragging());

    // Bouncing lets the content go 15 points past its edge, and the cancelled touch must still
    // send it back. Finger 1 is used because the default finger is still down outside the view.
    view->setBounceable(true);
    view->setContentOffset({0, 0});
    stage.touchBegan(20, 50, 1);
    stage.touchMoved(35, 50, 1);
    EXPECT_EQ(view->getContentOffset(), Point(15, 0));
    stage.touchCancelled(35, 50, 1);
    stage.frames(12);
    EXPECT_EQ(view->getContentOffset(), Point(0, 0)) << "a lost finger leaves no gap";
}

TEST_F(Controls, TwoFingersZoomWithinTheLimits) {
    struct Delegate : ZoomScrollViewDelegate {
        void scrollViewDidZoom(ZoomScrollView*) override { ++zooms; }
        int zooms = 0;
    } delegate;
    ZoomScrollView* view = put(ZoomScrollView::create({300, 300}), 0, 0);
    view->setContentSize({2000, 2000});
    view->setContentOffset({-500, -500});
    view->setMinScale(0.5f);
    view->setMaxScale(2);
    view->setDelegate(&delegate);
    stage.touchBegan(100, 150, 0);
    stage.touchBegan(200, 150, 1);
    const Point between = view->getContainer()->convertToNodeSpace({150, 150});
    stage.touchMoved(75, 150, 0);
    stage.touchMoved(225, 150, 1);
    EXPECT_NEAR(view->getZoomScale(), 1.5f, 0.001f);
    EXPECT_LT(view->getContainer()->convertToNodeSpace({150, 150}).distance(between), 10);
    // The fingers began 100 points apart and are now 299 apart, which would be a zoom of 2.99
    // without the limit.
    stage.touchMoved(0, 150, 0);
    stage.touchMoved(299, 150, 1);
    EXPECT_EQ(view->getZoomScale(), 2);
    stage.touchEnded(0, 150, 0);
    stage.touchEnded(299, 150, 1);
    EXPECT_GT(delegate.zooms, 1);

    view->setMinScale(1);
    view->setMaxScale(1);
    view->setZoomScale(3);
    EXPECT_EQ(view->getZoomScale(), 1);
}

TEST_F(Controls, TheZoomViewClipsItsContent) {
    ZoomScrollView* view = put(ZoomScrollView::create({100, 100}), 50, 50);
    view->addChild(ColorLayer::create({255, 0, 0, 255}, {300, 300}));
    // The view ends at x 150 but the red layer reaches on to 350, so 160 is black only while the
    // view clips.
    EXPECT_EQ(colorAt(*stage.picture(), 140, 140), "ff0000");
    EXPECT_EQ(colorAt(*stage.picture(), 160, 140), "000000");
    view->setClippingToBounds(false);
    EXPECT_EQ(colorAt(*stage.picture(), 160, 140), "ff0000");
}
