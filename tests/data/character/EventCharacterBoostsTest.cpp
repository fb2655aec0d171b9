/*
 * Checks which characters an event favours at the moment, by what factor, and what they cost in
 * the arena. The rows of a boost group name their event, and a group counts only if its own
 * period, the event behind it and the state of the player all agree. That state sits in singletons
 * for the trail, the login and the board game, so the tests switch it on and off around the
 * expectations, and the order of the lines matters. The last two tests cover times at which one
 * event is over or hasn't begun.
 */
#include "data/character/EventCharacterBoosts.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "data/user/Login.h"
#include "db/master/MstEventCharacterBoost.h"
#include "db/master/MstMapGameEvent.h"
#include "db/master/MstTrailEvent.h"
#include "db/master/MstZurovezEraro.h"
#include "db/master/MstZurovezEraroCharacterCost.h"
#include "db/master/MstZurovezEraroStage.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "tests/kit/MasterTest.h"

namespace {

using namespace EventCharacterBoosts;

struct EventCharacterBoostsTest : MasterTest {
    EventCharacterBoostsTest() { Login::logout(); }  // the server's clock is the phone's again
};

TEST_F(EventCharacterBoostsTest, BelongToEventsThatRunNow) {
    const std::string now = period(-100, 100);
    // period() supplies the last two columns, startAt and endAt, and the literal after it begins
    // with the bracket that closes the row. Group 6 holds broken JSON and must not disturb the
    // others.
    addRows<masterdb4::MstEventCharacterBoost>(
        "serverId, eventableType, eventableId, charactersJson, libraryCharactersJson, "
        "eventEffectsJson, questEffectsJson, startAt, endAt",
        R"((1, 'VinclaBattleEvent', 1, '{"character_ids":[5]}', '', '{"coefficient":9}', '', )" +
            period(10, 100) + R"(), (2, 'VinclaBattleEvent', 2, '{"character_ids":[5,6]}', '',
            '{"coefficient":1.5}', '', )" +
            now + R"(), (3, 'MapGameEvent', 70, '{"character_ids":[7]}', '', '{"coefficient":2}',
            '', )" +
            now + R"(), (4, 'MapGameEvent', 71, '{"character_ids":[7]}', '', '{"coefficient":3}',
            '', )" +
            now +
            R"(), (5, 'TrailEvent', 80, '{"character_ids":[8]}', '{"character_ids":[9,10]}', '',
            '{"bonus_drop":{"coefficient":1.5,"count":2}}', )" +
            now + "), (6, 'ScoreEvent', 90, '[', '', '', '', " + now +
            R"(), (7, 'TrailEvent', 81, '{"character_ids":[9]}', '', '',
            '{"trail_grid_bonus_effects":[1]}', )" +
            now + R"(), (8, 'TrailEvent', 80, '{"character_ids":[10]}', '', '',
            '{"bonus_drop":{"coefficient":2,"count":2}}', )" +
            now + ")");
    // Event 70 gets no row, so group 3 can't count although its period runs.
    addRows<masterdb5::MstMapGameEvent>("serverId, startAt, endAt, displayStartAt, displayEndAt",
                                        "(71, " + now + ", " + now + ")");
    addRows<masterdb8::MstTrailEvent>(
        "serverId, trailEventType, startAt, endAt",
        "(80, 'TrailEvent::Normal', " + now + "), (81, 'TrailEvent::Tutorial', " + now + ")");
    addRows<masterdb10::MstZurovezEraro>("serverId, startAt, endAt", "(3, " + now + ")");
    // Character 5 has a cost of 4 in season 2 and 7 in season 3, and only season 3 runs. The cost
    // of character 6 starts later than the present.
    addRows<masterdb10::MstZurovezEraroCharacterCost>(
        "serverId, zurovezEraroId, characterId, cost, startAt",
        "(1, 2, 5, 4, 915116400), (2, 3, 5, 7, 915116400), (3, 3, 6, 8, 1700000050)");

    EXPECT_EQ(getCoefficient(Event::Raid, 5), 1.5) << "the other raid hasn't begun";
    // A factor of 1 means no boost: character 7 is in no raid group.
    EXPECT_EQ(getCoefficient(Event::Raid, 7), 1);
    EXPECT_EQ(getCoefficient(6), 1.5);
    EXPECT_FALSE(isBoosted(7)) << "the server doesn't show the event";
    const JsonTree ids("[71]");
    MapGameEventDataManager::getInstance().displayableEvents.setIds(ids);
    // 3 comes from group 4 for event 71, not 2 from group 3 for event 70.
    EXPECT_EQ(getCoefficient(Event::MapGame, 7), 3);
    EXPECT_TRUE(isBoosted(7));

    // Factor times count: 1.5 * 2 for group 5.
    EXPECT_EQ(getTrailDropRate(8), 3);
    EXPECT_FALSE(findTold(8)) << "on a trail only";
    TrailRun::getInstance().setUnderWay();
    EXPECT_TRUE(findTold(8));
    // Character 6 is in a raid group, which doesn't count during a trail.
    EXPECT_FALSE(findTold(6));
    TrailRun::getInstance().forget();
    // He is a library member of group 5, whose event 80 runs. The drop bonus of that group goes to
    // its full members, so his rate below is 0.
    EXPECT_TRUE(isBoostedOnTrails(9));
    EXPECT_EQ(getTrailDropRate(9), 0) << "it only fights better";
    // 2 * 2 from group 8; as a library member of group 5 he would have no rate.
    EXPECT_EQ(getTrailDropRate(10), 4) << "of the group that he is a full member of";

    EXPECT_FALSE(getTrailBoosts().at(0).hasTrailEffects);
    // The login flag swaps the normal trail 80 for the tutorial 81, so group 7 with its grid
    // effects is the one left.
    TrailTop::getInstance().takeLogin(ServerObject(JsonTree(R"({"trail_tutee":true})")));
    EXPECT_FALSE(isBoostedOnTrails(8)) << "who is in the lesson has its trail";
    ASSERT_EQ(getTrailBoosts().size(), 1u);
    EXPECT_TRUE(getTrailBoosts()[0].hasTrailEffects);
    // TrailTop outlives the test, so a login without the flag takes the lesson back.
    TrailTop::getInstance().takeLogin(ServerObject(JsonTree("{}")));

    EXPECT_EQ(getArenaCost(5), 7) << "of this season";
    EXPECT_TRUE(isBoostedInArena(5));
    EXPECT_EQ(getArenaCost(6), -1) << "not yet";
    EXPECT_FALSE(isBoostedInArena(6));
    EXPECT_EQ(getArenaCost(7), -1);
    // Until forget() is called the arena costs are hidden, even for the season that runs.
    TrailRun::getInstance().setUnderWay();
    EXPECT_EQ(getArenaCost(5), -1) << "a trail has its own rules";
    EXPECT_FALSE(isBoostedInArena(5));
    TrailRun::getInstance().forget();
}

