/*
 * Answers the requests of the players and keeps what they did in a journal. The constructor reads
 * the journal back before the features come, since these may look at loaded players and notes.
 * answer() finds the handler of a request, gives an earlier reply again where one is kept, and
 * otherwise runs the handler and saves; what a handler throws becomes a status. login() ties a
 * player to a device and a session, by which findBySession() finds him again. Only keepChats()
 * takes the mutex itself, so callers of the others must hold it.
 */
#include "sample/server/World.h"

#include <fstream>

#include "sample/server/FixedAnswers.h"

namespace sample {

namespace {

// What it leaves out is as with a newcomer.
Json readStart(const std::string& name) {
    const auto read = [](const std::string& file) {
        return Json::parse(std::ifstream("sample/server/players/" + file + ".json"));
    };
    static const Json newcomer = read("newcomer");
    Json start = newcomer;
    if (name != "newcomer") {
        // Applied as a JSON merge patch: objects are merged member by member, arrays are replaced
        // whole, and a null removes the newcomer's member.
        start.merge_patch(read(name));
    }
    return start;
}

// Whatever is paid for by a number that the server gave; empty for most requests.
std::string paymentOf(const Request& request) {
    if (request.path.ends_with("/completion")) {
        return request.path;
    }
    // The number counts together with the path: 17 sent to "/shop" gives "/shop 17", so the same
    // number elsewhere is another payment. find() needs an object, which answer() has checked
    // before.
    const auto transaction = request.body.find("transaction_id");
    return transaction == request.body.end() ? "" : request.path + " " + transaction->dump();
}

// Nothing when it hasn't been paid for.
std::optional<std::string> firstReply(const Player& player, const std::string& payment) {
    for (const Json& paid : player.paid) {
        if (!payment.empty() && paid.at(0) == payment) {
            return paid.at(1);
        }
    }
    return std::nullopt;
}

void keepReply(Player& player, const std::string& payment, const std::string& reply) {
    constexpr size_t kKept = 50;
    player.paid.push_back({payment, reply});
    // The newest stand at the end, so the 51st reply pushes out the one at the front.
    if (player.paid.size() > kKept) {
        player.paid.erase(0);
    }
}

constexpr const char* kNotes = "notes";
constexpr const char* kNumbers = "numbers";
constexpr const char* kChats = "chats";

}  // namespace

World::World(const std::string& file, const std::string& start)
    : m_start(readStart(start)), m_journal(file) {
    load();
    addFixedAnswers(*this);
    addFeatures();
}

void World::load() {
    for (const auto& [name, value] : m_journal.values()) {
        if (name == kNotes) {
            notes = value;
        } else if (name == kNumbers) {
            // The same order as in save().
            m_transactions = value.at(0);
            m_sessions = value.at(1);
        } else if (name == kChats) {
            for (const auto& [path, messages] : value.items()) {
                database.restore(path, messages);
            }
        } else {
            // Any other name holds a space, the id, a slash and a part: from "x 12/y" atoll()
            // reads 12 and stops at the slash, and "y" is the part. Several parts can belong to
            // one player, so he is made only once.
            const int64_t id = std::atoll(name.substr(name.find(' ')).c_str());
            auto& player = m_players[id];
            if (!player) {
                player = std::make_unique<Player>(*this, id);
            }
            player->load(name.substr(name.find('/') + 1), value);
        }
    }
}

// Those of alliances; what two tell each other in a battle ends with it.
Json World::chats() {
    const Json alliances = notes.value("alliances", Json::object());
    Json chats = Json::object();
    for (const auto& [path, messages] : database.latestMessages()) {
        // A path ends with the alliance's id: the messages of "a/7" are kept only while there is
        // an alliance "7".
        if (alliances.contains(path.substr(path.rfind('/') + 1))) {
            chats[path] = messages;
        }
    }
    return chats;
}

// save() leaves the chats out, so a message that came without a request lasts only through this.
void World::keepChats() {
    const std::lock_guard lock(mutex);
    m_journal.set(kChats, chats());
    m_journal.write();
}

void World::save() {
    m_journal.set(kNotes, notes);
    m_journal.set(kNumbers, {m_transactions, m_sessions});
    for (const auto& [id, player] : m_players) {
        // Who never logs in leaves nothing behind.
        if (!player->device.empty()) {
            player->save(m_journal);
        }
    }
    m_journal.write();
}

World::Reply World::refuse(const Refusal& refusal) {
    const Json error = {{"code", refusal.code}, {"message", refusal.message}};
    return {refusal.status, Json{{"error", error}}.dump()};
}

World::Reply World::answer(Player& player, Request request) {
    const Requests::Entry* const entry = requests.find(request);
    if (!entry) {
        return refuse({404, "nothing there"});
    }
    if (!request.body.is_object()) {
        return refuse({400, "no JSON object"});
    }
    const std::string text =
        request.method + " " + request.path + "?" + request.query + " " + request.body.dump();
    const std::string payment = paymentOf(request);
    // Entries marked for each time skip both memories below and always run.
    if (!entry->isForEachTime) {
        if (const auto first = firstReply(player, payment)) {
            return Reply{200, *first};
        }
        if (text == player.lastRequest) {
            return Reply{200, player.lastReply};
        }
    }
    // Cleared before the handler runs, so that a reply from before this request can't be given out
    // after it, even if the handler throws.
    player.lastRequest.clear();
    try {
        const Json reply = entry->handler(player, request);
        const std::string body = reply.is_null() ? "" : reply.dump();
        // An "ng" isn't remembered: the same request may succeed once its cause is gone, and must
        // then reach the handler.
        if (!entry->isForEachTime && !(reply.is_object() && reply.value("status", "") == "ng")) {
            player.lastRequest = text;
            player.lastReply = body;
            if (!payment.empty()) {
                keepReply(player, payment, body);
            }
        }
        save();
        return Reply{200, body};
    } catch (const Redirection& way) {
        // A redirection is a success although it is thrown, and the handler may have left notes
        // that the next request needs.
        save();
        return Reply{302, way.address};
    } catch (const Refusal& refusal) {
        return refuse(refusal);
    } catch (const Json::exception& fault) {
        return refuse({400, fault.what()});
    }
}

Player& World::addPlayer() {
    return addPlayer(m_start);
}

Player& World::addPlayer(const Json& start) {
    // The wanted id or the next free one: with 1 and 2 taken, a start that says 1 gives 3.
    int64_t id = start.at("user").value("id", int64_t{1});
    while (m_players.contains(id)) {
        ++id;
    }
    return *(m_players[id] = std::make_unique<Player>(*this, id, start));
}

Player* World::find(int64_t id) const {
    const auto found = m_players.find(id);
    return found == m_players.end() ? nullptr : found->second.get();
}

Player& World::player(int64_t id) const {
    if (Player* const player = find(id)) {
        return *player;
    }
    throw Refusal{404, "no player " + std::to_string(id)};
}

Player* World::findBySession(const std::string& session) const {
    for (const auto& [id, player] : m_players) {
        // Players without a session all have an empty one, so an empty string must not match.
        if (!session.empty() && player->session == session) {
            return player.get();
        }
    }
    return nullptr;
}

Player& World::login(const std::string& device, Player* waiting) {
    Player* player = nullptr;
    for (const auto& [id, other] : m_players) {
        if (!device.empty() && other->device == device) {
            player = other.get();
        }
    }
    if (!player) {
        // Tests log in without telling a device: then it is always the same one.
        player = waiting && (waiting->device.empty() || device.empty()) ? waiting : &addPlayer();
        player->device = device;
    }
    // The count is kept in the journal, so a session's name isn't given twice after a restart. The
    // player's earlier session finds nobody from here on.
    player->session = "s" + std::to_string(++m_sessions);
    save();
    return *player;
}

}  // namespace sample
