/*
 * Asks the same condition twice in one fight, once as the condition of a skill and once as that of
 * a captain's passive effect, and expects the same answer. The party and the enemies are written
 * as JSON, with tags, costs and groups chosen so that an answer shows who was counted. A table
 * gives the words of a condition, the expected answer and its type number in both enums. For each
 * row a new fight is built, one skill is used, and then both evaluators are asked.
 */
#include "battle/skills/Conditions.h"

#include <gtest/gtest.h>

#include "battle/data/ConditionTypes.h"
#include "battle/passives/PassiveConditions.h"
#include "db/master/MstCharacterGroupMapping.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

using S = SkillConditionType;
using P = PassiveConditionType;

// The words are put straight after the type number, so they have to begin with a comma or be
// empty: type 5 with ,"min":1 gives {"type":5,"min":1}.
std::string conditionText(int type, const std::string& words) {
    return R"({"type":)" + std::to_string(type) + words + "}";
}

// The captain, a member with a supporter, and a friend.
std::string partyWith(const std::string& captainsCondition, const std::string& skillsCondition) {
    // This effect is shared by both skills; only the captain's has a condition attached to it.
    const std::string raises = R"({"type":8,"coefficient":2,"turn":3})";
    // The costs tell who was counted: 10 + 20 + 3 for the supporter + 40 for the friend is 73, and
    // without the friend it is 33. A change to any of them has to be carried over to the table.
    const std::string captain =
        fighterText(1, R"("character_tags":[1],"cost":10,"character_group_id":100,)" +
                           captainWith(R"({"type":1,"coefficient":2})", captainsCondition) +
                           skill(raises, 0, R"(,"conditions":[)" + skillsCondition + "]"));
    // He alone has tag 2, and so he alone has both 1 and 2. That is why two members match when
    // either tag is enough, but just one when both are asked of the same character.
    const std::string member =
        fighterText(2, R"("character_tags":[1,2],"cost":20,"character_group_id":200,
                          "support_character":{"unique_id":50,"character_id":50,"cost":3,
                                               "character_group_id":300},)" +
                           skill(raises));
    // Tag 3 is found only here. A captain condition on it holds through the friend, and with
    // is_only_leader the opposite condition holds instead.
    const std::string friendsCaptain =
        fighterText(4, R"("character_tags":[3],"cost":40,"character_group_id":400,)");
    return captain + "," + member + "," + friendsCaptain;
}

}  // namespace

