/*
 * Puts reward cards on a page, switches their forms and checks what they tell, once the
 * constructor has added the sample rows; an id of -5 gives no card.
 */
#include "scenes/news/RewardCharacterCard.h"

#include "tests/ui/frame/FrameTest.h"

namespace {

struct RewardCharacterCardTest : FrameTest {
    RewardCharacterCardTest() { addSampleRows(); }
};

TEST_F(RewardCharacterCardTest, TellsAllOfACharacterAndHisMembers) {
    EXPECT_FALSE(RewardCharacterCard::create(-5, "", 0));
    Screen* page = show(new Screen);
    for (const int id : {1, 21}) {
        RewardCharacterCard* card =
            RewardCharacterCard::create(id, "mapbattle_info_chara_line.png", -700);
        ASSERT_TRUE(card) << id;
        // Shrinks tall cards and enlarges none: a height of 860 gives 0.5, one of 300 gives 1.
        card->setScale(430 / std::max(card->getContentSize().height, 430.f));
        card->setPosition({5, 20});
        page->getBaseLayer()->addChild(card, 1000);
        phone.run(0.3);
        look("reward-card-" + std::to_string(id));
        card->showForm(1);
        card->showForm(77);
        phone.run(0.3);
        EXPECT_EQ(isShown("ツバキ"), id == 21) << "only she belongs to somebody";
        card->removeFromParent();
    }
}

}  // namespace
