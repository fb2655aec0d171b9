/*
 * Plays lessons over a screen and checks which taps get through to the buttons below and when the
 * lesson ends. Two counters carry the results: one rises with each press of a test button, the
 * other with each call of the shared end callback. A step may wait for a tap, for a given button,
 * for an action that answers later, or for a call from the program.
 */
#include "tests/kit/TestPhone.h"
#include "ui/tutorial/Lesson.h"

#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/zurovez_eraro_shop.h"
#include "ui/layout/tutorial.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace {

using rzresource::TutorialPopupResource;

struct LessonTest : FrameTest {
    LessonTest() { screen = show(new Screen); }

    LessonWords say(const std::string& text) {
        return LessonWords(text, {TutorialPopupResource::SELVANE_NORMAL,
                                  TutorialPopupResource::POPUP_STAYS, 100, 260});
    }
    // A button of the screen, and how often it was pressed.
    RZCommonButton* addButton(const engine::Point& place) {
        RZCommonButton* button = RZCommonButton::createMediumButton("進む");
        button->setCallback([this] { ++pressed; });
        button->setPosition(place);
        RZMenu* menu = RZMenu::createWithItem(button);
        // With the menu at the origin, the button's place is in the same coordinates as the taps.
        menu->setPosition({});
        screen->getBaseLayer()->addChild(menu);
        return button;
    }

    Screen* screen;
    // Shared by all buttons of a test, so a press that gets through to the wrong one counts too.
    int pressed = 0;
    int ended = 0;
    const std::function<void()> end = [this] { ++ended; };
};

TEST_F(LessonTest, tellsOneThingAfterTheOther) {
    using namespace rzresource::zurovez_eraro_shop;
    Lesson::tell(*screen, {TUTORIAL_EXPLANATION_1, TUTORIAL_EXPLANATION_2}, end);
    phone.run(0.1);
    tap(160, 100);  // the balloon still comes
    look("lesson-words");
    EXPECT_TRUE(comesToShow("ここはruv交換所よ！"));
    EXPECT_TRUE(screen->isBusy());
    tap(160, 100, 0.5);
    EXPECT_FALSE(isShown("ここはruv交換所よ！"));
    // The back key moves a lesson on as a tap does.
    goBack(0.5);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(screen->isBusy());
    // With nothing to tell there is no lesson to hold on to, but the end is still reported, so a
    // caller can rely on the callback and must expect null.
    EXPECT_EQ(Lesson::tell(*screen, {}, end), nullptr);
    EXPECT_EQ(ended, 2);
}

TEST_F(LessonTest, letsOnlyTheMeantButtonBePressed) {
    RZCommonButton* meant = addButton({100, 150});
    addButton({220, 150});
    Lesson::show(*screen,
                 {{.words = {say("左のボタンを押そう！")},
                   .arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW,
                   .button = [meant] { return meant; }},
                  {.words = {say("よくできました！")}}},
                 end);
    phone.run(1);
    look("lesson-button");
    // Neither the other button nor the back key may get past a step that waits for its button.
    phone.tap(220, 150);
    goBack(0.5);
    EXPECT_EQ(pressed, 0);
    tap(100, 150, 0.5);
    EXPECT_EQ(pressed, 1);
    EXPECT_TRUE(comesToShow("よくできました！"));
    // The second step names no button, so a tap on the same spot ends the lesson and does not
    // press what lies below.
    tap(100, 150, 0.5);
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(ended, 1);
    tap(220, 150, 0.5);
    EXPECT_EQ(pressed, 2);
}

TEST_F(LessonTest, standsThereAgainAfterAFailureAndActsOnce) {
    int asked = 0;
    // Keeps the step's callback, so the test decides when and how often the action is answered.
    std::function<void(bool)> answer;
    Lesson::show(*screen,
                 {{.words = {say("強化しよう！")},
                   .button = [] { return nullptr; },  // its picture is missing
                   .act =
                       [&](const std::function<void(bool)>& done) {
                           ++asked;
                           answer = done;
                       }}},
                 end);
    phone.run(1);
    addButton({220, 150});
    // The second tap comes while the first action is unanswered and must not start another.
    phone.tap(160, 300);
    phone.tap(160, 300);
    tap(220, 150, 0.2);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(pressed, 0);
    // A failure leaves the step standing, and the next tap asks again.
    answer(false);
    tap(160, 300, 0.2);
    EXPECT_EQ(asked, 2);
    answer(true);
    // A repeated success must not end the lesson twice.
    answer(true);
    EXPECT_EQ(ended, 1);
}

TEST_F(LessonTest, leavesAFreeScreenAlone) {
    addButton({220, 150});
    Lesson* lesson = Lesson::show(*screen, {{.mask = nullptr, .isFree = true}}, end);
    phone.run(1);
    tap(220, 150, 0.2);
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(ended, 0);
    // Taps pass through a free step without moving it on, so it ends by this call.
    lesson->next();
    EXPECT_EQ(ended, 1);
}

}  // namespace
