/*
 * Opens the news of an arena season at its rules and checks by coordinates how the page is laid
 * out.
 */
#include "scenes/news/ArenaNewsScene.h"

#include <gmock/gmock.h>

#include "phone/Screen.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

using ArenaNewsTest = FrameTest;

TEST_F(ArenaNewsTest, showsHowToWinInTheMiddleBelowItsTitle) {
    addSampleRows();
    Screen* const below = show(new Screen);
    auto* const news = new ArenaNewsScene({.seasonId = 1, .isAtRules = true});
    below->pushScene(news);
    ASSERT_TRUE(comesToShow("相手を全員倒せ！", 1));
    look("arena-news");
    constexpr float kMiddle = 160;
    EXPECT_NEAR(placeOf("相手を全員倒せ！")->x, kMiddle, 1);
    // A rule's place must lie more than 10 left of the middle, while the heading may be off it by
    // 1 at most.
    EXPECT_LT(placeOf("赤属性の攻撃力が上がる")->x, kMiddle - 10) << "rules are read like a text";
    EXPECT_THAT(untidyTexts(news), testing::IsEmpty());
}

}  // namespace
