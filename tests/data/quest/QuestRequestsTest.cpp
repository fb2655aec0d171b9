/*
 * Sends the quest requests to a test server and checks what the game makes of good, broken,
 * refused and lost replies. A test sets the server's answer for a path, starts the request and
 * lets the phone run until the callback comes, pressing the buttons of popups on the way. The
 * payment for continuing a battle takes two steps: confirm yields a transaction id, and execute
 * spends it. Other tests cover the download of the player's quest records, the opening of old
 * events and the reading of a partner's deck.
 */
#include "data/quest/QuestRequests.h"

#include <gmock/gmock.h>

#include "data/deck/PartnerDeck.h"
#include "data/event/EventOpenDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstEventOpen.h"
#include "db/master/MstQuest.h"
#include "db/models/Rows.h"
#include "db/models/user/UserQuestModel.h"
#include "sample/server/Player.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;

class QuestRequestsTest : public NewPlayer {
protected:
    // The data managers used here are singletons and outlive a test, so the account's data is
    // emptied after each one.
    ~QuestRequestsTest() override { AccountCache::emptyAll(); }

    // Runs a request to its end and returns what its callback was given. Popups are confirmed with
    // OK until the answer comes; the loop also ends when the game is at the title without a popup,
    // or when nothing happens within the limit of 20. Without an answer the test fails and a
    // default value is returned, so the caller can go on.
    template <class Answer, class Request>
    Answer ask(Request request) {
        std::optional<Answer> answer;
        // The answer is held by reference, so the callback has to come before this method returns.
        request([&answer](Answer given) { answer = std::move(given); });
        while (phone.runUntil([&] { return answer || overlay.popup || overlay.isAtTitle; }, 20) &&
               overlay.popup && !answer) {
            overlay.press(POPUP_BUTTON_OK);
        }
        EXPECT_TRUE(answer);
        return answer.value_or(Answer());
    }

    MasterDatabases m_master;
};

TEST_F(QuestRequestsTest, ContinueALostBattleOnlyWithAPayment) {
    using Payment = std::pair<int, int64_t>;
    // A reply of 200 is not enough: without a transaction id there is nothing to execute, and it
    // counts as a failure. Both failing cases hand over -1 as the id.
    const struct {
        int status;
        const char* body;
        Payment expected;
    } kCases[] = {{200, R"({"transaction_id":8})", {ASYNC_RESULT_SUCCESS, 8}},
                  {200, "{}", {ASYNC_RESULT_FAILURE, -1}},
                  {450, "{}", {ASYNC_RESULT_IMPORTANT_NEWS, -1}}};
    for (const auto& [status, body, expected] : kCases) {
        server.answer("/quest_continues/confirm", {.status = status, .body = body});
        const auto payment = ask<Payment>([&](const auto& done) {
            QuestRequests::confirmContinueQuest(
                agent, [done](RZHttpAgent&, ASYNC_RESULT result, int64_t id) {
                    done({result, id});
                });
        });
        EXPECT_EQ(payment, expected) << status << body;
    }
    // The body of the first reply is cut off and can't be read. The status alone decides, since
    // reporting a failure would tell a player who has paid that he has not.
    const std::tuple<int, const char*, int> kExecutions[] = {
        {200, "{", ASYNC_RESULT_SUCCESS},  // the player has paid
        {400, "{}", ASYNC_RESULT_FAILURE}};
    TutorialProgress::set(TutorialProgress::kAllDone);
    // This is the figure that the phone shows as magic stones. It must be 3 after either reply,
    // also when the reply itself carries no figures.
    server.setUserValue("dpoint", 3);
    for (const auto& [status, body, expected] : kExecutions) {
        server.answer("/quest_continues/execute", {.status = status, .body = body});
        EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                      QuestRequests::executeContinueQuest(8, 5, agent, done);
                  }),
                  expected)
            << status;
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(), 3) << status;
    }
}

