/*
 * Opens menus, popups and titles over a battle and checks what they show, which answers they take
 * and how they give way to the battle's own course. In the tests for two, playWithPartner() joins
 * the battle to a TestRoom in which user 1 plays here and user 2 is the partner. Those tests then
 * answer a menu and look at three things: the menu's status, what is sent, and the state of the
 * battle's logic.
 */
#include <map>

#include "battle/effects/Announcements.h"
#include "battle/effects/GameOver.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/CrewSkillMenu.h"
#include "battle/menus/PauseMenu.h"
#include "battle/menus/RetireMenu.h"
#include "battle/menus/RetryPopup.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerMenus.h"
#include "battle/partner/TurnData.h"
#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "phone/Screen.h"
#include "tests/battle/BattleScreen.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/TestLink.h"
#include "text/quest.h"

namespace Quest {
namespace {

class MenusTest : public BattleScreen {
protected:
    MenusTest() { open(battleAnswer()); }

    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("menus-" + name)));
    }
    // With isTurnFirst false the partner has the first turn, which a test needs if he is to win
    // during it.
    void playWithPartner(TestRoom& room, bool isTurnFirst = true) {
        CoopBattle& coop = battle().quest.multiBattleData;
        coop.partnerUserId = 2;
        coop.isTurnFirst = isTurnFirst;
        run().partner = std::make_unique<PartnerHub>(run(), 1, std::make_unique<TestLink>(room, 1));
        run().partner->begin(false);
    }
};

TEST_F(MenusTest, TellTheTurnsThatAreLeftAndTheScore) {
    QuestData& quest = battle().quest;
    quest.title = "A quest for friends";
    quest.turnLimit = 9;
    quest.questData2.forceGameOver = 1;
    // One that is only counted isn't told.
    quest.fellowRanks.resize(2);
    quest.fellowRanks[1].scoreCategory = 1;
    quest.fellowRanks[1].rankingType = FellowRank::Type::Composite;
    run().elements->add<PauseMenu>();
    phone.run(1);
    look("pause");
    EXPECT_TRUE(isShown(formatText(rzresource::quest::TURN_LEFT.get(), 9)));
    // The score has a line because of the second rank alone, and the menu shows question marks in
    // place of the number.
    EXPECT_TRUE(isShown(std::string(rzresource::quest::MENU_SCORE) + " : ?????"));
}

TEST_F(MenusTest, TheTitleSaysInHowManyTurnsItIsToBeWon) {
    battle().quest.turnLimit = 17;
    showQuestTitle(run(), "A quest");
    // Short enough that the title is still up, since its wait and its number are looked for next.
    phone.run(0.8);
    look("title");
    EXPECT_TRUE(run().waits->any({Wait::Title}));
    EXPECT_TRUE(findNumber(run().elements->node(), "17"));
}

// A continue would bring no fresh turns there.
TEST_F(MenusTest, NobodyPaysForAQuestWhoseLastTurnIsLost) {
    QuestData& quest = battle().quest;
    quest.questData2.forceGameOver = 1;
    quest.continueLimit = 3;
    // With a limit of 2 a turn remains and the popup asks. With 1 the current turn is the last,
    // and the popup gives up at once although continueLimit is 3.
    for (const auto& [limit, status] :
         {std::pair{2, RetryPopup::Status::Asking}, {1, RetryPopup::Status::GivingUp}}) {
        quest.turnLimit = limit;
        auto* const popup = run().elements->add<RetryPopup>();
        EXPECT_EQ(popup->status(), status) << limit;
        // The popup is ended and given a moment to go before the next round adds its own.
        popup->end();
        phone.run(0.1);
    }
}

// He could close the game at the tip that follows.
TEST_F(MenusTest, APartnerHearsAtOnceThatNobodyPays) {
    TestRoom room;
    playWithPartner(room);
    auto* const popup = run().elements->add<RetryPopup>();
    phone.run(1);
    // Going back declines, but that isn't final yet: the popup asks once more, nothing is sent,
    // and only the yes below gives up and tells the partner.
    goBack();
    ASSERT_EQ(popup->status(), RetryPopup::Status::Declined);
    EXPECT_FALSE(run().partner->isSending());
    ASSERT_TRUE(tapText(phone, rzresource::quest::YES));
    EXPECT_EQ(popup->status(), RetryPopup::Status::GivingUp);
    EXPECT_TRUE(run().partner->isSending());
    // The room is a local of the test and goes before the fixture's battle, so the hub that speaks
    // through it is dropped first.
    run().partner.reset();
}

TEST_F(MenusTest, NobodyPaysForABattleThatHisPartnerHasLeft) {
    UserDataManager::getInstance().saveUserJSON(Json("{'id':1,'dpoint':5}"));
    server.answer("/quest_continues/confirm", {.body = "{}"});
    // The round with the partner present is the counterpart: it shows that a yes does reach the
    // server, without which the empty list of the other round would prove nothing.
    for (const bool hasLeft : {false, true}) {
        SCOPED_TRACE(hasLeft);
        TestRoom room;
        playWithPartner(room);
        auto* const popup = run().elements->add<RetryPopup>();
        phone.run(1);
        if (hasLeft) {
            room.rooms().close(room.id);
        }
        // Forgets the requests made so far, so that the next call gives only those that the yes
        // brings about.
        server.takePaths();
        tap(rzresource::quest::YES);
        EXPECT_EQ(server.takePaths().empty(), hasLeft);
        EXPECT_EQ(run().elements->find<PartnerLostMenu>() != nullptr, hasLeft);
        if (!hasLeft) {
            popup->end();
            phone.run(0.1);
        }
        run().partner.reset();
    }
}

