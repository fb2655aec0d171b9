/*
 * Plays 400 seeded games between phones, each with a lobby of its own, and a small model of the
 * server. In every step a phone opens the letters that are due, updates its lobby, hands the
 * lobby's call and position to the server and may act as its player. When the server's time has
 * moved, its state is posted to the phones. The line is troubled only at first, so by the end each
 * phone has to be out, unless the host sits alone, and the lobbies have to agree with the server
 * on who departed with whom.
 */
#include <gtest/gtest.h>

#include <memory>
#include <random>

#include "data/coop/CoopLobby.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

// Lobbies against each other, over a line that delays, loses, doubles and swaps what it carries.

namespace {

using Answer = CoopLobby::Answer;
using Call = CoopLobby::Call;
using End = CoopLobby::End;
using Phase = CoopLobby::Phase;

constexpr float kStep = 0.1f;
// Then the line is well.
constexpr float kTroubles = 20;
constexpr float kEnd = 200;

// Player 0 is an empty seat.
struct Seat {
    int player = 0;
    bool isReady = false;
    int position = 0;
};

// The server's rules for one room.
struct Server {
    // Goes up with each change to the room and is sent as updated_at, so a lobby can tell a late
    // letter from a new one, and live() can tell whether anything happened.
    int time = 10;
    Seat seats[2] = {{.player = 1}, {}};
    bool hasDeparted = false;
    // Who sat in the two seats at the moment of departure. It is kept apart from the seats because
    // Leave still empties those afterwards.
    int departed[2] = {};

    std::string seat(int place) const {
        const int player = seats[place].player;
        return player ? "{'id':" + std::to_string(player) + "}" : "null";
    }
    std::string state() const {
        std::string text = "{'user_coop_room_id':5,'updated_at':" + std::to_string(time);
        for (const int place : {0, 1}) {
            const std::string name = place == 0 ? "host_user" : "guest_user";
            text += ",'" + name + "':" + seat(place) + ",'" + name +
                    "_is_ready':" + (seats[place].isReady ? "true" : "false") + ",'" + name +
                    "_deck_position':" + std::to_string(seats[place].position);
        }
        return text + "}";
    }
    std::string room() const {
        return "{'updated_at':" + std::to_string(time) +
               ",'user_coop_room':{'id':5,'quest_id':7,'host_user':" + seat(0) +
               ",'guest_user':" + seat(1) + "}}";
    }

    // Nothing where it refuses.
    std::optional<std::string> answer(int player, Call call) {
        // Whoever isn't the host is looked for in the second seat, and the check below refuses him
        // if it isn't his any more. With player 3 in that seat, a late call from player 2 gets
        // nothing.
        const int place = seats[0].player == player ? 0 : 1;
        Seat& own = seats[place];
        const Seat& partner = seats[1 - place];
        if (own.player != player) {
            return std::nullopt;
        }
        // The report is about the other seat, never about the one who asks.
        if (call == Call::Status) {
            return "{'updated_at':" + std::to_string(time) + ",'coop_user':" + seat(1 - place) +
                   ",'is_ready':" + (partner.isReady ? "true" : "false") +
                   ",'active_deck_index':" + std::to_string(partner.position) + "}";
        }
        // A guest may be ready at once, but the host only after him, and the host's call is the
        // departure. Once that has happened, Ready changes nothing and still gets the decks, so a
        // player whose reply was lost can ask again.
        if (call == Call::Ready && !hasDeparted) {
            if (place == 0 && !partner.isReady) {
                return std::nullopt;
            }
            own.isReady = true;
            hasDeparted = place == 0;
            if (hasDeparted) {
                departed[0] = own.player;
                departed[1] = partner.player;
            }
            ++time;
        } else if (call == Call::Leave) {
            own = {};
            ++time;
        }
        return "{'decks':[{'position':61}]}";
    }
};

struct Phone {
    Phone(const Server& server, int id, std::mt19937& random)
        : player(id), lobby(CoopRoom(Json(server.room()), id == 1), id, 61), random(random) {}

    bool chance(float share) const {
        return std::uniform_real_distribution<float>(0, 1)(random) < share;
    }
    float delay(bool isTroubled) const {
        // Each letter draws its own delay, so a later one can overtake an earlier one, even on the
        // good line, where 0.3 is still about three steps.
        return std::uniform_real_distribution<float>(0, isTroubled ? 6.0f : 0.3f)(random);
    }

    void send(const Server& server, bool isTroubled) {
        const int copies = !isTroubled ? 1 : chance(0.3f) ? 0 : chance(0.3f) ? 2 : 1;
        for (int i = 0; i < copies; ++i) {
            // The text is made now and not on opening, so a delayed letter carries an old state.
            // It also holds a pointer to this phone, which therefore must stay where it is in
            // memory.
            mail.push_back(
                {delay(isTroubled), [this, text = server.state()] { lobby.hear(Json(text)); }});
        }
    }
    // Either the call is lost and the server never acts, or only the reply is lost and the server
    // has already acted. The lobby hears NoConnection in both cases, 0.2 + 0.8 * 0.2 = 36% of the
    // time, and has to cope without knowing which it was.
    void ask(Server& server, Call call, bool isTroubled) {
        const int number = ++lastCall;
        const bool isLost = isTroubled && chance(0.2f);
        const auto reply = isLost ? std::nullopt : server.answer(player, call);
        const bool isReplyLost = isLost || (isTroubled && chance(0.2f));
        mail.push_back({delay(isTroubled), [=, this] {
                            // A reply counts only while no newer call has been made; older ones
                            // are dropped on arrival.
                            if (number == lastCall) {
                                if (isReplyLost) {
                                    lobby.answer(call, Answer::NoConnection, nullptr);
                                } else if (reply) {
                                    lobby.answer(call, Answer::Done, Json(*reply));
                                } else {
                                    lobby.answer(call, Answer::Refused, nullptr);
                                }
                            }
                        }});
    }

