#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "battle/partner/PartnerLink.h"
#include "sample/server/World.h"
#include "sample/server/features/CoopRooms.h"

// The room and the server of a battle for two, for players within one process.
struct TestRoom {
    TestRoom() : own(std::make_unique<sample::World>()), world(*own) {}
    // Also for a phone that speaks to that server.
    TestRoom(sample::World& world, std::string path, uint64_t id)
        : world(world), path(std::move(path)), id(id) {}

    sample::CoopRooms& rooms() const { return world.get<sample::CoopRooms>(); }

    std::unique_ptr<sample::World> own;
    sample::World& world;
    std::string path = "posts/1";
    uint64_t id = 1;
    // Of a hundred requests so many fail.
    int failures = 0;
    int requests = 0;
    // Of a hundred turns so many get no answer, though half of them have reached the server.
    int unanswered = 0;
    // Who has waited for it last.
    int64_t waiting = 0;
    // The next turn reaches the server, but its answer waits here until the test gives one.
    bool keepsNextAnswer = false;
    Quest::PartnerLink::Answer keptAnswer;
    // So many of the turns that are fetched next lack a part, or bring something else.
    int halves = 0;
    int unreadable = 0;
    // Nobody hears what is said.
    bool isSilent = false;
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
