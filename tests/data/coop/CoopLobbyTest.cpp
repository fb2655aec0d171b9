/*
 * Checks the lobby in which a host and a guest wait for each other before a co-op quest. The lobby
 * gets its news in two ways: hear() takes the state of the shared room, and answer() takes the
 * server's reply to a call. It sends nothing itself: update() lets time pass, takeCall() hands out
 * what is to be asked, and the test plays the server. Phases and ends are read back after each
 * step. Times in the rooms and states are plain counters, the room itself being of time 10.
 */
#include "data/coop/CoopLobby.h"

#include <gtest/gtest.h>

#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

namespace {

using Answer = CoopLobby::Answer;
using Call = CoopLobby::Call;
using End = CoopLobby::End;
using Phase = CoopLobby::Phase;

// The percent sign marks the place where roomWith() puts the guest. With an empty text the room
// has a host alone.
constexpr const char* kRoom =
    "{'updated_at':10,'user_coop_room':{'id':5,'quest_id':7,'host_user':{'id':1,'nickname':'A'}%}}";

std::string roomWith(const std::string& more) {
    std::string room = kRoom;
    return room.replace(room.find('%'), 1, more);
}

// What the shared database says.
struct State {
    int time = 0;
    int host = 1;
    int guest = 2;
    bool isHostReady = false;
    bool isGuestReady = false;
    int guestPosition = 62;

    std::string text() const {
        // Id 0 is written as null, which means that the seat is empty.
        const auto player = [](int id) {
            return id ? "{'id':" + std::to_string(id) + "}" : std::string("null");
        };
        return "{'user_coop_room_id':5,'updated_at':" + std::to_string(time) +
               ",'host_user':" + player(host) + ",'guest_user':" + player(guest) +
               ",'host_user_is_ready':" + (isHostReady ? "true" : "false") +
               ",'guest_user_is_ready':" + (isGuestReady ? "true" : "false") +
               ",'host_user_deck_position':61,'guest_user_deck_position':" +
               std::to_string(guestPosition) + "}";
    }
};

class CoopLobbyTest : public MasterTest {
protected:
    // The host's room is empty at first, the guest's has both players. The numbers are the own
    // user id and the own deck position.
    CoopLobby asHost{CoopRoom(Json(roomWith("")), true), 1, 62};
    CoopLobby asGuest{CoopRoom(Json(roomWith(",'guest_user':{'id':2}")), false), 2, 62};

