#include <gtest/gtest.h>

#include <functional>
#include <map>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/presentations/CutIn.h"
#include "battle/rules/Outcome.h"
#include "battle/special/Readiness.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/EntryOf.h"

namespace Quest {
namespace {

SkillEffect blow() {
    return entryOf<SkillEffect>(2, {{"value", "30"}, {"location", "all"}});
}

// Whatever a character can do.
class AllSpecialsTest : public BattleScreen, public testing::WithParamInterface<std::string> {
protected:
    void refresh() {
        Outcome outcome;
        refreshReadiness(battle(), outcome);
    }
    void tapAll() {
        for (int i = 0; i < 3; ++i) {
            phone.runUntil([&] { return battle().taps.inputLockTicks == 0; }, 2);
            run().taps->attack(ally(i));
        }
    }
    void joinTwo() {
        ally(0).status.hasChanceSlot = true;
        ally(0).status.chanceSlot = Slot::Cooperation;
        refresh();
        tapInTime(0);
        tapInTime(1);
    }
    void actByCaptain(int type) {
        Actor& captain = ally(0);
        captain.parameter.isLeader = captain.leaderSkillEnabled = true;
        captain.leaderSkill.setEffects({entryOf<SkillEffect>(
            type, {{"stealth_turn", "1"}, {"max_renko_count", "2"}, {"max_gear_count", "1"}})});
        setUpPassives(battle());
        EXPECT_TRUE(run().taps->specialAction(captain));
    }

    // Lets the first ally do it, or all by their taps.
    std::map<std::string, std::function<void()>> kinds() {
        const auto useSkill = [this](std::vector<SkillEffect> effects) {
            return [this, effects] {
                ally(0).hasSkill = true;
                // Changes of form alone are no reason to use a skill.
                ally(0).skill.effects = effects;
                ally(0).skill.effects.push_back(blow());
                ally(0).skill.skillEnabled = true;
                ally(0).skill.remainingTurns = 0;
                EXPECT_TRUE(run().taps->skill(ally(0)));
            };
        };
        return {
            {"skill", useSkill({entryOf<SkillEffect>(5, {{"value", "10"}})})},
            {"transformation", useSkill({entryOf<SkillEffect>(100, {{"turn", "1"}})})},
            {"toys", useSkill({entryOf<SkillEffect>(
                         167, {{"turn", "1"}, {"attack", "50"}, {"positions", "[1,2]"}})})},
            {"ship",
             [this] {
                 battle().field.status.hasShipSkill = true;
                 battle().field.status.shipChargeTurns = 3;
                 battle().field.status.shipTurnsLeft = 0;
                 battle().quest.shipAbility.effects = {blow()};
                 EXPECT_TRUE(run().taps->shipSkill());
             }},
            {"jump", [this] { actByCaptain(48); }},
            {"stealth", [this] { actByCaptain(64); }},
            {"gear", [this] { actByCaptain(53); }},
            {"lasttap",
             [this] {
                 ally(2).hasLastTapSkill = true;
                 ally(2).lastTapSkill.effects = {entryOf<SkillEffect>(5, {{"coefficient", "2"}})};
                 refresh();
                 tapAll();
             }},
            {"rush",
             [this] {
                 ally(0).hasRushAttack = true;
                 SkillConfig config;
                 config.args = Arguments(Arguments::Texts{{"tap_count", "3"}});
                 ally(0).rushAttack.configs = {config};
                 refresh();
                 tapAll();
             }},
            {"supercooperation",
             [this] {
                 ally(1).hasSuperCooperation = true;
                 ally(1).superCooperation.conditions = {entryOf<SkillCondition>(
                     6, {{"trademarks", "[1]"}, {"target_self", ""}, {"min", "2"}})};
                 joinTwo();
             }},
            {"skillcooperation",
             [this, useSkill] {
                 useSkill({entryOf<SkillEffect>(
                     144, {{"turn", "1"}, {"coefficients", "[1,2,3,4,5,6]"}})})();
                 phone.runUntil([&] { return !playsSkill(); }, 20);
                 phone.run(0.3);
                 for (const int place : {1, 2, 0}) {
                     tapInTime(place);
                 }
             }},
            {"change",
             [this] {
                 Actor& changing = ally(0);
                 changing.hasChangeAction = true;
                 changing.uniqueParameter.changeActionUsed = false;
                 EXPECT_TRUE(run().taps->specialAction(changing));
             }},
            {"cooperation",
             [this] {
                 battle().quest.cooperations = {{.id = 1, .members = {1, 1}}};
                 joinTwo();
             }},
        };
    }

    // The rest of the turn, up to the next one.
    bool goesOn() {
        const int turn = battle().progress.battleTurns;
        const auto isNext = [&] {
            if (run().logic->state() != DirectorState::PlayerTurn || playsSkill()) {
                return false;
            }
            const bool isOver = battle().progress.battleTurns > turn;
            Actor* const ally = battle().field.allies.find([&](const Actor& each) {
                return each.status.tapOrder < 0 && canTap(battle(), each);
            });
            if (!isOver && ally) {
                run().taps->attack(*ally);
            }
            return isOver;
        };
        return phone.runUntil(isNext, 90);
    }
};

TEST_P(AllSpecialsTest, ShowsWhoActsAndThenWhatItDoes) {
    open(battleAnswer());
    phone.run(0.4);
    kinds().at(GetParam())();
    ASSERT_TRUE(phone.runUntil([&] { return playsSkill(); }, 20));
    phone.run(0.6);
    look(GetParam() + "-cutin");
    phone.runUntil([&] { return !run().elements->find<CutIn>(); }, 10);
    phone.run(0.35);
    look(GetParam() + "-hit");
    EXPECT_EQ(ally(0).uniqueParameter.stealthTurns > 0, GetParam() == "stealth");
    EXPECT_TRUE(goesOn());
}

INSTANTIATE_TEST_SUITE_P(, AllSpecialsTest,
                         testing::Values("skill", "transformation", "toys", "ship", "jump",
                                         "stealth", "gear", "lasttap", "rush", "supercooperation",
                                         "skillcooperation", "change", "cooperation"),
                         [](const auto& kind) { return kind.param; });

}  // namespace
}  // namespace Quest
