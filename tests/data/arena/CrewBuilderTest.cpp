/*
 * Builds boxes of made-up characters and checks which crews CrewBuilder picks from them. A test
 * describes its box as a list of Made, mostly with range and +, turns it into candidates, and
 * compares the ids and the cost of the crew that comes out. The first tests follow one rule each
 * with numbers that can be added up by hand; the last one throws random boxes at all the ways of
 * building and checks only the limits that hold for each crew.
 */
#include "data/arena/CrewBuilder.h"

#include <gtest/gtest.h>

#include <random>

#include "data/deck/ArenaDeck.h"
#include "tests/kit/MasterDatabases.h"

namespace {

using Crew = CrewBuilder::Crew;

// The one passive skill that kForOnes asks for. Everybody else has 0, which helps nobody here.
constexpr int64_t kHelps = 7;

struct Made {
    int id = 1;
    int cost = 20;
    int power = 100;
    int attribute = 1;
    int64_t skill = 0;
    int group = 0;  // the id without one
    int form = -1;
};

CrewCandidate candidate(const Made& made) {
    auto character = std::make_shared<CharacterDataLite>();
    character->userCharacterId = static_cast<uint64_t>(made.id);
    character->characterId = made.id;
    // A group may be in a crew only once. With 0 everyone is a group of his own, so a test that
    // doesn't care about groups isn't disturbed by them.
    character->groupId = made.group ? made.group : made.id;
    character->attribute = made.attribute;
    character->piratesPassiveSkillId = made.skill;
    // The higher the id, the older the character: 5 gets 995 and 1 gets 999. That is why least()
    // has to find 5 among 1 to 5.
    character->insertTimestamp = 1000 - made.id;
    return {.character = character, .form = made.form, .cost = made.cost, .power = made.power};
}

std::vector<CrewCandidate> candidates(const std::vector<Made>& made) {
    std::vector<CrewCandidate> all;
    std::ranges::transform(made, std::back_inserter(all), candidate);
    return all;
}

std::vector<int> idsOf(const Crew& crew) {
    std::vector<int> ids;
    for (const CrewBuilder::Member member : crew) {
        ids.push_back(member->character->characterId);
    }
    return ids;
}

int costOf(const Crew& crew) {
    int cost = 0;
    for (const CrewBuilder::Member member : crew) {
        cost += member->cost;
    }
    return cost;
}

std::vector<Made> range(int first, int last, const Made& like) {
    std::vector<Made> made;
    for (int id = first; id <= last; ++id) {
        made.push_back(like);
        made.back().id = id;
        // No two in a range are equally strong: with the default power, 1 has 101 and 10 has 110.
        // So the strongest are those with the highest ids, and the expected lists have just one
        // right order.
        made.back().power += id;
    }
    return made;
}

std::vector<Made> operator+(std::vector<Made> a, const std::vector<Made>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

class CrewBuilderTest : public testing::Test {
    const MasterDatabases m_master;
};

const CrewWish kForOnes{.attributes = {1}, .types = {}, .passiveSkills = {kHelps}};

}  // namespace

TEST_F(CrewBuilderTest, FillsWithTheCheapAndThenExchangesForTheDear) {
    // Eight cheap ones cost 160; four of them may make room for somebody who costs 55.
    const CrewBuilder builder(
        candidates(range(1, 10, {}) + range(21, 30, {.cost = 55, .power = 500})));
    const Crew crew = builder.plain();
    EXPECT_EQ(costOf(crew), 300);
    // Each exchange adds 55 - 20 = 35, so four of them lead from 160 to 160 + 4 * 35 = 300. A
    // fifth would make it 335.
    EXPECT_EQ(idsOf(crew), (std::vector{30, 29, 28, 27, 10, 9, 8, 7}));
}

TEST_F(CrewBuilderTest, PrefersThoseWhoHelpAndKeepsThem) {
    const CrewBuilder builder(candidates(
        range(1, 3, {.skill = kHelps}) + range(11, 12, {.attribute = 2, .skill = kHelps}) +
        range(21, 22, {.cost = 21, .skill = kHelps}) + range(31, 40, {.cost = 30, .power = 900})));
    const std::vector<int> ids = idsOf(builder.powerful(kForOnes));
    ASSERT_EQ(ids.size(), 8u);
    // Only a cost of exactly 20 or 55 makes a helper.
    EXPECT_EQ(ids, (std::vector{40, 39, 38, 12, 11, 3, 2, 1}));
}

TEST_F(CrewBuilderTest, RecommendsFourOfEachByWhereTheyComeFrom) {
    std::vector<CrewCandidate> all =
        candidates(range(1, 6, {.skill = kHelps}) + range(11, 16, {.cost = 55, .skill = kHelps}) +
                   range(21, 30, {.power = 9000}));
    for (CrewCandidate& each : all) {
        const int id = each.character->characterId;
        // Among the dear ones only 11 has route 2; 12 to 16 share route 1 with those from 21 on.
        each.route = id <= 6 ? 6 : id == 11 ? 2 : 1;
        each.logbookNumber = id;
    }
    const CrewBuilder builder(all);
    const Crew crew = builder.recommended(kForOnes);
    EXPECT_EQ(costOf(crew), 300);
    // By power alone 13 would come before 11, with 113 against 111, but 11 is the only one of his
    // route. Four at 55 and four at 20 make exactly 300, and the 9000 of the others doesn't count,
    // since they don't help.
    EXPECT_EQ(idsOf(crew), (std::vector{16, 15, 14, 11, 6, 5, 4, 3}));
    EXPECT_EQ(builder.recommended({}).size(), 8u) << "as the plain one";
}

TEST_F(CrewBuilderTest, KeepsALeaderAndNobodyTwiceInAParty) {
    const std::vector<CrewCandidate> all = candidates(range(1, 40, {}));
    const CrewWish wish{.attributes = {1}, .types = {}, .passiveSkills = {}};
    const CrewBuilder builder(all);
    // The leader is the weakest of all, with a power of 101, so only his role can bring him in.
    // Three crews of eight need 24 of the 40.
    const auto party = builder.party(all.front(), {wish, wish, {}});
    EXPECT_EQ(party[0].front()->character->characterId, 1) << "weak as he is";
    // Shared by all the crews, so that somebody who appears in two of them is noticed as well.
    std::set<int> ids;
    for (const Crew& crew : party) {
        EXPECT_EQ(crew.size(), 8u);
        for (const int id : idsOf(crew)) {
            EXPECT_TRUE(ids.insert(id).second) << id;
        }
    }
}

TEST_F(CrewBuilderTest, TakesTheOldestAloneIfNeedBe) {
    const CrewBuilder builder(candidates(range(1, 5, {})));
    EXPECT_EQ(idsOf(builder.least()), std::vector{5});
    EXPECT_TRUE(CrewBuilder({}).least().empty());
    EXPECT_TRUE(CrewBuilder({}).plain().empty());
}

TEST_F(CrewBuilderTest, NeverMakesACrewThatCantFight) {
    // The seed is fixed and the standard lays down the numbers of mt19937, so a box number in a
    // failure means the same box in the next run.
    std::mt19937 random(7);
    // Gives 0 to count - 1; count must not be 0, as it divides.
    const auto below = [&random](int count) { return static_cast<int>(random() % count); };
    for (int box = 0; box < 1000; ++box) {
        std::vector<Made> made;
        const int count = below(60);
        for (int id = 1; id <= count; ++id) {
            constexpr int kCosts[]{20, 55, 1, 30, 31, 99, 300, 301};
            made.push_back({.id = id,
                            .cost = kCosts[below(below(2) ? 2 : 8)],
                            .power = below(1000),
                            .attribute = 1 + below(3),
                            .skill = below(3) ? 0 : kHelps,
                            .group = 1 + below(20)});
            if (below(5) == 0) {
                // The other form has the same id, group and power, but a cost of its own. It is
                // copied first, because after push_back back() would be the new one.
                Made other = made.back();
                made.back().form = 0;
                other.form = 1;
                other.cost = kCosts[below(8)];
                made.push_back(other);
            }
        }
        const std::vector<CrewCandidate> all = candidates(made);
        const CrewBuilder builder(all);
        std::vector<Crew> crews{builder.plain(), builder.powerful(kForOnes),
                                builder.recommended(kForOnes), builder.least()};
        // A leader is kept whatever he costs, so one at 301 would break the limit by himself. Some
        // boxes have nobody who can lead.
        const auto leader =
            std::ranges::find_if(all, [](const auto& each) { return each.cost <= 300; });
        if (leader != all.end()) {
            for (const Crew& crew : builder.party(*leader, {kForOnes, {}, kForOnes})) {
                crews.push_back(crew);
            }
        }
        for (const Crew& crew : crews) {
            EXPECT_LE(costOf(crew), ArenaDeck::MOST_COST) << "box " << box;
            EXPECT_LE(crew.size(), 8u);
            // New for each crew: here a group may come back in another crew of the party.
            std::set<int> groups;
            for (const CrewBuilder::Member member : crew) {
                EXPECT_TRUE(groups.insert(member->character->groupId).second) << "box " << box;
            }
        }
    }
}
