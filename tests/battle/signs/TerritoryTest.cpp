/*
 * Claims ground for one side of a small battle field and checks which territories stay, how they
 * change attack and damage, and how they are shown. The fixture sets one ally and one enemy
 * against each other; a claim goes from text arguments through an effect into the rules, and the
 * territories left are flattened to pairs, so that their order is checked too. The sign test
 * compares only file names, while the last test claims ground in a running battle and holds a
 * finger on the screen.
 */
#include <gmock/gmock.h>

#include "battle/data/Arguments.h"
#include "battle/rules/Territories.h"
#include "battle/signs/StateLook.h"
#include "battle/signs/TerritorySign.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/Tidiness.h"

namespace Quest {
namespace {

using testing::ElementsAre;

class TerritoryTest : public testing::Test {
protected:
    TerritoryTest() {
        for (const auto& [actor, team] :
             {std::pair{&m_ally, Team::Allies}, {&m_enemy, Team::Enemies}}) {
            *actor = engine::Ref<Actor>::adopt(new Actor());
            (*actor)->team = team;
            m_field.party(team).set(0, *actor);
        }
        // Both types are the same on purpose: the strength test needs two matches from one actor
        // and later clears the sub type to get a single one.
        m_ally->parameter.characterType = m_ally->parameter.subCharacterType = CharacterType::Pile;
    }
    void claim(const engine::Ref<Actor>& owner, const Arguments::Texts& arguments) {
        claimTerritory(m_field, *owner, effect(0, arguments));
    }
    // Types and turns, in their order.
    std::vector<std::pair<int, int>> ground() const {
        std::vector<std::pair<int, int>> all;
        for (const Territory& each : m_field.territories) {
            all.emplace_back(static_cast<int>(each.characterType), each.turn);
        }
        return all;
    }

    BattleField m_field;
    engine::Ref<Actor> m_ally;
    engine::Ref<Actor> m_enemy;
};

TEST_F(TerritoryTest, AreReplacedByThoseThatLastLongerAndDrivenOffByTheOtherSide) {
    claim(m_ally, {{"turn", "3"}, {"target_character_types", "[2,3]"}});
    // Equal turns don't replace: type 2 stays in front, whereas a replaced entry moves to the end,
    // as the next claim shows.
    claim(m_ally, {{"turn", "3"}, {"target_character_types", "[2]"}});
    EXPECT_THAT(ground(), ElementsAre(std::pair(2, 3), std::pair(3, 3)));
    // 150 turns are cut to 99. Of the types 9 and 77 only one leaves an entry, under the value
    // 900.
    claim(m_ally, {{"turn", "150"}, {"target_character_types", "[2,9,77]"}});
    EXPECT_THAT(ground(), ElementsAre(std::pair(3, 3), std::pair(2, 99), std::pair(900, 99)));
    claim(m_ally, {{"turn", "5"}, {"target_character_types", "[77]"}});
    EXPECT_EQ(m_field.territories.size(), 3);

    // One enemy claim clears the three entries of the allies. Its own entry has character type 0,
    // although type 2 was asked for.
    claim(m_enemy, {{"turn", "2"}, {"target_character_types", "[2]"}});
    EXPECT_THAT(ground(), ElementsAre(std::pair(0, 2)));
    // With true the enemy's ground keeps its two turns; the two calls with false take it from 2 to
    // 0, which removes it.
    countDownTerritories(m_field, true);
    EXPECT_THAT(ground(), ElementsAre(std::pair(0, 2)));
    countDownTerritories(m_field, false);
    countDownTerritories(m_field, false);
    EXPECT_TRUE(m_field.territories.empty());
}

TEST_F(TerritoryTest, StrengthenTheirSideByThoseWhoFit) {
    // One who has the type twice counts twice.
    claim(m_ally, {{"turn", "3"},
                   {"target_character_types", "[3]"},
                   {"attackUpCoefficients", "[1,1.5,2]"},
                   {"damageReductionCoefficients", "[0,0.1]"}});
    // The number of matches is the index into the list: two matches take the third coefficient, 2,
    // so 100 becomes 200.
    EXPECT_EQ(withTerritories(m_field, *m_ally, 100), 200);
    EXPECT_EQ(withTerritories(m_field, *m_enemy, 100), 100);
    // What the list doesn't name is no reduction.
    EXPECT_EQ(afterTerritories(m_field, *m_ally, *m_enemy, 100), 100);
    m_ally->parameter.subCharacterType = CharacterType::None;
    // One match takes index 1 of the reductions, 0.1, so 100 becomes 90. The first actor is the
    // one protected; swapped, the damage stays 100.
    EXPECT_EQ(afterTerritories(m_field, *m_ally, *m_enemy, 100), 90);
    EXPECT_EQ(afterTerritories(m_field, *m_enemy, *m_ally, 100), 100);
}

TEST(TerritorySignTest, NamesWhomTheGroundIsFor) {
    const SignFile sign =
        targetsOf({{.type = Territory::Kind::Attribute, .attribute = Attribute::Power},
                   {.type = Territory::Kind::CharacterType, .characterType = CharacterType::Shot}});
    EXPECT_EQ(sign.file, "state_icon_cycle_nawabari_sub_2.ssd");
    using Change = std::pair<std::string, std::string>;
    EXPECT_THAT(sign.changes,
                ElementsAre(Change("nawabari_icon_dummy_1.png", "type_nawabari_icon_red.png"),
                            Change("sub_particle_dummy_1.png", "quest_effect_particle_red.png"),
                            Change("nawabari_icon_dummy_2.png", "quest_effect_attribute_04.png"),
                            Change("sub_particle_dummy_2.png", "quest_effect_particle_all.png")));
    EXPECT_EQ(targetsOf({{.type = Territory::Kind::Enemy}}).file, "sub_icon_nawabari_enemy.ssd");
}

class TerritoryScreenTest : public BattleScreen {};

TEST_F(TerritoryScreenTest, ExplainThemselvesWhenHeld) {
    open(battleAnswer());
    for (const Arguments::Texts& arguments :
         {Arguments::Texts{{"turn", "3"}, {"target_character_types", "[1,4,9]"}},
          {{"turn", "2"}, {"target_trademarks", "[1,5]"}}}) {
        claimTerritory(battle().field, ally(0), effect(0, arguments));
    }
    phone.run(0.5);
    // The touch stays down while the next second runs, because holding is what opens the
    // explanation.
    phone.touchBegan(0, 227, 265);
    phone.run(1);
    EXPECT_TRUE(run().waits->any({Wait::Menu}));
    EXPECT_TRUE(phone.savePicture(picturePath("signs-territories")));
    EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty());
    phone.touchEnded(0, 227, 265);
    goBack();
    EXPECT_FALSE(run().waits->any({Wait::Menu}));
    EXPECT_TRUE(phone.savePicture(picturePath("signs-ground")));
}

}  // namespace
}  // namespace Quest
