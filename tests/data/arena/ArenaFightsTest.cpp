#include <gtest/gtest.h>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/FightKind.h"
#include "db/models/user/RecoverModel.h"
#include "framework/core/KorvelCommon.h"
#include "tests/kit/NewPlayer.h"

namespace {

class ArenaFightsTest : public NewPlayer {
protected:
    ~ArenaFightsTest() override { KorvelCommon::m_application_version = m_version; }

    const std::string m_version = KorvelCommon::m_application_version;
};

}  // namespace

TEST(ArenaFights, AreOpenedByTheirOwnWords) {
    ArenaFightRecord fight{.type = 1, .userCode = "abc", .deck = 2};
    EXPECT_EQ(getStartBody(fight), R"({"user_code":"abc","activate_deck_position":3})");
    fight.type = 2;
    fight.stageId = 12;
    EXPECT_EQ(getStartBody(fight),
              R"({"user_code":"abc","zurovez_eraro_stage_id":12,"activate_deck_position":3})");
    EXPECT_EQ(getStartBody(ArenaFightRecord{.type = 5, .npcId = 17, .deck = 2}),
              R"({"pirates_npc_user_id":17,"activate_deck_position":43})");
    GrandPartyMatch match{.matchId = 77, .fight = 1, .firstDeck = 3, .order = {0, 2, 1}};
    match.rival.userCode = "abc";
    EXPECT_EQ(getStartBody(match),
              R"({"user_code":"abc","user_pirates_gp_party_position":2,"deck_position":3,)"
              R"("user_zurovez_eraro_gp_match_id":77})");
}

TEST_F(ArenaFightsTest, OutliveTheGame) {
    const std::string description(100'000, 'x');
    const ArenaFightRecord fight{
        .number = 42, .type = 2, .userCode = "abc", .deck = 3, .description = description};
    fight.keep();
    ASSERT_TRUE(ArenaFightRecord::load());
    EXPECT_EQ(ArenaFightRecord::load()->description, description);

    GrandPartyMatch match{.matchId = 9, .results = {1, 0, 0}, .fight = 1, .firstDeck = 21};
    match.rival.decks = {{{.characterId = 5}}, {}, {}};
    match.openFight = fight;
    match.keep();
    ASSERT_TRUE(GrandPartyMatch::load());
    EXPECT_EQ(GrandPartyMatch::load()->rival.decks[0][0].characterId, 5);
    EXPECT_EQ(GrandPartyMatch::load()->openFight.number, 42);

    match.order = {0, 0, 2};
    match.keep();
    EXPECT_FALSE(GrandPartyMatch::load()) << "what can't be counts as none";
    EXPECT_TRUE(RecoverModel::load(RecoverModel::ZUROVEZ_ERARO_GP_MATCH).data.empty());
}

TEST_F(ArenaFightsTest, OfAnotherVersionAreLeftToTheSettlement) {
    for (const auto& [type, arena, event] :
         {std::tuple(2, 42, 0), std::tuple(5, 42, 42), std::tuple(4, 42, 42)}) {
        KorvelCommon::m_application_version = "older";
        ArenaFightRecord{.number = 42, .type = type}.keep();
        KorvelCommon::m_application_version = m_version;
        ArenaFightRecord::putAwayOthers();
        EXPECT_FALSE(ArenaFightRecord::load());
        EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Arena), arena) << type;
        EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Event), event) << type;
    }
    // One of this version can go on.
    ArenaFightRecord{.number = 43, .type = 4}.keep();
    ArenaFightRecord::putAwayOthers();
    EXPECT_TRUE(ArenaFightRecord::load());

    const auto settle = [this] {
        return runToEnd([this](const AsyncCallback& done) {
            Settlement::settle(ArenaHome::Arena, agent, done);
        });
    };
    server.answer("/zurovez_eraro/lose_unfinished", {.status = 500});
    EXPECT_EQ(settle(), ASYNC_RESULT_FAILURE);
    EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Arena), 42);
    server.answer("/zurovez_eraro/lose_unfinished",
                  {.body = R"({"zurovez_eraro_stage_id":3,"pirates_add_ranking_point":5,)"
                           R"("pirates_add_ticket":2,"result_type":2})"});
    server.takeRequests();
    EXPECT_EQ(settle(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(server.takeRequests().front().body, R"({"maintenance_battle_id":42})");
    EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Arena), 0);
    EXPECT_EQ(Settlement::get(ArenaHome::Arena).tickets, 2);
    // What settles nothing leaves what is still to be told.
    server.answer("/zurovez_eraro/lose_unfinished", {.body = R"({"zurovez_eraro_stage_id":null})"});
    EXPECT_EQ(settle(), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(Settlement::get(ArenaHome::Arena).hasFight);
}

TEST_F(ArenaFightsTest, AreGoneOnlyIfTheServerSaysSo) {
    const auto ask = [this](FightType type, int status) {
        server.answer(type == FightType::GrandParty ? "/zurovez_eraro_gp_matches/exist"
                                                    : "/zurovez_eraro_battles/exist",
                      {.status = status});
        std::optional<SessionState> answer;
        fightStillExists(type, 5, agent,
                         [&answer](RZHttpAgent&, SessionState state) { answer = state; });
        EXPECT_TRUE(phone.runUntil([&answer] { return answer.has_value(); }, 60));
        return answer.value_or(SessionState::Unknown);
    };
    EXPECT_EQ(ask(FightType::Rival, 200), SessionState::Exists);
    EXPECT_EQ(ask(FightType::Rival, 404), SessionState::Gone);
    EXPECT_EQ(ask(FightType::GrandParty, 400), SessionState::Gone);
    EXPECT_EQ(ask(FightType::GrandParty, 404), SessionState::Unknown);
    EXPECT_EQ(ask(FightType::Rival, 500), SessionState::Unknown);
}
