/*
 * Checks when a captain's answer to a new state takes effect, what holds it back and what it goes
 * ahead of. The fixture gives the captain an effect that answers a damage cut, and the tests put
 * that cut straight on an enemy, then run the phone or feed finished skills to the logic. Holds on
 * the run's waits stand in for a story or a skill that is still going on.
 */
#include "battle/flow/Interludes.h"

#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/run/BattleEvents.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"

namespace Quest {
namespace {

// The captain strengthens the party when the enemies cut damage; the second ally has a supporter.
struct InterludesTest : BattleScreen {
    void SetUp() override {
        BattleScreen::SetUp();
        open(battleAnswer());
        Actor& captain = *battle().field.captain();
        captain.leaderSkillEnabled = true;
        captain.leaderSkill.setEffects(
            {{104, "",
              Arguments::Texts{{"abnormal_types", "[25]"},
                               {"effects", R"([{"type":8,"coefficient":1.5,"turn":9}])"}}}});
        // Has to follow the new effects, so that the passives are set up from them; the captain
        // himself exists only once the battle is open.
        setUpPassives(battle());
    }
    void cutDamage() {
        Outcome outcome;
        setState(battle(), enemy(0), effect(0, {{"turn", "5"}}), StateKind::EnemyDamageCut,
                 outcome);
    }
    DirectorState state() { return run().logic->state(); }
};

TEST_F(InterludesTest, CaptainsAnswerStatesThatNoSkillOfThePartyHasBrought) {
    cutDamage();
    const TeamStatus& status = battle().field.status;
    EXPECT_TRUE(phone.runUntil([&] { return status.isInForce(StateKind::AttackUp); }, 10));
    // The answer interrupts the turn, so the turn must also come back to the player.
    EXPECT_TRUE(phone.runUntil([this] { return state() == DirectorState::PlayerTurn; }, 10));
}

TEST_F(InterludesTest, CaptainsWaitForTheEndOfAStory) {
    Waits::Hold story = run().waits->hold(Wait::Story);
    cutDamage();
    // Gives the captain time in which he could answer; without it the next check would pass merely
    // because nothing had run.
    phone.run(3);
    const TeamStatus& status = battle().field.status;
    EXPECT_FALSE(status.isInForce(StateKind::AttackUp));
    // Releasing the hold is what ends the story for the logic.
    story.reset();
    EXPECT_TRUE(phone.runUntil([&] { return status.isInForce(StateKind::AttackUp); }, 10));
}

TEST_F(InterludesTest, CaptainsAnswerASkillBeforeSupportersDo) {
    // What it brings takes effect before it is over.
    const Waits::Hold skill = run().waits->hold(Wait::Skill);
    cutDamage();
    run().tick();
    const auto supporter = engine::Ref<Actor>::adopt(new Actor());
    supporter->hasSupportSkill = true;
    supporter->supportSkill.supportState = SupportState::Pending;
    battle().field.supports.set(1, supporter);
    run().logic->hear(FinishSkill{&ally(1), SkillKind::Skill});
    EXPECT_EQ(state(), DirectorState::ActivateJsonFromAbnormalState);
    run().logic->endInterlude();
    EXPECT_EQ(state(), DirectorState::SupportSkillEffect);
}

TEST_F(InterludesTest, NobodyAnswersACaptainWhoTakesAnOccasion) {
    cutDamage();
    // The occasion has to come first: it leaves the count at 0 and the state at PlayerTurn, and
    // the second pass then raises the count to 1. The other way round, the count would already be
    // 1 where 0 is expected.
    for (const bool isOccasion : {true, false}) {
        battle().memory.answeringCaptain = isOccasion ? &ally(0) : nullptr;
        run().logic->hear(FinishSkill{&ally(0), SkillKind::Skill});
        EXPECT_EQ(state() == DirectorState::PlayerTurn, isOccasion);
        EXPECT_EQ(ally(0).skill.usedSkillCount, isOccasion ? 0 : 1);
    }
}

}  // namespace
}  // namespace Quest
