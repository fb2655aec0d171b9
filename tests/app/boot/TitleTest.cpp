/*
 * Plays with the title screen by touch and back key and checks when the login begins, when the
 * player is asked about leaving, and what remains after the game was ended and opened again. The
 * sign of a login is the version request in the server's list.
 */
#include "app/boot/BootRetry.h"
#include "app/boot/InitializeScene.h"
#include "framework/core/Directory.h"
#include "framework/core/SafeFile.h"
#include "kits/audio/Mixer.h"
#include "phone/Screen.h"
#include "sample/resources/SoundFile.h"
#include "sound/SoundManager.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Screens.h"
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
        runScreen(BootEntry::create(BootEntry::LAUNCH_TITLE_SHOWN));
        phone.run(0.2);
    }
    ~TitleTest() override { engine::Director::instance().reset(); }

    // Reading the list empties it, so a login is reported once; the next call is false until
    // another version request arrives.
    bool hasLoginBegun() { return std::ranges::count(server.takePaths(), kVersionGate) > 0; }
    // Whether the finger's way from one place to another leaves the title as it is.
    bool staysAfter(const engine::Point& from, const engine::Point& to) {
        drag(from, to);
        // Waits the whole second, because the request may go out some frames after the finger has
        // left.
        return !phone.run(1, [this] { return hasLoginBegun(); });
    }
    bool startsLogin(const engine::Point& from, const engine::Point& to) {
        drag(from, to);
        return phone.runUntil([this] { return hasLoginBegun(); }, 5);
    }
};

TEST_F(TitleTest, StartsOnATapThatStaysWhereItLanded) {
    const engine::Point picture{160, 200};
    const engine::Point support = rzlayout::initialize::SUPPORT_BUTTON.getCenterPoint();
    const engine::Point corner{10, 470};
    // A finger that leaves the button, or slides onto it, has tapped neither the button nor the
    // picture.
    EXPECT_TRUE(staysAfter(support, picture));
    EXPECT_TRUE(staysAfter(picture, support));
    EXPECT_TRUE(staysAfter(corner, corner));
    // A drift of 2 points still counts as a tap, and a tap on the support button starts the login
    // too.
    EXPECT_TRUE(startsLogin(support, support + engine::Point{2, 0}));
}

TEST_F(TitleTest, AsksBeforeTheBackKeyEndsTheGame) {
    const char* const question = rzresource::common::EXIT_GAME_STR.get();
    phone.touchBegan(0, 160, 100);
    phone.backKey();
    EXPECT_TRUE(comesToShow(question));
    // What lies behind the question hears nothing, not even of a finger that was there before it.
    phone.touchEnded(0, 160, 100);
    EXPECT_TRUE(staysAfter({160, 100}, {160, 100}));
    goBack(0.5);
    EXPECT_FALSE(isShown(question));
    EXPECT_TRUE(startsLogin({160, 100}, {160, 100}));
    // Once the login has begun, the back key no longer brings the question.
    phone.backKey();
    EXPECT_FALSE(isShown(question));
}

// Some phones close the game's window and keep its process.
TEST_F(TitleTest, ComesAgainAfterTheGameWasEnded) {
    using lussetBase::IO::Directory;
    ASSERT_TRUE(
        writeFileSafely(Directory::getIMP()->getCachePath() + "/home.awb", makeTone(4, 220, 0.3f)));
    const auto isMusicHeard = [this] {
        phone.run(0.5);
        std::vector<float> samples;
        // The mixer writes into this local vector until record(nullptr), which must come before
        // the function returns.
        kits::Mixer::instance().record(&samples);
        kits::Mixer::instance().skip(0.5f);
        kits::Mixer::instance().record(nullptr);
        return std::ranges::any_of(samples, [](float sample) { return sample > 0.01f; });
    };
    SoundManager::restart();  // other tests have emptied the scheduler
    SoundManager::playBGM("home.ogg");
    EXPECT_TRUE(isMusicHeard());
    phone.backKey();
    ASSERT_TRUE(comesToShow(rzresource::common::EXIT_GAME_STR, 0.5));
    tap(rzresource::common::YES_STR);
    ASSERT_TRUE(phone.hasEnded());
    phone.pause();
    phone.reopen();
    phone.resume();
    ASSERT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 10));
    // The process lives on, so music of the ended game could play on into the new title.
    EXPECT_FALSE(isMusicHeard());
    // The new title may not hear the first touch yet, so the tap is repeated until one of them
    // starts the login.
    EXPECT_TRUE(phone.runUntil([this] { return startsLogin({160, 200}, {160, 200}); }, 20));
}

}  // namespace
