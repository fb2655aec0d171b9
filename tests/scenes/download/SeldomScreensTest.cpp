/*
 * Shows the download of all resources, the screen for recovering stamina and the card of a reward
 * character, with the rows of the try-out behind them. Scenes are shown directly, while the card
 * is laid onto a plain screen and removed again before the next one.
 */
#include <gmock/gmock.h>

#include "scenes/download/ResourceAllDownloadScene.h"
#include "scenes/news/RewardCharacterCard.h"
#include "scenes/shop/StaminaRecoverScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

struct SeldomScreensTest : BoxTest {
    SeldomScreensTest() : BoxTest(Kinds::OfTheTryOut) {}
    // Gives the current scene by its base type; the caller narrows it with dynamic_cast, which
    // yields null for no scene as well as for another kind.
    static RZNormalScene* screen() { return RZScene<RZNormalScene>::current(); }
};

TEST_F(SeldomScreensTest, AllResourcesComeAtOnce) {
    server.answer("/client_requirements/need_update", {200, R"({"need_update":true})"});
    show(new ResourceAllDownloadScene([] { return new Screen; }));
    ASSERT_TRUE(comesToShow("お願い", 0.5));
    lookTidy("all-resources-old");

    server.answer("/client_requirements/need_update", {200, R"({"need_update":false})"});
    show(new ResourceAllDownloadScene([] { return new Screen; }));
    ASSERT_TRUE(comesToShow("ダウンロードが完了しました", 0.5));
    look("all-resources-done");
    EXPECT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return dynamic_cast<Screen*>(screen()); }, 20));
}

TEST_F(SeldomScreensTest, StaminaHasAScreenThatPaysOnce) {
    server.takePaths();
    show(new StaminaRecoverScene);
    phone.run(1);
    lookTidy("stamina-screen");
    EXPECT_TRUE(isShown("スタミナ回復"));
}

TEST_F(SeldomScreensTest, ACardTellsAllOfACharacterAndHisMembers) {
    // An id that no character has gives null instead of an empty card.
    EXPECT_FALSE(RewardCharacterCard::create(-5, "", 0));
    Screen* page = show(new Screen);
    for (const int id : {1, 21}) {
        RewardCharacterCard* card =
            RewardCharacterCard::create(id, "mapbattle_info_chara_line.png", -700);
        ASSERT_TRUE(card) << id;
        // Shrinks a card that is higher than 430 to that height and leaves lower ones alone: a
        // height of 860 gives 0.5, one of 300 gives 430 / 430 = 1.
        card->setScale(430 / std::max(card->getContentSize().height, 430.f));
        card->setPosition({5, 20});
        page->getBaseLayer()->addChild(card, 1000);
        phone.run(0.3);
        look("reward-card-" + std::to_string(id));
        card->showForm(1);
        // Nothing is compared after this call; the card just has to take a number as high as 77
        // and run on.
        card->showForm(77);
        phone.run(0.3);
        card->removeFromParent();
    }
}

}  // namespace
