/*
 * Follows arena fights from the opening through the report to the settlement of those broken off,
 * against a made-up server. A fight is kept on the device before its end is known, and each answer
 * decides whether that record stays, goes or is handed to the Settlement as a number. The tests
 * therefore check both the result of a request and what is stored afterwards. Rival fights and
 * grand party matches have separate records and read the same status differently.
 */
#include <gtest/gtest.h>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/FightKind.h"
#include "data/arena/FightOutcome.h"
#include "data/arena/GrandParty.h"
#include "data/arena/OpenFight.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/HeldTickets.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/KorvelCommon.h"
#include "tests/kit/NewPlayer.h"

namespace {

class ArenaFightsTest : public NewPlayer {
protected:
    // The version is shared by the whole program. Restoring it here also covers a test that stops
    // halfway.
    ~ArenaFightsTest() override { KorvelCommon::m_application_version = m_version; }

    // Until it has ended; the player gives up whatever he may.
    template <class Request>
    void ask(const Request& request) {
        // Turns a request with a callback into a call that waits. Each popup is answered with
        // abort, and a popup that offers nothing but a retry fails the test, as it would come
        // again and again. If nothing happens within the limit of 60, the loop ends and the check
        // below fails.
        bool hasEnded = false;
        request([&hasEnded] { hasEnded = true; });
        while (!hasEnded && phone.runUntil([&] { return hasEnded || overlay.popup; }, 60)) {
            if (overlay.popup) {
                const bool canGiveUp = overlay.popup->buttons != POPUP_BUTTON_RETRY;
                ASSERT_TRUE(canGiveUp);
                overlay.press(POPUP_BUTTON_ABORT);
            }
        }
        EXPECT_TRUE(hasEnded);
    }
    FightOpening open(const FightUnderWay& fight) {
        FightOpening end = FightOpening::Open;
        ask([&](const std::function<void()>& ended) {
            openFight(
                fight, [](const std::string&) { return true; }, agent,
                [&end, ended](RZHttpAgent&, FightOpening result, const FightUnderWay&) {
                    // The callback holds its own copy of ended, since the answer comes when the
                    // outer function has long returned. The result goes into a local of open,
                    // which is still there because ask waits.
                    end = result;
                    ended();
                });
        });
        return end;
    }
    std::pair<ASYNC_RESULT, FightOutcome> report(const ArenaFightRecord& fight) {
        std::pair<ASYNC_RESULT, FightOutcome> end;
        ask([&](const std::function<void()>& ended) {
            FightOutcome::report(
                fight, agent,
                [&end, ended](RZHttpAgent&, ASYNC_RESULT result, const FightOutcome& outcome) {
                    end = {result, outcome};
                    ended();
                });
        });
        return end;
    }

    const std::string m_version = KorvelCommon::m_application_version;
};

}  // namespace

// Decks count from 0 here and from 1 for the server, so deck 2 is sent as 3, and for type 5 as 43.
TEST(ArenaFights, AreOpenedByTheirOwnWords) {
    ArenaFightRecord fight{.type = 1, .userCode = "abc", .deck = 2};
    EXPECT_EQ(getStartBody(fight), R"({"user_code":"abc","activate_deck_position":3})");
    fight.type = 2;
    fight.stageId = 12;
    EXPECT_EQ(getStartBody(fight),
              R"({"user_code":"abc","zurovez_eraro_stage_id":12,"activate_deck_position":3})");
    EXPECT_EQ(getStartBody(ArenaFightRecord{.type = 5, .npcId = 17, .deck = 2}),
              R"({"pirates_npc_user_id":17,"activate_deck_position":43})");
    // Deck 3 is the first of the second party, hence position 2. Fight 1 is fought by the crew at
    // order[1], which is 2 and is sent as 3.
    GrandPartyMatch match{.matchId = 77, .fight = 1, .firstDeck = 3, .order = {0, 2, 1}};
    match.rival.userCode = "abc";
    EXPECT_EQ(getStartBody(match),
              R"({"user_code":"abc","user_pirates_gp_party_position":2,"deck_position":3,)"
              R"("user_zurovez_eraro_gp_match_id":77})");
}

