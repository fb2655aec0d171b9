/*
 * Shows players to each other and keeps their friendships. A friend request is a mail in the asked
 * player's notes that carries the sender's card; accepting it marks the mail "gone" and writes
 * both players into each other's "friends" list. Other features use cardOf() and isFriend() for
 * the same view of a player. The constructor first adds the people of a file whom the world lacks,
 * then registers the requests.
 */
#include "sample/server/features/People.h"

#include <fstream>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"
#include "sample/server/features/Mails.h"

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
    // All friends fit the one page that is announced.
    return {{"fellows", cards}, {"page_total", 1}};
}

// Whom he can take along without knowing them; who plays himself comes first.
Json helpers(Player& player, const Request&) {
    Json cards = Json::array();
    for (const auto& [id, other] : player.world.players()) {
        // The people whom the constructor adds have the device "none", so they pass this check; a
        // player with an empty device isn't offered.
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
    const auto found = std::ranges::find_if(players, [&request](const auto& entry) {
        // The star in this path is a player's code, not his id as in the paths of friendship.
        return entry.second->code() == request.stars.front();
    });
    if (found == players.end()) {
        throw Refusal{404, "nobody has that code"};
    }
    const Player& other = *found->second;
    // value() answers a copy, and the const reference keeps it alive until the end of the method.
    const Json& alliance = other.notes.value("alliance", Json::object());
    return {{"nickname", other.figures.at("nickname")},
            {"profile", other.figures.value("profile", "")},
            {"achievement", other.figures.value("achievement", "")},
            {"level", other.figure("level")},
            {"bounty", other.figures.value("current_bounty", "0")},
            {"alliance_name", alliance.value("name", "")},
            {"character_id", other.character(other.crew(0).front()).at("character_id")}};
}

// ---- friendship ----

enum { TYPE_REQUEST = 2, TYPE_REQUEST_AFTER_QUEST = 100, TYPE_REQUEST_BY_CODE = 101 };

// A mail without a type counts as 0 and so is no request. One that was answered stays in the
// inbox, but its "gone" mark hides it from the searches below.
bool isRequest(const Json& mail) {
    const int64_t type = mail.value("type", 0);
    return (type == TYPE_REQUEST || type == TYPE_REQUEST_AFTER_QUEST ||
            type == TYPE_REQUEST_BY_CODE) &&
           !mail.value("gone", false);
}

// The open request of one to the other, null without one.
Json* findRequest(Player& asked, int64_t sender) {
    // The pointer leads into the asked player's list, so use it before mails are added or removed
    // there.
    for (Json& mail : asked.notes["mails"]) {
        if (isRequest(mail) && mail.at("user").at("user_id") == sender) {
            return &mail;
        }
    }
    return nullptr;
}

// Strictly less: with a limit of 30, 29 friends leave room for one more and 30 leave none.
bool hasRoom(const Player& player) {
    const Json friends = player.notes.value("friends", Json::array());
    return static_cast<int64_t>(friends.size()) < player.figure("max_fellow");
}

// Changes one side, so callers call it twice with the players swapped. The list is rebuilt without
// the other and he is then appended if wanted: [4, 7, 9] with 7 becomes [4, 9, 7], or [4, 9] when
// the friendship ends. Repeating a call therefore makes no duplicates.
void setFriend(Player& player, int64_t other, bool isFriend) {
    Json friends = Json::array();
    for (const Json& id : player.notes.value("friends", Json::array())) {
        if (id != other) {
            friends.push_back(id);
        }
    }
    if (isFriend) {
        friends.push_back(other);
    }
    player.notes["friends"] = friends;
}

Json search(Player& player, const Request& request) {
    const std::string code = std::to_string(request.number("code"));
    for (const auto& [id, other] : player.world.players()) {
        if (other->code() == code) {
            return {{"user", cardOf(*other)}};
        }
    }
    // Unlike profile(), a code that nobody has is answered with an empty object, not with a
    // refusal.
    return Json::object();
}

Json askForFriendship(Player& player, const Request& request) {
    Player& other = player.world.player(request.id());
    if (&other == &player || isFriend(player, other)) {
        throw Refusal{400, "すでにフレンドです。"};
    }
    // Looks among the other's mails alone. If he has asked this player already, a second request
    // crosses the first, and acceptFriend() settles both.
    if (findRequest(other, player.id())) {
        throw Refusal{400, "すでにフレンド申請をしています。"};
    }
    if (!hasRoom(player) || !hasRoom(other)) {
        throw Refusal{400, "フレンドがいっぱいです。"};
    }
    const Json card = cardOf(player);
    const int64_t id = Mails::send(other, {{"type", request.number("sent_from", TYPE_REQUEST)},
                                           {"title", card.at("nickname")},
                                           {"achievement", card.at("achievement")},
                                           {"user", card}});
    // The id is known after sending, so it is added afterwards. This relies on send() putting the
    // new mail at the end of the list.
    other.notes["mails"].back()["receive_fellow_request_id"] = id;
    return Json::object();
}

// Searches the player's own mails alone, so he can't answer a request made to somebody else. It
// throws when none is open, so callers need no check of their own.
Json& requestOf(Player& player, const Request& request) {
    for (Json& mail : player.notes["mails"]) {
        if (isRequest(mail) && mail.at("id") == request.id()) {
            return mail;
        }
    }
    throw Refusal{404, "このフレンド申請はもうありません。"};
}

Json acceptFriend(Player& player, const Request& request) {
    Json& mail = requestOf(player, request);
    Player& other = player.world.player(mail.at("user").at("user_id"));
    // Asked again, as either list may have filled since the request was sent. It comes before the
    // first change, so a refused request stays open.
    if (!hasRoom(player) || !hasRoom(other)) {
        throw Refusal{400, "フレンドがいっぱいです。"};
    }
    mail["gone"] = true;
    // The other's own request has nothing left to ask for.
    if (Json* const crossed = findRequest(other, player.id())) {
        (*crossed)["gone"] = true;
    }
    // Both lists have to change together, because isFriend() reads just one of them.
    setFriend(player, other.id(), true);
    setFriend(other, player.id(), true);
    return {{"user", cardOf(other)}};
}

Json refuseFriend(Player& player, const Request& request) {
    requestOf(player, request)["gone"] = true;
    return Json::object();
}

Json endFriendship(Player& player, const Request& request) {
    Player& other = player.world.player(request.id());
    if (!isFriend(player, other)) {
        throw Refusal{404, "すでにフレンドではありません。"};
    }
    setFriend(player, other.id(), false);
    setFriend(other, player.id(), false);
    return Json::object();
}

}  // namespace

