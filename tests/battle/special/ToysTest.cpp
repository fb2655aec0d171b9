/*
 * Checks how toys, allies who are carried by another one, take part in a turn: when they strike,
 * whose look they get and which chips stay shut meanwhile. The first two tests set up actors by
 * hand and ask nextToy and toyMakerOf directly. The others play a fight, where the tap of the
 * carrier is the only one needed and the toy follows by itself. The order of taps links these
 * parts, for a toy can set out only once its carrier has one.
 */
#include "battle/special/Toys.h"

#include <gtest/gtest.h>

#include "battle/bars/StatusChip.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/rules/Outcome.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

using ToysTest = TwoParties;

TEST_F(ToysTest, StrikeAfterTheirCarrierWhoeverCanEndTheTurnLast) {
    const SkillEffect toys = effect(0, {{"attack", "700"}, {"name", "Doll"}});
    for (int i = 1; i < 3; ++i) {
        // The turns are set beside becomeToy, which is then checked for the name and the attack it
        // gives.
        ally(i).uniqueAbnormalState.toyTurns = 2;
        becomeToy(battle, ally(i), ally(0), toys, outcome);
        EXPECT_EQ(ally(i).parameter.characterName, "Doll");
        EXPECT_EQ(ally(i).parameter.baseAttack, 700);
    }
    // He could end the turn with a last tap, so the other toy goes first although he stands at a
    // later place.
    ally(1).status.canDemonstrateLastTapSkill = true;
    EXPECT_EQ(nextToy(battle), nullptr) << "nobody carries them into the fight yet";
    ally(0).status.tapOrder = 0;
    EXPECT_EQ(nextToy(battle), &ally(2));
    ally(2).status.tapOrder = 1;
    EXPECT_EQ(nextToy(battle), &ally(1));
    // He is the last toy left, and blown away he cannot strike, so there is nobody to send.
    ally(1).abnormalState.blownTurns = 1;
    EXPECT_EQ(nextToy(battle), nullptr);
    // A broken save may say that they carry each other.
    ally(1).abnormalState.blownTurns = 0;
    ally(2).status.tapOrder = -1;
    // Each now names the other as his carrier and neither has been tapped. The search must still
    // come to an end and find nobody.
    ally(1).uniqueParameter.toyOwner = 2;
    ally(2).uniqueParameter.toyOwner = 1;
    ally(1).status.canDemonstrateLastTapSkill = false;
    EXPECT_EQ(nextToy(battle), nullptr);
}

// The partner's characters come from his crew.
TEST(Toys, LookLikeWhoOfAPairHasMadeThem) {
    Battle battle;
    Deck& deck = battle.quest.multiBattleData.partnerDeck;
    deck.childCharacters.resize(1);
    // The only crew entry with the number 9 is a child in the partner's deck; the own deck stays
    // empty.
    deck.childCharacters.front().parentIndex = 0;
    deck.childCharacters.front().characterId = 9;
    for (int i = 0; i < 2; ++i) {
        const auto actor = engine::Ref<Actor>::adopt(new Actor());
        actor->team = Team::Allies;
        // Both flags matter: the partner's deck has to be asked, and in it the child forms.
        actor->isPartners = actor->isChildForm = true;
        actor->originalSlotIndex = actor->slotIndex = i;
        battle.partner.allies.set(i, actor);
    }
    battle.partner.status.toyCharacterId = 9;
    Actor& toy = *battle.partner.allies.at(1);
    toy.uniqueAbnormalState.toyTurns = 2;
    // Place 1 is carried by place 0, so the two are the pair whose maker is wanted.
    toy.uniqueParameter.toyOwner = 0;
    EXPECT_EQ(toyMakerOf(battle, toy), 9);
}

TEST(Toys, FollowAParalysedCarrierAfterASecond) {
    QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    Actor& carrier = fight.ally(0);
    Actor& toy = fight.ally(1);
    toy.uniqueAbnormalState.toyTurns = 2;
    toy.uniqueParameter.toyOwner = 0;
    carrier.abnormalState.paralyzeTurns = 2;
    // A chance of 1 makes sure that the carrier loses his attack.
    carrier.abnormalState.paralyzeChance = 1;
    // His attack would have taken much longer.
    carrier.attackHitFrames.frames = {300};
    ASSERT_TRUE(fight.run.taps->attack(carrier));
    int ticks = 0;
    EXPECT_TRUE(fight.reach([&] { return toy.status.tapOrder >= 0; }, [&] { ++ticks; }));
    // He runs to his target first.
    EXPECT_NEAR(ticks, BattleRun::TICKS_PER_SECOND, 15);
}

// Nobody taps a toy, nor anybody else until the last one has set out.
TEST(Toys, KeepTheChipsShutUntilTheyHaveFollowed) {
    for (const bool isAuto : {false, true}) {
        QuestFight fight(fighterText(1) + "," + fighterText(2, kMakesToy) + "," + fighterText(3),
                         {fighterText(11, kLong)});
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        const auto areOpen = [&fight] {
            std::vector<bool> open;
            for (int place = 0; place < 3; ++place) {
                open.push_back(StatusChip::at(fight.run, place)->mayBeTapped());
            }
            return open;
        };
        // The skill of place 1 has made a toy of place 0, whose chip is shut before anybody
        // attacks.
        EXPECT_EQ(areOpen(), (std::vector{false, true, true}));
        if (isAuto) {
            fight.run.autoTap->setAutoPlay(true);
        } else {
            ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
            EXPECT_EQ(areOpen(), (std::vector{false, false, false}));
            // The carrier has gone first with 0, so 1 means that the toy was second. Only then may
            // the third chip open.
            ASSERT_TRUE(fight.reach([&] { return fight.ally(0).status.tapOrder == 1; }));
            EXPECT_TRUE(areOpen()[2]);
            EXPECT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(2)); }));
        }
        EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
        // One attack each for the carrier, the toy and the third ally. Autoplay must arrive at the
        // same number, with no extra tap on the toy.
        EXPECT_EQ(fight.battle().progress.attacks, 3);
    }
}

}  // namespace
}  // namespace Quest