    static void hear(CoopLobby& lobby, const State& state) { lobby.hear(Json(state.text())); }
    // The server's reply to Call::Status, which names the partner of the one who asks.
    static std::string status(int time, int partner, bool isReady) {
        return "{'updated_at':" + std::to_string(time) +
               ",'coop_user':{'id':" + std::to_string(partner) +
               "},'is_ready':" + (isReady ? "true" : "false") + ",'active_deck_index':63}";
    }
    // Steps of a tenth of a second. Answers what was to be asked meanwhile, and when.
    static std::vector<std::pair<Call, int>> wait(CoopLobby& lobby, float seconds,
                                                  bool isCovered = false) {
        std::vector<std::pair<Call, int>> calls;
        // The half rounds to the nearest step, so that 10.2f makes 102 steps even if the product
        // falls just short. Times are rounded to whole seconds: step 102 gives 10, step 1 gives 0.
        for (int i = 1; i <= static_cast<int>(seconds * 10 + 0.5f); ++i) {
            lobby.update(0.1f, isCovered);
            if (const Call call = lobby.takeCall(); call != Call::None) {
                calls.emplace_back(call, (i + 5) / 10);
            }
        }
        return calls;
    }
    using Calls = std::vector<std::pair<Call, int>>;
};

TEST_F(CoopLobbyTest, WhoIsOutOfTheRoomIsTold) {
    for (const bool hasStatusFirst : {false, true}) {
        CoopLobby lobby(CoopRoom(Json(roomWith("")), false), 2, 62);
        if (hasStatusFirst) {
            // Makes the lobby ask for the status without the usual silence. The reply has the same
            // time as the state heard next, which must still count.
            lobby.wake();
            wait(lobby, 0.1f);
            lobby.answer(Call::Status, Answer::Done, Json(status(12, 1, false)));
        }
        hear(lobby, {.time = 12, .guest = 3});
        EXPECT_EQ(lobby.end(), End::Lost);
        lobby.leave();
        EXPECT_EQ(lobby.takeCall(), Call::Leave);
        // Even a refusal lets the player out.
        lobby.answer(Call::Leave, Answer::Refused, nullptr);
        EXPECT_EQ(lobby.left(), true);
    }
}

// Whatever time his phone has written into the room.
TEST_F(CoopLobbyTest, WhoHasGoneByTheServerHasGone) {
    hear(asHost, {.time = 9'999});
    EXPECT_EQ(asHost.room().partner().userId(), 2);
    hear(asHost, {.time = 12, .guest = 0});
    wait(asHost, 10.2f);
    // The server's own reply empties the seat. After it the state of time 13 counts, although
    // 9'999 was heard before.
    asHost.answer(Call::Status, Answer::Done, Json("{'updated_at':12,'coop_user':null}"));
    EXPECT_EQ(asHost.room().partner().userId(), 0);
    hear(asHost, {.time = 13, .guest = 3});
    EXPECT_EQ(asHost.room().partner().userId(), 3);
}

TEST_F(CoopLobbyTest, AsksWhenItHearsNothing) {
    EXPECT_EQ(wait(asGuest, 9), Calls{});
    // News start the silence from zero, so the 9 seconds before don't bring the first question
    // forward.
    hear(asGuest, {.time = 11});
    EXPECT_EQ(wait(asGuest, 10.2f), (Calls{{Call::Status, 10}}));
    // Unanswered, the question is repeated every 10 seconds. After 39.2 seconds of silence the
    // room isn't given up yet, after 40.4 it is.
    EXPECT_EQ(wait(asGuest, 29), (Calls{{Call::Status, 10}, {Call::Status, 20}}));
    EXPECT_EQ(asGuest.end(), End::None);
    wait(asGuest, 1.2f);
    EXPECT_EQ(asGuest.end(), End::Lost);

    wait(asHost, 8);
    // While something covers the lobby the question is held back, though 15 seconds have passed in
    // all. It comes with the first step after that.
    EXPECT_EQ(wait(asHost, 7, true), Calls{});
    EXPECT_EQ(wait(asHost, 0.1f), (Calls{{Call::Status, 0}})) << "once nothing covers it";
    EXPECT_FALSE(asHost.canSubmit());
}

TEST_F(CoopLobbyTest, AGuestMayChangeHisMind) {
    // A guest's choice is sent after 3 seconds. Until then a second submit takes it back, and a
    // third starts the 3 seconds anew.
    asGuest.submit();
    EXPECT_EQ(wait(asGuest, 2.8f), Calls{});
    asGuest.submit();
    EXPECT_EQ(asGuest.phase(), Phase::Choosing);
    asGuest.submit();
    EXPECT_EQ(wait(asGuest, 3.2f), (Calls{{Call::Ready, 3}}));
    EXPECT_FALSE(asGuest.canSubmit());
    EXPECT_EQ(asGuest.sentPosition(), 62);
    asGuest.answer(Call::Ready, Answer::Done, nullptr);
    EXPECT_EQ(asGuest.phase(), Phase::Ready);
    // Copies are independent, so three endings can be tried from the same moment. Unlike in the
    // choosing phase, a covered lobby goes on asking once it is ready.
    CoopLobby silent = asGuest;
    EXPECT_EQ(wait(silent, 10.2f, true), (Calls{{Call::Status, 10}})) << "asked whether to leave";
    // The host is ready according to the server, which is enough to depart without any news of the
    // room.
    silent.answer(Call::Status, Answer::Done, Json(status(12, 1, true)));
    EXPECT_EQ(silent.phase(), Phase::Departing);
    CoopLobby tired = asGuest;  // of a host who has put his phone down
    tired.leave();
    EXPECT_EQ(tired.takeCall(), Call::Leave);
    hear(asGuest, {.time = 12, .isHostReady = true, .isGuestReady = true});
    EXPECT_EQ(asGuest.phase(), Phase::Departing);

    CoopLobby other(CoopRoom(Json(roomWith("")), false), 2, 62);
    other.submit();
    hear(other, {.time = 11, .host = 0});
    EXPECT_EQ(other.end(), End::Dissolved);
    other.leave();
    EXPECT_EQ(other.takeCall(), Call::None) << "nobody is there to be told";
    EXPECT_EQ(other.left(), true);
}

TEST_F(CoopLobbyTest, ADepartureCountsThoughItsReplyIsLost) {
    const State ready{.time = 11, .isGuestReady = true};
    const auto press = [&](CoopLobby& lobby) {
        hear(lobby, ready);
        EXPECT_TRUE(lobby.canSubmit());
        lobby.submit();
        // The host's submit is to be sent at once, without the guest's 3 seconds.
        EXPECT_EQ(lobby.takeCall(), Call::Ready);
    };
    press(asHost);
    hear(asHost, {.time = 12, .isHostReady = true, .isGuestReady = true});
    EXPECT_EQ(asHost.phase(), Phase::Departing) << "the room says so";

    // Nothing is heard of the room: who sits there by now is asked first.
    for (const int partner : {2, 3}) {
        CoopLobby lobby(CoopRoom(Json(roomWith("")), true), 1, 62);
        press(lobby);
        // Unanswered, the ready call is repeated after 10 seconds.
        EXPECT_EQ(wait(lobby, 10.2f), (Calls{{Call::Ready, 10}}));
        lobby.answer(Call::Ready, Answer::Refused, nullptr);
        EXPECT_EQ(lobby.takeCall(), Call::Status);
        // The state is the one already heard and says nothing about the host's own call, so the
        // lobby goes on waiting for the status.
        hear(lobby, ready);
        EXPECT_EQ(lobby.phase(), Phase::Telling);
        lobby.answer(Call::Status, Answer::Done, Json(status(13, partner, true)));
        // With guest 2 still there the departure counts. Guest 3 isn't the one it was meant for,
        // so the host has to choose again.
        EXPECT_EQ(lobby.phase(), partner == 2 ? Phase::Departing : Phase::Choosing);
    }
}

TEST_F(CoopLobbyTest, KnowsTheCrewsOfWhoeverSitsThere) {
    const std::string crews = "{'decks':[{'position':62},{'position':63}]}";
    hear(asHost, {.time = 11});
    EXPECT_EQ(wait(asHost, 0.1f), (Calls{{Call::Crews, 0}}));
    // The guest changes while the crews are being fetched. The reply below is the same both times;
    // the first is dropped because it was asked for guest 2.
    hear(asHost, {.time = 12, .guest = 3, .guestPosition = 63});
    asHost.answer(Call::Crews, Answer::Done, Json(crews));
    EXPECT_FALSE(asHost.room().hasPartnerDecks()) << "they may be the last one's";
    EXPECT_EQ(wait(asHost, 0.1f), (Calls{{Call::Crews, 0}}));
    asHost.answer(Call::Crews, Answer::Done, Json(crews));
    EXPECT_TRUE(asHost.takeArrival());
    // Of the two crews the one at the position named in the room is taken.
    EXPECT_EQ(asHost.room().partnerDeck()->position, 63);
}

TEST_F(CoopLobbyTest, WritesTheOwnCrewForEachPartner) {
    EXPECT_FALSE(asHost.takePosition()) << "nobody is there";
    hear(asHost, {.time = 11});
    EXPECT_EQ(asHost.takePosition(), 62);
    // Handed out once: until positionPosted() tells how it went, there is nothing more to write.
    EXPECT_FALSE(asHost.takePosition());
    // After a failure the position is offered again, but with a pause of about 2 seconds.
    asHost.positionPosted(false);
    EXPECT_FALSE(asHost.takePosition());
    wait(asHost, 2.1f);
    EXPECT_EQ(asHost.takePosition(), 62);
    asHost.positionPosted(true);
    asHost.choosePosition(63);
    EXPECT_EQ(asHost.takePosition(), 63);
    // The new guest arrives while 63 is still being written, so even a success must be followed by
    // writing it again.
    hear(asHost, {.time = 12, .guest = 3});
    asHost.positionPosted(true);
    EXPECT_EQ(asHost.takePosition(), 63) << "the newcomer hasn't seen it";
}

}  // namespace
