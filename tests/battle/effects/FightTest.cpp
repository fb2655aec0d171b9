/*
 * Plays fights on a phone driven by the test and checks what the player sees of blows, drops,
 * totals, bombs, meat, souls and saved fighters. The fixture opens a battle from an altered answer
 * and gives every test the same actors, states and party health. The tests then either tap, as a
 * player would, or apply a skill and hand its outcome to the battle logic. After that they let
 * time run until an element or animation appears, with a limit so that a missing one fails the
 * test.
 */
#include <gtest/gtest.h>

#include "battle/effects/Bomb.h"
#include "battle/effects/ChainFactor.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/effects/Soul.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/TapRequests.h"
#include "battle/rules/Outcome.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"

namespace Quest {
namespace {

class FightTest : public BattleScreen {
protected:
    FightTest() {
        std::string answer = battleAnswer();
        // The name goes in without a comma, so the file list of the answer has to be empty here.
        constexpr std::string_view kFiles = "\"file_list\":[";
        answer.insert(answer.find(kFiles) + kFiles.size(), "\"sample_battle_sea.ssd\"");
        // The first enemy, of two attributes.
        answer.insert(answer.find("\"character_id\":2"),
                      R"("stamina_trademarks":[{"trademark_id":1,"rate_top":0.5},)"
                      R"({"trademark_id":3,"rate_bottom":0.5,"rate_top":1}],)"
                      R"("character_weak_type":2,)");
        // The text has to be complete before this call. The actors and states set below belong to
        // the battle that it opens.
        open(answer);
        const Attribute attributes[]{Attribute::Power, Attribute::Speed, Attribute::Intellect};
        for (int place = 0; place < 3; ++place) {
            ally(place).parameter.attribute = attributes[place];
            enemy(place).drop.kind = DropKind::GoldenChest;
            enemy(place).money = 60;
        }
        // These three are in force in each test of this fixture. The one about the captain who
        // keeps the good states relies on AttackUp.
        begin(StateKind::AttackUp);
        begin(StateKind::EnemyPoison);
        begin(StateKind::DefenseDown);
        // Several tests compare with 700 afterwards to show that the party has neither paid nor
        // been hurt.
        battle().field.status.teamHp = 700;
    }
    // Fails only if the picture cannot be saved. What it shows is not compared here.
    void see(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("fight-" + name)));
    }
    // Both conditions are needed, as the state may still be PlayerTurn in the old turn. The caller
    // has to read the turn number before its first attack.
    bool isNextTurn(int turn) {
        return phone.runUntil(
            [&] {
                return run().logic->state() == DirectorState::PlayerTurn &&
                       battle().progress.battleTurns > turn;
            },
            60);
    }
};

TEST_F(FightTest, NumbersDropsAndTotalsTellWhatHappens) {
    enemy(1).setHealth(50);
    ally(0).status.chanceSlot = Slot::Power;
    const int turn = battle().progress.battleTurns;
    for (int place = 0; place < 3; ++place) {
        ASSERT_TRUE(run().taps->attack(ally(place), &enemy(place)));
        ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<DamageNumber>(); }, 10));
        // The last number in the list is the newest one. For the first enemy, its amount has to
        // equal the health that he has lost.
        if (place == 0) {
            EXPECT_EQ(run().elements->all<DamageNumber>().back()->blow().amount,
                      enemy(0).parameter.maxHealth - enemy(0).parameter.health);
        }
        // The short run lets the number unfold before the picture is taken, the longer one keeps
        // the blows apart.
        phone.run(0.15);
        see("blow-" + std::to_string(place + 1));
        phone.run(0.4);
    }
    phone.run(0.6);
    see("drops");
    phone.run(1.2);
    see("total");
    EXPECT_TRUE(isNextTurn(turn));
    see("next-turn");
}

// The question waits until all have struck. Their taps cost nothing there, as skills do.
TEST_F(FightTest, InAFierceBattleAQuestionDoesNotStopThoseWhoStillHaveToStrike) {
    begin(StateKind::FierceBattle);
    tapInTime(0);
    tapInTime(1);
    Outcome outcome;
    // The question is put directly, right after two taps and with the third ally still to come. If
    // it held up the attacks, the second ally would not strike and the wait below would run out.
    outcome.entries.emplace_back(
        Choice{ChoiceKind::Captain, &ally(2), {effect(EffectType::ChooseNewCaptain)}});
    run().logic->show(outcome);
    EXPECT_TRUE(phone.runUntil([&] { return ally(1).status.hasAttacked; }, 20));
    EXPECT_EQ(battle().field.status.teamHp, 700);
}

TEST_F(FightTest, TotalsTakeThePlaceOfWhatHasCountedThem) {
    run().autoTap->setAutoPlay(true);
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<ChainFactor>(); }, 10));
    // The chain factor has to be seen first, otherwise its absence at the end would prove nothing.
    ASSERT_TRUE(phone.runUntil([&] { return countPlaying("result_total.ssd") > 0; }, 20));
    phone.run(0.1);
    EXPECT_FALSE(run().elements->find<ChainFactor>());
    EXPECT_EQ(countPlaying("chain_cut_orange.ssd"), 0);
}

