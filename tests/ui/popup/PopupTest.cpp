/*
 * Drives a Popup on a stage with taps and presses of the back key, and checks which button
 * callbacks run, how often, and whether the popup was still open when they ran. The fixture puts
 * up a screen, show opens a popup and lets it arrive, and the callbacks made by telling write into
 * one list of events, which take empties for the next check. The last test goes another way: it
 * builds each window twice, once by hand and once from a Popup, and compares the pixels.
 */
#include "ui/popup/Popup.h"

#include <gmock/gmock.h>

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZSliderView.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Seconds the stage runs after a popup is shown and after each pair of quick inputs, so that
// opening, closing and the callback are over before the next check.
constexpr float kArrival = 0.5f;

struct PopupTest : testing::Test {
    PopupTest() {
        runScreen(screen);
        stage.frames();
    }

    // Tells whether the popup was still open.
    std::function<void()> telling(const std::string& event) {
        // The popup is asked when the callback runs, not when it is made. A button that closes
        // first gives "yes", one that stays gives "help over it".
        return [this, event] {
            events.push_back(event + (screen->popups().isOpen() ? " over it" : ""));
        };
    }
    void show(const Popup& popup) {
        screen->popups().show(popup);
        stage.seconds(kArrival);
        // He looks at it first.
        engine::GLView::instance().cancelTouches();
    }
    // As a hasty player does it.
    void tapTwice(const std::string& label) {
        // Both taps go to the place found before the first one, so the second lands there even if
        // the label is already leaving.
        const auto place = placeOf(label);
        // A failed ASSERT leaves only this helper. The test that called it goes on, and fails
        // later for want of the event.
        ASSERT_TRUE(place) << label;
        stage.tap(place->x, place->y);
        stage.tap(place->x, place->y);
        stage.seconds(kArrival);
    }
    void pressBackTwice() {
        engine::Director::instance().keyBackClicked();
        engine::Director::instance().keyBackClicked();
        stage.seconds(kArrival);
    }
    // Hands out the events and leaves an empty list, so that each check sees only what came since
    // the last one.
    std::vector<std::string> take() { return std::exchange(events, {}); }

    // Members are built in this order, so the resources and the stage exist before the screen is
    // made, and all of them before the constructor's body runs it.
    const SampleResources resources;
    Stage stage;
    RZNormalScene* const screen = new RZNormalScene;
    std::vector<std::string> events;
};

// Two inputs must give one event, and the event must lack " over it", which shows that the
// callback ran after the popup had closed.
TEST_F(PopupTest, GoesOnOnceWhenItIsGone) {
    const Popup question{.rows = {"Buy?"},
                         .buttons = {Popup::yes(telling("yes")), Popup::no(telling("no"))}};
    show(question);
    tapTwice("はい");
    EXPECT_THAT(take(), ElementsAre("yes"));
    show(question);
    pressBackTwice();
    EXPECT_THAT(take(), ElementsAre("no"));
}

