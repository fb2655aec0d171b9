/*
 * Shows the popups for gifts of a board voyage and checks how they are gathered, counted and
 * closed. The gifts are BoardReward lists, written by hand or read from a reply by BoardReplies,
 * and a callback tells when the popup has ended. Whether the player is on a voyage comes from the
 * shared BoardRecord, so the tests that change it call leaveBoard() at their end.
 */
#include "scenes/boardgame/BoardGifts.h"

#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/BoardReplies.h"
#include "db/models/user/UserCharacterModel.h"
#include "scenes/character/CharacterDetailScene.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"

namespace {

struct BoardGiftsTest : FrameTest {
    BoardGiftsTest() { addSampleRows(); }
};

// However many there are, with the highest of the goals that were reached.
TEST_F(BoardGiftsTest, thoseOfPointGoalsComeTogether) {
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    // Four gifts from the sources 1, 1, 2 and 3. The popup names the highest of them, so source 3
    // appears as 3000 pt, and one press of the back key ends it for the four together.
    const std::vector<BoardReward> gifts{
        {.kind = QuestResult::REWARD_JEWEL, .source = 1, .quantity = 1},
        {.source = 1, .quantity = 100, .type = "gift_item_money"},
        {.kind = QuestResult::REWARD_CHARACTER, .source = 2, .contentId = 10},
        {.kind = QuestResult::REWARD_JEWEL, .source = 3, .quantity = 3},
    };
    bool hasEnded = false;
    BoardGifts::showOfGoals(*screen, gifts, [&] { hasEnded = true; });
    ASSERT_TRUE(comesToShow("3000 pt 達成", 4));
    look("board-goals");
    EXPECT_FALSE(hasEnded);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([&] { return hasEnded; }, 5));
}

// A reply lists each of them.
TEST_F(BoardGiftsTest, thoseWhoComeTogetherAreCounted) {
    // The same character is listed three times with the same id. These entries must be added up to
    // 3 and not be dropped as duplicates.
    const JsonTree goals(R"({"1": [{"user_characters": [{"id": 5, "character_id": 10},
        {"id": 5, "character_id": 10}, {"id": 5, "character_id": 10}]}]})");
    std::vector<BoardReward> gifts;
    BoardReplies::takePointGifts(goals, goals, gifts);
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    BoardGifts::showOfSpot(*screen, gifts, [] {});
    EXPECT_TRUE(comesToShow("3体仲間になった！"));
}

// Pages of those who are new open only once the voyage is over.
TEST_F(BoardGiftsTest, nobodyIsLookedAtOnTheWay) {
    // The page of a character needs the player's own copy, so id 7 is stored here and named again
    // as userCharacterId below.
    UserCharacterModel::updateOrInsertFromJson(
        JsonTree(R"({"id": 7, "character_id": 10, "quantity": 1, "level": 1})"));
    BoardRecord& record = BoardRecord::getInstance();
    for (const bool isOnBoard : {true, false}) {
        SCOPED_TRACE(isOnBoard);
        auto* const screen = show(new Screen(HEADER_MAP_GAME));
        record.play().isOnBoard = isOnBoard;
        bool hasEnded = false;
        BoardGifts::showOfGoals(*screen,
                                {{.kind = QuestResult::REWARD_CHARACTER,
                                  .source = 1,
                                  .contentId = 10,
                                  .isNew = true,
                                  .userCharacterId = 7}},
                                [&] { hasEnded = true; });
        ASSERT_TRUE(comesToShow(rzresource::common::OK_STR, 4));
        tap(rzresource::common::OK_STR, 2);
        // On the board OK ends the popup at once and no page opens. Off the board the page of the
        // new character opens instead, and the callback hasn't come yet.
        EXPECT_EQ(hasEnded, isOnBoard);
        EXPECT_EQ(RZScene<CharacterDetailScene>::current() == nullptr, isOnBoard);
    }
    record.leaveBoard();
}

// The voyage keeps back what the player hasn't seen, and so does the popup.
TEST_F(BoardGiftsTest, theHeaderLeavesThemOutOnce) {
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    BoardRecord& record = BoardRecord::getInstance();
    record.play().isOnBoard = true;
    record.play().pointRewards = {{.kind = QuestResult::REWARD_JEWEL, .source = 1, .quantity = 5}};
    // Called after the rewards are in the record, since they are what it has to hold back.
    record.holdBack();
    BoardGifts::showOfGoals(*screen, record.play().pointRewards, [] {});
    ASSERT_TRUE(comesToShow(rzresource::common::OK_STR));
    // Both the voyage and the popup hold back the same 5 jewels. Adding them up would give 10, and
    // the header would leave out too many.
    EXPECT_EQ(HeldBack::all().jewels, 5);
    record.leaveBoard();
}

}  // namespace
