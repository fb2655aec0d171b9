/*
 * Follows the lessons on two screens of the tutorial and then taps a footer button, which must not
 * open its overlay. For each station the progress is set first, then the screen is made and its
 * lesson heard to the end, since the footer is tested in the time after that.
 */
#include "app/tutorial/RedrawScene.h"
#include "app/tutorial/TutorialLessons.h"
#include "app/tutorial/TutorialRoad.h"
#include "tests/kit/LessonTaps.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct TutorialRoadTest : FrameTest {
    // What the screens of this way let him do by himself.
    void hearsAllThatIsTold() {
        // Gives the lesson up to 40 steps of 0.2, that is 8 seconds, to appear.
        for (int i = 0; i < 40 && !findLesson(); ++i) {
            phone.run(0.2);
        }
        ASSERT_TRUE(findLesson());
        EXPECT_TRUE(phone.runUntil([this] { return followLesson(phone); }, 5));
        phone.run(1);
    }
};

TEST_F(TutorialRoadTest, TheFooterLeadsNobodyAway) {
    addSampleRows();
    const struct {
        const char* name;
        int progress;
        RZSceneBase* (*create)();
    } stations[] = {
        {"draw", TutorialRoad::DRAW, []() -> RZSceneBase* { return new RedrawScene; }},
        {"name", TutorialRoad::NAME, &TutorialLessons::createNameEntry},
    };
    for (const auto& station : stations) {
        SCOPED_TRACE(station.name);
        TutorialProgress::set(station.progress);
        // The footer is reached through RZNormalScene, while the makers return the base type.
        auto* const screen = show(dynamic_cast<RZNormalScene*>(station.create()));
        hearsAllThatIsTold();
        look(std::string("tutorial-") + station.name);
        FooterMenu& footer = screen->getCommonMenu()->getFooter();
        const engine::Node* const button = footer.getButton(FOOTER_MENU_CHARACTER);
        // A point inside the button, turned into the place on the screen where the finger goes.
        const engine::Point place = button->convertToWorldSpace({20, 20});
        tap(place);
        EXPECT_FALSE(footer.getOverlays().isOpen());
    }
}

}  // namespace