TEST_F(PopupTest, TakesTheSecondOfTwoQuickPressesWithIt) {
    BackKeyExecuteStatus& heard = *BackKeyExecuteStatus::instance();
    Clock::hold(Clock::wallMicroseconds());
    show({.rows = {"Sold."}, .buttons = {Popup::ok()}});
    // The first press closes the popup and counts as done. The second finds no popup any more and
    // must not count, as it follows too soon. After one more advance of the clock the third counts
    // again.
    for (const bool isHeard : {true, false, true}) {
        // Without the reset the flag could still speak of the press of the round before.
        heard.resetStatus();
        engine::Director::instance().keyBackClicked();
        EXPECT_EQ(heard.isDone(), isHeard);
        stage.seconds(kArrival);
        EXPECT_FALSE(isShown("Sold."));
        Clock::advance(200'000);
    }
    // The clock is held for the whole program, so it has to be let go before the next test. The
    // checks above are EXPECTs, which go on after a failure, so this line is still reached.
    Clock::release();
}

// Another finger still holds the arrow of a slider, which would count on.
TEST_F(PopupTest, BringsTheNumberToWhichThePlayerHasAgreed) {
    const engine::Ref slider = RZSliderView::create({.value = 1, .minimum = 1, .maximum = 999});
    slider->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    int sent = 0;
    show({.rows = {slider.get()},
          .buttons = {Popup::yes([&] { sent = slider->getSettingQuantity(); })}});
    // Five units in from the right end of the slider, where its arrow for counting up is. The
    // point is then turned into world coordinates for the stage's touches.
    const float right = slider->getSlider()->getContentSize().width - 5;
    const engine::Point arrow = slider->getSlider()->convertToWorldSpace({right, 10});
    // A finger of its own, so that the tap on the yes button below doesn't end the touch on the
    // arrow.
    constexpr int kOtherFinger = 1;
    stage.touchBegan(arrow.x, arrow.y, kOtherFinger);
    stage.seconds(0.7f);
    // The number is read before the tap, while the finger stays down until the end of the test. If
    // the slider went on counting while the popup closes, the callback would send more than this.
    const int agreed = slider->getSettingQuantity();
    EXPECT_GT(agreed, 10);
    const auto yes = placeOf("はい");
    ASSERT_TRUE(yes);
    stage.tap(yes->x, yes->y);
    stage.seconds(kArrival);
    EXPECT_EQ(sent, agreed);
    stage.touchEnded(arrow.x, arrow.y, kOtherFinger);
}

TEST_F(PopupTest, KnowsWhatTheBackKeyPresses) {
    // Buttons stand below the rows, while those in row become a row of their own. The back key
    // takes the single button, prefers a close button among the rows to a plain one below, takes
    // the one marked isBack, and does nothing when the only button's condition is false.
    const struct {
        const char* name;
        std::vector<PopupButton> buttons;
        std::vector<PopupButton> row = {};
        std::vector<std::string> events;
    } kCases[] = {
        {.name = "the only one", .buttons = {Popup::ok(telling("ok"))}, .events = {"ok"}},
        {.name = "one among the rows",
         .buttons = {{"Buy", telling("buy")}},
         .row = {Popup::close(telling("close"))},
         .events = {"close"}},
        {.name = "one that nobody sees",
         .buttons = {{"Buy", telling("buy")},
                     {.label = "", .then = telling("key"), .isBack = true}},
         .events = {"key"}},
        {.name = "a sleeping one",
         .buttons = {{.label = "Buy", .then = telling("buy"), .when = [] { return false; }}},
         .events = {}},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        show({.rows = {"Buy?", PopupRow::buttons(test.row)}, .buttons = test.buttons});
        pressBackTwice();
        EXPECT_EQ(take(), test.events);
        // The sleeping button closes nothing, so its popup would otherwise stay open under the
        // next case.
        screen->popups().removeAll();
    }
    // Two plain buttons, neither marked isBack, leave the key without a choice. That is reported
    // as an error, which is announced here because the test means to cause it.
    const ExpectedErrors errors("the back key has no button");
    show({.buttons = {{"Buy", telling("buy")}, {"Leave", telling("leave")}}});
    pressBackTwice();
    EXPECT_THAT(take(), IsEmpty()) << "it can't know";
}

TEST_F(PopupTest, StaysForAMenu) {
    show({.buttons = {{.label = "Help", .then = telling("help"), .stays = true}, Popup::close()}});
    // One event for two quick taps shows that the second is swallowed. The second round shows that
    // the button works again once it has rested.
    for (int i = 0; i < 2; ++i) {
        tapTwice("Help");
        EXPECT_THAT(take(), ElementsAre("help over it"));
        stage.seconds(1);  // a button rests after a tap
    }
}

// Its other buttons are still to be seen for a moment.
TEST_F(PopupTest, HearsNothingMoreOnceItIsClosing) {
    show({.buttons = {{.label = "Help", .then = telling("help"), .stays = true},
                      {.label = "Leave", .then = telling("leave"), .isBack = true}}});
    // Both places are looked up while the popup is fully open, since the second tap comes when it
    // is already leaving.
    const auto help = placeOf("Help");
    const auto leave = placeOf("Leave");
    ASSERT_TRUE(help && leave);
    stage.tap(leave->x, leave->y);
    // Two frames are enough for the closing to begin, but too few for the other button to vanish,
    // so the next tap really lands on it.
    stage.frames(2);
    EXPECT_TRUE(isShown("Help"));
    stage.tap(help->x, help->y);
    stage.seconds(kArrival);
    EXPECT_THAT(take(), ElementsAre("leave"));
}

TEST_F(PopupTest, LetsItsButtonsSleep) {
    bool isReady = false;
    // The row holds a function and not a text. It follows isReady from "busy" to "ready" within
    // two frames, without the popup being shown anew.
    show({.rows = {PopupRow::live([&] { return isReady ? "ready" : "busy"; })},
          .buttons = {{.label = "Go", .then = telling("go"), .when = [&] { return isReady; }},
                      {.label = "Read", .then = telling("read"), .isLate = true},
                      Popup::close()}});
    tapTwice("Go");
    // This button has no condition, only isLate. The tap comes about one second after the popup
    // was shown and does nothing, while the same tap half a second later is heard.
    tapTwice("Read");
    EXPECT_THAT(take(), IsEmpty());
    isReady = true;
    stage.frames(2);
    EXPECT_TRUE(isShown("ready"));
    tapTwice("Read");
    EXPECT_THAT(take(), ElementsAre("read"));
}

TEST_F(PopupTest, OpensOverALayer) {
    const Popup question{.rows = {"Buy?"},
                         .buttons = {Popup::yes(telling("yes")), Popup::no(telling("no"))}};
    // The tap comes first and the key second, which gives the order "yes", "no" in the check after
    // the loop. Each pair of inputs again counts once.
    for (const bool isByKey : {false, true}) {
        question.showOver(*screen->getBaseLayer(), -200);
        stage.seconds(kArrival);
        isByKey ? pressBackTwice() : tapTwice("はい");
        EXPECT_FALSE(isShown("Buy?"));
    }
    EXPECT_THAT(take(), ElementsAre("yes", "no"));
}

// What stands where, against windows that are stacked row by row.
TEST_F(PopupTest, HasTheUsualMargins) {
    constexpr int kMargin = RZPopupWindow::MARGIN;
    // Makes a new bar on each call, as the two windows of a case each need bars of their own.
    const auto createBar = [] {
        return engine::ColorLayer::create(engine::Color4{255, 0, 0, 255}, {100, 10});
    };
    // A row that holds an empty function. It is left out together with the rooms of 40 around it,
    // and only the usual margin stays between the bar and the line.
    const std::function<void(RZPopupWindow&)> nothing;
    // A window is stacked from the bottom up, so each stack function adds the button first and the
    // title last, in reverse of the popup's rows. A number among the rows takes the place of the
    // usual margin: the 4 stands between two bars instead of kMargin.
    const struct {
        const char* name;
        Popup popup;
        std::function<void(RZPopupWindow&)> stack;
    } kCases[] = {
        {"title, rows and button",
         {.title = "Harbour",
          .rows = {"Line", createBar(), 4, createBar()},
          .buttons = {Popup::ok()}},
         [&](RZPopupWindow& window) {
             window.addYesButton({});
             window.addHeight(kMargin);
             window.addItem(createBar());
             window.addHeight(4);
             window.addItem(createBar());
             window.addHeight(kMargin);
             window.addTextArea("Line");
             window.addTitle("Harbour");
         }},
        {"no title, and what is left out",
         {.rows = {"", createBar(), 40, "", 40, nothing, "Line", 8}, .buttons = {Popup::close()}},
         [&](RZPopupWindow& window) {
             window.addCloseButton({});
             window.addHeight(8);
             window.addTextArea("Line");
             window.addHeight(kMargin);
             window.addItem(createBar());
             window.addHeight(kMargin);
         }},
        {"lines of which one is left out",
         {.rows = {lines({"", "Line", createBar()}), createBar()}, .buttons = {Popup::close()}},
         [&](RZPopupWindow& window) {
             window.addCloseButton({});
             window.addHeight(kMargin);
             window.addItem(createBar());
             window.addHeight(kMargin);
             window.addItem(createBar());
             window.addTextArea("Line");
             window.addHeight(kMargin);
         }},
        {"other room below the title, and no buttons",
         {.title = "Harbour", .rows = {8, PopupRow::scrolled("Line")}},
         [&](RZPopupWindow& window) {
             window.addScrollText("Line");
             window.addHeight(8);
             window.addTitle("Harbour");
         }},
        {"a title alone",
         {.title = "Leave?", .isWarning = true, .buttons = {Popup::yes(), Popup::no()}},
         [&](RZPopupWindow& window) {
             window.addYesNoButton({}, {});
             window.addTitle("Leave?", FontCodes::FONT_COLOR_RED);
         }},
    };
    const auto lookOf = [this](const engine::Ref<RZPopupWindow>& window) {
        engine::Scene* const scene = stage.scene();
        scene->addChild(window);
        stage.frames();
        return stage.picture();
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        RZPopupWindow* const window = RZPopupWindow::createMessagePopup();
        test.stack(*window);
        window->resizeHeight();
        const auto expected = lookOf(window);
        // The function passed here gives each callback back unchanged, since nothing is pressed
        // and only the look counts.
        const auto told =
            lookOf(test.popup.create(RZPopupWindow::DEFAULT_BUTTON_PRIORITY,
                                     [](std::function<void()> then) { return then; }));
        EXPECT_EQ(told->getPixels(), expected->getPixels());
        EXPECT_TRUE(told->saveToPng(picturePath(std::string("told-popup-") + test.popup.title)));
    }
}

}  // namespace
