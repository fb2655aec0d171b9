/*
 * Reads fight texts into a FightDescription and checks what is refused, what is bounded, and who
 * ends up on the field, in reserve or with which skill. MadeFight writes a valid text; a test
 * either damages that text or sets the members of MadeFight first. Ids follow the order in which
 * fighters are listed, from 1 for the own team and from 9 for the other, so the expected lists of
 * ids show who was moved.
 */
#include "arenafight/data/FightDescription.h"

#include <gtest/gtest.h>

#include "arenafight/data/FightFacts.h"
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

// Replaces the first occurrence only. If the part is missing, the expectation fails and replace
// then throws std::out_of_range, so a renamed key can't leave the text whole unnoticed.
std::string without(std::string text, const std::string& part, const std::string& instead = "") {
    const size_t at = text.find(part);
    EXPECT_NE(at, std::string::npos) << part;
    return text.replace(at, part.size(), instead);
}

std::vector<FighterId> idsOf(const std::vector<FighterDescription>& fighters) {
    std::vector<FighterId> ids;
    for (const FighterDescription& fighter : fighters) {
        ids.push_back(fighter.id);
    }
    return ids;
}

}  // namespace

TEST(FightDescription, RefusesWhatCannotBeFought) {
    const std::string whole = MadeFight().text();
    // If the undamaged text were refused too, the refusals below would prove nothing.
    ASSERT_TRUE(FightDescription::read(whole));
    for (const std::string& broken :
         {std::string(), std::string("[]"), whole.substr(0, whole.size() / 2),
          without(whole, "\"zurovez_eraro_stage\"", "\"stage\""),
          without(whole, "\"ally\"", "\"alley\""), without(whole, "\"enemy\"", "\"enemies\""),
          without(whole, "\"started_at\":7,"),
          without(whole, "\"started_at\":7", "\"started_at\":7.5"),
          without(whole, "\"started_at\":7", "\"started_at\":\"7\"")}) {
        EXPECT_FALSE(FightDescription::read(broken)) << broken.substr(0, 80);
    }
}

TEST(FightDescription, BoundsWhatWouldOverflow) {
    MadeFight made;
    made.own = {
        {.health = -5, .attack = 2'000'000'000, .more = R"("unit_size":99,"behavior_count":-1)"}};
    // The limit doesn't fit into 32 bits and is cut to an hour, 3600 s of 40 ticks. The warning
    // loses its fraction before it becomes ticks: 1.9 s gives 40, not 76. Unlike started_at, a
    // quoted number is accepted here.
    made.rule = R"({"rule_type":1,"limit_time":"99999999999","trigger_time":1.9})";
    made.seed = 0;
    const FightDescription description = made.description();
    const FighterDescription& fighter = description.teams.own.field.front();
    EXPECT_EQ(fighter.health, 1);
    EXPECT_EQ(fighter.attack, 9'999'999);
    EXPECT_EQ(fighter.unitSize, 5);
    EXPECT_EQ(fighter.turns, 1);
    EXPECT_EQ(description.stage.limitTicks, 3600 * 40);
    EXPECT_EQ(description.stage.warningTicks, 40);
    // A seed of 0 gives 5489, the default seed of std::mt19937.
    EXPECT_EQ(description.seed, 5489u);
}

TEST(FightDescription, LetsReservesFillFreePlaces) {
    MadeFight made;
    // Places 1, 2 and 4 are taken by fighters 2, 3 and 5. Fighter 1 from position 6 moves up to
    // the free place 3, and fighter 4 from position 7 to place 5.
    made.own = {{6}, {1}, {2}, {7}, {4}};
    const FightDescription description = made.description();
    const TeamDescription& team = description.teams.own;
    EXPECT_EQ(idsOf(team.field), (std::vector{2, 3, 1, 5, 4}));
    EXPECT_EQ(team.field[2].start, (Cell{6, 4}));
    EXPECT_EQ(team.field[4].start, (Cell{5, 2}));
    EXPECT_TRUE(team.reserves.empty());

    // Ten fighters, two of them at position 1, who both stay on the field. The sixth to eighth
    // wait in the order of the list, although their positions are 8, 9 and 7; the last two are
    // left out.
    made.other = {{1}, {1}, {2}, {3}, {4}, {8}, {9}, {7}, {6}, {6}};
    const FightDescription large = made.description();
    EXPECT_EQ(idsOf(large.teams.other.field), (std::vector{9, 10, 11, 12, 13}));
    // The ninth would have the number of a captain.
    EXPECT_EQ(idsOf(large.teams.other.reserves), (std::vector{14, 15, 16}));
}

TEST(FightDescription, GivesCaptainsSkillsOnlyWithoutOthers) {
    const std::string captains = R"("gp_ability":{"burst":)" + madeSkill("{}", 77) + "}";
    MadeFight made;
    // The intervals 77 and 5 only tell which skill was taken. The third has an entry with an id
    // and a level but no effects, which gives no skill at all.
    made.own = {{.position = 1, .more = captains},
                {.position = 2, .more = captains + ",\"active_skill\":" + madeSkill("{}", 5)},
                {.position = 3, .more = R"("active_skill":{"id":5,"level":3})"}};
    const auto field = made.description().teams.own.field;
    EXPECT_EQ(field[0].activeSkill->interval, 77);
    EXPECT_EQ(field[1].activeSkill->interval, 5);
    EXPECT_EQ(field[2].activeSkill, nullptr);
}

TEST(FightFacts, KeepsMarksApart) {
    EXPECT_EQ(readMarks({}), (std::vector{10}));
    // Each mark ends up at least two above the one before: 0 becomes 1, 3 stays, 4 becomes 5, 5
    // becomes 7, and 9 fits again.
    EXPECT_EQ(readMarks({0, 3, 4, 5, 9}), (std::vector{1, 3, 5, 7, 9}));
    EXPECT_EQ(readMarks(std::vector<int>(12, 4)).size(), 10u);
}
