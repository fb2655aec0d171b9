/*
 * Sets off a special of each kind in a running battle and checks that its cut-in shows, that taps
 * can shorten it and that the next turn comes whatever interrupts it. The kind's name is the test
 * parameter: begin opens a battle suited to it, start looks the name up in kinds and sets the
 * special off, and goesOn taps through the rest of the turn. The interruptions come from events.
 * Battle and phone belong to the fixture, so begin has to run before start, and a round without a
 * new begin inherits what the last one left behind.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/passives/Bonuses.h"
#include "battle/presentations/CutIn.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/run/BattleRun.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/Fortress.h"
#include "framework/core/Clock.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"

namespace Quest {
namespace {

// Something to carry out for specials that need a list of effects: exceed, versus and ship have it
// alone, and a skill gets it after its own effects.
SkillEffect blow() {
    return effect(2, {{"value", "30"}, {"location", "all"}});
}

// THOROUGH=1 lets each special meet everything, at each tenth frame.
const bool isThorough = std::getenv("THOROUGH");

// The order counts as well as the names: placeOf turns a position into the interruption that the
// kind meets, so a kind inserted in the middle moves the later ones on to other events. Each name
// must also be a key in kinds, where at throws for an unknown one, and may hold only letters,
// digits and underscores, since GoogleTest makes it part of the test's name.
const std::vector<std::string> kKinds{"skill",
                                      "transformation",
                                      "fortress",
                                      "toys",
                                      "exceed",
                                      "versus",
                                      "ship",
                                      "jump",
                                      "stealth",
                                      "gear",
                                      "lasttap",
                                      "rush",
                                      "supercooperation",
                                      "skillcooperation",
                                      "change",
                                      "combination",
                                      "cooperation"};

// An unknown name gives the size of the list, 17, and not an error.
size_t placeOf(const std::string& kind) {
    return static_cast<size_t>(std::ranges::find(kKinds, kind) - kKinds.begin());
}

// Six against three.
std::string fullCrew() {
    std::string answer = battleAnswer();
    // The leading comma is needed because these three follow the allies already in the list.
    const std::string others =
        "," + fighter(4, 2, 2, 50) + "," + fighter(5, 1, 3, 60) + "," + fighter(6, 2, 3, 20);
    // Goes in just before the bracket that closes the list ahead of the enemies. The answer must
    // hold exactly this text, without spaces; otherwise find gives npos and insert throws
    // std::out_of_range.
    return answer.insert(answer.find(R"(],"enemies")"), others);
}

// Whatever a character can do, and whatever comes between.
class AllSpecialsTest : public BattleScreen, public testing::WithParamInterface<std::string> {
protected:
    struct Event {
        const char* name;
        std::function<void()> happens;
    };

    void tapAll() {
        for (int i = 0; i < 3; ++i) {
            // The result of the wait is not looked at: if the input lock outlasts the limit, the
            // attack is requested all the same.
            phone.runUntil([&] { return battle().taps.inputLockTicks == 0; }, 2);
            run().taps->attack(ally(i));
        }
    }
    // Only the first ally is given the chance slot; the second joins by being tapped in time right
    // after it. The slot is set again on each call, so a repeated start does not depend on what
    // the last turn left.
    void joinTwo() {
        ally(0).status.hasChanceSlot = true;
        ally(0).status.chanceSlot = Slot::Cooperation;
        refresh();
        tapInTime(0);
        tapInTime(1);
    }
    // Serves jump, stealth, combination and gear alike: the arguments stay the same and the type
    // alone decides which special the request sets off.
    void actByCaptain(int type) {
        Actor& captain = ally(0);
        captain.parameter.isLeader = captain.leaderSkillEnabled = true;
        captain.leaderSkill.setEffects({effect(type, {{"stealth_turn", "1"},
                                                      {"combine_turn", "1"},
                                                      {"max_renko_count", "2"},
                                                      {"max_gear_count", "1"}})});
        // Both calls come after the new leader skill is in place and before the request, so that
        // they work from this skill and not from the one the battle was opened with.
        setUpPassives(battle());
        allowJumps(battle());
        EXPECT_TRUE(run().taps->specialAction(captain));
    }

    // Lets the first ally do it, or all by their taps.
    std::map<std::string, std::function<void()>> kinds() {
        // Gives back a closure instead of acting at once. The effects are copied into it, because
        // the argument is gone by the time the closure is called.
        const auto useSkill = [this](std::vector<SkillEffect> effects) {
            return [this, effects] {
                // When the special is started several times in one battle, the fortress of an
                // earlier round may still stand. It is brought down first and given time to fall
                // before the skill is used again.
                if (battle().field.status.fortressActive) {
                    Outcome outcome;
                    fallFortress(battle(), outcome);
                    run().logic->show(outcome);
                    phone.run(2);
                }
                ally(0).hasSkill = true;
                // Changes of form alone are no reason to use a skill.
                ally(0).skill.effects = effects;
                ally(0).skill.effects.push_back(blow());
                ally(0).skill.skillEnabled = true;
                // Makes the skill ready again for each further start in the same battle.
                ally(0).skill.remainingTurns = 0;
                EXPECT_TRUE(run().taps->skill(ally(0)));
            };
        };
        return {
            {"skill", useSkill({effect(5, {{"value", "10"}})})},
            {"transformation", useSkill({effect(100, {{"turn", "1"}})})},
            {"fortress", useSkill({effect(134, {{"fortress_position_x", "90"},
                                                {"fortress_position_y", "290"},
                                                {"coefficient", "1"}})})},
            {"toys",
             useSkill({effect(167, {{"turn", "1"}, {"attack", "50"}, {"positions", "[1,2]"}})})},
            {"exceed",
             [this] {
                 Actor& captain = ally(0);
                 captain.parameter.isLeader = captain.usesExceedAttributeSkill = true;
                 captain.exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Ready;
                 captain.exceedAttributeSkill.effects = {blow()};
                 EXPECT_TRUE(run().taps->specialAction(captain));
             }},
            {"versus",
             [this] {
                 Actor& fighter = ally(0);
                 fighter.hasVersusSkill = true;
                 fighter.versusSkill = {};
                 // A full gauge, 10 of 10. The skill is emptied in the line before, so nothing of
                 // an earlier start remains.
                 fighter.versusSkill.gauge = fighter.versusSkill.gaugeMax = 10;
                 fighter.versusSkill.effects = {blow()};
                 EXPECT_TRUE(run().taps->specialAction(fighter));
             }},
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
            {"combination", [this] { actByCaptain(52); }},
            {"gear", [this] { actByCaptain(53); }},
            {"lasttap",
             [this] {
                 // The third ally has the skill because tapAll taps it last.
                 ally(2).hasLastTapSkill = true;
                 ally(2).lastTapSkill.effects = {effect(5, {{"coefficient", "2"}})};
                 refresh();
                 tapAll();
                 // Seen when the player ends the turn with one more tap.
                 phone.runUntil([&] { return run().elements->find<FinalTapButton>(); }, 20);
                 phone.run(0.05);
                 phone.tap(160, 400);
             }},
            {"rush",
             [this] {
                 ally(0).hasRushAttack = true;
                 SkillConfig config;
                 // As many taps as tapAll gives.
                 config.args = Arguments(Arguments::Texts{{"tap_count", "3"}});
                 ally(0).rushAttack.configs = {config};
                 refresh();
                 tapAll();
             }},
            {"supercooperation",
             [this] {
                 ally(1).hasSuperCooperation = true;
                 ally(1).superCooperation.conditions = {
                     condition(6, {{"trademarks", "[1]"}, {"target_self", ""}, {"min", "2"}})};
                 joinTwo();
             }},
            {"skillcooperation",
             [this, useSkill] {
                 useSkill({effect(144, {{"turn", "1"}, {"coefficients", "[1,2,3,4,5,6]"}})})();
                 // The skill only prepares the cooperation, and the three taps bring it about.
                 // They wait until the skill has played, and its user, place 0, is tapped last.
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
                 // Cleared so that the action can be taken again at the next start in the same
                 // battle.
                 changing.uniqueParameter.changeActionUsed = false;
                 // Another character stands ready for its place.
                 Deck& deck = battle().quest.allyDeck;
                 // The one in waiting is a copy of the first deck member, tied by parentIndex to
                 // the slot it would take over. The list is assigned and not added to, so it keeps
                 // a single entry over repeated starts.
                 CharacterRecord other = deck.members.front();
                 other.parentIndex = changing.originalSlotIndex;
                 other.isOriginalForm = false;
                 deck.childCharacters = {other};
                 EXPECT_TRUE(run().taps->specialAction(changing));
             }},
            {"cooperation",
             [this] {
                 battle().quest.cooperations = {{.id = 1, .members = {1, 1}}};
                 joinTwo();
             }},
        };
    }

    // Only builds closures, which look up allies and enemies when they run. The list can therefore
    // be made before begin has opened a battle.
    std::vector<Event> events() {
        // All three allies are hindered in one Outcome, which is shown once, so the battle gets
        // the news together and not in three parts.
        const auto hinderAll = [this](Counter counter) {
            return [this, counter] {
                Outcome outcome;
                for (int i = 0; i < 3; ++i) {
                    hinder(battle(), ally(i), counter, 2, outcome);
                }
                run().logic->show(outcome);
            };
        };
        return {
            {"the target falls",
             [this] {
                 Outcome outcome;
                 // The blow comes from the second ally, as the first is the one whose special is
                 // under way.
                 hurt(battle(), {.attacker = &ally(1), .target = &enemy(0), .amount = 9999},
                      outcome);
                 run().logic->show(outcome);
             }},
            {"everybody is bound", hinderAll(Counter::Bind)},
            {"everybody is paralysed", hinderAll(Counter::Paralysis)},
            {"the user is blown away",
             [this] {
                 Outcome outcome;
                 hinder(battle(), ally(0), Counter::Blow, 2, outcome);
                 run().logic->show(outcome);
             }},
            {"the player looks into the menu",
             [this] {
                 goBack(0.5);
                 phone.backKey();
             }},
            {"the application is away",
             [this] {
                 phone.pause();
                 phone.resume();
             }},
            {"files are missing", [this] { m_resources.reset(); }},
        };
    }

    // Each call opens a new battle, with six allies for fortress and combination and the plain
    // answer for the other kinds.
    void begin() {
        const bool needsAll = GetParam() == "fortress" || GetParam() == "combination";
        open(needsAll ? fullCrew() : battleAnswer());
        // Drawing takes most of the time.
        m_scene->setVisible(false);
    }
    // Shows the scene just for the picture, which is named after kind and moment, such as
    // ship-hit.
    void lookAt(const std::string& what) {
        m_scene->setVisible(true);
        look(GetParam() + "-" + what);
        m_scene->setVisible(false);
    }
    // Can be called again in the same battle. A jump of the round before may still keep the first
    // ally away, so turns are played until it is back. The loop also ends when goesOn gives up, so
    // a battle that hangs cannot hold it forever.
    void start() {
        phone.run(0.4);
        while (ally(0).uniqueAbnormalState.jumpTurns > 0 && goesOn()) {
        }
        // The map is a temporary that lives until the end of this statement, long enough for the
        // closure taken from it to run.
        kinds().at(GetParam())();
    }
    // The rest of the turn, up to the next one.
    bool goesOn() {
        // Taken before anything runs. If it is 4, the wait ends once battleTurns is 5 or more and
        // the player's turn has come with no skill playing.
        const int turn = battle().progress.battleTurns;
        const auto isNext = [&] {
            if (run().logic->state() != DirectorState::PlayerTurn || playsSkill()) {
                return false;
            }
            const bool isOver = battle().progress.battleTurns > turn;
            // The condition plays as well as looks: at each check within the old turn it taps one
            // ally that has no tap order yet and can be tapped, so the allies left over act one
            // after another.
            Actor* const ally = battle().field.allies.find([&](const Actor& each) {
                return each.status.tapOrder < 0 && canTap(battle(), each);
            });
            if (!isOver && ally) {
                run().taps->attack(*ally);
            }
            return isOver;
        };
        // False means that the next turn did not come within the limit, which is how the tests
        // notice a battle that is stuck.
        return phone.runUntil(isNext, 90);
    }
};

TEST_P(AllSpecialsTest, ShowsWhoActsAndThenWhatItDoes) {
    begin();
    start();
    // A gear changes without a word.
    if (GetParam() != "gear") {
        ASSERT_TRUE(phone.runUntil([&] { return playsSkill(); }, 20));
    }
    phone.run(0.6);
    lookAt("cutin");
    // The second picture is timed from the moment the cut-in is gone, so it catches the hit
    // however long the cut-in of this kind lasts.
    EXPECT_TRUE(phone.runUntil([&] { return !run().elements->find<CutIn>(); }, 10));
    phone.run(0.35);
    lookAt("hit");
    // Works both ways: stealth must have left the first ally some stealth turns, and no other kind
    // may.
    EXPECT_EQ(ally(0).uniqueParameter.stealthTurns > 0, GetParam() == "stealth");
    EXPECT_TRUE(goesOn());
}

// Not who strikes together, nor what is soon over.
class SkippedSpecialsTest : public AllSpecialsTest {};

// A fixture class of its own gives this test its own list of kinds, without running the tests of
// AllSpecialsTest a second time.
TEST_P(SkippedSpecialsTest, TwoTapsCutThemShort) {
    // Each measurement has a new battle, so both begin alike. Time is taken from 0.1 after the
    // skill is seen playing, which leaves the way there out of the result.
    const auto measure = [this](bool isTapped) {
        begin();
        start();
        EXPECT_TRUE(phone.runUntil([&] { return playsSkill(); }, 20));
        phone.run(0.1);
        const int64_t begin = Clock::monotonicMicroseconds();
        if (isTapped) {
            tapTwice();
        }
        EXPECT_TRUE(waitForEnd());
        return Clock::monotonicMicroseconds() - begin;
    };
    const int64_t whole = measure(false);
    // If the untapped run took 6,000,000 microseconds, the tapped one must stay below 4,000,000.
    EXPECT_LT(measure(true), whole * 2 / 3);
}

TEST_P(AllSpecialsTest, EndsAtWhateverFrameItIsSkipped) {
    begin();
    // Tries frames 0, 30 and 60, or every tenth one when thorough. Only the presence of the
    // variable is tested, so THOROUGH=0 turns that on too.
    for (int frame = 0; frame <= 60; frame += isThorough ? 10 : 30) {
        SCOPED_TRACE(frame);
        // All rounds share one battle. Filling up both sides keeps it from being won or lost
        // before the last frame has been tried.
        battle().field.enemies.each([](Actor& each) { each.setHealth(1000); });
        battle().field.status.teamHp = battle().field.status.totalMaxHp;
        start();
        // The divisor is a double, so frame 30 becomes 0.5 and not 0.
        phone.run(frame / 60.0);
        tapTwice();
        ASSERT_TRUE(goesOn());
    }
}

TEST_P(AllSpecialsTest, EndsWhateverHappensMeanwhile) {
    const std::vector<Event> all = events();
    // Gear, for example, stands at place 9, and 9 % 7 is 2, so it meets the paralysis. With 17
    // kinds over 7 events, each event is met by at least two kinds. A new battle is opened for
    // each event that is tried.
    for (size_t i = 0; i < all.size(); ++i) {
        // Each kind meets another one.
        if (!isThorough && i != placeOf(GetParam()) % all.size()) {
            continue;
        }
        const Event& event = all[i];
        SCOPED_TRACE(event.name);
        begin();
        start();
        phone.run(0.4);
        event.happens();
        ASSERT_TRUE(goesOn());
    }
}

INSTANTIATE_TEST_SUITE_P(, SkippedSpecialsTest,
                         testing::Values("fortress", "versus", "lasttap", "supercooperation"),
                         [](const auto& kind) { return std::string(kind.param); });
INSTANTIATE_TEST_SUITE_P(, AllSpecialsTest, testing::ValuesIn(kKinds),
                         [](const auto& kind) { return std::string(kind.param); });

}  // namespace
}  // namespace Quest
