/*
 * Checks a banner that shows its pictures in turn, with time driven by the test's stage instead of
 * a real clock. The pictures go into the shared texture cache first, because the banner is made
 * from names and leaves out those it cannot find.
 */
#include "scenes/shop/ShopBanner.h"

#include <gtest/gtest.h>

#include "engine/Image.h"
#include "engine/TextureCache.h"
#include "tests/kit/Stage.h"

namespace {

void addPicture(const std::string& name, int width) {
    // A pixel takes four bytes, so a picture of 1176 by 20 needs 94,080 of them.
    const engine::Ref<engine::Image> image = engine::Image::createFromPixels(
        width, 20, std::vector<uint8_t>(size_t(width) * 20 * 4, 255));
    engine::TextureCache::instance().add(image, name);
}

TEST(ShopBanner, ThoseThatAreThereTakeTurns) {
    Stage stage;
    engine::Scene* scene = stage.scene();
    addPicture("banner-a", 1176);
    addPicture("banner-b", 588);
    EXPECT_FALSE(ShopBanner::create({}));
    EXPECT_FALSE(ShopBanner::create({"no such picture"}));
    ShopBanner* banner = ShopBanner::create({"no such picture", "banner-a", "banner-b"});
    ASSERT_TRUE(banner);
    scene->addChild(banner);
    ASSERT_EQ(banner->getChildrenCount(), 2u);
    EXPECT_EQ(banner->getContentSize().width, ShopBanner::WIDTH);
    const engine::Node* first = banner->getChildren()[0];
    const engine::Node* second = banner->getChildren()[1];
    EXPECT_EQ(first->getPositionX(), 0) << "the first that is there is seen";
    banner->startAnimation();
    stage.seconds(4.9f);
    EXPECT_EQ(banner->getCurrent(), 0u);
    // At 5.7 seconds the change and its slide are over; the next wait, up to 10.7 seconds, brings
    // the first picture back.
    stage.seconds(0.8f);
    EXPECT_EQ(banner->getCurrent(), 1u);
    EXPECT_NEAR(first->getPositionX(), -ShopBanner::WIDTH, 0.01f);
    EXPECT_NEAR(second->getPositionX(), 0, 0.01f);
    stage.seconds(5);
    EXPECT_EQ(banner->getCurrent(), 0u);
    banner->stopAnimation();
    stage.seconds(6);
    EXPECT_EQ(banner->getCurrent(), 0u);
}

}  // namespace
