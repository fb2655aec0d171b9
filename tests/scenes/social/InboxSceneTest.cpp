#include "scenes/social/InboxScene.h"

#include <gmock/gmock.h>

#include "app/Screens.h"
#include "phone/Screen.h"
#include "sample/server/Mails.h"
#include "sample/server/World.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

using sample::Mails;

namespace {

struct InboxSceneTest : FrameTest {
    InboxSceneTest() { registerScreens(); }

    template <class Scene = InboxScene>
    void open() {
        screen = new Scene;
        show(screen);
        ASSERT_TRUE(phone.runUntil([this] { return !overlay.popup && !screen->isBusy(); }, 20));
        phone.run(1);
    }
    int64_t send(const std::string& title, const sample::Json& gives, sample::Json more = sample::Json::object()) {
        sample::Json mail = {{"title", title},
                     {"message", title + "です。"},
                     {"achievement", "航海のごほうび"},
                     {"already_read_message", "受け取り済みです。"},
                     {"gives", gives}};
        mail.update(more);
        return Mails::send(*server.player(), mail);
    }

    InboxScene* screen = nullptr;
};

TEST_F(InboxSceneTest, takesOneGiftThenAllOthers) {
    send("古いメール", sample::Json::array());
    send("コインの贈り物", {{"money", 0, 500}, {"item_limit_break", 1012, 2}});
    send("仲間の贈り物", {{"user_character", 7, 1}});
    send("期限切れの贈り物", {{"money", 0, 9}}, {{"gift_expire_at", 1}});
    send("宝石の贈り物", {{"dpoint", 0, 3}});
    open();
    look("inbox");
    EXPECT_THAT(untidyTexts(screen), testing::IsEmpty());
    const int64_t jewels = server.player()->figure("dpoint");
    phone.tap(275, 350);
    EXPECT_TRUE(phone.runUntil([] { return isShown("宝石の贈り物です。"); }, 20));
    phone.run(1);
    look("inbox-gift");
    EXPECT_EQ(server.player()->figure("dpoint"), jewels + 3);
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(), jewels + 3);
    phone.backKey();
    phone.run(1);

    phone.tap(52, 94);
    phone.run(1);
    look("inbox-all");
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([] { return isShown("3件のメールを受信しました。"); }, 20));
    phone.run(1);
    look("inbox-taken");
    phone.backKey();
    phone.run(1);
    look("inbox-read");
    EXPECT_EQ(MessageModel::getUnreadMailCount(), 1);
}

}  // namespace