// The jewel is gone, and the server refuses the same payment, also to a game that was started anew
// before it had the answer.
TEST_F(QuestRequestsTest, ContinueABattleWhosePaymentWasAnsweredToNobody) {
    TutorialProgress::set(TutorialProgress::kAllDone);
    // Gives the phone the balance from before the payment, so that a later one can differ from it.
    UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
    // A refusal alone doesn't tell whether the payment went through; the server's balance does. If
    // it fell by one, the battle continues, if it is unchanged, the attempt failed, and if it
    // can't be fetched, the result is unexpected. The first two cases press Retry in the same
    // game, the others meet the refusal at once.
    const struct {
        bool wasTriedHere;
        bool isPaid;
        bool areFiguresKnown;
        int end;
    } cases[]{{true, true, true, ASYNC_RESULT_SUCCESS},
              {true, false, true, ASYNC_RESULT_FAILURE},
              {false, true, true, ASYNC_RESULT_SUCCESS},
              {false, false, true, ASYNC_RESULT_FAILURE},
              {false, true, false, ASYNC_RESULT_UNEXPECTED}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        server.answer("/quest_continues/confirm", {.body = R"({"transaction_id":8})"});
        ASSERT_EQ(ask<int64_t>([&](const auto& done) {
                      QuestRequests::confirmContinueQuest(
                          agent, [done](RZHttpAgent&, ASYNC_RESULT, int64_t id) { done(id); });
                  }),
                  8);
        const std::string path = "/quest_continues/execute";
        if (each.wasTriedHere) {
            // Fails only the first attempt, which brings up the popup with Retry.
            server.answer(path, {.status = 503, .times = 1});
        }
        // Sets both sides of a late refusal: isPaid counts as 1 or 0 and is taken from the
        // balance, and the next execute gets a 400.
        const auto refuse = [&] {
            server.setUserValue("dpoint", server.userValue("dpoint") - each.isPaid);
            server.answer(path, {.status = 400, .body = "{}", .times = 1});
        };
        // A game started anew meets the refusal on its first request, so it is set before sending.
        // In the other cases it must wait until the 503 has been heard, or the two answers would
        // compete for the same request.
        if (!each.wasTriedHere) {
            refuse();
        }
        if (!each.areFiguresKnown) {
            server.answer("/users/mydata.json", {.status = 400, .body = "{}", .times = 1});
        }
        std::optional<int> end;
        QuestRequests::executeContinueQuest(
            8, 5, agent, [&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; });
        const auto hears = [&] { return overlay.popup || end; };
        if (each.wasTriedHere) {
            ASSERT_TRUE(phone.runUntil(hears, 20));
            refuse();
            overlay.press(POPUP_BUTTON_RETRY);
        }
        // Confirms whatever popups are left until the result is in. It also stops if neither comes
        // in time, and then end stays empty and the comparison fails.
        while (phone.runUntil(hears, 20) && !end) {
            overlay.press(POPUP_BUTTON_OK);
        }
        EXPECT_EQ(end, each.end);
    }
}

TEST_F(QuestRequestsTest, TellABattleThatIsGoneFromAServerThatIsDown) {
    // Only a 404 proves that the battle is gone. A 500 says nothing about it, so the state stays
    // unknown.
    const std::pair<int, SessionState> kCases[] = {
        {200, SessionState::Exists}, {404, SessionState::Gone}, {500, SessionState::Unknown}};
    for (const auto& [status, expected] : kCases) {
        server.answer("/quests/exist.json", {.status = status, .body = "{}"});
        const auto state = ask<SessionState>([&](const auto& done) {
            QuestRequests::checkQuestSessionExpiration(
                agent, 5, 0, [done](RZHttpAgent&, SessionState answer) { done(answer); });
        });
        EXPECT_EQ(state, expected) << status;
    }
}

TEST_F(QuestRequestsTest, KeepThePlayersQuestsWhenADownloadBreaksOff) {
    addRows<masterdb3::MstQuest>("questId, areaId, enable", "(1, 1, 1), (2, 1, 1), (3, 1, 1)");
    // A record from before the download, for a quest that neither page contains. It shows whether
    // the old records were replaced.
    addRows<korveldb::UserQuest>("areaId, questId, clearCount", "(1, 3, 7)");
    // Both pages announce a total of 2, so the first one alone is not a complete download.
    const auto page = [](int quest) {
        return R"({"page_total":2,"user_quest_libraries":[{"area_id":1,"quest_id":)" +
               std::to_string(quest) + R"(,"clear_counter":2}]})";
    };
    const auto quests = [] {
        return findRows<korveldb::UserQuest>()
            .orderBy(korveldb::UserQuest::QuestId)
            .all(&korveldb::UserQuest::questId);
    };
    const std::string path = "/user_quest_libraries.json";
    const auto sync = [&] {
        return runToEnd(
            [&](const AsyncCallback& done) { QuestRequests::syncUserQuest(agent, done); });
    };
    server.answer(path + "?page=1", {.body = page(1)});
    server.answer(path + "?page=2", {.status = 400});
    EXPECT_EQ(sync(), ASYNC_RESULT_FAILURE);
    // Page 1 had arrived by then, but its quest 1 must not be stored and quest 3 must not be lost.
    EXPECT_THAT(quests(), ElementsAre(3));
    server.answer(path + "?page=2", {.body = page(2)});
    EXPECT_EQ(sync(), ASYNC_RESULT_SUCCESS);
    // The full download replaces the records instead of adding to them: quest 3 is gone.
    EXPECT_THAT(quests(), ElementsAre(1, 2));
}

