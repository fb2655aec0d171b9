#include <gmock/gmock.h>

#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

constexpr int64_t kOver = 901;
constexpr int64_t kAllianceRank = 6;

struct RankingTest : BoxTest {
    RankingTest() : BoxTest(Kinds::OfTheTryOut) {
        addCharacters(3);
        synchronise();
    }

    static RZNormalScene* screen() { return RZScene<RZNormalScene>::current(); }
    void open(RZSceneBase* scene, const std::string& name) {
        show(scene);
        phone.run(4);
        lookTidy(name);
    }
    void lookTidy(const std::string& name) {
        look(name);
        EXPECT_THAT(untidyTexts(screen()), testing::IsEmpty()) << name;
    }
    static EventStanding standing(AllianceRank::Event event) {
        return {.event = event,
                .eventId = kOver,
                .own = Standing::of(7, "0.5"),
                .alliance = Standing::of(40, "12.5"),
                .allianceRankId = kAllianceRank,
                .isMember = true};
    }
};

struct Case {
    const char* name;
    std::function<Ranking()> create;
};

TEST_F(RankingTest, showsEachAroundThePlayerAndWithoutAPlace) {
    const Case cases[] = {
        {"bounty", Rankings::bounty},
        {"arena", Rankings::arena},
        {"arena-last", Rankings::lastArena},
        {"festival", Rankings::festival},
        {"league", [] { return Rankings::boardGame(2); }},
        {"run", [] { return Rankings::runGame(kOver, 1); }},
        {"raid", [] { return Rankings::event(standing(AllianceRank::Event::Raid)); }},
        {"rumble", [] { return Rankings::event(standing(AllianceRank::Event::Arena)); }}};
    for (const auto& [name, create] : cases) {
        SCOPED_TRACE(name);
        open(new RankingScene(create()), std::string("ranking-") + name);
    }
}

TEST_F(RankingTest, showsWhatEachEventGives) {
    const std::pair<const char*, std::function<RewardsPage()>> cases[] = {
        {"arena-challenges", [] { return RewardPages::arena(ArenaRewards::Challenges); }},
        {"arena-places", [] { return RewardPages::arena(ArenaRewards::Running); }},
        {"party", [] { return RewardPages::grandParty(kOver, 4); }},
        {"raid-alliance",
         [] { return RewardPages::event(standing(AllianceRank::Event::Raid), false); }},
        {"raid-players",
         [] { return RewardPages::event(standing(AllianceRank::Event::Raid), true); }},
        {"rumble", [] { return RewardPages::event(standing(AllianceRank::Event::Arena), true); }},
        {"festival", [] { return RewardPages::festival(kOver); }},
        {"league", [] { return RewardPages::leagueRanking(2); }},
        {"league-points", [] { return RewardPages::leaguePoints(2); }}};
    for (const auto& [name, create] : cases) {
        SCOPED_TRACE(name);
        open(new RewardsScene(create()), std::string("rewards-") + name);
    }
}

}  // namespace
