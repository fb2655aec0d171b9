/*
 * Opens the ranking and reward scenes of bounties, the arena, festivals, leagues and events on the
 * simulated phone, and checks their texts and the requests that they cause. The fixture
 * synchronises a player with three characters, open() shows a scene and examines its look, and
 * standing() supplies the places with which an event's pages begin. Where requests are counted,
 * takePaths() is called beforehand to empty the record, so that its next result holds only what
 * came in between. Most taps go to fixed coordinates and therefore depend on the layout.
 */
#include <gmock/gmock.h>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "db/master/MstGreatFeast.h"
#include "db/master/MstGreatFeastRankingScoreBoost.h"
#include "db/models/user/MapGameSettings.h"
#include "litesql/DataSource.h"
#include "scenes/ranking/FestivalBonuses.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "text/great_feast_stocklist.h"
#include "ui/layout/zurovez_eraro_ranking.h"

namespace {

using testing::ElementsAre;

// The id of the festival and of the raid: it returns as 901 in the rows of the bonuses and in the
// path that is expected for the raid.
constexpr int64_t kOver = 901;
constexpr int64_t kAllianceRank = 6;

struct RankingTest : BoxTest {
    RankingTest() : BoxTest(Kinds::OfTheTryOut) {
        addCharacters(3);
        synchronise();
    }