// The sum of one barrage still stands as the next one begins.
TEST_F(FightTest, EachBarrageIsAddedUpByItself) {
    // Shows one more blow of a barrage and returns what the newest number says, which is the sum
    // so far and not the single blow: 400, then 400 + 600 = 1000.
    const auto strike = [this](int64_t amount) {
        showDamage(run(), {.attacker = &ally(0),
                           .target = &enemy(0),
                           .amount = amount,
                           .isSkill = true,
                           .isBarrage = true});
        phone.run(0.1);
        return run().elements->all<DamageNumber>().back()->blow().amount;
    };
    EXPECT_EQ(strike(400), 400);
    EXPECT_EQ(strike(600), 1000);
    // This ends the barrage. The next blow must start a new sum, even though it comes from the
    // same ally and hits the same enemy.
    run().events->send(FinishSkill{&ally(0), SkillKind::Skill});
    phone.run(0.1);
    // The old numbers have to be there still, or the next check would be too easy. Adding to them
    // would give 1100 instead of 100.
    ASSERT_EQ(run().elements->all<DamageNumber>().size(), 2);
    EXPECT_EQ(strike(100), 100);
    EXPECT_EQ(strike(100), 200);
}

TEST_F(FightTest, MeatAndBombsComeOutOfTheEnemy) {
    ally(0).status.chanceSlot = Slot::Meat;
    ally(1).status.chanceSlot = Slot::Bomb;
    const int turn = battle().progress.battleTurns;
    // The meat is awaited before the second ally attacks, so that the next picture shows it on its
    // way during another attack.
    ASSERT_TRUE(run().taps->attack(ally(0), &enemy(0)));
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<RecoveryItem>(); }, 10));
    phone.run(0.2);
    see("meat");
    ASSERT_TRUE(run().taps->attack(ally(1), &enemy(1)));
    phone.run(0.3);
    see("meat-flies");
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<Bomb>(); }, 10));
    phone.run(0.5);
    see("bomb");
    // With the third attack everybody has struck and the turn can end. By the next one neither
    // meat nor bomb may be left.
    ASSERT_TRUE(run().taps->attack(ally(2), &enemy(2)));
    EXPECT_TRUE(isNextTurn(turn));
    EXPECT_FALSE(run().elements->find<Bomb>());
    EXPECT_FALSE(run().elements->find<RecoveryItem>());
}

TEST_F(FightTest, ChipsShowWhatTheirMembersCanDo) {
    // The caster stands at place 2. Of the three chips, one therefore carries the finishing sign
    // and the other two the joining one.
    battle().field.status.state(StateKind::SkillCooperation).casterIndex = 2;
    begin(StateKind::SkillCooperation);
    ally(0).usesExceedTypeSkill = true;
    ally(0).exceedSkill().exceedSkillStatus = ExceedStatus::Ready;
    // One effect, even an empty one, is enough to give this ally a leader skill for the chip to
    // mark.
    ally(1).leaderSkill.effects.emplace_back();
    phone.run(1.5);
    see("chips-actions");
    // The caster's tap completes what the others join.
    EXPECT_EQ(countPlaying("lite_cooperation_finish.ssd"), 1);
    EXPECT_EQ(countPlaying("lite_cooperation_icon.ssd"), 2);
    EXPECT_EQ(countPlaying("type_supernaturalization_standby_ctrl_icon_loop.ssd"), 1);
    EXPECT_EQ(countPlaying("leaderskill_affect_captain_disabled_anim.ssd"), 1);
    // Beside the bar of the enemy whom some type hurts more.
    EXPECT_EQ(countPlaying("state_icon_273_skill.ssd"), 1);
}

TEST_F(FightTest, WhatSavesThePartyIsSeenOnWhomTheBlowIsFor) {
    for (const auto& [location, file] :
         {std::pair{"all", "quest_effect_leader_skill_guts_all.ssd"},
          std::pair{"single", "quest_effect_leader_skill_guts.ssd"}}) {
        begin(StateKind::Guts);
        // The first round uses up the rescue, and the second has to find it unused again.
        battle().memory.gutsUsed = false;
        battle().memory.repelledActor = nullptr;
        enemy(0).target = &ally(1);
        // A blow of 5000 against 700 health would fell the party many times over. With guts in
        // force it is left with exactly 1.
        const SkillEffect blow =
            effect(EffectType::FixedDamage, {{"value", "5000"}, {"location", location}});
        Outcome outcome;
        SkillEngine(battle()).apply(enemy(0), blow, outcome);
        run().logic->show(outcome);
        EXPECT_EQ(battle().field.status.teamHp, 1) << location;
        ASSERT_TRUE(phone.runUntil([&] { return countPlaying(file) == 1; }, 0.3)) << file;
        see(std::string("guts-") + location);
        phone.run(1);
        // Restores the health for the next round, which would otherwise begin with 1.
        battle().field.status.teamHp = 700;
    }
}

