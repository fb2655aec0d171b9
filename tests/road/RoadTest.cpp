/*
 * Plays the way from launch over the opening and the title to the home screen, and judges it by
 * the requests sent, the texts shown and what the phone records. Each test does its work in a
 * process of its own, so no singleton or scene carries over. What has to outlast a process goes
 * through the DeviceFolder: a second process on the same folder is a second start of the same
 * game. At a first start the terms come before the title, so they have to be accepted before
 * anything there can be tapped.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>

#include "app/boot/InitializeScene.h"
#include "app/opening/OpeningScene.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "engine/Director.h"
#include "framework/core/Log.h"
#include "jni/jp_co_wenara_engine_GameRenderer.h"
#include "litesql/DataSource.h"
#include "net/stores/PurchaseLog.h"
#include "phone/Screen.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/data_repairment.h"
#include "text/faq_scene.h"
#include "text/misc_menu.h"
#include "text/title_menu.h"
#include "ui/layout/initialize.h"

namespace {

using dal::payment::RecordState;
namespace PurchaseLog = dal::payment::PurchaseLog;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Road, LeadsFromTheLaunchToTheSessionOnEveryStart) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.waitFor([] { return OpeningScene::current(); }));
        // Nothing may go to the server before the terms are accepted.
        EXPECT_THAT(player.takeRequests(), IsEmpty());
        player.look("terms");
        ASSERT_TRUE(tapText(player.phone, rzresource::misc_menu::BEGINNING_OF_USE));
        // The movie plays to its end.
        player.tapThroughTitle();
        // ElementsAre fixes number and order, so a request sent twice or one too many fails as
        // surely as a missing one.
        EXPECT_THAT(player.takeRequests(),
                    ElementsAre("GET /client_requirements/need_update", "POST /users/register",
                                "POST /store_infos", "POST /users/mydata.json"));
        // The process ends while a purchase is open.
        EXPECT_GT(PurchaseLog::add({.transactionId = "9",
                                    .productId = "gems",
                                    .state = RecordState::Consumed,
                                    .receipt = "receipt",
                                    .signature = "signature"}),
                  0);
    });
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.waitFor([] { return OpeningScene::current(); }));
        EXPECT_FALSE(isShown(rzresource::misc_menu::BEGINNING_OF_USE));
        player.tapThroughTitle();
        // The user stored by the first process is found again: a session takes the place of the
        // registration, and the store infos aren't sent a second time.
        EXPECT_THAT(player.takeRequests(),
                    ElementsAre("GET /client_requirements/need_update", "POST /users/sessions",
                                "POST /users/mydata.json"));
        // The purchase left as Consumed by the first process has to be finished by this one. That
        // may come after the title, hence the wait.
        EXPECT_TRUE(player.waitFor([] { return PurchaseLog::findUnfinished()->empty(); }));
    });
}

// From the tap on the title to the home screen, at the second start: the first one downloads.
TEST(Road, ThousandsOfCharactersHoldNobodyUp) {
    const DeviceFolder device;
    for (const bool isFirst : {true, false}) {
        inOwnProcess([&] {
            Player player(device.path(), 640, 960, "collector");
            // The first round only fills the folder with the 5000 characters and isn't timed. Its
            // return leaves the lambda alone, so the loop goes on to the second start.
            if (isFirst) {
                ASSERT_TRUE(player.comesHome());
                EXPECT_EQ(litesql::select<UserCharacterModel>().count(), 5000);
                return;
            }
            player.waitForTitle();
            // The clock starts once the title is there, so the launch itself doesn't count.
            const auto tapped = std::chrono::steady_clock::now();
            player.phone.tap(160, 200);
            ASSERT_TRUE(player.comesHome());
            const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - tapped;
            std::printf("home after %.1f s\n", seconds.count());
            EXPECT_LT(seconds.count(), 30) << "3 on a machine that does nothing else";
        });
    }
}

TEST(Road, LeadsToTheHomeScreenOnEveryStart) {
    const DeviceFolder device;
    for (const bool isFirst : {true, false}) {
        // Both rounds run the same lines; the trace tells in a failure which of them it was.
        SCOPED_TRACE(isFirst ? "first start" : "second start");
        inOwnProcess([&] {
            Player player(device.path());
            ASSERT_TRUE(player.waitFor([] { return OpeningScene::current(); }));
            if (isFirst) {
                ASSERT_TRUE(tapText(player.phone, rzresource::misc_menu::BEGINNING_OF_USE));
            }
            player.tapThroughTitle();
            // Kept and checked only at the end: an ASSERT here would leave the lambda before the
            // picture is taken and the requests are printed, just when they are needed.
            const bool isHome = player.comesHome();
            player.phone.run(1);
            player.look(isFirst ? "home-first" : "home-again");
            const std::vector<std::string> requests = player.takeRequests();
            for (const std::string& request : requests) {
                std::printf("%s\n", request.c_str());
            }
            // Below, isFirst is compared as a number: one request at the first start, none at the
            // second.
            EXPECT_TRUE(isHome);
            // The story of the first voyage is told once.
            EXPECT_EQ(std::ranges::count(requests, "POST /scenarios/read"), isFirst);
        });
    }
}

TEST(Road, HandsOverWhatErrandsHaveBrought) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        // The answer has to be in place before the player goes on. Its quantity of 5 is what the
        // awaited text "5個の" shows.
        player.server.answer("/user_errands",
                             {.body = R"({"user_errands":[],"errand_bonuses":{"10":[
                                        {"dpoint/present":{"quantity":5}}]}})"});
        const bool isTold = player.goesOnUntil([] { return isShown("5個の"); });
        player.phone.run(0.5);
        player.look("errand-reward");
        EXPECT_TRUE(isTold);
        EXPECT_TRUE(player.comesHome());
    });
}

TEST(Road, MayBeLeftBeforeItBegins) {
    inOwnProcess([] {
        // No Player exists here, so both calls meet an engine that nothing has started, and they
        // have to get by with null for the JNI environment and object.
        Java_jp_co_wenara_engine_GameRenderer_nativePause(nullptr, nullptr);
        Java_jp_co_wenara_engine_GameRenderer_nativeResume(nullptr, nullptr);
    });
}

// A released application says nothing by itself.
TEST(Road, AnErrorInTheLogFailsAProcessOfItsOwn) {
    const DeviceFolder device;
    // The result is judged here because this process is meant to fail. The lambda expects nothing
    // itself, so the logged error is what has to make the result non-zero.
    EXPECT_NE(runInOwnProcess([&] {
                  const Player player(device.path());
                  logMessage(LogLevel::Error, "RoadTest", "meant to fail that process");
              }),
              0);
}

TEST(Road, EndsWithTheActivity) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.waitFor([] { return OpeningScene::current(); }));
        engine::Director::instance().end();
        // The activity alone says when the phone may stop.
        EXPECT_FALSE(player.phone.runUntil([] { return false; }, 1) || player.phone.frame());
        // The phone has to have stopped in an orderly way, not by a failure.
        EXPECT_FALSE(player.phone.hasFailed());
        EXPECT_EQ(engine::Director::instance().getRunningScene(), nullptr);
    });
}

// For a player who can't get into the game.
TEST(Road, LeadsFromTheTitleToTheSupportMenu) {
    using namespace rzresource;
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        // Taps a button and waits for the text that proves its page is open. It returns a bool
        // because the ASSERT macros of gtest work only in functions that return void.
        const auto open = [&](const std::string& button, const std::string& text) {
            player.tap(button, 0);
            return player.comesToShow(text, 1);
        };
        // Serves twice: as the mark that the support menu is showing, and later as the button to
        // tap in it.
        const std::string menu = title_menu::USER_DATA_RESTRATION;

        ASSERT_TRUE(player.waitFor([] { return OpeningScene::current(); }));
        ASSERT_TRUE(tapText(player.phone, misc_menu::BEGINNING_OF_USE));
        player.waitForTitle();
        player.tap(rzlayout::initialize::SUPPORT_BUTTON.getCenterPoint(), 0);
        ASSERT_TRUE(player.comesToShow(menu, 1));
        player.look("support-menu");

        ASSERT_TRUE(open(title_menu::SUPPORT, faq_scene::POPUP_YOUR_ID));
        player.look("support");
        ASSERT_TRUE(open(faq_scene::POPUP_COPY_BUTTON, misc_menu::COPIED));
        // The notice alone would also appear over a wrong copy, so the copied id itself is
        // compared.
        EXPECT_EQ(player.phone.get("clipboard"), "123456789");
        player.goBack();  // closes the notice
        // One step back may close the notice only; the popup with the id has to be there still,
        // and the back key then leads from it to the menu.
        EXPECT_FALSE(isShown(misc_menu::COPIED));
        EXPECT_TRUE(isShown(faq_scene::POPUP_YOUR_ID));
        player.phone.backKey();
        ASSERT_TRUE(player.comesToShow(menu, 1));

        // Drops what was recorded so far, so that the page found below can only come from the next
        // tap.
        player.phone.takeRecord();
        player.tap(menu, 0.5);
        EXPECT_THAT(player.phone.takeRecord(), Contains(HasSubstr("/restration_user_data")));

        using namespace data_repairment;
        ASSERT_TRUE(open(title_menu::DATA_REPAIRMENT, REPAIR_BUTTON_CAPTION));
        player.look("repairment");
        ASSERT_TRUE(tapText(player.phone, CANCEL_BUTTON_CAPTION));
        ASSERT_TRUE(player.comesToShow(menu, 1));
        player.phone.backKey();
        player.waitForTitle();
        player.phone.run(0.5);
        // The detour through the menus must not keep the player from being logged in.
        EXPECT_TRUE(player.waitFor(Player::isLoggedIn));
    });
}

}  // namespace