TEST_F(ArenaFightsTest, OutliveTheGame) {
    // Long enough to show that a big record comes back whole.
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

    // Each crew fights once, so an order that names crew 0 twice can't be. Loading such a match
    // gives nothing and also empties the stored data.
    match.order = {0, 0, 2};
    match.keep();
    EXPECT_FALSE(GrandPartyMatch::load()) << "what can't be counts as none";
    EXPECT_TRUE(RecoverModel::load(RecoverModel::ZUROVEZ_ERARO_GP_MATCH).data.empty());
}

TEST_F(ArenaFightsTest, OfAnotherVersionAreLeftToTheSettlement) {
    // Type 2 is left to the arena alone, types 5 and 4 also to the event. Type 2 has to come
    // first, because nothing in the loop clears the event's number that the other two set.
    for (const auto& [type, arena, event] :
         {std::tuple(2, 42, 0), std::tuple(5, 42, 42), std::tuple(4, 42, 42)}) {
        KorvelCommon::m_application_version = "older";
        ArenaFightRecord{.number = 42, .type = type}.keep();
        KorvelCommon::m_application_version = m_version;
        // Takes a record of another version away and leaves its number with the Settlement, by
        // which the server can still be asked.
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
    // A failed settlement must keep the number, or the fight could never be named again.
    server.answer("/zurovez_eraro/lose_unfinished", {.status = 500});
    EXPECT_EQ(settle(), ASYNC_RESULT_FAILURE);
    EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Arena), 42);
    server.answer("/zurovez_eraro/lose_unfinished",
                  {.body = R"({"zurovez_eraro_stage_id":3,"pirates_add_ranking_point":5,)"
                           R"("pirates_add_ticket":2,"result_type":2})"});
    // Forgets the requests so far, so that the front one below belongs to the next settlement.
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

// What was broken off is told of again until the server has taken it up.
TEST_F(ArenaFightsTest, StayNumberedAfterAnEmptyAnswer) {
    Settlement::setBrokenOff(ArenaHome::Arena, 42);
    UserConditionModel::updateZurovezEraroGpLostMatchId(43);
    // Makes both visits that can name a lost fight, the arena's and the grand party's, and returns
    // the two numbers that are left.
    const auto visit = [this](const std::string& answer) {
        server.answer("/zurovez_eraro/lose_unfinished", {.body = answer});
        server.answer("/zurovez_eraro_gp", {.body = answer});
        runToEnd([this](const AsyncCallback& done) {
            Settlement::settle(ArenaHome::Arena, agent, done);
        });
        runToEnd(
            [this](const AsyncCallback& done) { GrandParty::getInstance().fetch(agent, done); });
        return std::pair(Settlement::getBrokenOff(ArenaHome::Arena),
                         UserConditionModel::getZurovezEraroGpLostMatchId());
    };
    // An empty list isn't taken as an answer to the question, so both numbers stay. An empty
    // object is, and clears them.
    EXPECT_EQ(visit("[]"), std::pair(42L, 43L));
    EXPECT_EQ(visit("{}"), std::pair(0L, 0L));
}

// A rival fight is refused by 400, 403, 404 or a readable answer without a fight, a match just by
// 400. Whatever is unclear, such as 429, 500 or a page instead of data, leaves the fight to be
// tried again.
TEST_F(ArenaFightsTest, EndOnlyIfTheServerRefusesThem) {
    using End = FightOpening;
    const struct {
        int status;
        const char* body;
        End rival;
        End match;
    } cases[] = {
        {400, "", End::Refused, End::Refused},
        {403, "", End::Refused, End::Unreachable},
        {404, "", End::Refused, End::Unreachable},
        {429, "", End::Unreachable, End::Unreachable},
        {450, "", End::NewsFirst, End::NewsFirst},
        {500, "", End::Unreachable, End::Unreachable},
        {200, "{}", End::Refused, End::Unreachable},
        {200, "<html>", End::Unreachable, End::Unreachable},
    };
    for (const auto& [status, body, rival, match] : cases) {
        SCOPED_TRACE(std::to_string(status) + body);
        for (const char* const path :
             {"/zurovez_eraro_battles/start", "/zurovez_eraro_gp_matches/battle_start"}) {
            server.answer(path, {.status = status, .body = body});
        }
        EXPECT_EQ(open({.fight = {.type = 2, .userCode = "abc", .deck = 0}}), rival);
        // Nothing here keeps the record by hand: opening does so itself, and a refusal alone
        // removes it.
        EXPECT_EQ(ArenaFightRecord::load().has_value(), rival != End::Refused);
        EXPECT_EQ(open(FightUnderWay::of({.rival = {.userCode = "abc"}})), match);
        EXPECT_EQ(GrandPartyMatch::load().has_value(), match != End::Refused);
    }
}