// The victory waits until the question is answered.
TEST_F(MenusTest, NobodyGivesUpWhatHisPartnerHasWonMeanwhile) {
    run().elements->add<RetireMenu>();
    phone.run(1);
    // The enemies fall while the question is still open. The yes is accepted all the same, yet the
    // battle must end as cleared.
    fellEnemies(run());
    ASSERT_TRUE(tapText(phone, rzresource::quest::YES));
    EXPECT_TRUE(phone.runUntil([&] { return run().logic->isCleared(); }, 20));
}

// His turn is here, but its last blows are still to be seen.
TEST_F(MenusTest, NobodyGivesUpWhatHisPartnerIsSeenToWin) {
    TestRoom room;
    playWithPartner(room, false);
    std::map<Actor*, int64_t> health;
    // The enemies have no health only while the turn is written, so the message tells of a
    // victory. The loop below gives the health back, and on our side they stand until the
    // partner's blows have been shown.
    battle().field.enemies.each(
        [&](Actor& enemy) { health[&enemy] = std::exchange(enemy.parameter.health, 0); });
    TestLink partner(room, 2);
    partner.sendTurn(writeTurn(battle(), {.userId = 2}, TurnStep::End), false,
                     [](PartnerLink::End, const JsonTree&) {});
    for (const auto& [enemy, value] : health) {
        enemy->parameter.health = value;
    }
    partner.post({.text = "TebanEnd"});
    // The question may only be asked once the hub knows that the turn wins; earlier, a yes would
    // be an ordinary retreat.
    ASSERT_TRUE(phone.runUntil([&] { return run().partner->bringsVictory(); }, 20));
    run().elements->add<RetireMenu>();
    phone.run(1);
    tap(rzresource::quest::YES);
    EXPECT_FALSE(run().elements->find<RetireMenu>());
    // The menu has closed on the yes without leading out of the quest.
    EXPECT_NE(run().logic->state(), DirectorState::QuestExit);
    run().partner.reset();
}

// Whatever the partner does: only the menu that leads to it makes way.
TEST_F(MenusTest, AQuestionStaysWhileThePartnerUsesSkills) {
    run().elements->add<RetireMenu>();
    run().elements->add<PauseMenu>();
    // Kept in a named local so that the wait lasts through the run below.
    const Waits::Hold skill = run().waits->hold(Wait::Skill);
    phone.run(0.2);
    EXPECT_FALSE(run().elements->find<PauseMenu>());
    EXPECT_TRUE(run().elements->find<RetireMenu>());
}

TEST_F(MenusTest, AFallenPartySeesWhoHelps) {
    battle().field.status.teamHp = 0;
    run().elements->add<GameOver>(Rescue{.captain = &ally(0)});
    phone.run(2.5);
    look("rescue");
    // The mark for member 0 is set only in the course of the rescue, so the battle runs on after
    // the picture until it appears.
    EXPECT_TRUE(phone.runUntil([&] { return battle().marks.revival[0]; }, 10));
}

// This takes the bare fixture because the sample rows have to be in the databases before the
// battle opens, and MenusTest already opens one in its constructor.
TEST_F(BattleScreen, TheCrewsSkillsAreReadWithThoseOfPairsAndSupporters) {
    const MasterDatabases master;
    addSampleRows();
    open(battleAnswer(
        R"("potential_skill_active":true,"potential_skill_1_id":21,)"
        R"("potential_skill_1":{"level":2,"effects":[]},)",
        R"("child_characters":[{"character_id":23,"member_skill_1_id":22,"member_skill_1":)"
        R"({"effects":[]}},{"character_id":22,"is_default":true,"member_skill_1_id":21,)"
        R"("member_skill_1":{"effects":[]}}],)",
        R"("support_character":{"character_id":2,"support_skill_id":1,)"
        R"("support_skill":{"level":3,"effects":[]}},)"));
    run().elements->add<CrewSkillMenu>();
    phone.run(1);
    EXPECT_TRUE(phone.savePicture(picturePath("menus-crew-skills")));
    const CrewSkills skills = CrewSkillMenu::getSkills(battle());
    ASSERT_EQ(skills.rows.size(), 3);
    ASSERT_EQ(skills.rows[1].forms.size(), 2);
    // The answer lists 23 before 22, but 22 is marked as the default and so comes first among the
    // forms.
    EXPECT_EQ(skills.rows[1].forms[0].characterId, 22);
    EXPECT_EQ(skills.rows[2].support.at(0).level, 3);
    EXPECT_TRUE(isShown(skills.rows[1].forms[1].skills.at(0).text));

    const std::string explanation = "属性ダメージ上限アップ";
    // The list makes room for it and comes back to its place.
    for (int time = 0; time < 2; ++time) {
        // Both rounds tap the same spot, so the second would miss if the list hadn't come back to
        // its place.
        phone.tap(125, 177);
        EXPECT_TRUE(comesToShow(explanation, 0.5));
        EXPECT_TRUE(phone.savePicture(picturePath("menus-crew-skill")));
        goBack(0.5);
        EXPECT_FALSE(isShown(explanation));
    }
    drag({250, 150}, {250, 420});
    phone.run(1);
    EXPECT_TRUE(phone.savePicture(picturePath("menus-crew-skills-below")));
}

}  // namespace
}  // namespace Quest
