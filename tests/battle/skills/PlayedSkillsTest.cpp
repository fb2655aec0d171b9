/*
 * Plays battles whose fighters carry skills written as JSON, and compares what the battle holds
 * afterwards: health lost, states in force, turns still to wait. Every test builds its own
 * QuestFight from texts for the allies, the enemies and sometimes a ship, so nothing carries over
 * between tests. It then plays an ally's skill with use, or goes through run.taps where the answer
 * to the tap itself matters. Effects and actions take time, so tests let the battle run with reach
 * or reachTurn before they read a result or tap again.
 */
#include <gmock/gmock.h>

#include "battle/bars/StatusChip.h"
#include "battle/elements/Message.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/taps/Targets.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

// Skills as the server tells them, used in a battle. What they change is asked of the battle.
namespace Quest {
namespace {

// The fighters' own strength is 1000: the captain's 3 and the state's 2 bring it to 6000. Skills
// must see the 1000 alone, so a coefficient of 10 gives a blow or a poison of 10'000. Healing
// gives 3000 in the same way, although its own raise is in force too.
TEST(PlayedSkills, CountInTheStrengthThatNoStateHasRaised) {
    const std::string raise = R"({"type":8,"coefficient":2,"turn":3})";
    const std::string raiseHealing = R"({"type":10,"coefficient":2,"turn":3})";
    const struct {
        const char* name;
        std::string effect;
        int64_t hurt = 0;
        int64_t healed = 0;
        int64_t poison = 0;
    } cases[]{
        {"a blow", R"({"type":1,"coefficient":10,"location":"single"})", 10'000},
        {"healing", R"({"type":4,"coefficient":10})", 0, 3000},
        {"deadly poison", R"({"type":40,"coefficient":10,"turn":3})", 0, 0, 10'000},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        // The first ally is the captain and owns the skill under test, the second raises strength
        // and healing. The enemy has far more health than 10'000, so no loss is cut short by his
        // fall.
        QuestFight fight(
            fighterText(1, captainWith(R"({"type":1,"coefficient":3})") + skill(each.effect)) +
                "," + fighterText(2, kLong + skill(raise + "," + raiseHealing)),
            {fighterText(11, R"("health":1900000,)")});
        // The raise has to come first. The check for 6000 then proves that it is in force; without
        // it the cases would also pass if the raise had done nothing.
        fight.use(1);
        EXPECT_EQ(attackWithStates(fight.battle(), fight.ally(0)), 6000);
        // A party with one health left has room for the whole healing, so the 3000 can be read off
        // as 1 + 3000.
        fight.field().status.teamHp = 1;
        fight.use(0);
        EXPECT_EQ(fight.lostBy(0), each.hurt);
        EXPECT_EQ(fight.enemy(0).abnormalState.deadlyPoisonDamage, each.poison);
        EXPECT_EQ(fight.field().status.teamHp, 1 + each.healed);
    }
}

// The own strength of 1000 times 2 fells an enemy with 2000 health, but not one with 2001. The
// captain's factor of 3 would make it 6000 and fell both, so the second case shows that it isn't
// counted.
TEST(PlayedSkills, FellOnlyWhomTheOwnStrengthCouldFell) {
    const std::string strong = captainWith(R"({"type":1,"coefficient":3})");
    for (const bool isWeak : {false, true}) {
        QuestFight fight(
            fighterText(1, strong + skill(R"({"type":84,"coefficient":2,"location":"single"})")),
            {fighterText(11, isWeak ? R"("health":2000,)" : R"("health":2001,)")});
        ASSERT_TRUE(fight.reachTurn());
        // The tap itself is refused when the skill would fell nobody, which is why it is asked
        // directly instead of through use.
        EXPECT_EQ(fight.run.taps->skill(fight.ally(0)), isWeak);
    }
}

// One that waits for an attack of twice the own strength gets it by a state.
TEST(PlayedSkills, RaiseTheAttackThatOthersWaitFor) {
    // The first ally's special skill asks for at least twice the strength, and the second ally's
    // skill brings exactly the factor 2, so this also covers the edge of the condition.
    QuestFight fight(fighterText(1, R"("exceed_trademark_skill":{"name":"Beyond","level":1,
            "conditions":[{"type":2,"greater_than_or_equal_to":2}],
            "effects":[{"type":2,"value":30,"location":"single"}]},)") +
                         "," + fighterText(2, skill(R"({"type":8,"coefficient":2,"turn":3})")),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // A reference, so that both checks below read the status as it is at that moment and not a
    // copy from before the raise.
    const Skill& waiting = fight.ally(0).exceedSkill();
    EXPECT_EQ(waiting.exceedSkillStatus, ExceedStatus::Wait);
    fight.use(1);
    // The battle is run on until the status changes, as it needn't have changed yet when use
    // returns.
    EXPECT_TRUE(fight.reach([&] { return waiting.exceedSkillStatus == ExceedStatus::Ready; }));
}

// Another form of the same character isn't enough for one that waits for another character.
TEST(PlayedSkills, WaitForAnotherCharacterNotForAnotherForm) {
    // The fighter has two forms of his own, characters 2 and 3, with 3 as the default. That lets
    // effect 100 change his form while he stays the same fighter in the sense of the condition.
    const std::string waits = R"("exceed_trademark_skill":{"name":"Beyond","level":1,
        "conditions":[{"type":14}],"effects":[{"type":2,"value":30,"location":"single"}]},
        "sub_statuses":{"attack_damage":5000},"child_characters":[
            {"character_id":2,"health":700,"attack_damage":20},
            {"character_id":3,"health":800,"attack_damage":30,"is_default":true}],)";
    // Effect 100 leaves the special skill waiting, effect 131 ends the wait. Everything else in
    // the two fights is the same.
    for (const auto& [effect, isEnough] : {std::pair{100, false}, {131, true}}) {
        const std::string changes = R"({"type":)" + std::to_string(effect) +
                                    R"(,"turn":2},{"type":2,"value":1,"location":"single"})";
        QuestFight fight(fighterText(1, waits + skill(changes)), {fighterText(11, kLong)});
        fight.use(0);
        // Lets the skill play out until the player may act again, so that the status isn't read
        // halfway through the change.
        fight.reach([&] { return fight.run.logic->mayPlayerAct(); });
        // Anything but Wait counts as enough, as the test is about the end of waiting and not
        // about which status follows it.
        EXPECT_EQ(fight.ally(0).exceedSkill().exceedSkillStatus != ExceedStatus::Wait, isEnough)
            << effect;
    }
}

// Both kinds of special skill wait for a turn to pass. The first case takes a plain 30. In the
// second, 10 times the strength of 1000 would be 10'000; the 12'000 expected is 1.2 times that, as
// the gain for the type already counts for the blow that comes with it.
TEST(PlayedSkills, ThatHadToWaitActWhenTheirMomentComes) {
    const std::string inTheSecondTurn =
        R"({"name":"Beyond","level":1,"conditions":[{"type":8,"turn":1}],"effects":[)";
    const struct {
        const char* name;
        std::string skill;
        int lost;
    } cases[]{
        {"for an attribute",
         R"("exceed_trademark_skill":)" + inTheSecondTurn +
             R"({"type":2,"value":30,"location":"single"}]},)",
         30},
        {"for a type: his own blow is the first to gain by it",
         R"("exceed_character_type":1,"exceed_character_type_skill":)" + inTheSecondTurn +
             R"({"type":1,"coefficient":10,"location":"single"}]},)",
         12'000},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(fighterText(1, each.skill) + "," + fighterText(2),
                         {fighterText(11, kLong)});
        // The second ally strikes to bring the first turn to its end, so the first one's special
        // action is still unused when its moment comes.
        fight.strikeWith({1});
        // Both are needed: the skill must be ready, and the player must be allowed to act, or the
        // tap below could be refused for the wrong reason.
        ASSERT_TRUE(fight.reach([&] {
            return fight.ally(0).exceedSkill().exceedSkillStatus == ExceedStatus::Ready &&
                   fight.run.logic->mayPlayerAct();
        }));
        // The strike of the first turn has already cost the enemy health, so the special action is
        // measured from here.
        const int64_t before = fight.lostBy(0);
        EXPECT_TRUE(fight.run.taps->specialAction(fight.ally(0)));
        EXPECT_TRUE(fight.reach([&] { return fight.lostBy(0) > before; }));
        EXPECT_EQ(fight.lostBy(0), before + each.lost);
    }
}

// Eight hits of 1 fall at random, then 500 on the marked enemy. Each of the three is marked once,
// so a blow that went to a fixed enemy or to the last one hit would be noticed.
TEST(PlayedSkills, StrikeTheMarkedEnemyAgainAfterABarrage) {
    QuestFight fight(
        fighterText(1, skill(R"({"type":79,"value":1,"hit":8,"location":"random"},
                                {"type":2,"value":500,"location":"single"})")),
        {fighterText(11, kLong) + "," + fighterText(12, kLong) + "," + fighterText(13, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    for (int marked = 0; marked < 3; ++marked) {
        // The skill is charged by hand, so that it can be used three times in one fight without
        // turns in between.
        fight.ally(0).skill.remainingTurns = 0;
        moveCursor(fight.battle(), &fight.enemy(marked));
        const int64_t before = fight.lostBy(marked);
        fight.use(0);
        // Between none and eight of the random hits may fall on the marked enemy as well. He loses
        // 500 to 508, so only the lower bound can be asked for.
        EXPECT_GE(fight.lostBy(marked), before + 500) << marked;
    }
}

// What follows is for whoever is marked when the marked one has fallen.
TEST(PlayedSkills, StrikeTheNextEnemyWhenABarrageFellsTheMarkedOne) {
    QuestFight fight(fighterText(1, skill(R"({"type":79,"value":1,"hit":1,"location":"all"},
                                             {"type":2,"value":500,"location":"single"})")),
                     {fighterText(11, R"("health":1,)") + "," + fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    moveCursor(fight.battle(), &fight.enemy(0));
    fight.use(0);
    // The barrage takes 1 from both and fells the marked enemy, who had no more. The 500 then go
    // to the second one: 1 + 500 = 501. Had they stayed with the fallen one, it would be 1.
    EXPECT_EQ(fight.lostBy(1), 501);
}

TEST(PlayedSkills, ChangeTypes) {
    QuestFight fight(fighterText(1, skill(R"({"type":249,"turn":2,"main_from":[1],"main_to":5})")),
                     {fighterText(11)});
    // Read before the skill is used, so that the test can ask for the same type again without
    // knowing which one the fighter has.
    const CharacterType own = typeInForce(fight.field(), fight.ally(0));
    fight.use(0);
    const AbnormalState& state = fight.field().status.state(StateKind::GainedTypes);
    ASSERT_TRUE(state.isInForce());
    EXPECT_EQ(typeInForce(fight.field(), fight.ally(0)), CharacterType::Freedom);
    Outcome outcome;
    // Ends the state by hand instead of playing two turns. That the old type comes back shows that
    // the state merely lies over it and doesn't replace it.
    endState(fight.battle(), StateKind::GainedTypes, outcome);
    EXPECT_EQ(typeInForce(fight.field(), fight.ally(0)), own);
}

// More strength, where they name nothing else.
TEST(PlayedSkills, BringSomethingForTheNextTurnWhenAllTapsAreTimed) {
    // The gain may be written as a list of effects inside a string, or as a bare coefficient and
    // turn beside the timing. Both must end in the same AttackUp.
    for (const char* const what : {R"("effects":"[{\"type\":8,\"coefficient\":2,\"turn\":1}]")",
                                   R"("coefficient":2,"turn":1)"}) {
        SCOPED_TRACE(what);
        const std::string later = std::string(R"({"type":56,"chain_timing":5,)") + what + "}";
        QuestFight fight(fighterText(1, skill(later)) + "," + fighterText(2),
                         {fighterText(11, kLong)});
        fight.use(0);
        fight.strikeInTime();
        // The gain is for the turn after the timed taps and lasts one turn, so it has to be looked
        // for just when the second turn has begun.
        ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
        EXPECT_TRUE(fight.field().status.isInForce(StateKind::AttackUp));
    }
}

// What is for the others waits for somebody who was picked.
TEST(PlayedSkills, GiveNothingToTheOthersWhereNobodyCanBePicked) {
    // Nobody is held, so the first effect has nobody to be picked for. The raise of strength still
    // gives the skill something to do, and the charge for those not picked must be left out.
    const std::string frees = R"({"type":132,"turn":3,"select":1})";
    const std::string charges = R"({"type":141,"value":2,"unselect":1})";
    const std::string waits =
        R"("ability_id":2,"ability":{"interval":9,"start_at":5,"effects":[{"type":2,"value":1}]},)";
    const std::string raises = R"({"type":8,"coefficient":2,"turn":3})";
    QuestFight fight(
        fighterText(1, skill(frees + "," + charges + "," + raises)) + "," + fighterText(2, waits),
        {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    const int before = fight.ally(1).skill.remainingTurns;
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    // A charge that went through would show as two turns fewer. Using a skill doesn't end the
    // turn, so nothing else lowers the count here.
    EXPECT_EQ(fight.ally(1).skill.remainingTurns, before);
}

// The blow that repeats an attack is as strong also when the attack has felled its enemy.
TEST(PlayedSkills, StrikeAfterTheAttacksAsTheirUserHas) {
    const std::string again = R"({"type":146,"value":7,"coefficient":0.5,"turn":9})";
    QuestFight fight(fighterText(1, skill(again)),
                     {fighterText(11) + "," + fighterText(12, kLong)});
    fight.use(0);
    moveCursor(fight.battle(), &fight.enemy(0));
    fight.strikeWith({0});
    EXPECT_FALSE(fight.enemy(0).isAlive());
    // Half of the strength of 1000. The marked enemy has fallen to the attack itself, so the
    // repeating blow goes to the next one, and it is reckoned from its user and not from the
    // damage that was done.
    EXPECT_EQ(fight.lostBy(1), 500);
}

// A member charges others once; nobody who is full uses that up.
TEST(PlayedSkills, ChargeThoseWhoStillWait) {
    // The charge has a use count of 1. The second ally's skill is ready already, so if he counted
    // as charged, nothing would be left for the fourth, who still waits.
    const std::string member = R"("member_skill_active":true,
        "member_skill_1":{"effects":[{"type":16,"value":1,"use_count":1}]},)";
    const std::string raise = R"({"type":8,"coefficient":2,"turn":3})";
    const std::string waits =
        R"("ability_id":2,"ability":{"interval":9,"start_at":5,"effects":[)" + raise + "]},";
    QuestFight fight(fighterText(1, skill(raise)) + "," + fighterText(2, skill(raise)) + "," +
                         fighterText(3, member) + "," + fighterText(4, waits),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    const int before = fight.ally(3).skill.remainingTurns;
    fight.use(0);
    EXPECT_EQ(fight.ally(3).skill.remainingTurns, before - 1);
}

// While somebody strikes, a finger that was resting on another chip does nothing.
TEST(PlayedSkills, AreNotCalledForWhileOthersStrike) {
    const std::string raise = skill(R"({"type":8,"coefficient":2,"turn":3})");
    QuestFight fight(fighterText(1) + "," + fighterText(2, raise), {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    StatusChip& chip = *StatusChip::at(fight.run, 1);
    const engine::Point start = chip.touchPoint();
    const engine::Point above = start + engine::Point{0, 100};
    // A swipe upwards from the chip calls for a skill. Both messages are accepted whatever happens
    // in between, so the answer is taken from whether a skill is waiting to be played.
    const auto swipe = [&](const auto& meanwhile) {
        EXPECT_TRUE(chip.message({Message::Kind::Began, start, 1}));
        meanwhile();
        EXPECT_TRUE(chip.message({Message::Kind::Ended, above, 1}));
        return fight.run.waits->any({Wait::Skill});
    };
    EXPECT_FALSE(swipe([&] {
        EXPECT_TRUE(fight.run.taps->attack(fight.ally(0)));
        // Nothing else keeps a tap from counting.
        EXPECT_TRUE(fight.reach([&] { return fight.battle().taps.inputLockTicks == 0; }));
        // Together with the lock that has run out this leaves the strike as the one reason why the
        // swipe does nothing.
        EXPECT_FALSE(fight.battle().allStopped(Team::Allies));
    }));
    // The skill is still ready, so the swipe was ignored and not merely put off.
    EXPECT_EQ(fight.ally(1).skill.remainingTurns, 0);
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    ASSERT_TRUE(fight.reachTurn());
    // The same gesture works in the next turn with nothing in between, which shows that the
    // refusal before didn't come from the gesture.
    EXPECT_TRUE(swipe([] {}));
}

TEST(PlayedSkills, OfTheShipAreRefusedWhereTheyWouldDoNothing) {
    const std::string ship = R"(,"ship":{"ability":{"interval":5,"start_at":0,
        "effects":[{"type":22,"turn":9}]}})";
    QuestFight fight(fighterText(1), {fighterText(11)}, ship);
    ASSERT_TRUE(fight.reachTurn());
    // The ship is ready from here on, so the first refusal can only come from there being nobody
    // to free. Once the ally is bound, the same tap is accepted.
    fight.field().status.shipTurnsLeft = 0;
    EXPECT_FALSE(fight.run.taps->shipSkill());
    fight.ally(0).abnormalState.bindTurns = 3;
    EXPECT_TRUE(fight.run.taps->shipSkill());
}

// A member who charges all leaves himself out; the ship is none of them.
TEST(PlayedSkills, OfTheShipChargeTheCaptainToo) {
    QuestFight fight(
        fighterText(1, skill(R"({"type":2,"value":9,"location":"single"})", 9)), {fighterText(11)},
        R"(,"ship":{"ability":{"interval":5,"start_at":0,"effects":[{"type":87,"value":2}]}})");
    ASSERT_TRUE(fight.reachTurn());
    fight.field().status.shipTurnsLeft = 0;
    // The captain is the one ally in this fight. If the ship left him out, it would find nobody to
    // charge and the tap would be refused, as in the test above.
    EXPECT_TRUE(fight.run.taps->shipSkill());
}

}  // namespace
}  // namespace Quest
