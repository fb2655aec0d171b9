/*
 * Builds help popups from pictures and from text in the master data, shows each in a scene and
 * closes it by its button. The tests hand a popup to look(), which takes its picture, taps and
 * removes it, while the shared close action counts in closed. The last test only checks how the
 * names of help pages are put together.
 */
#include "ui/popup/HelpPopups.h"

#include <gtest/gtest.h>

#include "db/master/MstEventHelp.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/Paint.h"
#include "tests/kit/StageTest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using namespace UtilityForPopup;

struct HelpPopupsTest : StageTest {
    // Shows it, then taps its button.
    void look(RZPopupWindow* popup, const std::string& name) {
        scene->addChild(popup);
        stage.frames(2);
        // Kept in a member, so that a test can still read colours after the popup is gone.
        picture = stage.picture();
        lookTidy(name);
        stage.seconds(0.3f);  // it arrives
        const engine::Rect box = popup->getBoundingBox();
        stage.tap(box.midX(), box.y + 25);
        stage.seconds(0.5f);
        // A test may show several popups in the same scene, so each leaves before the next one
        // comes.
        popup->removeFromParent();
    }

    const MasterDatabases master;
    engine::Ref<engine::Image> picture;
    int closed = 0;
    TapAction close = [this] { ++closed; };
};

TEST_F(HelpPopupsTest, ShowPicturesFromTheFirstOn) {
    paint("first", 480, 200, {255, 0, 0, 255});
    paint("second", 480, 600, {0, 0, 255, 255});
    look(createVirticalScrollHelpPopup({"first", "gone", "second"}, close, -502, 200),
         "help-pictures");
    // The first picture is red and is met at 345; the second is blue and is already met at 240.
    EXPECT_EQ(colorAt(*picture, 150, 345), "ff0000");
    EXPECT_EQ(colorAt(*picture, 150, 240), "0000ff") << "no gap for a missing picture";
    EXPECT_EQ(closed, 1);
    // Without any picture it can still be closed.
    look(createVirticalScrollHelpPopup({}, close, -502, 200), "help-no-pictures");
    EXPECT_EQ(closed, 2);
}

TEST_F(HelpPopupsTest, ShowTheTextOfOneThing) {
    // All three rows share category 3, so content_id inside etcJson decides. The broken '{' in the
    // second row must not keep the third from being found.
    addRows<masterdb9::MstEventHelp>(
        "category, body, etcJson",
        "(3, '別の島', '{\"content_id\": 1}'), (3, '読めない', '{'), "
        "(3, '宝島には<col=5>三つ<col=1>の入り口があります。\n潮が引くのを待って、"
        "北の浜から入りましょう。', '{\"content_id\": 2}')");
    look(createVerticalScrollHelpPopupFromMasterData(3, 2, close, -502, 150), "help-text");
    // No row has content_id 9, yet there is a popup whose button works, which brings closed to 2.
    look(createVerticalScrollHelpPopupFromMasterData(3, 9, close, -502, 150, false), "help-none");
    EXPECT_EQ(closed, 2);
}

TEST_F(HelpPopupsTest, FindThePagesThatExist) {
    // 12 is only an upper limit, as three pages come back. The last argument sets the digits: 2
    // gives 01, 0 gives a plain 1.
    EXPECT_EQ(getPagerHelpItems("charatag_help_", 12, 2),
              (std::vector<std::string>{"charatag_help_01.png", "charatag_help_02.png",
                                        "charatag_help_03.png"}));
    EXPECT_EQ(getPagerHelpItems("areamap_help_", 3, 0),
              (std::vector<std::string>{"areamap_help_1.png", "areamap_help_2.png",
                                        "areamap_help_3.png"}));
    EXPECT_TRUE(getPagerHelpItems("areamap_help_", 0, 1).empty());
}

}  // namespace