TEST_F(FightTest, AllWhomOneAttackLeavesStandingShowIt) {
    begin(StateKind::WholeAttack);
    for (int place = 0; place < 3; ++place) {
        enemy(place).setHealth(2);
        enemy(place).abnormalState.gutsTurns = 2;
    }
    // No target is named: the state makes this one attack reach all three enemies. The count has
    // to be 3 at one moment, so showing them one after another would not do.
    ASSERT_TRUE(run().taps->attack(ally(0)));
    EXPECT_TRUE(phone.runUntil(
        [&] { return countPlaying("quest_effect_leader_skill_guts.ssd") == 3; }, 10));
}

TEST_F(FightTest, AHelperFeelsAtOnceWhatHasChangedAllEnemies) {
    phone.run(1);
    AbnormalState& change = battle().field.status.state(StateKind::EnemyAttributeChange);
    begin(StateKind::EnemyAttributeChange);
    // The number 3 makes the attribute Speed, as the check on the helper shows.
    change.altTrademark = 3;
    // The helper is a copy of the first enemy of the wave under an id of its own, 77, by which the
    // skill below calls him.
    battle().quest.enemyHelpers.characters = {battle().wave()->characters.front()};
    battle().quest.enemyHelpers.characters.front().userCharacterId = 77;
    const SkillEffect call =
        effect(EffectType::CallHelp, {{"help_id", "[77]"}, {"positions", "[2,3]"}});
    Outcome outcome;
    SkillEngine(battle()).apply(enemy(0), call, outcome);
    run().logic->show(outcome);
    // Checked before any time has run: the state that came into force earlier must already count
    // for the newcomer at place 3.
    EXPECT_EQ(enemy(3).attributeInForce(), Attribute::Speed);
    phone.run(0.1);
    // One and not four, since the enemies who were there before do not show the change along with
    // him.
    EXPECT_EQ(countPlaying("attribute_changes.ssd"), 1);
}

TEST_F(FightTest, ASoulFadesWhenNobodyCanAbsorbItAnyMore) {
    begin(StateKind::SoulAbsorption);
    battle().memory.souls = 1;
    run().elements->add<Soul>(enemy(0));
    phone.run(1);
    // The soul has to outlast a whole run while the state is in force. Only then does its end,
    // right after the turns are set to 0, tell that the state was the reason.
    EXPECT_TRUE(run().elements->find<Soul>());
    battle().field.status.state(StateKind::SoulAbsorption).turn = 0;
    phone.run(0.3);
    EXPECT_FALSE(run().elements->find<Soul>());
    EXPECT_FALSE(run().waits->any({Wait::TurnDamage}));
}

TEST_F(FightTest, NobodyStrikesAfterTheAttacksWhenTheLastEnemyIsFalling) {
    begin(StateKind::EnemyTurnDamage);
    battle().field.status.state(StateKind::EnemyTurnDamage).effectFileName =
        "quest_effect_leader_skill_guts_all.ssd";
    phone.run(3);
    // The opening has to be over, so that nothing still going on there is mistaken for what
    // follows.
    ASSERT_FALSE(run().waits->any({Wait::PartyBar}));
    for (int place = 0; place < 3; ++place) {
        enemy(place).setHealth(0);
    }
    fellTheBeaten(run(), nullptr);
    phone.run(0.1);
    // The enemies must still be falling here. Once they were gone, the case in question would not
    // arise.
    ASSERT_EQ(enemy(0).status.actionState, ActionState::Dying);
    run().logic->enter(DirectorState::AttacksEnd);
    bool isSeen = false;
    EXPECT_TRUE(phone.runUntil(
        [&] {
            // The wait could come and go before the state changes, so it is looked for at each
            // step and remembered once seen.
            isSeen |= run().waits->any({Wait::TurnDamage});
            return run().logic->state() != DirectorState::AttacksEnd;
        },
        10));
    EXPECT_FALSE(isSeen);
    EXPECT_EQ(battle().field.status.teamHp, 700);
}

TEST_F(FightTest, ACaptainKeepsTheGoodStates) {
    // With a limit of 1 the captain turns away one cancellation. The second one has to go through.
    const SkillEffect keeps = effect(70, {{"limit", "1"}});
    ally(0).leaderSkillEnabled = true;
    ally(0).leaderSkill.effects = {keeps};
    const SkillEffect cancel = effect(EffectType::CancelStates);
    // Lets an enemy cancel the states and tells whether AttackUp, begun by the fixture, has
    // outlived it.
    const auto strike = [&] {
        Outcome outcome;
        SkillEngine(battle()).apply(enemy(0), cancel, outcome);
        run().logic->show(outcome);
        return battle().field.status.isInForce(StateKind::AttackUp);
    };
    EXPECT_TRUE(strike());
    ASSERT_TRUE(phone.runUntil([&] { return countPlaying("lite_super_frozen_wave.ssd") > 0; }, 10));
    see("kept-states");
    // Once only.
    EXPECT_FALSE(strike());
}

}  // namespace
}  // namespace Quest
