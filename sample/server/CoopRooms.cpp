/*
 * Keeps the latest turn of each room, for players who ask again and again. A lock guards the rooms
 * in every method. Reading never creates a room, but storing and closing do.
 */
#include "sample/server/CoopRooms.h"

std::string CoopRooms::store(uint64_t room, const std::string& turn) {
    const std::lock_guard lock(m_mutex);
    Room& kept = m_rooms[room];
    kept.turn = turn;
    // The count makes a new digest even when the same turn is stored twice.
    return kept.digest = "turn-" + std::to_string(++kept.turns);
}

std::string CoopRooms::fetch(uint64_t room, const std::string& digest) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_rooms.find(room);
    if (found == m_rooms.end() || found->second.turn.empty()) {
        return R"({"digest":null,"sync_data_json":null,"polling_interval_sec":null})";
    }
    const Room& kept = found->second;
    // Who already has this digest gets null instead of the turn. The turn is put in as it is, so
    // it must be JSON itself.
    return "{\"digest\":\"" + kept.digest +
           "\",\"sync_data_json\":" + (kept.digest == digest ? "null" : kept.turn) +
           ",\"polling_interval_sec\":20}";
}

void CoopRooms::close(uint64_t room) {
    const std::lock_guard lock(m_mutex);
    m_rooms[room].isClosed = true;
}

bool CoopRooms::isClosed(uint64_t room) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_rooms.find(room);
    return found != m_rooms.end() && found->second.isClosed;
}
