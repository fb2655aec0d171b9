/*
 * Puts the numbers of fighters left into a freshly started fight and asks verdict for the winner.
 * Each case gets a fight of its own, so none depends on the one before.
 */
#include "arenafight/rules/Verdict.h"

#include <gtest/gtest.h>

#include "tests/kit/MadeFight.h"

using namespace arenafight;

TEST(FightVerdict, FollowsTheRule) {
    constexpr std::optional<Team> kNobody;
    constexpr auto kOwn = std::optional(Team::Own);
    constexpr auto kOther = std::optional(Team::Other);
    struct Case {
        int rule;
        int target;
        PerTeam<int> left;
        bool isTimeUp;
        std::optional<Team> winner;
    };
    // Teams begin with five, so {4, 3} with a target of 2 means that the other team has lost
    // enough under rule 2. When time is up, that rule gives a tie to the other team. Under rule 1
    // time decides for the other team even at 5 to 4, while under rule 8 a single own fighter left
    // is enough to win. Two losses of the other team decide nothing under rule 5.
    for (const Case& each : std::initializer_list<Case>{{2, 2, {4, 3}, false, kOwn},
                                                        {2, 0, {4, 4}, true, kOther},
                                                        {2, 0, {4, 3}, true, kOwn},
                                                        {1, 0, {5, 4}, false, kNobody},
                                                        {1, 2, {3, 4}, false, kOther},
                                                        {1, 0, {5, 4}, true, kOther},
                                                        {1, 0, {5, 0}, false, kOwn},
                                                        {8, 0, {1, 5}, true, kOwn},
                                                        {8, 0, {0, 5}, false, kOther},
                                                        {5, 2, {5, 3}, false, kNobody},
                                                        {5, 0, {0, 3}, false, kOther}}) {
        MadeFight made;
        made.own = made.other = {{1}, {2}, {3}, {4}, {5}};
        made.rule = R"({"rule_type":)" + std::to_string(each.rule) + R"(,"target_num":)" +
                    std::to_string(each.target) + "}";
        const Fight fight = made.start();
        FightState state = fight.state();
        state.remaining = each.left;
        EXPECT_EQ(verdict(state, each.isTimeUp), each.winner)
            << "rule " << each.rule << ", left " << each.left.own << " : " << each.left.other;
    }
}