    static RZNormalScene* screen() { return RZScene<RZNormalScene>::current(); }
    // The scene runs for a while before it is examined, so that the answers to its first requests
    // are on the screen.
    void open(RZSceneBase* scene, const std::string& name) {
        show(scene);
        phone.run(4);
        lookTidy(name);
    }
    // The alliance's place and share differ from the player's, so a text tells whose they are:
    // "40位(12.5%)" can only be the alliance's.
    static EventStanding standing(AllianceRank::Event event) {
        return {.event = event,
                .eventId = kOver,
                .own = Standing::of(7, "0.5"),
                .alliance = Standing::of(40, "12.5"),
                .allianceRankId = kAllianceRank,
                .isMember = true};
    }
};

TEST_F(RankingTest, showsEachAroundThePlayer) {
    using Event = AllianceRank::Event;
    // Functions instead of finished rankings, so that each ranking is created just before its own
    // scene is shown.
    const struct {
        const char* name;
        std::function<Ranking()> create;
        const char* text;
    } cases[] = {{"bounty", Rankings::bounty, "345位"},
                 {"arena", Rankings::arena, "345位"},
                 {"arena-last", Rankings::lastArena, "ダリオ"},
                 {"festival", Rankings::festival, "ダリオ"},
                 {"league", [] { return Rankings::boardGame(2); }, "345位"},
                 {"raid", [] { return Rankings::event(standing(Event::Raid)); }, "40位(12.5%)"},
                 {"rumble", [] { return Rankings::event(standing(Event::Arena)); }, "40位(12.5%)"}};
    for (const auto& [name, create, text] : cases) {
        SCOPED_TRACE(name);
        open(new RankingScene(create()), std::string("ranking-") + name);
        EXPECT_TRUE(isShown(text));
    }
}

TEST_F(RankingTest, leadsThroughListsAndAsksForEachOnce) {
    open(new RankingOf<Rankings::bounty>, "ranking-bounty");
    EXPECT_TRUE(comesToShow("tester"));
    EXPECT_TRUE(comesToShow("345位"));
    // Drops the requests of the opening. What is counted below was caused by the taps alone.
    server.takePaths();
    // The first three taps hit the same button, which goes round from the list around the player
    // to the top, to the rising ones and back. The way back makes no request, since that list is
    // already there, so four taps cause three requests.
    const struct {
        float x, y;
        const char* name;
        const char* text;
    } taps[] = {{283, 334, "top", "TOP100"},
                {283, 334, "rising", "急上昇"},
                {283, 334, "again", "345位"},
                {226, 370, "alliances", "TOP100"}};
    for (const auto& [x, y, name, text] : taps) {
        phone.tap(x, y);
        EXPECT_TRUE(comesToShow(text, 1)) << name;
        lookTidy(std::string("ranking-bounty-") + name);
    }
    // Without an alliance there is nobody to stand around.
    EXPECT_THAT(server.takePaths(), ElementsAre("GET /bounty_rankings/user_top",
                                                "GET /bounty_rankings/user_rising_rankers",
                                                "GET /bounty_rankings/alliance_top"));
}

TEST_F(RankingTest, hasWordsForWhoHasNoPlace) {
    // The server says -1 for a player without a place. That number must become words and never
    // appear as a place.
    server.player()->notes["rankings"]["place"] = -1;
    open(new RankingOf<Rankings::arena>, "ranking-arena-out");
    EXPECT_TRUE(comesToShow("ランキング圏外"));
    EXPECT_FALSE(isShown("-1位"));
    // Nobody is around him: the top comes at once.
    open(new RankingOf<Rankings::bounty>, "ranking-bounty-out");
    EXPECT_TRUE(comesToShow("TOP100"));
    // A refused request must not close the scene: it stays and tells in place of the list that
    // there is nothing to show.
    server.answer("/great_feasts/rankings", {.status = 400});
    open(new RankingOf<Rankings::festival>, "ranking-festival-refused");
    EXPECT_TRUE(dynamic_cast<RankingScene*>(screen()));
    EXPECT_TRUE(comesToShow("ランキング情報が\n取得できませんでした"));
}

// Whoever isn't among the first hundred still has his place in the arena.
TEST_F(RankingTest, onlyTheListAroundHimTellsHisPlace) {
    open(new RankingOf<Rankings::arena>, "ranking-arena");
    const int place = ArenaPlayer::getInstance().get().ranking;
    // Without a real place at the start the comparison at the end would prove nothing, as -1 would
    // equal -1.
    EXPECT_GT(place, 0);
    // The answer for the top hundred says -1 about a player who isn't among them. The screen may
    // show that, but the place that ArenaPlayer holds must not be overwritten by it.
    server.answer("/zurovez_eraro_stages/" +
                      std::to_string(ArenaSeason::getInstance().getStageId()) + "/rankings",
                  {.body = R"({"current_ranking":-1,"current_score":0,"ranking_datas":[]})"});
    // The button's place comes from the layout itself, so the tap follows when the layout changes.
    const engine::Point top =
        rzlayout::zurovez_eraro_ranking::RANKING_TOP100_RANKING_BUTTON.getCenterPoint();
    phone.tap(top.x, top.y);
    ASSERT_TRUE(comesToShow("ランキング圏外", 1));
    EXPECT_EQ(ArenaPlayer::getInstance().get().ranking, place);
}

TEST_F(RankingTest, tellsHowAFestivalCounts) {
    open(new RankingOf<Rankings::festival>, "ranking-festival");
    phone.tap(225, 363);
    EXPECT_TRUE(comesToShow("345位", 1));
    lookTidy("ranking-festival-own");
    // Two groups share the coefficient 9 and a third has 10, so the window has to show equal and
    // different ones together.
    addRows<masterdb8::MstGreatFeastRankingScoreBoost>(
        "id, greatFeastId, characterGroupId, coefficient",
        "(1, 901, 100000, '9'), (2, 901, 20000, '10'), (3, 901, 100500, '9')");
    showFestivalBonuses(*screen(), kOver);
    phone.run(1);
    lookTidy("ranking-festival-bonuses");
    EXPECT_TRUE(tapText(phone, "閉じる"));
}

TEST_F(RankingTest, tellsOnTheWayBackThatAFestivalIsOver) {
    // Without its row the festival no longer runs, though the ranking can still be opened.
    litesql::deleteFrom<masterdb8::MstGreatFeast>();
    open(new RankingOf<Rankings::festival>, "ranking-festival-over");
    phone.backKey();
    ASSERT_TRUE(comesToShow("大宴ザンドールは現在開催されていません", 1));
    // The ranking stays behind the message until it is answered.
    EXPECT_TRUE(dynamic_cast<RankingScene*>(screen()));
    tapText(phone, rzresource::great_feast_stocklist::MESSAGE_POPUP_SHORTAGE_STONE_YES_BTN_TEXT);
    // screen() is tested first because there may be no current scene during the change. The cast
    // of a null pointer gives null too, and the wait would end too early.
    EXPECT_TRUE(
        phone.runUntil([] { return screen() && !dynamic_cast<RankingScene*>(screen()); }, 20));
}

// Nobody is ranked there: what the ranks of alliances give is all that can be seen.
TEST_F(RankingTest, opensRewardsOfAnEventWithoutPlacesOnTheAlliances) {
    // No data belongs to this id, so the tab of the players stays closed and the page begins with
    // the alliances at index 0. For the raid and the arena's event of the other tests the page
    // begins with the players.
    EventStanding unranked = standing(AllianceRank::Event::Arena);
    unranked.eventId = 12345;
    const RewardsPage page = RewardPages::event(unranked);
    EXPECT_EQ(page.firstTab, 0u);
    EXPECT_TRUE(page.tabs[0].isOpen);
    EXPECT_FALSE(page.tabs[1].isOpen);
}

TEST_F(RankingTest, asksHowThePlayerStandsInARaid) {
    // openEvent() needs a scene to start from, and the rewards of this one are what the last step
    // back has to show again.
    show(new RewardsScene(RewardPages::grandParty(1, 3)));
    phone.run(2);
    Rankings::openEvent(*screen(), AllianceRank::Event::Raid, kOver);
    ASSERT_TRUE(comesToShow("E ランク", 1));
    const struct {
        const char* name;
        float tab;
        const char* place;
    } tabs[] = {{"alliances", 160, "325位"}, {"players", 260, "345位"}};
    // The same standing gives two places, 325 for the alliance and 345 for the player, so a tab
    // with the wrong list is noticed.
    for (const auto& [name, tab, place] : tabs) {
        phone.tap(tab, 371);
        EXPECT_TRUE(comesToShow(place, 1)) << name;
        lookTidy(std::string("ranking-raid-") + name);
    }
    // Their rewards, not those of the alliance's rank.
    phone.tap(278, 408);
    EXPECT_TRUE(comesToShow("現在の順位 : 345 位", 1));
    lookTidy("ranking-raid-rewards");
    tap(20, 412, 2);
    EXPECT_TRUE(comesToShow("GP報酬"));
}

// The part that is chosen on one tab holds for the next. After the change to the best alliances,
// the tab of the players asks for the best players at once, and the single request proves that the
// list around the player isn't fetched first.
TEST_F(RankingTest, staysWithTheBestOfARaidOnItsNextTab) {
    open(new RankingScene(Rankings::event(standing(AllianceRank::Event::Raid))), "ranking-raid");
    phone.tap(160, 371);
    ASSERT_TRUE(comesToShow("325位", 1));
    tap(283, 334, 4);
    server.takePaths();
    tap(260, 371, 4);
    EXPECT_THAT(server.takePaths(), ElementsAre("GET /vincla_battle_events/901/user_top_ranks"));
}

// Behind a tab without lists the ranking is as he left it.
TEST_F(RankingTest, keepsItsPartBehindAPage) {
    // The columns list and page are the horizontal places of the tab with lists and of the one
    // without. They lie the other way round in the two rankings: 226 and 94 for the arena's event,
    // 97 and 225 for the festival.
    const struct {
        const char* name;
        std::function<Ranking()> create;
        float list, page;  // the tabs
        const char* part;
    } cases[] = {{"rumble", [] { return Rankings::event(standing(AllianceRank::Event::Arena)); },
                  226, 94, "TOP100"},
                 {"festival", Rankings::festival, 97, 225, "自分の順位"}};
    for (const auto& [name, create, list, page, part] : cases) {
        SCOPED_TRACE(name);
        show(new RankingScene(create()));
        phone.run(4);
        tap(list, 367, 3);
        // Switches the list to its other part, so that a tab which began afresh on the way back
        // would be noticed.
        phone.tap(287, 332);
        EXPECT_TRUE(comesToShow(part, 1));
        tap(page, 367, 2);
        // The part has to vanish here, or finding it after the return would say nothing.
        EXPECT_FALSE(isShown(part));
        phone.tap(list, 367);
        EXPECT_TRUE(comesToShow(part, 1));
    }
}

// The rewards are opened from the ranking, so one step back has to end at the ranking and not at
// whatever came before it.
TEST_F(RankingTest, comesBackFromTheRewardsOfTheArenasEvent) {
    open(new RankingScene(Rankings::event(standing(AllianceRank::Event::Arena))), "ranking-rumble");
    tap(278, 408, 2);
    ASSERT_TRUE(dynamic_cast<RewardsScene*>(screen()));
    tap(20, 412, 2);
    EXPECT_TRUE(dynamic_cast<RankingScene*>(screen()));
}

TEST_F(RankingTest, goesThroughTenThousandPlaces) {
    server.takePaths();
    show(new RankingScene(Rankings::boardGame(4)));
    // takePaths() empties the record each time, so the sum is kept here. The wait ends at exactly
    // ten requests, and the last line of the test makes sure that no eleventh follows.
    size_t asked = 0;
    EXPECT_TRUE(phone.runUntil([&] { return (asked += server.takePaths().size()) == 10; }, 20))
        << asked;
    phone.run(2);
    lookTidy("ranking-league-top");
    EXPECT_TRUE(isShown("このリーグには所属していません"));
    EXPECT_TRUE(server.takePaths().empty());
}

TEST_F(RankingTest, explainsTheLeaguesOnTheFirstVisit) {
    MapGameSettings::setTutorialFlag(MapGameSettings::TUTORIAL_FLAG_RANKING, true);
    // Nobody taps ＯＫ between the two visits. Showing the help once is enough for it to stay away
    // the second time.
    for (const bool isFirst : {true, false}) {
        show(new RankingScene(Rankings::boardGame(2)));
        phone.run(2);
        look(isFirst ? "ranking-league-help" : "ranking-league-again");
        EXPECT_EQ(isShown("ＯＫ"), isFirst);
    }
}

TEST_F(RankingTest, tellsAllThatAPlaceGives) {
    open(new RewardsScene(RewardPages::event(standing(AllianceRank::Event::Raid))),
         "rewards-raid-players");
    // A tap on a row opens the details of its rewards over the list, and the button closes only
    // them.
    tap(100, 250);
    lookTidy("rewards-details");
    EXPECT_TRUE(comesToShow("報酬詳細"));
    tap("閉じる");
    EXPECT_FALSE(isShown("報酬詳細"));
}

TEST_F(RankingTest, showsWhatEachEventGives) {
    using Event = AllianceRank::Event;
    // The second argument of RewardPages::event() picks the tab: 0 opens the raid's page on the
    // alliance's ranks, and without it the page begins with the players. Each text appears only if
    // the right rows were read and put into words.
    const struct {
        const char* name;
        std::function<RewardsPage()> create;
        const char* text;
    } cases[] = {
        {"arena-challenges", [] { return RewardPages::arena(ArenaRewardsTab::Challenges); },
         "挑戦権を使用して３回参加"},
        {"arena-places", [] { return RewardPages::arena(ArenaRewardsTab::Running); },
         "１０１位〜１０００位"},
        {"party", [] { return RewardPages::grandParty(1, 3); }, "５勝"},
        {"raid-alliance", [] { return RewardPages::event(standing(Event::Raid), 0); },
         "D1 ランク(上位75%〜)"},
        {"raid-players", [] { return RewardPages::event(standing(Event::Raid)); }, "101〜1000位"},
        {"rumble", [] { return RewardPages::event(standing(Event::Arena)); }, "101〜1000位"},
        {"festival", [] { return RewardPages::festival(kOver); }, "４〜１００位"},
        {"league", [] { return RewardPages::leagueRanking(2); }, "101位 〜 1000位"},
        {"league-points", [] { return RewardPages::leaguePoints(2); }, "6000 pt"}};
    for (const auto& [name, create, text] : cases) {
        SCOPED_TRACE(name);
        open(new RewardsScene(create()), std::string("rewards-") + name);
        EXPECT_TRUE(isShown(text));
    }
}

}  // namespace
