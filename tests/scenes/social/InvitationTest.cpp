/*
 * Checks invitations from both sides: the player who was invited, by code or by name, and the
 * player who invites others and cheers them. The tests write the state into the notes of the
 * server's player and pass it to the client's Invitations with synchronise. After that they work
 * through dialogues on one plain screen, or ask Invitations directly. Notes changed without a
 * synchronise are not yet known to Invitations.
 */
#include <gmock/gmock.h>

#include "data/errand/ErrandBook.h"
#include "data/social/Invitations.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/errand/ErrandRewards.h"
#include "ui/errand/FriendErrands.h"
#include "ui/social/InvitationDialogue.h"
#include "ui/social/InviteesPopup.h"

namespace {

struct InvitationTest : FrameTest {
    InvitationTest() {
        addSampleRows();
        // Must be set before the synchronise below, from which the client learns that a code may
        // still be entered.
        me().notes["invited_until"] = Clock::wallSeconds() + 1000;
        synchronise();
        screen = show(new Screen);
    }
    sample::Player& me() { return *server.player(); }
    void synchronise() {
        EXPECT_EQ(
            run([&](const AsyncCallback& done) { Invitations::getInstance().sync(agent, done); }),
            ASYNC_RESULT_SUCCESS);
    }

    Screen* screen;
};

TEST_F(InvitationTest, aCodeNamesWhoHasInvited) {
    EXPECT_TRUE(Invitations::getInstance().mayEnterCode());
    bool isAccepted = false;
    // The callback writes to a local variable, which shows that merely looking up the inviter
    // accepts nothing.
    InvitationDialogue::open(*screen, [&] { isAccepted = true; });
    phone.run(1);
    look("invitation-code");
    tap(160, 232, 0.5);
    phone.enterText("10" + me().world.player(201).code());
    phone.run(0.5);
    tapText(phone, "ＯＫ");
    EXPECT_TRUE(comesToShow("招待してくれた友達", 1));
    look("invitation-who");
    // Who closes may enter another one.
    goBack();
    EXPECT_TRUE(Invitations::getInstance().mayEnterCode());
    EXPECT_FALSE(isAccepted);
}

TEST_F(InvitationTest, somebodyAsksForHimByName) {
    const int64_t jewels = me().figure("dpoint");
    me().notes["invited_by"] = 201;
    synchronise();
    EXPECT_FALSE(FriendErrands::areThere());
    bool isAccepted = false;
    InvitationDialogue::open(*screen, [&] { isAccepted = true; });
    EXPECT_TRUE(comesToShow("招待が届いています！", 1));
    look("invitation-asked");
    tap("招待を受ける", 3);
    look("invitation-gift");
    // The gift takes several taps and closings. Up to six rounds are tried, and they stop as soon
    // as the callback has come.
    for (int i = 0; i < 6 && !isAccepted; ++i) {
        phone.tap(160, 240);
        goBack(2);
    }
    EXPECT_TRUE(isAccepted);
    EXPECT_EQ(me().figure("dpoint"), jewels + 5);
    EXPECT_TRUE(Invitations::getInstance().hasFriendErrands());

    EXPECT_TRUE(FriendErrands::areThere());

    // Errands for both name him; after another start the server tells who it was.
    constexpr int kErrand = 601;
    const sample::Player& friendly = me().world.player(201);
    const std::string name = friendly.code() + ":" + std::string(friendly.figures.at("nickname"));
    for (const bool isAnotherStart : {false, true}) {
        if (isAnotherStart) {
            // Drops the inviter the client remembers, so that the titles in the second round
            // depend on the server's answer.
            Invitations::getInstance().forgetInviter();
            synchronise();
        }
        const Errand* const errand = ErrandBook::getInstance().find(kErrand);
        ASSERT_TRUE(errand);
        EXPECT_EQ(errand->title, name + "と冒険で勝とう");
        EXPECT_EQ(ErrandRewards::of({.id = kErrand}).bannerText, name + "と冒険で勝とう");
    }
}

TEST_F(InvitationTest, showsWhomHeHasInvited) {
    me().notes["invitees"] = {{{"id", 201}, {"progress", 40}},
                              {{"id", 202}, {"progress", 100}, {"state", 1}},
                              {{"id", 203}, {"state", -1}}};
    InviteesPopup::open(*screen, [] {});
    // Either text will do as a sign that the popup has been filled.
    EXPECT_TRUE(
        phone.runUntil([] { return isShown("友達を招待しよう") || isShown("みなと"); }, 20));
    phone.run(1);
    look("invitees");
    drag({160, 200}, {160, 420});
    phone.run(1);
    look("invitees-below");
}

// All places are taken, and the last who waited has his cheer.
TEST_F(InvitationTest, hasNothingToDoOnceAllAreCheered) {
    sample::Json all = sample::Json::array();
    for (int i = 0; i < 10; ++i) {
        // Makes ten invitees, 201 to 210. The first, with i = 0, is the one not yet cheered, so
        // cheer(201) must leave nothing to do.
        all.push_back({{"id", 201 + i}, {"progress", 40}, {"cheered", i != 0}});
    }
    me().notes["invitees"] = all;
    synchronise();
    Invitations& invitations = Invitations::getInstance();
    EXPECT_TRUE(invitations.hasSomethingToDo());
    EXPECT_EQ(run([&](const AsyncCallback& done) { invitations.cheer(201, agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(invitations.hasSomethingToDo());
}

}  // namespace
