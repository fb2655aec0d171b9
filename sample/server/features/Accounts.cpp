/*
 * Links players to accounts of other services and hands a player over to another phone. A sign-in
 * goes through tokens kept in the world's notes, each good for one step: giveToken() makes a
 * "start" token, startLink() trades it in the browser for a "link" token, and link() enters the
 * account. For a move, startMove() gives a "move" token for the account's owner, and move() uses
 * it up. signIn() comes to the same end with a code and a password. The handover itself is
 * moveTo(), which passes on device and session.
 */
#include "sample/server/features/Accounts.h"

#include <map>

#include "framework/core/LT_UUID.h"
#include "sample/server/World.h"

namespace sample {

namespace {

// As the game numbers them. Here each has one account, the one of whoever holds this phone.
const std::map<std::string, int> kServices{
    {"twitter", 1}, {"facebook", 2}, {"google_oauth2", 4}, {"mtid", 5}};
constexpr const char* kOutsideName = "captain";

// These numbers go into the address that returnToGame() builds, so they are part of what the game
// reads.
enum Operation { LINK = 1, MOVE = 2 };

// The "&" put in front makes names match whole, also the first one. For "token" in
// "token=ab&provider=mtid" the value begins at 0 + 5 + 2 = 7 and ends before the "&" at 9: "ab".
// The last value runs to the end of the query, since substr() cuts a count that is too large. A
// missing name gives an empty string.
std::string parameter(const Request& request, const std::string& name) {
    const std::string query = "&" + request.query;
    const size_t start = query.find("&" + name + "=");
    if (start == std::string::npos) {
        return "";
    }
    const size_t value = start + name.size() + 2;
    return query.substr(value, query.find('&', value) - value);
}

std::string newToken() {
    return lussetBase::Data::LT_UUID::create().toString();
}

Json& notesOf(World& world, const char* name) {
    Json& notes = world.notes[name];
    // The first access by name creates a null, which must become an object before anyone calls
    // items() or value() on it.
    if (notes.is_null()) {
        notes = Json::object();
    }
    return notes;
}

// Who may do what with a token.
Json& tokens(World& world) {
    return notesOf(world, "sign_ins");
}

// By the service's number, whom its account belongs to.
Json& links(World& world) {
    return notesOf(world, "linked_accounts");
}

// One answer is enough, since link() removes a player's earlier link before it enters a new one. 0
// stands for no link and is no service's number.
int linkOf(Player& player) {
    for (const auto& [service, id] : links(player.world).items()) {
        if (id == player.id()) {
            return std::atoi(service.c_str());
        }
    }
    return 0;
}

void unlink(Player& player) {
    if (const int service = linkOf(player)) {
        links(player.world).erase(std::to_string(service));
    }
}

// Leaves by an exception that World::answer() turns into a 302 with this address, so the handlers
// need no return after it.
[[noreturn]] void returnToGame(int code, Operation operation, const std::string& token) {
    throw Redirection{"korvel://sign-in?code=" + std::to_string(code) + "&operation=" +
                      std::to_string(operation) + "&token=" + token + "&data=" + kOutsideName};
}

// ---- in the browser, where nobody has a session
// --------------------------------------------------

Json startLink(Player& player, const Request& request) {
    // In the browser this player only leads to the world; whom the link is for stands in the
    // token.
    World& world = player.world;
    const std::string token = parameter(request, "token");
    const auto service = kServices.find(parameter(request, "provider"));
    const Json start = tokens(world).value(token, Json());
    if (service == kServices.end() || start.value("step", "") != "start") {
        returnToGame(400, LINK, "");
    }
    // The token is used up even if the account turns out to be taken. start is a copy, so it can
    // still be read afterwards.
    tokens(world).erase(token);
    const int64_t owner = links(world).value(std::to_string(service->second), int64_t{0});
    // Linking an account again to the player who already has it is allowed; only another owner
    // stops it.
    if (owner != 0 && owner != start.at("player")) {
        returnToGame(1005, LINK, "");
    }
    const std::string result = newToken();
    tokens(world)[result] = {
        {"step", "link"}, {"player", start.at("player")}, {"service", service->second}};
    returnToGame(200, LINK, result);
}

Json startMove(Player& player, const Request& request) {
    World& world = player.world;
    const auto service = kServices.find(parameter(request, "provider"));
    // 0 stands both for an unknown service and for an account that nobody has linked, and both
    // give 1007.
    const int64_t owner = service == kServices.end()
                              ? 0
                              : links(world).value(std::to_string(service->second), int64_t{0});
    if (owner == 0) {
        returnToGame(1007, MOVE, "");
    }
    const std::string result = newToken();
    tokens(world)[result] = {{"step", "move"}, {"player", owner}};
    returnToGame(200, MOVE, result);
}

// ---- in the game --------------------------------------------------------------------------------

const Json& findToken(World& world, const std::string& token, const char* step) {
    // The step must fit too, so a "link" token can't be used to move. The reference points into
    // the notes and ends when the token is erased.
    const auto found = tokens(world).find(token);
    if (found == tokens(world).end() || found->at("step") != step) {
        throw Refusal{400, "that sign-in is over"};
    }
    return *found;
}

Json giveToken(Player& player, const Request&) {
    // Only the newest one counts.
    Json& all = tokens(player.world);
    for (auto entry = all.begin(); entry != all.end();) {
        // Only "start" tokens of this player go; a "link" or "move" token that is already on its
        // way stays valid.
        const bool isOlder = entry->at("step") == "start" && entry->at("player") == player.id();
        entry = isOlder ? all.erase(entry) : std::next(entry);
    }
    const std::string token = newToken();
    all[token] = {{"step", "start"}, {"player", player.id()}};
    return {{"token", token}};
}

Json link(Player& player, const Request& request) {
    const Json& sign = findToken(player.world, request.body.at("token"), "link");
    if (sign.at("player") != player.id()) {
        throw Refusal{400, "somebody else signed in"};
    }
    // Keeps each player to one service at most. It changes only the linked accounts, so sign,
    // which points into the tokens, stays valid.
    unlink(player);
    links(player.world)[std::to_string(sign.at("service").get<int>())] = player.id();
    return Json::object();
}

Json describe(const Player& player) {
    return {{"nickname", player.figures.value("nickname", "")},
            {"code", player.code()},
            {"level", player.figure("level")}};
}

// This phone's key and session are the other player's from now on. On his old phone whoever starts
// the game is somebody new.
void moveTo(Player& phone, Player& player) {
    if (&phone == &player) {
        return;
    }
    // With phone 7 on device "A" and player 3 on "B", player 3 now has "A", player 7 has "given up
    // 7", and "B" belongs to nobody. The substitute isn't empty, so World::save() still keeps
    // player 7.
    player.device = std::exchange(phone.device, "given up " + std::to_string(phone.id()));
    // The running game goes on with its session, which now leads to the other player.
    player.session = std::exchange(phone.session, "");
}

Json move(Player& player, const Request& request) {
    const std::string token = request.body.at("token");
    // Copied as a number, because the next line erases the token it stands in.
    const int64_t owner = findToken(player.world, token, "move").at("player");
    tokens(player.world).erase(token);
    moveTo(player, player.world.player(owner));
    return nullptr;
}

Json signIn(Player& player, const Request& request) {
    const Json& account = request.body.at("account");
    for (const auto& [id, other] : player.world.players()) {
        const std::string password = other->notes.value("password", "");
        // Whoever has set no password is passed over, so an empty one never matches.
        if (!password.empty() && other->code() == account.at("user_code") &&
            password == account.at("password")) {
            const Json description = describe(*other);
            moveTo(player, *other);
            return description;
        }
    }
    throw Refusal{400, "ユーザーIDかパスワードが違います。"};
}

}  // namespace

// Requests whose result can change between two equal calls are added for each time; otherwise
// World::answer() would repeat the last reply. Registering is added plainly, so a repeat right
// after it gets the first reply.
Accounts::Accounts(World& world) {
    Requests& requests = world.requests;
    requests.addForEachTime("GET /user_sns_account/start_register", startLink);
    requests.addForEachTime("GET /user_sns_account/start_migrate", startMove);
    requests.addForEachTime("GET /user_sns_account/status.json",
                            [](Player& player, const Request&) {
                                return Json{{"sns_type", linkOf(player)}};
                            });
    requests.addForEachTime("GET /user_sns_account/token", giveToken);
    requests.add("POST /user_sns_account/register", link);
    requests.addForEachTime("DELETE /user_sns_account", [](Player& player, const Request&) {
        unlink(player);
        return Json();
    });
    requests.addForEachTime(
        "GET /user_sns_account/migration_user", [](Player& player, const Request& request) {
            // Only looks at the token, so that the game can show the player first and still move
            // with the same token.
            const Json& sign = findToken(player.world, parameter(request, "token"), "move");
            return describe(player.world.player(sign.at("player")));
        });
    requests.addForEachTime("POST /user_sns_account/migrate", move);
    requests.addForEachTime("POST /accounts/sign_in", signIn);
    requests.addForEachTime("GET /push_notice_settings", [](Player& player, const Request&) {
        return Json{{"base", player.notes.value("notifications", true)}};
    });
    requests.addForEachTime(
        "POST /push_notice_settings", [](Player& player, const Request& request) {
            player.notes["notifications"] = request.body.at("setting").at("base");
            return Json::object();
        });
}

}  // namespace sample
