#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <map>
#include <string>

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The rooms in which two players meet before a battle: the server decides who sits there, and
// writes each change into the shared database.
class CoopLobbies {
public:
    explicit CoopLobbies(World& world);

    // Takes those out whose phones have gone.
    void lookAround();

    // The other one of a room whose battle has begun. Null when he has gone.
    const Player* partnerOf(const Player& player, int64_t room) const;

private:
    enum Place : size_t { HOST, GUEST };
    struct Seat {
        int64_t player = 0;  // 0 while it is empty
        bool isReady = false;
        int64_t position = 0;  // of the crew that he was ready with
        std::chrono::steady_clock::time_point since;
        // The server will hear when his phone goes.
        bool isWatched = false;
        bool hasFinished = false;
    };
    struct Room {
        int64_t id = 0;
        int64_t quest = 0;
        Json purposes;
        int64_t scope = 1;
        std::string passcode;
        std::string createdAt;
        std::string server;
        int64_t updatedAt = 1;
        std::array<Seat, 2> seats;
        bool hasDeparted = false;
    };

    Json make(Player& player, const Request& request);
    Json join(Player& player, Room& room);
    Json list(Player& player, const Request& request, bool isOfFriends) const;
    Json ready(Player& player, const Request& request);
    Json status(Player& player, const Request& request);
    Json crewsOfGuest(Player& player, const Request& request);
    Json leave(Player& player, const Request& request);
    Json partnerCrew(Player& player, const Request& request);
    Json match(Player& player, const Request& request);

    Json describe(const Room& room) const;
    Json card(int64_t player) const;
    // Refused for who isn't in it.
    Room& roomOf(const Player& player, const Request& request);
    static Place placeOf(const Player& player, const Room& room);
    void tell(Room& room);
    void empty(Room& room, Place place);
    void freeRoomsOf(const Player& player);

    World& m_world;
    std::map<int64_t, Room> m_rooms;
    // Who waits for anybody to play with, by quest.
    struct Waiting {
        int64_t player = 0;
        std::string ticket;
    };
    std::map<int64_t, Waiting> m_waiting;
};

}  // namespace sample
