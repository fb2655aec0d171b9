#pragma once

#include <cstdint>
#include <string>

#include "battle/partner/PartnerLink.h"
#include "sample/server/CoopRooms.h"
#include "sample/server/SharedDatabase.h"

// The room and the server of a battle for two, for players within one process.
struct TestRoom {
    SharedDatabase database;
    CoopRooms server;
    // Of a hundred requests so many fail.
    int failures = 0;
    int requests = 0;
};

// A player's way to his partner, without a phone.
class TestLink : public Quest::PartnerLink {
public:
    TestLink(TestRoom& room, int64_t player) : m_room(room), m_player(player) {}

    bool isOpen() const override { return true; }
    void post(const Quest::RoomPost& post) override;
    std::vector<Quest::RoomPost> takePosts() override;
    void sendTurn(const std::string& turn, bool asksPlayer, Answer answer) override;
    void fetchTurn(bool isResume, const std::string& digest, bool asksPlayer,
                   Answer answer) override;

private:
    bool fails();

    TestRoom& m_room;
    const int64_t m_player;
    std::vector<std::string> m_seen;
    int64_t m_version = -1;
};