Json cardOf(const Player& player) {
    const Json& alliance = player.notes.value("alliance", Json());
    // For "accessed_at" the integer division drops the part of an hour before two hours are added.
    // With an hour of 3600 seconds, 7300 becomes (2 + 2) * 3600 = 14400, and so does every second
    // up to 10799.
    return {{"user_id", player.id()},
            {"user_code", player.code()},
            {"nickname", player.figures.at("nickname")},
            {"achievement", player.figures.value("achievement", "")},
            {"level", player.figure("level")},
            {"bounty", player.figures.value("current_bounty", "0")},
            // Among helpers whoever played last stands first: all before the player's own captains,
            // and in whole hours, or the tick of a second would mix them.
            {"accessed_at", dateText((Clock::wallSeconds() / kHour + 2) * kHour)},
            {"fellow_accepted_at", "2024/01/31 12:00:00"},
            {"alliance", alliance},
            // 99 for who has given up his account.
            {"user_type", player.notes.value("user_type", 1)},
            // Of the event for two.
            {"great_feast_stone_quantity", player.notes.value("great_feast_stone_quantity", 0)},
            {"user_character", player.character(player.crew(0).front())}};
}

// Reads the first player's list alone; a player without a list has no friends. It answers the same
// both ways as long as setFriend() is called for both.
bool isFriend(const Player& player, const Player& other) {
    const Json friends = player.notes.value("friends", Json::array());
    return std::ranges::find(friends, Json(other.id())) != friends.end();
}

People::People(World& world) {
    // Read once in the life of the process, however many worlds are made. A file that is absent or
    // malformed makes parse() throw here.
    static const Json people = Json::parse(std::ifstream(kFile));
    for (const Json& person : people) {
        // Somebody whom the world already knows isn't added again, so what he has gathered stays.
        if (!world.find(person.at("user").at("id"))) {
            world.addPlayer(person).device = "none";
        }
    }
    world.requests.add("GET /fellows.json", friends);
    world.requests.add("GET /adventurers.json", helpers);
    world.requests.add("GET /user_infos/*/profile", profile);
    world.requests.add("GET /fellows/search", search);
    world.requests.add("POST /users/*/fellow_request", askForFriendship);
    world.requests.add("POST /fellow_requests/*/accept", acceptFriend);
    world.requests.add("POST /fellow_requests/*/refuse", refuseFriend);
    world.requests.add("DELETE /fellows/*", endFriendship);
}

}  // namespace sample