// A 403 is final and drops the record. After news, a 460 or an answer without a result, the report
// is still owed, so the record stays.
TEST_F(ArenaFightsTest, AreReportedUntilTheServerHasTakenOrRefusedThat) {
    const ArenaFightRecord fight{.number = 7, .type = 2, .report = "{}"};
    const struct {
        int status;
        const char* body;
        ASYNC_RESULT end;
        bool isKept;
    } cases[] = {
        {403, "", ASYNC_RESULT_FAILURE, false},
        {450, "", ASYNC_RESULT_IMPORTANT_NEWS, true},
        {460, "", ASYNC_RESULT_FAILURE, true},
        {200, "{}", ASYNC_RESULT_FAILURE, true},
    };
    for (const auto& [status, body, end, isKept] : cases) {
        SCOPED_TRACE(status);
        // Kept anew for each case, since a refusal has removed it.
        fight.keep();
        server.answer("/zurovez_eraro_battles/finish", {.status = status, .body = body});
        const auto [result, outcome] = report(fight);
        EXPECT_EQ(result, end);
        EXPECT_EQ(outcome.isRefused, !isKept);
        EXPECT_EQ(ArenaFightRecord::load().has_value(), isKept);
    }
}

// The next visit names a fight that maintenance has ended; else it would count as lost.
TEST_F(ArenaFightsTest, AreNamedOrReportedAgainAfterMaintenance) {
    const ArenaFightRecord fight{.number = 7, .type = 2, .report = "{}"};
    server.answer("/zurovez_eraro_battles/finish", {.status = 503});
    // Without the lessons the fight stays as a record to be reported again. Once they are known to
    // be finished, the record goes and number 7 is left for the next visit to name. The case
    // without them has to come first, as ArenaLessons is shared and would remember the answer.
    for (const bool hasLearnedAll : {false, true}) {
        SCOPED_TRACE(hasLearnedAll);
        if (hasLearnedAll) {
            server.answer("/pirates_tutorial",
                          {.body = R"({"progress":null,"facility_progress":null})"});
            runToEnd([this](const AsyncCallback& done) {
                ArenaLessons::getInstance().fetch(agent, done);
            });
        }
        fight.keep();
        EXPECT_EQ(report(fight).first, ASYNC_RESULT_FAILURE);
        EXPECT_EQ(ArenaFightRecord::load().has_value(), !hasLearnedAll);
        EXPECT_EQ(Settlement::getBrokenOff(ArenaHome::Arena), hasLearnedAll ? 7 : 0);
    }
}

