/*
 * Tests what follows when an enemy goes: whether the kill counts for the party, what becomes of a
 * price on its head, its last effects and what it drops. bookKill takes the enemy, who felled it,
 * if anyone did, and the way it went. The fixture tests set fields on the two parties and call the
 * rule directly, while the drops are seen in whole fights. Where an enemy has to fall again,
 * standUp puts it back first.
 */
#include "battle/rules/Kills.h"

#include "battle/menus/BattlePopups.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/taps/Targets.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/QuestFight.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

using KillsTest = TwoParties;

TEST_F(KillsTest, AnyFallOfAWantedEnemyIsKnown) {
    bookKill(battle, enemy(0), &ally(0), Going::ByAttack, outcome);
    EXPECT_FALSE(battle.memory.hasFelledWanted);
    // Nobody has felled it: it was poisoned.
    enemy(1).abnormalState.bountyHeadTurns = 2;
    // Passes no killer, as for poison. A wanted enemy must be noted all the same, and nothing may
    // rely on there being somebody to reward.
    bookKill(battle, enemy(1), nullptr, Going::ByAttack, outcome);
    EXPECT_TRUE(battle.memory.hasFelledWanted);
}

TEST_F(KillsTest, CountForWhatTheyAre) {
    constexpr auto kKills = static_cast<size_t>(Stock::Kills);
    // An enemy that leaves on foot still counts for the party and for the captain, but is not a
    // wanted one felled. One taken by a partner counts as neither.
    const struct {
        Going how;
        bool isOurs;
        bool isFelledWanted;
    } cases[]{{Going::ByAttack, true, true},
              {Going::BySkill, true, true},
              {Going::ByPartner, false, false},
              {Going::OnFoot, true, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.how));
        TeamStatus& party = battle.field.status;
        // The same enemy goes once in each round, so it is put back and all that bookKill changes
        // is reset. Otherwise a flag or count from the round before could pass for a result.
        standUp(enemy(0));
        enemy(0).abnormalState.bountyHeadTurns = 2;
        // The taunt is tied to this enemy as the locked target. With the enemy gone it must end,
        // whichever way it went, or the party would stay bound to an empty place.
        party.lockSelectTarget = cellOf(enemy(0));
        party.state(StateKind::Taunt).turn = 3;
        party.killedThisTurn = battle.memory.hasFelledWanted = false;
        // The captain's count of kills needs both flags, for a leader whose skill is enabled.
        ally(0).parameter.isLeader = ally(0).leaderSkillEnabled = true;
        ally(0).leaderSkill.stockValues[kKills] = 0;
        bookKill(battle, enemy(0), nullptr, each.how, outcome);
        EXPECT_EQ(party.killedThisTurn, each.isOurs);
        EXPECT_EQ(ally(0).leaderSkill.stockValues[kKills], int{each.isOurs});
        EXPECT_EQ(battle.memory.hasFelledWanted, each.isFelledWanted);
        EXPECT_FALSE(party.isInForce(StateKind::Taunt));
    }
}

TEST_F(KillsTest, APriceOnTheHeadIsPaidOnceThoughTheEnemyStandsUpAgain) {
    enemy(0).abnormalState.bountyHeadTurns = 2;
    enemy(0).abnormalState.bountyHeadValue = 3;
    ally(0).skill.remainingTurns = 9;
    bookKill(battle, enemy(0), &ally(0), Going::ByAttack, outcome);
    const int left = ally(0).skill.remainingTurns;
    EXPECT_LT(left, 9);
    standUp(enemy(0));
    // The price is not set again after standing up. The second fall must leave the turns as they
    // are, so the price can't be collected twice from one enemy.
    bookKill(battle, enemy(0), &ally(0), Going::ByAttack, outcome);
    EXPECT_EQ(ally(0).skill.remainingTurns, left);
}

// While all are up in the air only his soul comes out.
TEST_F(KillsTest, HurtOnlyAPartyThatIsThere) {
    TeamStatus& party = battle.field.status;
    putInForce(battle, StateKind::SoulAbsorption, 9);
    for (const bool isThere : {true, false}) {
        party.teamHp = party.totalMaxHp = 1000;
        battle.memory.souls = 0;
        // A jump of two turns takes an ally off the field. With all of them up, the blow of 100
        // finds nobody and the health stays at 1000.
        battle.field.allies.each(
            [isThere](Actor& ally) { ally.uniqueAbnormalState.jumpTurns = isThere ? 0 : 2; });
        enemy(0).status.hasLooseSoul = true;
        enemy(0).enemyAI.dyingEffects = {
            {2, "", Arguments({{"location", "all"}, {"value", "100"}})}};
        useLastEffects(battle, enemy(0), outcome);
        EXPECT_EQ(party.teamHp, isThere ? 900 : 1000);
        // The soul comes out in both rounds, so it must not depend on the blow having hit someone.
        EXPECT_EQ(battle.memory.souls, 1);
    }
}

TEST(Kills, LeaveWhatTheServerNames) {
    const struct {
        int type;
        const char* picture;
    } cases[]{{1, "common_wanted_2.png"},     {2, "common_drop_t.png"},
              {4, "common_drop_tgold.png"},   {5, "common_drop_trainbow.png"},
              {6, "common_drop_tsilver.png"}, {7, "common_drop_trainbow_02.png"}};
    // Plays one fight for each kind of drop, where the single strike fells the carrier. The
    // progress is returned as a copy, because the fight ends with the lambda.
    const auto fell = [](int type) {
        const std::string carries =
            R"("drop":{"type":)" + std::to_string(type) + R"(,"rarity":2,"quantity":70},)";
        QuestFight fight(fighterText(1), {fighterText(11, carries) + "," + fighterText(12, kLong)});
        fight.strikeWith({0});
        return fight.battle().progress;
    };
    for (const auto& each : cases) {
        const Progress progress = fell(each.type);
        ASSERT_EQ(progress.items.size(), 1u) << each.type;
        EXPECT_EQ(pictureOf(progress.items[0]), each.picture);
        EXPECT_EQ(progress.money, 0);
    }
    // Kind 3 is money: its quantity of 70 goes to the sum and not to the items. A kind that isn't
    // known leaves no item and must not stop the battle.
    EXPECT_EQ(fell(3).money, 70);
    EXPECT_TRUE(fell(8).items.empty()) << "an unknown kind";
}

}  // namespace
}  // namespace Quest
