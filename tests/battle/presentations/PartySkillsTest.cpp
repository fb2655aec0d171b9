/*
 * Tests what goes beyond a plain skill: an ally who turns into another character, the note on a
 * skill without a target, a toy carried by a comrade, and the ship's own strike. The fixture opens
 * one battle with all that is needed and the ship ready to fire. Tests act through the tap
 * requests, the rules or raw touches, run the phone until a state is reached, and then read the
 * actors.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/TapRequests.h"
#include "battle/presentations/CutIn.h"
#include "battle/signs/SkillWindow.h"
#include "battle/skills/SkillNotes.h"
#include "battle/special/Toys.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

// The first ally can become another character; the ship can fire.
class PartySkillsTest : public BattleScreen {
protected:
    PartySkillsTest() {
        // The ship's part is put in front of the answer by text: substr(1) drops the opening
        // brace, which the ship's text brings itself. Hence its comma at the end.
        const std::string answer =
            battleAnswer(skill(R"({"type":100,"turn":1},{"type":8,"coefficient":2,"turn":1})") +
                         R"("sub_statuses":{"character_id":2,"attack_damage":500},)");
        open(R"({"ship":{"id":12,"ability":{"interval":7,"effects":[)"
             R"({"type":2,"value":150,"location":"all"}]}},)" +
             answer.substr(1));
        battle().field.status.shipTurnsLeft = 0;
    }
};

TEST_F(PartySkillsTest, AnAllyBecomesAnotherForATurn) {
    EXPECT_TRUE(run().taps->skill(ally(0)));
    ASSERT_TRUE(phone.runUntil([&] { return !run().elements->find<CutIn>(); }, 5));
    phone.run(0.2);
    look("transform-light");
    ASSERT_TRUE(waitForEnd());
    phone.run(0.7);
    look("transform");
    EXPECT_EQ(ally(0).parameter.characterId, 2);
    // A transformation of one turn ends only when the turn does, so all three have to attack.
    for (int i = 0; i < 3; ++i) {
        tapAlly(i);
    }
    EXPECT_TRUE(phone.runUntil([&] { return ally(0).parameter.characterId == 1; }, 60));
}

TEST_F(PartySkillsTest, TheWindowSaysWhatASkillWouldNotDo) {
    const SkillEffect charge = effect(EffectType::ShipTurnsDown);
    // The fixture has set shipTurnsLeft to 0, so an effect that shortens the ship's wait has
    // nothing left to shorten, and NoTarget is expected.
    ally(0).skill.effects.push_back(charge);
    auto* const window = run().elements->add<SkillWindow>(ally(0));
    phone.run(0.2);
    look("window");
    window->end();
    EXPECT_EQ(noteOn(battle(), ally(0)), SkillNote::NoTarget);
}

TEST_F(PartySkillsTest, AToyStrikesAfterItsCarrier) {
    SkillEffect doll;
    doll.args = Arguments({{"name", "Doll"}, {"attack", "700"}});
    Outcome outcome;
    ally(2).uniqueAbnormalState.toyTurns = 1;
    becomeToy(battle(), ally(2), ally(1), doll, outcome);
    run().logic->show(outcome);
    phone.run(1);
    look("toy");
    // Only the two who aren't toys are tapped. The toy must then get tapOrder 2, the third place
    // counted from 0, without a tap of its own.
    for (int i = 0; i < 2; ++i) {
        tapAlly(i);
    }
    EXPECT_TRUE(phone.runUntil([&] { return ally(2).status.tapOrder == 2; }, 20));
    // The enemies' turn is awaited first, since a wait for the player's turn alone could end in
    // the turn that is still running.
    EXPECT_TRUE(
        phone.runUntil([&] { return run().logic->state() == DirectorState::EnemyTurn; }, 40));
    EXPECT_TRUE(
        phone.runUntil([&] { return run().logic->state() == DirectorState::PlayerTurn; }, 40));
    EXPECT_EQ(ally(2).parameter.baseAttack, 60) << "himself again";
}

TEST_F(PartySkillsTest, TheShipStrikesAndChargesAnew) {
    for (int frame = 0; frame <= 60; frame += 10) {
        SCOPED_TRACE(frame);
        // Health and wait are set back in each round, so that each moment of skipping, from 0 to
        // 60/45 = 1.33 s, starts from the same battle.
        battle().field.enemies.each([](Actor& each) { each.setHealth(1000); });
        battle().field.status.shipTurnsLeft = 0;
        ASSERT_TRUE(run().taps->shipSkill());
        phone.run(frame / 45.0);
        if (frame == 30) {
            look("ship-cutin");
        }
        tapTwice();
        ASSERT_TRUE(waitForEnd());
        // 1000 - 150: wherever it is cut short, the strike lands exactly once. The wait then
        // starts again at the ship's interval of 7, and a further request is refused.
        EXPECT_EQ(enemy(2).parameter.health, 850);
        EXPECT_EQ(battle().field.status.shipTurnsLeft, 7);
        EXPECT_EQ(ally(0).status.actionState, ActionState::Idle);
        EXPECT_FALSE(run().taps->shipSkill());
        phone.run(0.5);
    }
}

// Whoever holds the ship and lifts another finger from the field doesn't swipe.
TEST_F(PartySkillsTest, TheShipFollowsOnlyTheFingerThatHoldsIt) {
    const engine::Point ship = rzlayout::quest_ui::QUEST_SHIPICON.getCenterPoint();
    ASSERT_TRUE(phone.runUntil([&] { return run().logic->mayPlayerAct(); }, 10));
    // Finger 1 goes down first and up first, while finger 2 rests on the ship. Were fingers not
    // told apart, this release far from the ship would count as the ship's swipe.
    phone.touchBegan(1, 160, 300);
    phone.touchBegan(2, ship.x, ship.y);
    phone.touchEnded(1, 160, 300);
    EXPECT_FALSE(playsSkill());
    phone.touchEnded(2, ship.x, ship.y + 100);
    EXPECT_TRUE(playsSkill());
}

}  // namespace
}  // namespace Quest
