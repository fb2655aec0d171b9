/*
 * Opens the colosseum's schedule on the test phone and checks the opening hours, the champions and
 * the way out. The champions come from rows that the fixture adds, and the scene is pushed onto a
 * plain Screen, so that going back has somewhere to lead. A reply that can't be parsed must close
 * the scene without a tap.
 */
#include "scenes/colosseum/ColosseumScheduleScene.h"

#include "db/master/MstCharacter.h"
#include "phone/Screen.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/colosseum.h"

namespace {

// Two periods and three champions, as the stand-in server has them.
class ColosseumScheduleTest : public FrameTest {
protected:
    ColosseumScheduleTest() {
        addRows<masterdb::MstCharacter>(
            "serverId, name, subName, maxLevel, attributeId",
            "(1, 'Ann', 'The Owl', 9, 2), (2, 'Ben', 'The Bear', 9, 3), (3, 'Cat', '', 9, 1)");
    }
    void open() { show(new Screen)->pushScene(new ColosseumScheduleScene); }
    bool isOpen() { return RZScene<ColosseumScheduleScene>::current(); }
};

TEST_F(ColosseumScheduleTest, tellsWhenItOpensAndWhoFights) {
    open();
    ASSERT_TRUE(comesToShow("三人の王者に挑もう！", 1));
    look("schedule");
    EXPECT_TRUE(comesToShow("毎週日曜日 12:00 - 24:00"));
    tap(161, 154);
    look("schedule-champions");
    EXPECT_TRUE(comesToShow("Ben The Bear"));
    EXPECT_TRUE(comesToShow(rzresource::colosseum::COLOSSEUM_SCHEDULE_HIDDEN_TEXT));
    EXPECT_FALSE(isShown("Cat")) << "he is a secret";
    goBack();
    EXPECT_TRUE(isOpen());
    goBack();
    EXPECT_FALSE(isOpen());
}

TEST_F(ColosseumScheduleTest, isLeftWhenTheAnswerCantBeRead) {
    // The status is a success, so only the body can be what makes the scene leave.
    server.answer("/colosseum_informations.json", {200, "<html>"});
    open();
    EXPECT_TRUE(phone.runUntil([this] { return !isOpen(); }, 10));
}

}  // namespace
