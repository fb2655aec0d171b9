#include "battle/effects/Announcements.h"
#include "battle/effects/GameOver.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/PauseMenu.h"
#include "framework/core/TextFormat.h"
#include "phone/Screen.h"
#include "tests/battle/BattleScreen.h"
#include "text/quest.h"

namespace Quest {
namespace {

class MenusTest : public BattleScreen {
protected:
    MenusTest() { open(battleAnswer()); }

    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("menus-" + name)));
    }
};

TEST_F(MenusTest, TellTheTurnsThatAreLeftAndTheScore) {
    QuestData& quest = battle().quest;
    quest.title = "A quest for friends";
    quest.turnLimit = 9;
    quest.questData2.forceGameOver = 1;
    FellowRank& ranking = quest.fellowRanks.emplace_back();
    ranking.rankingType = FellowRank::Type::Composite;
    run().elements->add<PauseMenu>();
    phone.run(1);
    look("pause");
    EXPECT_TRUE(isShown(formatText(rzresource::quest::TURN_LEFT.get(), 9)));
    EXPECT_TRUE(isShown(std::string(rzresource::quest::MENU_SCORE) + " : ?????"));
}

TEST_F(MenusTest, TheTitleSaysInHowManyTurnsItIsToBeWon) {
    battle().quest.turnLimit = 9;
    showQuestTitle(run(), "A quest");
    phone.run(0.8);
    look("title");
    EXPECT_TRUE(run().waits->any({Wait::Title}));
}

TEST_F(MenusTest, AFallenPartySeesWhoHelps) {
    battle().field.status.teamHp = 0;
    run().elements->add<GameOver>(Rescue{.captain = &ally(0)});
    phone.run(2.5);
    look("rescue");
    EXPECT_TRUE(phone.runUntil([&] { return battle().marks.revival[0]; }, 10));
}

}  // namespace
}  // namespace Quest
