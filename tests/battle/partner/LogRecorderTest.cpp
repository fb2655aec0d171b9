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
    for (Actor* const carrier : {&fight.ally(0), static_cast<Actor*>(nullptr)}) {
        Outcome outcome;
        outcome.entries.emplace_back(Cure{.amount = 5, .carrier = carrier});
        fight.run.logic->show(outcome);
        EXPECT_EQ(cures, carrier ? 0 : 1);
    }
}

}  // namespace
}  // namespace Quest
