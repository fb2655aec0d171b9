#include "app/boot/BootRetry.h"
#include "app/boot/InitializeScene.h"
#include "phone/Screen.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/Paint.h"
#include "tests/kit/TestPhone.h"
#include "text/common.h"
#include "ui/layout/initialize.h"

namespace {

constexpr const char* kVersionGate = "GET /client_requirements/need_update";

struct TitleTest : NewPlayer {
    TitleTest() {
        BootRetry::succeeded();
        paint("model_support_btn.png", 144, 52, engine::Color4());
        paint("common_button_brown_medium.png", 140, 60, engine::Color4());
        engine::Director::instance().runScene(
            RZSceneBase::createLtSceneBaseScene(BootEntry::create(BootEntry::LAUNCH_TITLE_SHOWN)));
        phone.run(0.2);
    }
    ~TitleTest() override { engine::Director::instance().reset(); }

    // Whether the finger's way from one place to another has begun a login.
    bool startsLogin(const engine::Point& from, const engine::Point& to) {
        server.takePaths();
        phone.touchBegan(0, from.x, from.y);
        phone.frame();
        phone.touchMoved(0, to.x, to.y);
        phone.touchEnded(0, to.x, to.y);
        const auto begins = [this] {
            const std::vector<std::string> paths = server.takePaths();
            return std::count(paths.begin(), paths.end(), kVersionGate) > 0;
        };
        return phone.runUntil(begins, 0.3);
    }
};

TEST_F(TitleTest, StartsOnATapThatStaysWhereItLanded) {
    const engine::Point picture{160, 200};
    const engine::Point support = rzlayout::initialize::SUPPORT_BUTTON.getCenterPoint();
    const engine::Point corner{10, 470};
    EXPECT_FALSE(startsLogin(support, picture));
    EXPECT_FALSE(startsLogin(picture, support));
    EXPECT_FALSE(startsLogin(corner, corner));
    EXPECT_TRUE(startsLogin(support, support + engine::Point{2, 0}));
}

TEST_F(TitleTest, AsksBeforeTheBackKeyEndsTheGame) {
    const char* const question = rzresource::common::EXIT_GAME_STR.get();
    phone.touchBegan(0, 160, 100);
    phone.backKey();
    EXPECT_TRUE(comesToShow(question));
    // What lies behind the question hears nothing, not even of a finger that was there before it.
    phone.touchEnded(0, 160, 100);
    EXPECT_FALSE(startsLogin({160, 100}, {160, 100}));
    phone.backKey();
    phone.run(0.5);
    EXPECT_FALSE(isShown(question));
    EXPECT_TRUE(startsLogin({160, 100}, {160, 100}));
    phone.backKey();
    EXPECT_FALSE(isShown(question));
}

}  // namespace
