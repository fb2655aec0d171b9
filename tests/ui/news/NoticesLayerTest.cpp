/*
 * Lists stored notices in a layer above the header and follows the player through them. The
 * fixture stores four notices first and creates the layer afterwards, then waits half a second
 * before a test touches it. A tap opens a notice inside the layer or leads to a page outside, and
 * going back from the list ends in the close callback, which sets isClosed.
 */
#include "tests/kit/TestPhone.h"
#include "ui/news/NoticesLayer.h"

#include <gmock/gmock.h>

#include "db/models/user/AppInformationModel.h"
#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/layout/world_map_pop.h"
#include "ui/news/RZApplicationInformationWindow.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

struct NoticesLayerTest : FrameTest {
    NoticesLayerTest() {
        // Notice 3 has only a missing picture and is not listed. Notice 2 names a missing one
        // beside two others and stays in the list, since the second test taps it.
        for (const char* notice :
             {"{'id':1,'category':0,'title':'黒潮の島','caption':'新しい島が見つかった！',"
              "'description':'島へ急げ。\\n<url=http://example.com/news "
              "img=common_wide_button_details.png>',"
              "'banner_name':'news_banner_1.png','banner_tappable':true}",
              "{'id':2,'category':0,'title':'海賊祭','caption':'祭りは日曜まで','destination':4,"
              "'url':'http://example.com/feast','banner_tappable':true,"
              "'composition_banner':[{'image_file':'news_banner_2.png'},"
              "{'x':90,'y':4,'scale':0.6,'image_file':'news_banner_1.png'},"
              "{'image_file':'missing.png'}]}",
              "{'id':3,'category':0,'caption':'picture is missing','banner_name':'missing.png'}",
              "{'id':4,'category':0,'caption':'見るだけ','destination':5,"
              "'banner_name':'news_banner_2.png'}"}) {
            AppInformationModel::insertFromJson(Json(notice));
        }
        screen = show(new Screen());
        screen->getCommonMenu()->addLayerAboveHeaderMenu(
            NoticesLayer::create(*screen, [this] { isClosed = true; }));
        phone.run(0.5);
    }

    Screen* screen;
    bool isClosed = false;
};

TEST_F(NoticesLayerTest, ListsNoticesAndOpensOne) {
    lookTidy("notices");
    EXPECT_TRUE(comesToShow("新しい島が見つかった！"));
    EXPECT_FALSE(isShown("picture is missing"));
    // This place belongs to notice 1, whose title is expected below.
    tap(160, 340, 0.5);
    lookTidy("notice");
    EXPECT_TRUE(comesToShow("黒潮の島"));
    // The first step back returns from the notice to the list; it takes a second one to close the
    // layer.
    goBack(0.5);
    look("notices-again");
    EXPECT_FALSE(isClosed);
    EXPECT_TRUE(comesToShow("新しい島が見つかった！"));
    goBack(0.1);
    EXPECT_TRUE(isClosed);
}

TEST_F(NoticesLayerTest, LeadsToPages) {
    // Throws away what was recorded while the layer came up, so the address found below stems from
    // the tap.
    phone.takeRecord();
    tap(160, 220, 0.5);
    EXPECT_THAT(phone.takeRecord(), Contains(HasSubstr("example.com/feast")));
    // Leading the player to a page leaves the layer open behind it.
    EXPECT_FALSE(isClosed);
}

}  // namespace
