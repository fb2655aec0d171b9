/*
 * Shows the list of helpers for a quest and checks who can be chosen, what the choice carries on,
 * and what the back key closes. The fixture opens quest 3 and waits until the list has players;
 * two tests then show a second scene for another area. A helper who may be chosen opens a menu
 * with SELECT, so a missing SELECT tells that he was refused or that the menu is closed.
 */
#include "scenes/map/SelectHelperScene.h"

#include "data/boardgame/BoardReplies.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstFriendTime.h"
#include "db/master/MstQuestCondition.h"
#include "db/models/master/world/MstAreaModel.h"
#include "phone/Screen.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "tests/kit/ShownPictures.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/select_helper.h"
#include "ui/social/FriendListLayer.h"
#include "ui/util/UtilityForScene.h"

namespace {

namespace text = rzresource::select_helper;

// The players of the stand-in server. One of them has a character that the quest doesn't want.
class SelectHelperTest : public FrameTest {
protected:
    SelectHelperTest() {
        addRows<masterdb::MstCharacter>("serverId, name, maxLevel, attributeId",
                                        "(7, 'Gil', 50, 1), (8, 'Hal', 50, 2), (9, 'Ida', 50, 3), "
                                        "(10, 'Jon', 50, 4), (11, 'Kim', 50, 5)");
        addRows<masterdb9::MstFriendTime>("rankLow, rankHigh, duration", "(-999, 999, 86400)");
        // Character 10 is the one refused, and by quest 3 alone; the board test uses quest 8001,
        // which has no such row.
        addRows<masterdb3::MstQuestCondition>(
            "questId, conditionType, effectsJson",
            R"((3, 21, '{"main_character":true,"character_ids":[10]}'))");
        m_screen = show(new SelectHelperScene({.questId = 3, .areaId = 1}));
        // The list may still be null, or there but without players, so both are waited for.
        EXPECT_TRUE(phone.runUntil(
            [this] { return m_screen->getList() && !m_screen->getList()->getPlayers().empty(); },
            30));
        phone.run(2);
    }

    SelectHelperScene* m_screen;
};

TEST_F(SelectHelperTest, whoIsChosenComesAlong) {
    look("helpers");
    tap("シオン");
    look("helper-menu");
    tap(text::BACK);
    EXPECT_FALSE(isShown(text::SELECT));
    tap("シオン");
    tap(text::SELECT);
    ASSERT_TRUE(phone.runUntil([] { return RZScene<CrewSelectionScene>::current(); }, 10));
    // The next scene must know the helper by his user id, not just have opened.
    EXPECT_EQ(RZScene<CrewSelectionScene>::current()->getChoice().helper.userId, 101);
}

TEST_F(SelectHelperTest, whomTheQuestDoesntWantStaysBehind) {
    tap("マグロ太郎", 0.5);
    look("helper-refused");
    EXPECT_FALSE(isShown(text::SELECT));
}

TEST_F(SelectHelperTest, whoHasFoughtOnTheBoardRests) {
    // These are all five characters of the fixture, so whichever of them a helper leads with has
    // already fought. They are handed over before the scene is built.
    BoardReplies::takeFighters(JsonTree(R"({"used_character_ids_at_boss":[7,8,9,10,11]})"),
                               BoardReplies::Fighters::Battle);
    const auto* const board =
        show(new SelectHelperScene({.questId = 8001,
                                    .areaId = MstAreaModel::MAPGAME_QUEST_AREA_ID,
                                    .mapGameBossPosition = 0}));
    ASSERT_TRUE(phone.runUntil([board] { return board->getList() && isShown("シオン"); }, 30));
    phone.run(2);
    look("helpers-board");
    tap("シオン");
    EXPECT_FALSE(isShown(text::SELECT));
}

TEST_F(SelectHelperTest, aVoyageHasABackgroundToo) {
    show(new SelectHelperScene({.questId = 3, .areaId = MstAreaModel::VOYAGE_AREA_ID}));
    phone.run(2);
    look("helpers-voyage");
    EXPECT_GT(countPictures(UtilityForScene::BACKGROUND), 0);
}

TEST_F(SelectHelperTest, theBackKeyClosesWhatIsOpen) {
    const FriendListLayer* list = m_screen->getList();
    tap(283, 410);
    look("helper-orders");
    EXPECT_TRUE(list->isSortPopupShown());
    goBack();
    EXPECT_FALSE(list->isSortPopupShown());
    // Now the back key has a menu to close, so it must not leave the scene.
    tap("シオン");
    goBack();
    EXPECT_FALSE(isShown(text::SELECT));
    EXPECT_TRUE(RZScene<SelectHelperScene>::current());
}

}  // namespace
