/*
 * Passes the turns of a shared battle from one phone to the other. An update replaces the turn
 * that the room has and answers a new digest; a question brings the digest that the phone knows,
 * and gets the turn only if the room's differs. Once a room is interrupted, both are refused with
 * 404. Each method takes the mutex itself, so the handlers must not hold it.
 */
#include "sample/server/features/CoopRooms.h"

#include "sample/server/World.h"

namespace sample {

CoopRooms::CoopRooms(World& world) {
    const auto open = [this](const Request& request) -> uint64_t {
        const int64_t room = request.number("user_coop_room_id");
        if (isClosed(room)) {
            throw Refusal{404, "the other player has left"};
        }
        return room;
    };
    world.requests.add("POST /coops/update_sync_data", [this, open](Player&, const Request& turn) {
        return Json{{"digest", store(open(turn), turn.body.at("sync_data").dump())}};
    });
    world.requests.addForEachTime(
        "POST /coops/get_sync_data", [this, open](Player&, const Request& question) {
            const Json& known = question.body.value("digest", Json());
            return Json::parse(fetch(open(question), known.is_string() ? known : Json("")));
        });
    world.requests.add("POST /coops/interrupt", [this](Player&, const Request& request) {
        close(request.number("user_coop_room_id"));
        return Json::object();
    });
}

std::string CoopRooms::store(uint64_t room, const std::string& turn) {
    const std::lock_guard lock(m_mutex);
    // The first turn makes the room.
    Room& kept = m_rooms[room];
    kept.turn = turn;
    // The number rises with each turn, so the same text sent twice still gets a new digest:
    // turn-1, then turn-2.
    return kept.digest = "turn-" + std::to_string(++kept.turns);
}

std::string CoopRooms::fetch(uint64_t room, const std::string& digest) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_rooms.find(room);
    if (found == m_rooms.end() || found->second.turn.empty()) {
        return R"({"digest":null,"sync_data_json":null,"polling_interval_sec":null})";
    }
    const Room& kept = found->second;
    // The turn is JSON text already and goes in without quotes.
    return "{\"digest\":\"" + kept.digest +
           "\",\"sync_data_json\":" + (kept.digest == digest ? "null" : kept.turn) +
           ",\"polling_interval_sec\":20}";
}

void CoopRooms::close(uint64_t room) {
    const std::lock_guard lock(m_mutex);
    // This makes the room if no turn has come yet, so that it counts as closed from then on.
    m_rooms[room].isClosed = true;
}

bool CoopRooms::isClosed(uint64_t room) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_rooms.find(room);
    return found != m_rooms.end() && found->second.isClosed;
}

}  // namespace sample
