/*
 * Loads the title's banners from a test server and checks that they stay hidden until show() is
 * called, and that open() follows the action of the banner. The server gives the list and the
 * container with the picture, while the pixels come from paint().
 */
#include "app/boot/TitleBanners.h"

#include <gmock/gmock.h>

#include "engine/Director.h"
#include "engine/Scene.h"
#include "framework/archive/NtyWriter.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/Paint.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct TitleBannersTest : NewPlayer {
    ~TitleBannersTest() override { engine::Director::instance().reset(); }

    // The picture in it is painted.
    std::string container() const {
        const std::string path = phone.folder() + "/banner.nty";
        lussetBase::Data::NtyWriter writer(path);
        EXPECT_TRUE(writer.add("x.png", "") && writer.commit());
        return readFile(path);
    }
};

TEST_F(TitleBannersTest, TakeNoPlaceBeforeTheyAreShown) {
    paint("x.png", 200, 100, {255, 0, 0, 255});
    server.answer("/page/x.png.nty", {.body = container()});
    // The list names the picture by a full address, so the test server's own address is put into
    // it.
    server.answer("/top_banners", {.body = R"({"top_banners":[{"resource":")" + server.address() +
                                           R"(/page/x.png.nty","action":"shop://1"}]})"});
    engine::Director::instance().reset();
    engine::Scene* const scene = engine::Scene::create();
    engine::Director::instance().runScene(scene);
    TitleBanners* const banners = TitleBanners::create();
    scene->addChild(banners);
    // The width stays 0 until there is a banner to show, which makes it the sign that loading is
    // over.
    ASSERT_TRUE(phone.runUntil([&] { return banners->getContentSize().width > 0; }, 20));
    EXPECT_FALSE(banners->isVisible());
    banners->show(false);
    EXPECT_TRUE(banners->isVisible());
    EXPECT_TRUE(banners->getChildren().at(0)->isVisible());
    phone.takeRecord();
    banners->open();
    EXPECT_THAT(phone.takeRecord(), ElementsAre(HasSubstr("shop://1")));
}

}  // namespace
