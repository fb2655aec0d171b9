/*
 * Gives hitKindOf() a table of effects, each with the team of its user, and checks which sign
 * comes out.
 */
#include "battle/partner/HitKinds.h"

#include <gtest/gtest.h>

#include "battle/actors/Actor.h"

namespace Quest {
namespace {

// The partner sees the sign for the side that a skill is good or bad for.
TEST(HitKinds, FollowWhomAnEffectIsFor) {
    const struct {
        const char* name;
        Team user;
        // The type alone doesn't decide: 13 gives EnemyTurns when the party uses it, but
        // PartyBound when an enemy does.
        int type;
        // These can change the result for the same user: 8 from an enemy is good for the enemies,
        // but with a target_team of 1 it is good for the party.
        Arguments::Texts texts;
        HitKind expected;
    } cases[]{
        {"the party delays enemies", Team::Allies, 13, {}, HitKind::EnemyTurns},
        {"an enemy delays one skill",
         Team::Enemies,
         13,
         {{"location", "single"}},
         HitKind::AllySkillBound},
        {"an enemy delays all skills", Team::Enemies, 13, {}, HitKind::PartyBound},
        {"an enemy strengthens himself", Team::Enemies, 8, {}, HitKind::GoodForEnemies},
        {"an enemy strengthens the party",
         Team::Enemies,
         8,
         {{"target_team", "1"}},
         HitKind::GoodForParty},
        {"enemies lose protection",
         Team::Allies,
         265,
         {{"badstates", "[25]"}},
         HitKind::BadForEnemies},
        {"the party loses protection",
         Team::Enemies,
         265,
         {{"badstates", "[3]"}},
         HitKind::BadForParty},
    };
    for (const auto& each : cases) {
        Actor user;
        user.team = each.user;
        // The row's name is printed with a failure, as the numbers alone wouldn't tell the cases
        // apart.
        EXPECT_EQ(hitKindOf(user, {each.type, "", Arguments(each.texts)}), each.expected)
            << each.name;
    }
}

}  // namespace
}  // namespace Quest
