/*
 * Joins a fight to a room through a PartnerHub and listens to what its recorder tells, by giving
 * sendTo() a function that counts. The hub is put in only after the fight has reached a turn. One
 * test shows an outcome through the logic, the other changes an enemy directly and lets the
 * recorder find out.
 */
#include "battle/partner/HitKinds.h"
#include "battle/partner/PartnerHub.h"
#include "battle/rules/Outcome.h"
#include "tests/kit/QuestFight.h"
#include "tests/kit/TestLink.h"

namespace Quest {
namespace {

// What flies to the party's bar heals there, and that isn't seen on his phone.
TEST(LogRecorder, TellsOfNoMeals) {
    TestRoom room;
    QuestFight fight(fighterText(1), {fighterText(11)});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.partner =
        std::make_unique<PartnerHub>(fight.run, 1, std::make_unique<TestLink>(room, 1));
    int cures = 0;
    fight.run.partner->recorder().sendTo(
        [&cures](const LogEntry& entry) { cures += entry.kind == LogKind::HealingWithEffect; });
    // The count isn't reset between the rounds, so the order matters: the carried cure leaves it
    // at 0, then the one without a carrier raises it to 1. The cast gives both elements the same
    // type, which the loop's list needs.
    for (Actor* const carrier : {&fight.ally(0), static_cast<Actor*>(nullptr)}) {
        Outcome outcome;
        outcome.entries.emplace_back(Cure{.amount = 5, .carrier = carrier});
        fight.run.logic->show(outcome);
        EXPECT_EQ(cures, carrier ? 0 : 1);
    }
}

TEST(LogRecorder, TellsTheRestAlsoOfACrewWithoutACaptain) {
    TestRoom room;
    QuestFight fight(fighterText(1), {fighterText(11)});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.partner =
        std::make_unique<PartnerHub>(fight.run, 1, std::make_unique<TestLink>(room, 1));
    LogRecorder& recorder = fight.run.partner->recorder();
    int64_t loss = 0;
    recorder.sendTo([&loss](const LogEntry& entry) {
        for (const auto& [kind, results] : entry.hitResults) {
            loss += kind == static_cast<int>(HitKind::EnemiesHurt) ? results.at(0) : 0;
        }
    });
    // The loss has to come after begin(). No blow is reported here, so tick() must find the 3
    // points by itself from the enemy's health.
    recorder.begin();
    fight.ally(0).parameter.isLeader = false;
    Actor& enemy = fight.enemy(0);
    enemy.setHealth(enemy.parameter.health - 3);
    recorder.tick();
    EXPECT_EQ(loss, 3);
}

}  // namespace
}  // namespace Quest
