/*
 * Moves a player from an old phone to a new one by way of a Google sign-in. link() backs him up on
 * one device and move() fetches him on another; each start of the game is a child process, while
 * the test's own process keeps the folders and the ServerProcess that outlast them. At the end the
 * new phone starts once more without move(), which shows that it has kept him.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <csignal>

#include "app/boot/InitializeScene.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "litesql/DataSource.h"
#include "phone/Screen.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Stage.h"
#include "tests/road/Player.h"
#include "tests/road/ServerProcess.h"
#include "text/common.h"
#include "text/misc_menu.h"
#include "text/sns_backup.h"
#include "text/title_menu.h"
#include "ui/layout/initialize.h"
#include "ui/layout/mypage.h"

namespace {

namespace text = rzresource::sns_backup;

constexpr const char* kMove = "/user_sns_account/migrate";
constexpr const char* kGoogle = "Googleアカウント";

struct Owner : PhoneOwner {
    using PhoneOwner::PhoneOwner;

    void look(const std::string& name) {
        phone.run(1);
        phone.savePicture(picturePath("new-phone-" + name));
    }

    // The press sends the player out to the browser, and the step is done once browse() has
    // something to give.
    void signIn() {
        ASSERT_TRUE(press(text::GOOGLE_LOGIN_BUTTON));
        ASSERT_TRUE(waitFor([this] { return !phone.browse().empty(); }));
    }
    void link() {
        ASSERT_TRUE(comesHome());
        phone.run(2);
        tap(rzlayout::mypage::HOME_BTN_MENU.getCenterPoint());
        // It stands further down.
        for (int i = 0; i < 2; ++i) {
            // The second in between lets the list come to rest before it is dragged again or
            // searched.
            drag({160, 120}, {160, 240});
            phone.run(1);
        }
        ASSERT_TRUE(press(rzresource::misc_menu::CHANGING_MOBILE_MODEL));
        ASSERT_TRUE(press(kGoogle));
        ASSERT_TRUE(press(std::string(kGoogle) + "でバックアップ"));
        signIn();
        ASSERT_TRUE(press(rzresource::common::YES_STR));
        ASSERT_TRUE(comesToShow(std::string(kGoogle) + "でのバックアップが完了しました"));
        look("linked");
    }
    // Before he has ever played here. The terms are shown at the first start only.
    void move() {
        // Waits for either, because move() may run twice on one device, and the second time the
        // terms don't come. The tap on them then finds nothing and does no harm.
        ASSERT_TRUE(waitFor([] {
            return InitializeScene::current() || isShown(rzresource::misc_menu::BEGINNING_OF_USE);
        }));
        tapText(phone, rzresource::misc_menu::BEGINNING_OF_USE);
        ASSERT_TRUE(waitFor([] { return InitializeScene::current(); }));
        phone.run(0.2);
        tap(160, 200, 0.2);
        tap(rzlayout::initialize::SUPPORT_BUTTON.getCenterPoint());
        ASSERT_TRUE(press(rzresource::title_menu::DATA_MIGRATION));
        ASSERT_TRUE(press(kGoogle));
        ASSERT_TRUE(press(std::string(kGoogle) + "でデータ移行"));
        look("sign-in");
        signIn();
        ASSERT_TRUE(press(rzresource::common::OK_STR));
        ASSERT_TRUE(comesToShow(rzresource::common::YES_STR));
        look("question");
        // What follows is left to the caller: in one test he comes home, in the other the game is
        // killed.
        tapText(phone, rzresource::common::YES_STR);
    }
};

struct NewPhone : testing::Test {
    void linkOnOldPhone(const ServerProcess& server) {
        inOwnProcess([&] { Owner(oldDevice.path(), server.address()).link(); });
    }
    // One player, complete, and the one who was on the old phone.
    void expectHimOnNewPhone(const ServerProcess& server, const char* name) {
        // There is no move() here, so the player has to come from what the device stored.
        inOwnProcess([&] {
            Owner owner(newDevice.path(), server.address());
            ASSERT_TRUE(owner.comesHome());
            owner.look(name);
            EXPECT_EQ(UserModel::getSelf().nickname, "tester");
            EXPECT_EQ(UserDataManager::getUserId(), 1);
            EXPECT_GT(litesql::select<UserCharacterModel>().count(), 0);
        });
    }

    const DeviceFolder oldDevice;
    const DeviceFolder newDevice;
};

TEST_F(NewPhone, GetsTheLinkedPlayer) {
    // Lives outside the child processes, since it has to remember the link from one phone to the
    // next.
    const ServerProcess server;
    linkOnOldPhone(server);
    inOwnProcess([&] {
        Owner owner(newDevice.path(), server.address());
        owner.move();
        EXPECT_TRUE(owner.comesHome());
        owner.look("moved");
        EXPECT_EQ(UserDataManager::getUserId(), 1);
    });
    expectHimOnNewPhone(server, "next-start");
}

TEST_F(NewPhone, GetsHimAlsoWhenTheGameEndsWithTheAnswer) {
    // The phone is to be killed at the request for the move.
    ServerProcess server({.lastRequest = kMove});
    linkOnOldPhone(server);
    // The server can kill the phone only if it knows the child's number, which runInOwnProcess()
    // stores right after the fork.
    const int status = runInOwnProcess(
        [&] {
            Owner owner(newDevice.path(), server.address());
            owner.move();
            // Keeps the game running until the kill. If none comes, the child ends by itself and
            // the check of the status fails.
            owner.comesHome();
        },
        &server.phone());
    EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
    // Nobody on the phone knows whether he has moved: he signs in once more.
    inOwnProcess([&] {
        Owner owner(newDevice.path(), server.address());
        owner.move();
        EXPECT_TRUE(owner.comesHome());
    });
    expectHimOnNewPhone(server, "after-the-end");
}

}  // namespace
