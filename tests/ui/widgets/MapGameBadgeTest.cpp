/*
 * Fills the master table with three ranks and their files, then checks what createMapGameBadge()
 * makes of them: a picture, a node that holds an animation, or null where there is no badge to
 * show.
 */
#include "ui/widgets/MapGameBadge.h"

#include <gtest/gtest.h>

#include "db/models/master/boardgame/MstMapGameBadgeModel.h"
#include "engine/Node.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/Stage.h"
#include "ui/animation/RZSSPlayer.h"

namespace {

TEST(MapGameBadge, ShowsAPictureOrAnAnimation) {
    const DeviceStorage storage;
    const MasterDatabases master;
    Stage stage;
    constexpr int kTop = MstMapGameBadgeModel::TOP_LEAGUE;
    putPicture(storage, "gold.png", 40, 40, {255, 200, 0});
    storage.put("assets/crown.ssd", makeAnimation("rate 30\nframes 2"));
    addRows<MstMapGameBadgeModel>("lowestRank, fileName",
                                  "(1, 'crown.ssd'), (10, 'gold.png'), (100, 'lost.png')");
    engine::Scene* const scene = stage.scene();
    engine::Node* const picture = createMapGameBadge(kTop, 10, 0.5f);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->getContentSize().width, 17);
    scene->addChild(picture);
    // A point near the middle of the badge, which is 17 wide. The colour 255, 200, 0 reads ffc800.
    EXPECT_EQ(colorAt(*stage.picture(), 8, 8), "ffc800");

    engine::Node* const animation = createMapGameBadge(kTop, 1, 1);
    ASSERT_TRUE(animation);
    EXPECT_TRUE(dynamic_cast<RZSSPlayer*>(animation->getChildren().at(0).get()));
    // A row's lowestRank is the last rank it covers: 10 still gets gold.png, 11 falls to the row
    // of 100, and 101 lies beyond them all.
    EXPECT_FALSE(createMapGameBadge(kTop, 11, 1)) << "its picture is missing";
    EXPECT_FALSE(createMapGameBadge(kTop, 101, 1));
    EXPECT_FALSE(createMapGameBadge(kTop - 1, 1, 1));
}

}  // namespace