TEST_F(QuestRequestsTest, TellWhomTheBestTakeAlong) {
    server.answer("/quests/7/top_rank_used_characters",
                  {.body = R"({"top_rank_used_leader_character_ids":[3,4]})"});
    const auto characters = ask<QuestRequests::CaptureCharacters>([&](const auto& done) {
        QuestRequests::requestEveryesCaptureCharacter(
            7, agent,
            [done](RZHttpAgent&, ASYNC_RESULT, const auto& characters) { done(characters); });
    });
    EXPECT_THAT(characters.leaderIds, ElementsAre(3, 4));
    // The reply has no list of members, which gives an empty list and not an error.
    EXPECT_TRUE(characters.memberIds.empty());
}

TEST_F(QuestRequestsTest, OpenOldEventsForPoints) {
    // The category leads to id 12, which is the number in the path of the execute request below.
    addRows<masterdb9::MstEventOpen>("serverId, category, requiredPoint",
                                     "(12, 'ColosseumChaos', 3)");
    auto& opens = EventOpenDataManager::getInstance();
    server.answer("/event_opens/user_info",
                  {.body = R"({"current_event_open_point":5,"max_event_open_point":9,)"
                           R"("user_event_open_recover_item_num":2})"});
    EXPECT_EQ(runToEnd([&](const AsyncCallback& done) { opens.syncReprintPointInfo(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(opens.getPoint(), 5);
    EXPECT_EQ(opens.getRecoverItemCount(), 2);

    EventOpenInfo boss;
    boss.type = getEventOpenType("ColosseumChaos");
    boss.targetId = 70;
    server.answer("/event_opens/12/execute",
                  {.body = R"({"current_event_open_point":2,"max_event_open_point":9,)"
                           R"("current_user_event_opens":[{"colosseum_group_boss_id":70,)"
                           R"("end_at":"2099/11/16 00:00:00"}]})"});
    // Takes away the request of the sync, so that the body read below belongs to the opening.
    server.takeRequests();
    EXPECT_EQ(
        runToEnd([&](const AsyncCallback& done) { opens.reprintEventOpen(boss, agent, done); }),
        ASYNC_RESULT_SUCCESS);
    // The type decides which field carries targetId; the other one is sent as null.
    EXPECT_EQ(server.takeRequests().back().body,
              R"({"event_id":null,"colosseum_group_boss_id":70})");
    EXPECT_EQ(opens.getPoint(), 2);
    EXPECT_TRUE(opens.isOpenColosseum(70));
}

TEST_F(QuestRequestsTest, ReadThePartnersCrew) {
    // Character 13 has 21 and 22 as versus children, and the room below picks 22.
    addRows<masterdb::MstCharacter>("serverId, groupId, versusChildCharacterIds, versusSkillId",
                                    "(11, 11, '', 0), (13, 13, '[21,22]', 0), (21, 0, '', 9),"
                                    "(22, 0, '', 9)");
    // Positions count from 1 here and from 0 in the deck. The last three entries must not take a
    // place: one has no character, one no position, and one has position 7.
    const JsonTree room(R"({"position":2,"ship_id":7,"user_deck_characters":[
        {"position":1,"user_character":{"id":1,"character_id":11}},
        {"position":2,"user_character":{"id":2,"character_id":13},"versus_child_character_id":22,
         "support_user_character":{"id":3,"character_id":11}},
        {"position":3,"user_character":null},
        {"user_character":{"id":4,"character_id":11}},
        {"position":7,"user_character":{"id":5,"character_id":11}}]})");
    const PartnerDeck partner = PartnerDeck::read(room);
    EXPECT_EQ(partner.position, 2);
    EXPECT_EQ(partner.deck.getShipId(), 7);
    EXPECT_EQ(partner.deck.getCharacterData(0)->userCharacterId, 1u);
    // The chosen child stands in for character 13 in the deck.
    EXPECT_EQ(partner.deck.getCharacterData(1)->characterId, 22);
    EXPECT_EQ(partner.deck.getSupportCharacterData(1)->userCharacterId, 3u);
    EXPECT_EQ(partner.deck.getCharacterPosition(0), 2) << "nobody else has a place";
}

}  // namespace
