/*
 * Shows the password lock on a screen, types into it and checks that OK calls back once with the
 * text entered.
 */
#include "ui/popup/PasswordLockLayer.h"

#include <gtest/gtest.h>

#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

using PasswordLockTest = FrameTest;

TEST_F(PasswordLockTest, HandsOverWhatWasEntered) {
    Screen* screen = show(new Screen);
    int count = 0;
    PasswordLockLayer* lock = PasswordLockLayer::create([&](PasswordLockLayer& layer) {
        ++count;
        EXPECT_EQ(layer.getInputPassword(), "1234");
    });
    lock->setPosition({160, 240});
    screen->getBaseLayer()->addChild(lock);
    phone.run(0.3);
    look("password-lock");
    EXPECT_TRUE(isShown("パスワードを入力してください"));
    // Tapping the field comes first, so that the text typed next has somewhere to go.
    tap(160, 256, 0.3);
    phone.enterText("1234");
    phone.run(0.3);
    tap("ＯＫ", 0.3);
    EXPECT_EQ(count, 1);
}

}  // namespace