TEST(Conditions, HoldForSkillsAsForCaptains) {
    const MasterDatabases master;
    // Through this row the member of group 200 also answers for group 201, which the rows with
    // [100,201] rely on.
    addRows<masterdb9::MstCharacterGroupMapping>("characterGroupId, subCharacterGroupId",
                                                 "(200, 201)");
    const struct {
        std::string words;
        // The answer for the skill. The captain's has to be the same, unless he has no such
        // condition.
        bool holds;
        // The two enums don't divide things alike: PartyHealth covers both the share and the
        // absolute value, for which captains have HealthShare and Health.
        S type;
        // Captains don't ask for everything.
        P captains = P::None;
    } cases[]{
        {R"(,"character_tags":[2,9],"min":1,"max":6)", true, S::MemberTags, P::MemberTags},
        {R"(,"character_tags":[2,9],"min":1,"max":6)", false, S::NoMemberTags, P::NoMemberTags},
        {R"(,"character_tags":[1,2],"min":2,"max":2)", true, S::MemberTags, P::MemberTags},
        // This is said of other lists.
        {R"(,"character_tags":[2,9],"min":1,"max":6,"is_evaluate_and":1)", true, S::MemberTags,
         P::MemberTags},
        {R"(,"character_tags":[6,9],"is_evaluate_and":1)", true, S::EnemyTags, P::EnemyTags},
        {R"(,"character_tags":[1,2],"min":2,"max":2,"is_chara_tags_and":1)", false, S::MemberTags,
         P::MemberTags},
        {R"(,"character_tags":[1,2],"min":1,"max":1,"is_chara_tags_and":1)", true, S::MemberTags,
         P::MemberTags},
        {R"(,"character_tags":[],"min":0,"max":6)", true, S::NoMemberTags, P::NoMemberTags},
        // It isn't said how many it needs.
        {R"(,"character_tags":[1],"min":1)", false, S::MemberTags, P::MemberTags},
        {R"(,"character_tags":[1],"min":1)", false, S::NoMemberTags, P::NoMemberTags},

        {R"(,"character_tags":[6,9])", true, S::EnemyTags, P::EnemyTags},
        {R"(,"character_tags":[6,9],"is_chara_tags_and":1)", false, S::EnemyTags, P::EnemyTags},
        {R"(,"character_tags":[6,9],"is_chara_tags_and":1)", true, S::NoEnemyTags, P::NoEnemyTags},
        {R"(,"character_tags":[5,6],"is_chara_tags_and":1)", true, S::EnemyTags, P::EnemyTags},
        {R"(,"character_tags":[])", false, S::EnemyTags, P::EnemyTags},
        {R"(,"character_tags":[])", false, S::NoEnemyTags, P::NoEnemyTags},

        {R"(,"character_tags":[1,9])", true, S::CaptainTags},
        {R"(,"character_tags":[1,2],"is_chara_tags_and":1)", false, S::CaptainTags},
        {R"(,"character_tags":[3])", true, S::CaptainTags},
        {R"(,"character_tags":[3],"is_only_leader":1)", true, S::NoCaptainTags},

        {R"(,"ally_characters_costs":[73,73])", true, S::TotalCost, P::TotalCost},
        {R"(,"ally_characters_costs":[33,33],"exclude_friend":1)", true, S::TotalCost,
         P::TotalCost},
        {R"(,"ally_characters_costs":[74,99])", false, S::TotalCost, P::TotalCost},
        {R"(,"ally_characters_costs":[1])", false, S::TotalCost, P::TotalCost},

        {R"(,"character_group_ids":[300,999])", true, S::Groups},
        {R"(,"character_group_ids":[300,999],"is_evaluate_and":1)", false, S::Groups},
        {R"(,"character_group_ids":[100,201],"is_evaluate_and":1)", true, S::Groups},
        {R"(,"character_group_ids":[100,201])", true, S::UsedSkillsOfGroups},
        {R"(,"character_group_ids":[100,201],"is_evaluate_and":1)", false, S::UsedSkillsOfGroups},
        {R"(,"character_group_ids":[])", false, S::UsedSkillsOfGroups},

        {R"(,"greater_than":0.5)", true, S::PartyHealth, P::HealthShare},
        {R"(,"less_than":0.5)", false, S::PartyHealth, P::HealthShare},
        {R"(,"value_less_than":3000)", false, S::PartyHealth, P::Health},
        {R"(,"trademarks":[1])", true, S::CaptainAttribute, P::CaptainAttribute},
        {R"(,"character_types":[2])", false, S::CaptainType, P::CaptainType},
        {R"(,"skill_ids":[1])", true, S::UsedSkills, P::UsedSkills},
        {R"(,"badstates":[1,4],"is_evaluate_and":1)", true, S::NoStates, P::NoStates},
        {R"(,"badstates":[1],"min":4)", false, S::StatesAsGiven, P::StatesAsGiven},
        {R"(,"is_ally":1,"value_greater_than":0)", true, S::StateCount, P::StateCount},
    };
    for (const auto& each : cases) {
        const std::string asked = conditionText(static_cast<int>(each.type), each.words);
        // The captain carries both forms of the condition, and a new fight for each row keeps used
        // skills and states from reaching the next one. Among the enemies only 12 has both 5 and
        // 6, so a row that wants both on one enemy holds through him.
        QuestFight fight(
            partyWith(conditionText(static_cast<int>(each.captains), each.words), asked),
            {fighterText(11, R"("character_tags":[5],)") + "," +
             fighterText(12, R"("character_tags":[5,6],)")});
        // Conditions on used skills and on states need something to have happened. Only one of the
        // groups 100 and 201 has used a skill by then, so [100,201] holds if one is enough and
        // fails with is_evaluate_and.
        fight.use(1);
        const Actor& captain = fight.ally(0);
        // The index 0 asks for the first effect of the skill, the one the condition was written
        // for.
        EXPECT_EQ(effectActs(fight.battle(), captain.skill.conditions, 0, &captain), each.holds)
            << asked;
        const PassiveEffect& effect = fight.battle().evaluators.captains[0].effects.at(0);
        // A condition of type None is expected to hold whatever the row says, so rows without a
        // captain's type check that it never blocks the effect.
        EXPECT_EQ(conditionsHold(fight.battle(), effect, &captain),
                  each.holds || each.captains == P::None)
            << "captain's: " << asked;
    }
}

}  // namespace Quest
