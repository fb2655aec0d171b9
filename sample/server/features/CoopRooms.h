#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>

namespace sample {

class World;

// The rooms in which two players share a battle: the server keeps the newest turn of each.
class CoopRooms {
public:
    explicit CoopRooms(World& world);

    // Takes a turn over and answers its digest.
    std::string store(uint64_t room, const std::string& turn);
    // The answer to a player who knows the turn with that digest, or none.
    std::string fetch(uint64_t room, const std::string& digest) const;
    // A player leaves: the other one finds nobody there.
    void close(uint64_t room);
    bool isClosed(uint64_t room) const;

private:
    struct Room {
        std::string turn;
        std::string digest;
        int turns = 0;
        bool isClosed = false;
    };

    mutable std::mutex m_mutex;  // guards what follows
    std::map<uint64_t, Room> m_rooms;
};

}  // namespace sample
