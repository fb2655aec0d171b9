/*
 * Turns one made-up result of a fight into the report for the server and reads the JSON back, once
 * for each of three kinds of fight. The same result goes in each time, so whatever differs between
 * the reports comes from the kind and from the flag for skipping.
 */
#include "data/arena/FightReport.h"

#include <gtest/gtest.h>

#include "framework/json/ServerObject.h"

namespace {

FightResult createResult() {
    FighterReport fighter{.characterId = 11, .health = 900, .skillInterval = 6};
    // The strongest effect may be a harmful one, so the report has to keep the minus sign.
    fighter.log.strongest[1] = -30;  // attack
    FighterReport captain{.characterId = 12};
    // The captain is there for every kind of fight, which lets the tests see when the report
    // leaves him out.
    captain.log.add(FighterCount::EnemySkills, 2);
    captain.log.skillTicks = {40, 90};
    return {.battleId = 77,
            .isWon = true,
            .own = {.fighters = {fighter}, .captain = captain},
            .other = {.fallenCharacterIds = {21, 22}}};
}

}  // namespace

TEST(FightReportTest, TellsWhatTheServerCounts) {
    const JsonTree report(getReport(createResult(), FightType::Rival, true));
    const ServerObject root(report);
    EXPECT_EQ(root.integer("user_zurovez_eraro_battle_id"), 77);
    EXPECT_EQ(root.integer("result_type"), 1);
    // Nobody of his own has fallen, and that is told as an empty list.
    EXPECT_EQ(root.json("ally_dead_character_ids"), "[]");
    EXPECT_EQ(root.json("enemy_dead_character_ids"), "[21,22]");
    const ServerObject fighter(root.items("ally_characters").front());
    EXPECT_EQ(fighter.integer("attack_buff"), -30);
    EXPECT_EQ(fighter.integer("base_health"), 900);
    EXPECT_EQ(fighter.integer("base_skill_interval"), 6);
    // Captains fight only in a grand party, and only that can be skipped.
    EXPECT_EQ(root.object("ally_leader_character").integer("character_id"), -1);
    EXPECT_TRUE(root.object("ally_leader_character").isNull("base_skill_interval"));
    EXPECT_FALSE(root.flag("skip", true));
    EXPECT_FALSE(root.has("assault_rumble_score"));
}

TEST(FightReportTest, HasWhatOnlySomeKindsHave) {
    const JsonTree party(getReport(createResult(), FightType::GrandParty, true));
    const ServerObject root(party);
    EXPECT_TRUE(root.flag("skip"));
    EXPECT_EQ(root.object("ally_leader_character").integer("character_id"), 12);
    const ServerObject captain = root.object("burst_gauge_json").object("ally_leader_battle_log");
    EXPECT_EQ(captain.integer("active_skill_enemy_count"), 2);
    EXPECT_EQ(captain.json("burst_activation_timings"), "[40,90]");

    // createResult sets no score, so three zeros are expected for an event, where a rival fight
    // has no such member at all.
    const JsonTree event(getReport(createResult(), FightType::Event, false));
    EXPECT_EQ(ServerObject(event).json("assault_rumble_score"),
              R"({"damage":0,"stamina":0,"remaining_time":0})")
        << "a score of nothing is one";
}