// Crews for a board game can be prepared from its news, before it begins.
TEST_F(EventCharacterBoostsTest, HoldForTheBoardGameWhoseNewsAreOpen) {
    const std::string now = period(-100, 100);
    addRows<masterdb4::MstEventCharacterBoost>(
        "serverId, eventableType, eventableId, charactersJson, startAt, endAt",
        "(1, 'VinclaBattleEvent', 1, '{\"character_ids\":[5]}', " + now +
            "), (2, 'MapGameEvent', 70, '{\"character_ids\":[6]}', " + now +
            "), (3, 'MapGameEvent', 71, '{\"character_ids\":[7]}', " + period(50, 100) + ")");
    // Game 70 is over but still displayed, and game 71 is displayed before it starts. Both are in
    // their display period, so start and end alone must tell them apart.
    addRows<masterdb5::MstMapGameEvent>(
        "serverId, startAt, endAt, displayStartAt, displayEndAt",
        "(70, " + period(-100, -50) + ", " + now + "), (71, " + period(50, 100) + ", " + now + ")");
    MapGameEventDataManager::getInstance().displayableEvents.setIds({70, 71});
    const auto boosted = [] {
        std::vector<int> ids{5, 6, 7};
        std::erase_if(ids, [](int id) { return !isBoosted(id); });
        return ids;
    };
    {
        // The news count as open as long as this object lives. Inside the block only the coming
        // game's crew is favoured, not the raid's; after it the raid's 5 is back and 7 is gone.
        const BoardGameNews news;
        EXPECT_EQ(boosted(), std::vector{7});
    }
    EXPECT_EQ(boosted(), std::vector{5});
}

// The last stage is over, the next season hasn't begun.
TEST_F(EventCharacterBoostsTest, CostNobodyLessBetweenTwoSeasons) {
    addRows<masterdb10::MstZurovezEraro>("serverId, startAt, endAt",
                                         "(3, " + period(-100, 100) + ")");
    addRows<masterdb10::MstZurovezEraroCharacterCost>(
        "serverId, zurovezEraroId, characterId, cost, startAt", "(2, 3, 5, 7, 915116400)");
    // Seen from now, the rival matches ended 10 seconds ago, the counting ends in 10 and the stage
    // in 20.
    addRows<masterdb10::MstZurovezEraroStage>(
        "serverId, zurovezEraroId, stageNum, rivalMatchEndAt, aggregationEndAt, startAt, endAt",
        "(1, 3, 4, " + period(-10, 10) + ", " + period(-50, 20) + ")");
    EXPECT_EQ(getArenaCost(5), 7);
    // The clock is held in microseconds, kNow is in seconds. 15 seconds on, the counting is over
    // while stage and season still run, so it is aggregationEndAt that ends the cost.
    Clock::hold((kNow + 15) * 1'000'000);
    EXPECT_EQ(getArenaCost(5), -1);
    EXPECT_FALSE(isBoostedInArena(5));
}

}  // namespace
