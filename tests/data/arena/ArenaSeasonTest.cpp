/*
 * Fills the master tables with five stages of one season and checks what the shared ArenaSeason
 * makes of them as the server's clock moves. A test moves the clock first, then calls set with the
 * season and whether the player is in the final, and reads stage, state and rules after that.
 * ArenaRules is tried apart from the season, on JSON of its own, to see whose effects add up.
 */
#include "data/arena/ArenaSeason.h"

#include "data/arena/ArenaPlayer.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using State = ArenaSeason::State;

class ArenaSeasonTest : public MasterTest {
protected:
    // Four hours of matches, one of counting, one of pause; the last two stages side by side.
    ArenaSeasonTest() {
        Login::setServerTime(kNow);
        constexpr int kHour = 3600;
        for (int number = 1; number <= 5; ++number) {
            // The stages start at hours 0, 6, 12, 18 and 18 again: for number 5 the minimum is 4,
            // and (4 - 1) * 6 = 18.
            const int start = (std::min(number, 4) - 1) * 6;
            std::string times;
            for (const int hour : {start, start + 4, start + 5, start + 6}) {
                // Each time brings its own comma, so the four can follow effectsJson directly and
                // fill the last four columns.
                times += "," + std::to_string(kNow + hour * kHour);
            }
            // The id is 10 + number and the description the number itself, so 15 or "5" tells
            // which stage was taken.
            addRows<MstZurovezEraroStageModel>(
                "serverId, zurovezEraroId, stageNum, dailyMaxBattleCount, effectsJson, startAt, "
                "rivalMatchEndAt, aggregationEndAt, endAt",
                "(" + std::to_string(10 + number) + ", 1, " + std::to_string(number) +
                    ", 3, '{\"description\":\"" + std::to_string(number) + "\"}'" + times + ")");
        }
    }
    ~ArenaSeasonTest() override { AccountCache::emptyAll(); }

    static void moveTo(double hour) {
        Login::setServerTime(kNow + static_cast<int64_t>(hour * 3600));
    }

    ArenaSeason& season = ArenaSeason::getInstance();
};

}  // namespace

TEST_F(ArenaSeasonTest, KnowsWhatTheStageIsAt) {
    // A limit belongs to what follows it: at exactly 4 the counting has begun, at exactly 5 the
    // pause. After stage 4 no other starts, so its pause lies between seasons.
    const std::vector<std::tuple<double, int, State>> moments{
        {0, 1, State::Matches},    {3.9, 1, State::Matches},
        {4, 1, State::Counting},   {5, 1, State::BetweenPhases},
        {6.1, 2, State::Matches},  {17.5, 3, State::BetweenPhases},
        {18.1, 4, State::Matches}, {23.5, 4, State::BetweenSeasons},
        {25, 0, State::None}};
    for (const auto& [hour, number, state] : moments) {
        moveTo(hour);
        season.set(1, false);
        EXPECT_EQ(season.getStageNum(), number) << hour;
        EXPECT_EQ(season.getState(), state) << hour;
    }
}

TEST_F(ArenaSeasonTest, LetsFinalistsPlayByTheRulesOfTheFinal) {
    moveTo(19);
    season.set(1, true);
    EXPECT_EQ(season.getStageId(), 15);
    EXPECT_EQ(season.getRules().getDescription(), "5");
    season.set(1, false);
    EXPECT_EQ(season.getRules().getDescription(), "4");
    // Three a day less one leaves 2; with 7 fought the difference would be -4, but 0 must come
    // out.
    EXPECT_EQ(season.getBattlesLeft(1), 2);
    EXPECT_EQ(season.getBattlesLeft(7), 0);
    // Time goes on without the server.
    moveTo(30);
    // The stage ended at hour 24 and set isn't called again, so the getters have to look at the
    // clock themselves.
    EXPECT_EQ(season.getBattlesLeft(0), 0);
    EXPECT_EQ(season.getRules().getDescription(), "");
}

TEST(ArenaRules, AddUpForWhomTheyConcern) {
    const ArenaRules rules(R"({"description":"!","data":[
        {"target":{"trademarks":[1]},"effect":{"type":3,"value":100}},
        {"target":{"trademarks":[1]},"effect":{"type":3,"value":50}},
        {"target":{"character_types":[3],"character_tags":[5000000000]},"effect":{"type":1,"value":7}},
        {"trigger":{"type":30},"effect":{"type":5,"value":9}},
        {"trigger":{"type":31},"effect":{"type":5,"value":90}},
        {"trigger":{"type":29},"effect":{"type":5,"value":900}},
        {"effect":{"type":9,"value":1}}]})");
    CharacterDataLite one;
    one.attribute = 1;
    EXPECT_EQ(rules.getEffects(one).health, 150);
    EXPECT_EQ(rules.getEffects(one).attackDamage, 0);
    EXPECT_EQ(rules.getEffects(one).speed, 0);
    // Of the three triggers only type 30 counts, and only if asked for: 9, not 99 or 999.
    EXPECT_EQ(rules.getEffects(one, true).speed, 9);
    CharacterDataLite other;
    other.subCharacterType = 3;
    EXPECT_EQ(rules.getEffects(other).health, 0);
    EXPECT_EQ(rules.getEffects(other).attackDamage, 7);
    // A type or a tag is enough, both aren't needed. The tag is too big for 32 bits.
    other.subCharacterType = 0;
    other.characterTagIds = {5'000'000'000};
    EXPECT_EQ(rules.getEffects(other).attackDamage, 7);
    EXPECT_EQ(ArenaRules("no JSON").getEffects(one, true).health, 0);
}
