/*
 * Brings two players together in a room and keeps it until their quest is over. A room is made by
 * its host, or by match out of two who wait for the same quest. The guest joins and says he is
 * ready, then the host does, and with that the room departs. Rooms and waiting players are kept in
 * memory; tell writes each change of a room to the shared database, where the phones read it.
 * Seats are given up through empty, whether someone leaves, takes another room or is found gone by
 * lookAround.
 */
#include "sample/server/features/CoopLobbies.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"
#include "sample/server/features/Alliances.h"
#include "sample/server/features/Battles.h"
#include "sample/server/features/CoopAdventures.h"
#include "sample/server/features/CoopRooms.h"
#include "sample/server/features/People.h"

namespace sample {

namespace {

// The crews for co-op stand at positions 60 to 67 among a player's crews.
constexpr int64_t kFirstCrew = 60;
constexpr int64_t kCrews = 8;
// 32 signs, without I, O, 0 and 1. passcodeOf takes remainders by 32, so the length has to stay.
constexpr const char* kSecrets = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
// The game sends these as numbers in publish_scope, so their order matters.
enum Scope { EVERYBODY = 1, FRIENDS_AND_ALLIANCE, FRIENDS, ALLIANCE, BY_PASSCODE };

// Each game server has a tree of its own in the database.
std::string pathOf(const std::string& server, const std::string& category, const std::string& id) {
    // Cuts off what stands before the host and the port behind it, and turns dots into
    // underscores: host a.b with room 7 gives a_b/room_status/7. The server has to contain the two
    // slashes.
    std::string host = server.substr(server.find("//") + 2);
    host = host.substr(0, host.find(':'));
    std::ranges::replace(host, '.', '_');
    return host + "/" + category + "/" + id;
}

std::string passcodeOf(int64_t room) {
    constexpr int kLength = 5;
    // The factor is odd, so multiplying loses nothing: rooms that differ in their lowest 25 bits
    // get different codes, which holds for over 33 million numbers in a row. Five signs use up
    // just those 25 bits. Room 1 leaves the remainders 17, 13, 30, 14 and 3, which spell TP8QD.
    auto seed = static_cast<uint32_t>(room) * 2'654'435'761U;
    std::string code;
    for (int i = 0; i < kLength; ++i) {
        code += kSecrets[seed % 32];
        seed /= 32;
    }
    return code;
}

Json memberOf(const Player& player, const Json& id) {
    const auto& all = player.characters();
    // An empty place may have no number at all, and a character may have left the box. Both give
    // null.
    const auto found = id.is_number() ? all.find(id.get<int64_t>()) : all.end();
    return found == all.end() ? Json() : found->second;
}

int64_t shipOf(const Player& player, const Json& crew) {
    for (const Json& ship : player.ships) {
        // A crew names one of the player's own ships by its id, while others are told the ship_id
        // of that entry. Without a match it is 1.
        if (ship.at("id") == crew.value("user_ship", int64_t{1})) {
            return ship.at("ship_id");
        }
    }
    return 1;
}

// As other players see them.
Json crewsOf(const Player& player) {
    Json crews = Json::array();
    for (int64_t position = kFirstCrew; position < kFirstCrew + kCrews; ++position) {
        const auto found = player.crews.find(std::to_string(position));
        if (found == player.crews.end()) {
            continue;
        }
        Json places = Json::array();
        for (const auto& [number, place] : found->at("user_deck_characters").items()) {
            Json shown = place;
            shown["position"] = std::stoll(number);
            // The ids mean something only in the owner's box, so the whole characters are put in
            // for the other player.
            shown["user_character"] = memberOf(player, place.value("user_character_id", Json()));
            shown["support_user_character"] =
                memberOf(player, place.value("support_user_character_id", Json()));
            places.push_back(shown);
        }
        crews.push_back({{"position", position},
                         {"ship_id", shipOf(player, *found)},
                         {"user_deck_characters", places}});
    }
    return crews;
}

bool isSameAlliance(const Player& player, const Player& other) {
    // 0 stands for no alliance. Without the first test two players who both have none would count
    // as allies.
    return Alliances::of(player) != 0 && Alliances::of(player) == Alliances::of(other);
}

bool isMeant(int64_t scope, const Player& player, const Player& host) {
    const bool isFellow = isFriend(player, host);
    const bool isAlly = isSameAlliance(player, host);
    // BY_PASSCODE fits no case here, so such a room is in no list and can only be entered by its
    // code or its id.
    return scope == EVERYBODY || (scope == FRIENDS_AND_ALLIANCE && (isFellow || isAlly)) ||
           (scope == FRIENDS && isFellow) || (scope == ALLIANCE && isAlly);
}

}  // namespace

CoopLobbies::CoopLobbies(World& world) : m_world(world) {
    // Binds a method of this object to a request. The handlers keep this, so the lobbies must live
    // as long as requests are answered.
    const auto add = [&](const char* head, Json (CoopLobbies::*handler)(Player&, const Request&)) {
        world.requests.addForEachTime(head,
                                      [this, handler](Player& player, const Request& request) {
                                          return (this->*handler)(player, request);
                                      });
    };
    add("POST /coops/rooms", &CoopLobbies::make);
    add("POST /coops/rooms/ready", &CoopLobbies::ready);
    add("GET /coops/rooms/status", &CoopLobbies::status);
    add("GET /coops/rooms/guest_decks", &CoopLobbies::crewsOfGuest);
    add("POST /coops/rooms/leave", &CoopLobbies::leave);
    add("POST /coops/coop_user_deck", &CoopLobbies::partnerCrew);
    add("POST /coops/request_matching", &CoopLobbies::match);
    world.requests.addForEachTime(
        "GET /coops/rooms",
        [this](Player& player, const Request& request) { return list(player, request, false); });
    world.requests.addForEachTime(
        "GET /coops/rooms/only_fellows_and_alliance_members",
        [this](Player& player, const Request& request) { return list(player, request, true); });
    world.requests.addForEachTime(
        "POST /coops/rooms/join", [this](Player& player, const Request& request) {
            const auto found = m_rooms.find(request.number("user_coop_room_id"));
            if (found == m_rooms.end()) {
                throw Refusal{400, "この部屋はもうありません。"};
            }
            return join(player, found->second);
        });
    world.requests.addForEachTime("POST /coops/rooms/join_with_passcode",
                                  [this](Player& player, const Request& request) {
                                      const std::string code = request.body.at("passcode");
                                      // The code alone decides; the scope of the room isn't asked.
                                      for (auto& [id, room] : m_rooms) {
                                          if (room.passcode == code) {
                                              return join(player, room);
                                          }
                                      }
                                      throw Refusal{400, "そのあいことばの部屋は見つかりません。"};
                                  });
    world.requests.add("POST /coops/finish", [this](Player& player, const Request& request) {
        Room& room = roomOf(player, request);
        room.seats[placeOf(player, room)].hasFinished = true;
        // The room stays after the first of them has finished, as the second still has to find it
        // through roomOf.
        if (room.seats[HOST].hasFinished && room.seats[GUEST].hasFinished) {
            m_rooms.erase(room.id);
        }
        return Json::object();
    });
    world.requests.add("POST /coops/cancel_matching", [this](Player& player, const Request&) {
        // Entries are kept by quest, so all are searched for the player, who may wait for more
        // than one.
        std::erase_if(m_waiting,
                      [&](const auto& entry) { return entry.second.player == player.id(); });
        return Json::object();
    });
}

// ---- what is told -------------------------------------------------------------------------------

Json CoopLobbies::card(int64_t player) const {
    // An empty seat, which the game gets as null.
    if (player == 0) {
        return {};
    }
    const Player& one = m_world.player(player);
    Json card = cardOf(one);
    card["id"] = player;
    // His co-op captain speaks for him.
    if (const std::vector<int64_t> crew = one.crew(kFirstCrew); crew.size() > 1 && crew[1] != 0) {
        card["user_character"] = one.character(crew[1]);
    }
    return card;
}

// Contains the passcode, which those in the room may see; list takes it out again. The positions
// of the crews are always 0 here, as the current ones are in the database.
Json CoopLobbies::describe(const Room& room) const {
    return {{"id", room.id},
            {"quest_id", room.quest},
            {"purposes", room.purposes},
            {"created_at", room.createdAt},
            {"publish_scope", room.scope},
            {"passcode", room.passcode},
            {"realtime_database_url", room.server + "/realtime"},
            {"host_user", card(room.seats[HOST].player)},
            {"guest_user", card(room.seats[GUEST].player)},
            {"host_user_is_ready", room.seats[HOST].isReady},
            {"guest_user_is_ready", room.seats[GUEST].isReady},
            {"host_user_deck_position", 0},
            {"guest_user_deck_position", 0}};
}

void CoopLobbies::tell(Room& room) {
    // Raised with each change, so that a reader can tell a newer state from an older one.
    ++room.updatedAt;
    m_world.database.change(
        pathOf(room.server, "room_status", std::to_string(room.id)), [&](const std::string& text) {
            // There is no text yet when the room has just been made.
            const Json before = text.empty() ? Json::object() : Json::parse(text);
            Json state = {{"user_coop_room_id", room.id}, {"updated_at", room.updatedAt}};
            for (const Place place : {HOST, GUEST}) {
                const std::string name = place == HOST ? "host_user" : "guest_user";
                const Seat& seat = room.seats[place];
                // An empty seat has no entry for its user, but still one that says he isn't ready.
                if (seat.player != 0) {
                    state[name] = {{"id", seat.player},
                                   {"nickname", m_world.player(seat.player).figures["nickname"]}};
                }
                state[name + "_is_ready"] = seat.isReady;
                // Players write it themselves.
                const std::string position = name + "_deck_position";
                // The whole text is replaced, so a position that a phone has written must be
                // carried over or it would be lost. Once the seat is empty it returns to 0, and
                // the next guest doesn't inherit it.
                state[position] = seat.player != 0 ? before.value(position, 0) : 0;
            }
            return state.dump();
        });
}

// ---- who sits where -----------------------------------------------------------------------------

CoopLobbies::Place CoopLobbies::placeOf(const Player& player, const Room& room) {
    // Anyone who isn't the host counts as guest here, even a stranger. Callers that don't know
    // whether he is in the room have to compare the seat's player as well, as roomOf does.
    return room.seats[HOST].player == player.id() ? HOST : GUEST;
}

CoopLobbies::Room& CoopLobbies::roomOf(const Player& player, const Request& request) {
    // The way in for requests about a room: it gives the room only to someone who sits in it, so
    // handlers may use placeOf on the result.
    const auto found = m_rooms.find(request.number("user_coop_room_id"));
    if (found == m_rooms.end() ||
        found->second.seats[placeOf(player, found->second)].player != player.id()) {
        throw Refusal{404, "この部屋にはもういません。"};
    }
    return found->second;
}

void CoopLobbies::empty(Room& room, Place place) {
    // Before departure a room can't do without its host, so it ends with him even if a guest is
    // there. A guest who leaves only frees his seat. After departure the room stays until both
    // seats are empty. Both answers are needed before the seat is cleared, since that also wipes
    // hasFinished.
    const bool isOver = !room.hasDeparted && place == HOST;
    // Whoever has won needs nobody any more.
    const bool isFighting = room.hasDeparted && !room.seats[place].hasFinished;
    room.seats[place] = {};
    if (isFighting) {
        m_world.get<CoopRooms>().close(static_cast<uint64_t>(room.id));
    }
    // Told before the room is erased, so that whoever remains learns of it. After this method the
    // reference to the room may be dead, so callers must not use it again.
    tell(room);
    if (isOver || (room.seats[HOST].player == 0 && room.seats[GUEST].player == 0)) {
        m_rooms.erase(room.id);
    }
}

void CoopLobbies::freeRoomsOf(const Player& player) {
    // The ids are gathered first, because empty may erase rooms and that would break the loop over
    // them.
    std::vector<int64_t> ids;
    for (const auto& [id, room] : m_rooms) {
        if (room.seats[placeOf(player, room)].player == player.id()) {
            ids.push_back(id);
        }
    }
    for (const int64_t id : ids) {
        Room& room = m_rooms.at(id);
        empty(room, placeOf(player, room));
    }
}

Json CoopLobbies::make(Player& player, const Request& request) {
    CoopAdventures::checkPeriod();
    // A player sits in one room at a time, so he gives up earlier ones. The period is checked
    // before that, and a refusal costs him nothing.
    freeRoomsOf(player);
    const int64_t id = m_world.newTransaction();
    Room& room = m_rooms[id];
    room.id = id;
    room.quest = request.number("quest_id");
    room.purposes = request.body.value("purposes", Json::array());
    room.scope = request.number("publish_scope", EVERYBODY);
    room.passcode = passcodeOf(id);
    room.createdAt = dateText(Clock::wallSeconds());
    room.server = request.server;
    // The time counts for lookAround, which gives a phone 30 seconds from here to show itself.
    room.seats[HOST] = {.player = player.id(), .since = std::chrono::steady_clock::now()};
    tell(room);
    return {{"updated_at", room.updatedAt}, {"user_coop_room", describe(room)}};
}

Json CoopLobbies::join(Player& player, Room& room) {
    CoopAdventures::checkPeriod();
    if (room.hasDeparted || room.seats[GUEST].player != 0 ||
        room.seats[HOST].player == player.id()) {
        throw Refusal{400, "この部屋には入れません。"};
    }
    const int64_t id = room.id;
    // This can't erase the room he is about to join: by the checks above its guest seat is empty
    // and he isn't its host.
    freeRoomsOf(player);
    Room& joined = m_rooms.at(id);
    joined.seats[GUEST] = {.player = player.id(), .since = std::chrono::steady_clock::now()};
    tell(joined);
    // The guest gets the host's crews with the answer; the host asks for the guest's through
    // crewsOfGuest.
    return {{"updated_at", joined.updatedAt},
            {"user_coop_room", describe(joined)},
            {"host_user_decks", crewsOf(m_world.player(joined.seats[HOST].player))}};
}

Json CoopLobbies::list(Player& player, const Request& request, bool isOfFriends) const {
    Json rooms = Json::array();
    for (const auto& [id, room] : m_rooms) {
        if (room.hasDeparted || room.seats[GUEST].player != 0 ||
            room.seats[HOST].player == player.id()) {
            continue;
        }
        // There is a host for certain, since a room that hasn't departed is erased when its host
        // leaves.
        const Player& host = m_world.player(room.seats[HOST].player);
        const bool isKnown = isFriend(player, host) || isSameAlliance(player, host);
        // The host's scope holds for both lists. The one of friends and allies then shows rooms of
        // any quest, the other only those of the quest asked for.
        if (isMeant(room.scope, player, host) &&
            (isOfFriends ? isKnown : room.quest == request.number("quest_id"))) {
            Json entry = describe(room);
            // Otherwise the list would give away the code of each room.
            entry.erase("passcode");
            entry["is_fellow"] = isFriend(player, host);
            entry["is_alliance_member"] = isSameAlliance(player, host);
            entry["host_user_max_coop_quest_id"] = CoopAdventures::furthestQuest(host);
            rooms.push_back(entry);
        }
    }
    return {{"user_coop_rooms", rooms}};
}

// ---- in the room --------------------------------------------------------------------------------

Json CoopLobbies::ready(Player& player, const Request& request) {
    Room& room = roomOf(player, request);
    const Place place = placeOf(player, room);
    // Once the room has departed, a repeated request changes nothing and gets the same answer.
    if (!room.hasDeparted) {
        CoopAdventures::checkPeriod();
        // The guest has to be first, because the host's own word makes the room depart.
        if (place == HOST && !room.seats[GUEST].isReady) {
            throw Refusal{400, "相手の準備ができていません。"};
        }
        room.seats[place].isReady = true;
        // Kept for partnerCrew, which builds the crew that the other one meets in the quest.
        room.seats[place].position = request.number("deck_index");
        room.hasDeparted = place == HOST;
        tell(room);
    }
    return Json::object();
}

Json CoopLobbies::status(Player& player, const Request& request) {
    const Room& room = roomOf(player, request);
    // HOST and GUEST are 0 and 1, so 1 minus the own place is the other's seat.
    const Seat& partner = room.seats[1 - placeOf(player, room)];
    return {{"updated_at", room.updatedAt},
            {"coop_user", card(partner.player)},
            {"is_ready", partner.isReady},
            {"active_deck_index", partner.position}};
}

Json CoopLobbies::crewsOfGuest(Player& player, const Request& request) {
    const Seat& guest = roomOf(player, request).seats[GUEST];
    return {{"decks", guest.player != 0 ? crewsOf(m_world.player(guest.player)) : Json::array()}};
}

Json CoopLobbies::leave(Player& player, const Request& request) {
    Room& room = roomOf(player, request);
    empty(room, placeOf(player, room));
    return Json::object();
}

const Player* CoopLobbies::partnerOf(const Player& player, int64_t room) const {
    const auto found = m_rooms.find(room);
    // Nobody counts as a partner until the room has departed.
    return found == m_rooms.end() || !found->second.hasDeparted
               ? nullptr
               : m_world.find(found->second.seats[1 - placeOf(player, found->second)].player);
}

Json CoopLobbies::partnerCrew(Player& player, const Request& request) {
    const Room& room = roomOf(player, request);
    const Player* const partner = partnerOf(player, room.id);
    if (!partner) {
        throw Refusal{404, "相手が見つかりません。"};
    }
    // The crew that the partner chose with ready, or that match found active for him.
    const int64_t position = room.seats[1 - placeOf(player, room)].position;
    // What value answers is a copy, kept alive by the reference. If the crew is missing it is an
    // empty object, for which shipOf looks for ship 1.
    const Json& crew = partner->crews.value(std::to_string(position), Json::object());
    return {{"coop_allies", makeAlliesForTwo(*partner, position)},
            {"ship", {{"id", shipOf(*partner, crew)}}}};
}

// Whoever comes second finds the first.
Json CoopLobbies::match(Player& player, const Request& request) {
    CoopAdventures::checkPeriod();
    const int64_t quest = request.number("quest_id");
    const std::string ticket = "ticket-" + std::to_string(m_world.newTransaction());
    // A copy, as the entry is erased below. The lookup adds an empty entry with player 0 if nobody
    // waits yet.
    const Waiting first = m_waiting[quest];
    // Someone who asks again doesn't meet himself; his new ticket replaces the old one.
    if (first.player == 0 || first.player == player.id()) {
        m_waiting[quest] = {player.id(), ticket};
    } else {
        m_waiting.erase(quest);
        Player& host = m_world.player(first.player);
        // Made for the first player out of the second one's request. The quest is the same, since
        // both were found under it.
        make(host, request);
        // make has just freed his other rooms, so this is the only one with him as host.
        Room& room = std::ranges::find_if(m_rooms, [&](const auto& entry) {
                         return entry.second.seats[HOST].player == host.id();
                     })->second;
        room.scope = BY_PASSCODE;
        join(player, room);
        for (const Place place : {HOST, GUEST}) {
            Seat& seat = room.seats[place];
            // Nobody presses ready here, so both seats are set at once. Counting them as watched
            // spares them the 30 seconds after which lookAround would empty a seat without a
            // notice.
            seat.isReady = seat.isWatched = true;
            const Player& own = place == HOST ? host : player;
            for (int64_t position = kFirstCrew; position < kFirstCrew + kCrews; ++position) {
                const auto crew = own.crews.find(std::to_string(position));
                if (crew != own.crews.end() && crew->value("active", false)) {
                    // If several crews are marked active, the last of them counts.
                    seat.position = position;
                }
            }
        }
        // Has to come after join, which refuses a room that has departed. From here on partnerOf
        // finds the other player.
        room.hasDeparted = true;
        for (const Place place : {HOST, GUEST}) {
            // Each of them finds under his own ticket the card of the other, and whether he is the
            // host.
            const Json found = {{"status", "matched"},
                                {"coop_user", card(room.seats[1 - place].player)},
                                {"realtime_database_url", room.server + "/realtime"},
                                {"user_coop_room_id", room.id},
                                {"is_host_user", place == HOST}};
            m_world.database.write(
                pathOf(room.server, "coop_matching", place == HOST ? first.ticket : ticket),
                found.dump());
        }
    }
    // Both get the same kind of answer; that a partner was found is only told in the database
    // under the ticket.
    return {{"ticket_id", ticket}, {"realtime_database_url", request.server + "/realtime"}};
}

// ---- phones that go without a word --------------------------------------------------------------

void CoopLobbies::lookAround() {
    constexpr std::chrono::seconds kPatience{30};
    const auto isOf = [this](const SharedDatabase::Notice& notice, const Room& room,
                             const Seat& seat) {
        return seat.player != 0 &&
               notice.path ==
                   pathOf(room.server, "coop_room_disconnected", std::to_string(room.id)) &&
               notice.json.find('"' + m_world.player(seat.player).code() + '"') !=
                   std::string::npos;
    };
    // Notices that are set show that a phone is being watched; those that have come mean that it
    // is gone.
    const auto set = m_world.database.notices();
    const auto come = m_world.database.takeGone();
    // Gathered first and emptied afterwards, because empty may erase rooms from the map this loop
    // walks.
    std::vector<std::pair<int64_t, Place>> gone;
    for (auto& [id, room] : m_rooms) {
        for (const Place place : {HOST, GUEST}) {
            Seat& seat = room.seats[place];
            const auto isHis = [&](const auto& notice) { return isOf(notice, room, seat); };
            // Stays true once a notice was seen, even if it is no longer set later.
            seat.isWatched |= std::ranges::any_of(set, isHis);
            // A phone that never set a notice can't be reported gone, so after 30 seconds in the
            // seat it is taken as gone.
            const bool wasNeverThere = seat.player != 0 && !seat.isWatched &&
                                       std::chrono::steady_clock::now() > seat.since + kPatience;
            if (std::ranges::any_of(come, isHis) || wasNeverThere) {
                gone.emplace_back(id, place);
            }
        }
    }
    for (const auto& [id, place] : gone) {
        // Looked up again, since the room may have ended in this very loop. If both vanish before
        // departure, emptying the host's seat erases it and the guest's entry finds nothing.
        if (const auto found = m_rooms.find(id); found != m_rooms.end()) {
            empty(found->second, place);
        }
    }
}

}  // namespace sample
