#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

// The next tap strengthens one more hit before it ends the attack.
class AttackStepTest : public BattleScreen {
protected:
    // What four hits of 15 do when somebody else is tapped at that moment.
    int64_t damageWith(Timing timing) {
        open(battleAnswer());
        Actor& first = ally(0);
        first.attackHitFrames.start = 5;
        first.attackHitFrames.frames = {10, 16, 22, 28};
        EXPECT_TRUE(run().taps->attack(first));
        const auto isTime = [&] {
            return first.motion == Motion::Attack && battle().taps.inputLockTicks == 0 &&
                   judge(first) == timing;
        };
        EXPECT_TRUE(phone.runUntil(isTime, 3));
        EXPECT_TRUE(run().taps->attack(ally(1)));
        EXPECT_TRUE(phone.runUntil([&] { return first.motion == Motion::Back; }, 3));
        int64_t damage = 0;
        battle().field.enemies.each([&](const Actor& enemy) { damage += enemy.turnDamageTaken; });
        return damage;
    }
};

TEST_F(AttackStepTest, AGreatTapSparesTheLastHit) {
    EXPECT_EQ(damageWith(Timing::Great), 3 * 15 + 36);
}

TEST_F(AttackStepTest, APerfectTapComesWithTheLastHit) {
    EXPECT_EQ(damageWith(Timing::Perfect), 4 * 15 + 54);
}

// Most of such a blow is eased, but not what skills make of the rest.
TEST_F(AttackStepTest, OverkillBeyondATrillionCountsAllThatIsShown) {
    std::string answer = battleAnswer();
    const std::string usual = R"("attack_damage":60)";
    open(answer.replace(answer.find(usual), usual.size(), R"("attack_damage":80000)"));
    enemy(0).turnDamageTaken = 1'000'000'000'000;
    Actor& striking = ally(0);
    striking.attackHitFrames.frames = {10, 16, 22, 28};
    ASSERT_TRUE(run().taps->attack(striking, &enemy(0)));
    ASSERT_TRUE(phone.runUntil([&] { return striking.motion == Motion::Back; }, 10));
    EXPECT_EQ(battle().taps.overkill, 80000 - 1000);
    // What special attacks add as a share of it goes by that, too.
    EXPECT_EQ(battle().taps.attackDamage.total, 80000);
    EXPECT_LT(battle().taps.damage.total, 80000);
}

}  // namespace
}  // namespace Quest