TEST_F(ArenaFightsTest, CountAnErrandsTicketsOnce) {
    // The 30 tickets are already the new total, with the errand's 8 in it. Adding the gift would
    // make 38, so it is listed among the gifts but not counted again.
    server.answer("/zurovez_eraro_battles/finish",
                  {.body = R"({"result_type":1,"battle_type":2,"pirates_ticket":30,
                               "errand_bonuses":{"10":[{"errand_bonus":
                                   {"content_type":"item_pirates_ticket","quantity":8}}]}})"});
    const auto [result, outcome] = report({.number = 7, .type = 2, .report = "{}"});
    EXPECT_EQ(result, ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(outcome.gifts.size(), 1u);
    EXPECT_EQ(HeldTickets::arenaTickets().count(), 30);
}

// Opening a fight also makes its crew the active one of its kind: type 2 sets that of Attack, type
// 5 that of AssaultRumble.
TEST_F(ArenaFightsTest, ChooseTheCrewForGood) {
    server.answer("/zurovez_eraro_battles/start",
                  {.body = R"({"user_zurovez_eraro_battle_id":5})"});
    server.answer("/zurovez_eraro_battles/execute", {.body = "{}"});
    EXPECT_EQ(open({.fight = {.type = 2, .userCode = "abc", .deck = 2}}), FightOpening::Open);
    EXPECT_EQ(open({.fight = {.type = 5, .npcId = 1, .deck = 4}}), FightOpening::Open);
    // As after a restart.
    AccountCache::emptyAll();
    ArenaDecks::getInstance().load();
    EXPECT_EQ(ArenaDecks::getInstance().getActive(ArenaKind::Attack), 2u);
    EXPECT_EQ(ArenaDecks::getInstance().getActive(ArenaKind::AssaultRumble), 4u);
}

// The same may be won on the next day, too.
TEST_F(ArenaFightsTest, OfTheDefenceAreToldAgainOnceTheyAreCollected) {
    ArenaPlayer& player = ArenaPlayer::getInstance();
    const auto visit = [&](const std::string& defences) {
        server.answer(
            "/zurovez_eraro",
            {.body = R"({"user_pirates_record":{"defense_battle_win_info":)" + defences + "}}"});
        runToEnd([&](const AsyncCallback& done) { player.fetch(agent, done); });
    };
    // The server sends the same words for wins already told and for equal ones won later, so the
    // text alone can't tell them apart.
    const std::string won = R"({"zurovez_eraro_stage_id":3,"defense_battle_win_count":2})";
    server.answer("/zurovez_eraro/add_defense_battle_win_pirates_ticket", {.body = "{}"});
    visit(won);
    EXPECT_FALSE(player.get().defences.wasTold());
    player.get().defences.noteTold();
    visit(won);
    EXPECT_TRUE(player.get().defences.wasTold()) << "they couldn't be collected";
    // A collection ends what was told, and the same wins then count as new.
    runToEnd([&](const AsyncCallback& done) { player.collectDefences(agent, done); });
    visit(won);
    EXPECT_FALSE(player.get().defences.wasTold());
    // The answer to the collection may be lost.
    player.get().defences.noteTold();
    // An answer without wins shows that they were collected, even if the reply to that was lost,
    // so it also ends what was told.
    visit("{}");
    visit(won);
    EXPECT_FALSE(player.get().defences.wasTold());
}

// The sign that a fight is gone differs: 404 for a rival, 400 for a grand party, where 404 says
// nothing. Whatever is doubtful is Unknown, so that a fight isn't given up because of a server's
// trouble.
TEST_F(ArenaFightsTest, AreGoneOnlyIfTheServerSaysSo) {
    const auto ask = [this](FightType type, int status) {
        server.answer(type == FightType::GrandParty ? "/zurovez_eraro_gp_matches/exist"
                                                    : "/zurovez_eraro_battles/exist",
                      {.status = status});
        std::optional<SessionState> answer;
        fightStillExists(type, 5, agent,
                         [&answer](RZHttpAgent&, SessionState state) { answer = state; });
        // An answer that never comes fails here. The Unknown below just keeps the empty value from
        // being read.
        EXPECT_TRUE(phone.runUntil([&answer] { return answer.has_value(); }, 60));
        return answer.value_or(SessionState::Unknown);
    };
    EXPECT_EQ(ask(FightType::Rival, 200), SessionState::Exists);
    EXPECT_EQ(ask(FightType::Rival, 404), SessionState::Gone);
    EXPECT_EQ(ask(FightType::GrandParty, 400), SessionState::Gone);
    EXPECT_EQ(ask(FightType::GrandParty, 404), SessionState::Unknown);
    EXPECT_EQ(ask(FightType::Rival, 500), SessionState::Unknown);
}
