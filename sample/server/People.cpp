/*
 * Adds the people of a JSON file to the world as players, and answers what a phone asks about
 * others: its friends, possible helpers, and one profile by code. The constructor does both, so it
 * has to run before such requests can be answered. The two lists share cardOf() for their entries
 * and part the players by isFriend(), so nobody stands in both.
 */
#include "sample/server/People.h"

#include <fstream>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kFile = "sample/server/players/people.json";
constexpr size_t kMostHelpers = 20;

Json friends(Player& player, const Request&) {
    Json cards = Json::array();
    for (const auto& [id, other] : player.world.players()) {
        if (isFriend(player, *other)) {
            cards.push_back(cardOf(*other));
        }
    }
    return {{"fellows", cards}, {"page_total", 1}};
}

// Whom he can take along without knowing them; who plays himself comes first.
Json helpers(Player& player, const Request&) {
    Json cards = Json::array();
    for (const auto& [id, other] : player.world.players()) {
        // Leaves out the player himself, his friends and whoever has no device. People from the
        // file pass, since the constructor gives them the device "none".
        if (other.get() != &player && !other->device.empty() && !isFriend(player, *other) &&
            cards.size() < kMostHelpers) {
            cards.push_back(cardOf(*other));
        }
    }
    return {{"adventurers", cards}};
}

// By the code that players tell each other.
Json profile(Player& player, const Request& request) {
    const auto& players = player.world.players();
    // Codes have no index, so this goes through the players one by one. The route has one "*",
    // which is why stars has a front.
    const auto found = std::ranges::find_if(players, [&request](const auto& entry) {
        return entry.second->code() == request.stars.front();
    });
    if (found == players.end()) {
        throw Refusal{404, "nobody has that code"};
    }
    const Player& other = *found->second;
    // A missing alliance becomes an empty object here, because value() throws on null. cardOf()
    // passes it on whole and so can send null.
    const Json& alliance = other.notes.value("alliance", Json::object());
    return {{"nickname", other.figures.at("nickname")},
            {"profile", other.figures.value("profile", "")},
            {"achievement", other.figures.value("achievement", "")},
            {"level", other.figure("level")},
            {"bounty", other.figures.value("current_bounty", "0")},
            {"alliance_name", alliance.value("name", "")},
            {"character_id", other.character(other.crew(0).front()).at("character_id")}};
}

}  // namespace

Json cardOf(const Player& player) {
    const Json& alliance = player.notes.value("alliance", Json());
    return {{"user_id", player.id()},
            {"user_code", player.code()},
            {"nickname", player.figures.at("nickname")},
            {"achievement", player.figures.value("achievement", "")},
            {"level", player.figure("level")},
            {"bounty", player.figures.value("current_bounty", "0")},
            {"accessed_at", dateText(Clock::wallSeconds() - kHour)},
            {"fellow_accepted_at", "2024/01/31 12:00:00"},
            {"alliance", alliance},
            {"user_character", player.character(player.crew(0).front())}};
}

bool isFriend(const Player& player, const Player& other) {
    // Only the list of the first player counts: he can have the other as a friend without being
    // one of his.
    const Json friends = player.notes.value("friends", Json::array());
    return std::ranges::find(friends, Json(other.id())) != friends.end();
}

People::People(World& world) {
    // Parsed once in the life of the process; a file that is missing or broken throws here.
    static const Json people = Json::parse(std::ifstream(kFile));
    for (const Json& person : people) {
        // Who is in the world already stays as he is, so the file's beginnings don't replace what
        // he has reached.
        if (!world.find(person.at("user").at("id"))) {
            world.addPlayer(person).device = "none";
        }
    }
    world.requests.add("GET /fellows.json", friends);
    world.requests.add("GET /adventurers.json", helpers);
    world.requests.add("GET /user_infos/*/profile", profile);
}

}  // namespace sample