    // Whether the server's room may have changed.
    bool live(Server& server, bool isTroubled) {
        const int before = server.time;
        // The list is emptied first, because letters that still have to wait are put back into it
        // during the loop.
        for (Letter& letter : std::exchange(mail, {})) {
            letter.wait -= kStep;
            if (letter.wait > 0) {
                mail.push_back(std::move(letter));
            } else {
                letter.open();
            }
        }
        lobby.update(kStep, false);
        if (const Call call = lobby.takeCall(); call != Call::None) {
            ask(server, call, isTroubled);
        }
        // Positions are spared the line's troubles and reach the server at once. One from a player
        // without a seat changes nothing there, but his lobby is told it was posted all the same.
        if (const auto position = lobby.takePosition()) {
            Seat& seat = server.seats[server.seats[0].player == player ? 0 : 1];
            if (seat.player == player) {
                seat.position = *position;
                ++server.time;
            }
            lobby.positionPosted(true);
        }
        play();
        if (lobby.left() == false) {
            // The notice that he has left with the database frees his place.
            server.answer(player, Call::Leave);
        }
        return server.time != before;
    }
    // The chances are per step of 0.1: a submit comes after about 20 steps, in Grace after about
    // 500, and a player gives up once in about 2000, which is a whole game. Leaving an Ending
    // lobby isn't the player's own wish, so hasHadEnough stays false.
    void play() {
        if (lobby.phase() == Phase::Ending) {
            lobby.leave();
        } else if (lobby.canLeave() && chance(0.0005f)) {
            hasHadEnough = true;
            lobby.leave();
        } else if (lobby.canSubmit() && chance(lobby.phase() == Phase::Grace ? 0.002f : 0.05f)) {
            lobby.submit();
        }
    }
    bool isOut() const { return lobby.phase() == Phase::Departing || lobby.left(); }

    struct Letter {
        float wait;
        std::function<void()> open;
    };
    int player;
    CoopLobby lobby;
    std::mt19937& random;
    std::vector<Letter> mail;
    int lastCall = 0;
    bool hasHadEnough = false;
};

class TwoLobbiesTest : public MasterTest {};

// Nobody is stuck, nobody departs with somebody who isn't there, and whoever the server has let go
// goes.
TEST_F(TwoLobbiesTest, AgreeWhateverTheLineDoes) {
    int departures = 0;
    for (unsigned seed = 0; seed < 400; ++seed) {
        SCOPED_TRACE(seed);
        // One generator serves the whole game, and the phones keep a reference to it, so it is
        // declared before them.
        std::mt19937 random(seed);
        Server server;
        std::vector<std::unique_ptr<Phone>> phones;
        phones.push_back(std::make_unique<Phone>(server, 1, random));
        bool isAnyoneIn = true;
        for (float time = 0; time < kEnd && isAnyoneIn; time += kStep) {
            const bool isTroubled = time < kTroubles;
            bool hasChanged = false;
            // A free seat is filled again until four phones exist, so one host may meet guests 2,
            // 3 and 4 in turn, and letters meant for an earlier guest's time are still under way.
            if (server.seats[0].player != 0 && server.seats[1].player == 0 && !server.hasDeparted &&
                phones.size() < 4) {
                const int id = static_cast<int>(phones.size()) + 1;
                server.seats[1] = {.player = id};
                ++server.time;
                phones.push_back(std::make_unique<Phone>(server, id, random));
                hasChanged = true;
            }
            isAnyoneIn = false;
            for (const auto& phone : phones) {
                if (!phone->isOut()) {
                    hasChanged |= phone->live(server, isTroubled);
                    isAnyoneIn |= !phone->isOut();
                }
            }
            // Posting waits until all phones have had their turn, so the changes of one step go
            // out as one state.
            if (hasChanged) {
                for (const auto& phone : phones) {
                    phone->send(server, isTroubled);
                }
            }
        }
        for (const auto& phone : phones) {
            const CoopLobby& lobby = phone->lobby;
            // The host alone waits as long as he likes.
            const bool isWaiting = phone->player == 1 && server.seats[1].player == 0;
            EXPECT_TRUE(phone->isOut() || isWaiting)
                << phone->player << " in " << static_cast<int>(lobby.phase());
            const int place = phone->player == 1 ? 0 : 1;
            // Players are compared by number, because the second seat may have had several guests.
            const bool isLetGo = server.departed[place] == phone->player;
            if (lobby.phase() == Phase::Departing) {
                ++departures;
                EXPECT_TRUE(isLetGo) << phone->player;
                EXPECT_EQ(lobby.partner().userId, server.departed[1 - place]);
            } else if (isLetGo && !phone->hasHadEnough) {
                EXPECT_EQ(lobby.end(), End::Lost) << phone->player;
            }
        }
    }
    // At most two phones depart in a game, so more than 400 means that over 200 games ended in a
    // departure. Without this the test would also pass if nobody ever departed.
    EXPECT_GT(departures, 400);
}

}  // namespace
