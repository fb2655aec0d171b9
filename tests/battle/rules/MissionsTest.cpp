/*
 * Sets up three allies and one enemy, adds missions to the quest, and compares what judgeMissions
 * writes into them. Battle counters are either set directly or fed through the countMission
 * functions, which have to run before judging. The results come back in the order in which the
 * missions were added. The crew conditions are asked of isCrewAsAsked directly, without a mission.
 */
#include "battle/rules/MissionCrew.h"
#include "battle/rules/Missions.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"

using namespace Quest;

namespace {

struct Missions : testing::Test {
    Missions() {
        for (int i = 0; i < 3; ++i) {
            const auto ally = engine::Ref<Actor>::adopt(new Actor());
            // The crew has the ids 101, 102 and 103, the rarities 4, 5 and 4, and a total cost of
            // 60; the first is the leader and the last the friend's leader.
            ally->parameter.characterId = 101 + i;
            ally->parameter.rarity = 4 + i % 2;
            ally->parameter.cost = 20;
            ally->parameter.isLeader = i == 0;
            ally->parameter.isFriendLeader = i == 2;
            battle.field.allies.set(i, ally);
        }
        enemy->parameter.userCharacterId = 7;
        battle.field.enemies.set(0, enemy);
    }
    Mission& add(const std::string& type, Arguments::Texts texts = {}) {
        Mission& mission = battle.quest.missions.emplace_back();
        mission.type = "Mission::Quest::" + type;
        mission.contents.args = Arguments(std::move(texts));
        return mission;
    }
    // The results are numbers and not plain yes or no, because a SkillTotal mission reports its
    // count in isCleared.
    std::vector<int> judge() {
        judgeMissions(battle);
        std::vector<int> results;
        for (const Mission& mission : battle.quest.missions) {
            results.push_back(mission.isCleared);
        }
        return results;
    }

    Battle battle;
    engine::Ref<Actor> enemy = engine::Ref<Actor>::adopt(new Actor());
};

}  // namespace

TEST_F(Missions, AreJudgedByWhatTheBattleHasCounted) {
    battle.progress.battleTurns = 5;
    battle.progress.combos = 30;
    battle.field.status.skillUseCounts = {{1, 3}, {2, 4}};
    // The turn limit is inclusive: 5 turns meet a limit of 5 but not one of 4.
    add("TurnLessThan", {{"turn", "5"}});
    add("TurnLessThan", {{"turn", "4"}});
    add("Combo", {{"battle", ""}, {"combo", "30"}, {"is_greater_than_or_equal_to", "0"}});
    add("SkillTotal");
    // A skill id that is named twice is counted twice, so [2,2] gives 4 + 4 = 8, while no list at
    // all gives 3 + 4 = 7.
    add("SkillTotal", {{"skill_ids", "[2,2]"}});
    add("NoDamageClear");
    add("Unknown");
    EXPECT_EQ(judge(), (std::vector{1, 0, 1, 7, 8, 1, 0}));
}

TEST_F(Missions, OfSeveralPartsNeedAllOfThem) {
    Mission& mission = add("Multi");
    mission.contents.groupArgs["turn_less_than"] = Arguments(Arguments::Texts{{"turn", "3"}});
    EXPECT_EQ(judge(), std::vector{1});
    // A part that isn't known counts as failed and brings the whole mission down, though its other
    // part still holds.
    battle.quest.missions[0].contents.groupArgs["no_such_part"] = {};
    EXPECT_EQ(judge(), std::vector{0});
}

TEST_F(Missions, CountWhatHappens) {
    add("OverDamageCount", {{"damage", "1000"}, {"enemy_id", "7"}, {"count", "1"}});
    add("OverDamageCount", {{"damage", "1000"}, {"enemy_id", "8"}, {"count", "1"}});
    add("SpecificTapProhibition", {{"prohibition_taps", "[1,2]"}});
    add("StrikeBySkill", {{"enemy_id", "7"}, {"skill_ids", "[50]"}});
    add("SetAbnormalState", {{"badstates", "[14]"}});
    // Damage equal to the asked 1000 is enough, but only for the mission that names this enemy's
    // id, 7.
    countMissionAttack(battle, *enemy, 1000);
    countMissionTap(battle, Timing::Good);
    Actor& user = *battle.field.allies.at(0);
    // The user's skill isn't 50 yet, so this fall doesn't count for StrikeBySkill; the same call
    // counts once the id is set.
    countMissionFall(battle, *enemy, user);
    EXPECT_EQ(judge(), (std::vector{1, 0, 0, 0, 0}));
    user.skill.skillId = 50;
    countMissionFall(battle, *enemy, user);
    battle.field.status.state(StateKind::EnemyPoison).turn = 1;
    // A state that is in force reaches its mission only through this call.
    countMissionStates(battle);
    EXPECT_EQ(judge(), (std::vector{1, 0, 0, 1, 1}));
}

TEST_F(Missions, LookAtTheLastTurns) {
    add("Combo", {{"turn", "3"}, {"combo", "50"}, {"is_greater_than_or_equal_to", "1"}});
    // These turns add up to 45, short of 50.
    for (const int combos : {20, 10, 15}) {
        battle.taps.comboCount = combos;
        countMissionTurn(battle);
    }
    EXPECT_EQ(judge(), std::vector{0});
    // The window of three turns moves on and drops the 20: 10 + 15 + 30 = 55.
    battle.taps.comboCount = 30;
    countMissionTurn(battle);
    EXPECT_EQ(judge(), std::vector{1});
}

TEST_F(Missions, AskForACrew) {
    // Asking for nothing doesn't hold. In character_ids an inner list is met by one of its
    // members, and 103, the friend's leader, needn't be named, but 102 must be. The cost does
    // include the friend: 60 is over 59.
    const std::pair<Arguments::Texts, bool> cases[] = {
        {{}, false},
        {{{"need_friend", ""}}, true},
        {{{"no_friend", ""}}, false},
        {{{"character_ids", "[101,[102,300]]"}}, true},
        {{{"character_ids", "[101]"}}, false},
        {{{"rarity_more_than_or_equal_to", "4"}}, true},
        {{{"leader_rarity_equal_to", "5"}}, false},
        {{{"cost_less_than_or_equal_to", "59"}}, false},
        {{{"leader_character_ids", "[300,101]"}}, true},
        {{{"friend_leader_character_id", "101"}}, false},
        {{{"character_num_less_than_or_equal_to", "3"}, {"include_character_ids", "[103]"}}, true},
    };
    for (const auto& [texts, holds] : cases) {
        EXPECT_EQ(isCrewAsAsked(battle, Arguments(texts)), holds)
            << (texts.empty() ? "nothing" : texts.begin()->first);
    }
}
