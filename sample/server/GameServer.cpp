/*
 * Speaks HTTP with the phones on behalf of a World. A request is deciphered, noted for
 * takeRequests() and the observer, and answered by the world unless a test has ordered something
 * else; the reply is enciphered with the same key and sent, if so ordered late or broken. Files,
 * the resource list and the realtime database have routes of their own. Two mutexes are in play:
 * the world's guards the players, Core's own guards the orders and notes. Where both are needed,
 * the world's comes first.
 */
#include "sample/server/GameServer.h"

#include <httplib.h>

#include <csignal>
#include <map>
#include <mutex>
#include <thread>

#include "framework/archive/LussetKey.h"
#include "framework/archive/RB159.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "sample/resources/Containers.h"
#include "sample/server/DatedResources.h"
#include "sample/server/World.h"

using lussetBase::Data::LT159::LussetKey;
using sample::Json;
using sample::Player;
namespace RB159 = lussetBase::Data::RB159;

namespace {

constexpr const char* kSettings = "sample/assets/settings.json";
constexpr const char* kResources = KORVEL_RESOURCES "/server";

constexpr const char* kDatabasePath = "/realtime";
constexpr const char* kResourcePath = "/res";
constexpr const char* kResourceList = "/res/res_list.nty";
constexpr const char* kSessionKey = "sample-session-key-24-ch";

// Null for what is no JSON, as any other body.
Json parse(const std::string& text) {
    Json value = Json::parse(text, nullptr, false);
    return value.is_discarded() ? Json() : value;
}

// The application may run in the same process, with the settings loaded.
const std::string& loginKeyText() {
    if (KorvelCommon::m_app_secreta_init_key.empty()) {
        loadKeys(readWhole(kSettings));
    }
    return KorvelCommon::m_app_secreta_init_key;
}

// The server's library lets SIGPIPE be ignored. Where somebody handles it, that stays so.
class SignalKeeper {
public:
    SignalKeeper() { ::sigaction(SIGPIPE, nullptr, &m_action); }
    void restore() const {
        // The default action would end the process when a phone hangs up during a write, so in
        // that case the library's setting stays.
        if (m_action.sa_handler != SIG_DFL) {
            ::sigaction(SIGPIPE, &m_action, nullptr);
        }
    }

private:
    struct sigaction m_action;
};

bool isLogin(const std::string& path) {
    return path == "/users/register" || path == "/users/sessions";
}

// What the start asks before the player is known.
bool isForAnybody(const std::string& path) {
    return isLogin(path) || path == "/consent/version" ||
           path == "/client_requirements/need_update" || path == "/top_banners" ||
           path == "/user_sns_account/start_register" || path == "/user_sns_account/start_migrate";
}

}  // namespace

// The order of the members counts. The signal handler is noted before httplib::Server is
// constructed and changes it, and the constructor puts it back afterwards. The thread starts only
// when everything it uses is ready.
struct GameServer::Core {
    Core(int port, std::shared_ptr<World> world);
    ~Core();

    void handle(const httplib::Request& request, httplib::Response& response);
    void handleDatabase(const httplib::Request& request, httplib::Response& response);
    // What the world answers, unless a test has ordered something else.
    sample::World::Reply usualReply(const Request& seen, const std::string& path,
                                    const std::string& query, const Answer* ordered);
    sample::World::Reply login(const Json& phone);
    void send(httplib::Response& response, const Answer& answer, const std::string& body);
    bool hasAnswer(const std::string& path);
    std::optional<Answer> takeAnswer(const httplib::Request& request);

    const LussetKey loginKey{loginKeyText()};
    const LussetKey sessionKey{kSessionKey};
    const std::shared_ptr<World> world;
    std::string address;

    // Who has logged in last here, or will be the first. Guarded by the world's mutex.
    Player* player;

    std::mutex mutex;  // guards what follows
    std::map<std::string, Answer> answers;
    std::vector<Request> requests;
    std::vector<std::string> unknown;
    std::function<void(const Request&)> observer;

    const SignalKeeper signals;
    httplib::Server server;
    std::thread thread;
};

GameServer::Core::Core(int port, std::shared_ptr<World> shared)
    : world(shared ? std::move(shared) : std::make_shared<World>()) {
    signals.restore();
    {
        // A shared world may already be serving another server.
        const std::lock_guard lock(world->mutex);
        player = &world->addPlayer();
    }
    const auto handler = [this](const httplib::Request& request, httplib::Response& response) {
        handle(request, response);
    };
    // Files would go out before anybody asks how they shall be answered.
    server.set_pre_routing_handler(
        [this](const httplib::Request& request, httplib::Response& response) {
            // Other methods need no such detour: mounted folders serve only reading, so a POST or
            // DELETE gets to the handler anyway.
            const bool isOrdered = request.method == "GET" && hasAnswer(request.path);
            if (isOrdered) {
                handle(request, response);
            }
            return isOrdered ? httplib::Server::HandlerResponse::Handled
                             : httplib::Server::HandlerResponse::Unhandled;
        });
    server.Get(kResourceList, [this](const httplib::Request&, httplib::Response& response) {
        // Packed for each request with this server's own address, as the port differs from one
        // server to the next while the dated folder is shared.
        response.set_content(ResourceList::pack(sample::datedResources(), address + kResourcePath),
                             "application/octet-stream");
    });
    server.Get(std::string(kResourcePath) + "/" + sample::DATED_MASTER_DATA,
               [](const httplib::Request&, httplib::Response& response) {
                   response.set_content(
                       readWhole(sample::datedResources() / sample::DATED_MASTER_DATA),
                       "application/octet-stream");
               });
    // A path that names no file in these folders goes on to the handlers below.
    server.set_mount_point(kResourcePath, kResources);
    server.set_mount_point("/stories", std::string(kResources) + "/stories");
    server.set_mount_point("/", std::string(kResources) + "/documents");
    const auto database = [this](const httplib::Request& request, httplib::Response& response) {
        handleDatabase(request, response);
    };
    const std::string inDatabase = std::string(kDatabasePath) + "/.*";
    // Before the handlers for ".*", since the library takes the first pattern that fits.
    server.Get(inDatabase, database);
    server.Post(inDatabase, database);
    server.Put(inDatabase, database);
    server.Delete(inDatabase, database);
    server.Get(".*", handler);
    server.Post(".*", handler);
    server.Delete(".*", handler);
    // Every request has a connection of its own; the default queue would let some wait.
    server.set_keep_alive_max_count(1);
    // By default a second server might get the same port and half of the requests.
    server.set_socket_options([](int socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    const char* const host = "127.0.0.1";
    // A positive port is taken or the construction fails; with 0 the system picks a free one, and
    // a negative result means that there was none. The thread does not run yet, so throwing leaves
    // nothing to join.
    if (port > 0 ? !server.bind_to_port(host, port) : (port = server.bind_to_any_port(host)) < 0) {
        throw std::runtime_error("the port is taken");
    }
    // Set before the thread starts, because the handlers read it without a lock.
    address = std::string("http://") + host + ":" + std::to_string(port);
    thread = std::thread([this] { server.listen_after_bind(); });
    // A stop() before the server runs would have no effect, and the destructor would then wait
    // forever for the thread.
    while (!server.is_running()) {
        std::this_thread::yield();
    }
}

GameServer::Core::~Core() {
    // Listening ends only through this, so it must come before the join.
    server.stop();
    thread.join();
}

void GameServer::Core::handle(const httplib::Request& request, httplib::Response& response) {
    Request seen{request.method, request.target, request.get_header_value("X-SESSION"),
                 request.body};
    // A phone has the session key only from the answer to its login. Logins thus use the login key
    // even if an old session comes with them, and the reply goes out under the key chosen here.
    const LussetKey& key = seen.session.empty() || isLogin(request.path) ? loginKey : sessionKey;
    if (const Json envelope = parse(seen.body);
        envelope.is_object() && envelope.contains("encoded")) {
        // The mere presence of "encoded" counts, not its value. What cannot be deciphered becomes
        // an empty body; a body without an envelope stays as it came.
        seen.body = RB159::decode(key, envelope.value("data", "")).value_or("");
    }
    // Taken once per request, as this counts the order down.
    const std::optional<Answer> ordered = takeAnswer(request);
    {
        const std::lock_guard lock(mutex);
        requests.push_back(seen);
        if (observer) {
            // Runs under the mutex, so an observer must not call answer(), takeRequests(),
            // takeUnknown() or setObserver(): they would wait for the same mutex forever.
            observer(seen);
        }
    }
    // For "/a?b=1" the mark is at 2 and the query starts at 3. For "/a" the search gives npos, the
    // minimum is 1, and the text from 2 on is empty.
    const size_t query = std::min(request.target.find('?'), request.target.size() - 1);
    const sample::World::Reply usual = usualReply(
        seen, request.path, request.target.substr(query + 1), ordered ? &*ordered : nullptr);
    // This ends a 404 or 401 from usualReply() before an ordered answer is looked at, so an order
    // does not make an unknown endpoint known.
    if (usual.body.empty() && usual.status != 200) {
        response.status = usual.status;
        return;
    }
    if (usual.status == 302) {
        // With a 302 the body is the address to go to.
        response.set_redirect(usual.body);
        return;
    }
    const Answer answer = ordered.value_or(Answer{.status = usual.status});
    std::string body = usual.body;
    if (answer.body) {
        // An ordered body goes out as it is, without envelope or cipher, so that a test can send
        // anything.
        body = *answer.body;
    } else if (const auto text = RB159::encode(key, body); text && !body.empty()) {
        body = R"({"encoded":true,"data":")" + *text + "\"}";
    }
    send(response, answer, body);
}

sample::World::Reply GameServer::Core::usualReply(const Request& seen, const std::string& path,
                                                  const std::string& query, const Answer* ordered) {
    const Json body = seen.body.empty() ? Json::object() : parse(seen.body);
    sample::Request request{seen.method, path, query, body, address, {}};
    const std::lock_guard lock(world->mutex);
    if (!isLogin(path) && !world->requests.find(request)) {
        // Taken while the world's mutex is held. handle() has released this one by now; holding it
        // there would turn the order round and could lock two requests against each other.
        const std::lock_guard own(mutex);
        unknown.push_back(seen.method + " " + seen.path);
        return {404, ""};
    }
    // Tests may ask without ever having logged in.
    Player* const asker =
        seen.session == player->session ? player : world->findBySession(seen.session);
    if (!ordered && !asker && !isForAnybody(path)) {
        return {401, ""};
    }
    // An ordered body or status replaces the world's work, and the player's belongings stay as
    // they are. An order with just a delay or a broken connection still lets the world carry out
    // the request, as when an answer gets lost on the way.
    if (ordered && (ordered->body || ordered->status != 200)) {
        if (isLogin(path)) {
            const Json text = parse(ordered->body.value_or(""));
            // The phone will use the session from the ordered text, so the player takes it over;
            // otherwise the next request would find nobody.
            player->session = text.is_object() ? text.value("session_id", "") : "";
        }
        return {};
    }
    return isLogin(path) ? login(body) : world->answer(asker ? *asker : *player, request);
}

sample::World::Reply GameServer::Core::login(const Json& phone) try {
    // The world's mutex is held by usualReply(). If the world refuses, the assignment does not
    // happen and the former player stays.
    player = &world->login(phone.is_object() ? phone.value("uuid", "") : "", player);
    return {200, Json{{"session_id", player->session},
                      {"lt159_key", kSessionKey},
                      {"current", Clock::wallSeconds()}}
                     .dump()};
} catch (const sample::Refusal& refusal) {
    return sample::World::refuse(refusal);
}

void GameServer::Core::handleDatabase(const httplib::Request& request,
                                      httplib::Response& response) {
    constexpr std::chrono::seconds kPatience{2};
    SharedDatabase& database = world->database;
    // Cuts off "/realtime" and the slash: "/realtime/rooms/5" becomes "rooms/5".
    const std::string path = request.path.substr(std::string_view(kDatabasePath).size() + 1);
    const std::string client = request.get_param_value("client");
    if (request.method == "GET") {
        database.hearOf(client);
        world->lookAround();
        // Without the world's mutex, which would shut out the other requests for as long as the
        // read lasts. A missing "after" counts as 0.
        const auto snapshot =
            database.read(path, std::atoll(request.get_param_value("after").c_str()), kPatience);
        // The version stands on a line of its own before the JSON.
        response.set_content(std::to_string(snapshot.version) + "\n" + snapshot.json, "text/plain");
    } else if (request.method == "POST") {
        response.set_content(database.post(path, request.body), "text/plain");
        world->keepChats();
    } else if (const std::string key = request.get_param_value("key");
               request.method == "PUT" && !key.empty()) {
        // With a key, one member is set and the others stay: {"a":1} with key "b" and body "5"
        // becomes {"a":1,"b":5}. An empty value starts as an object.
        database.change(path, [&](const std::string& before) {
            Json value = before.empty() ? Json::object() : Json::parse(before);
            value[key] = std::stoll(request.body);
            return value.dump();
        });
    } else if (request.method == "PUT") {
        database.writeWhenGone(client, path, request.body);
        world->lookAround();
    } else {
        database.remove(path, request.get_param_value("key"));
        world->keepChats();
    }
}

void GameServer::Core::send(httplib::Response& response, const Answer& answer,
                            const std::string& body) {
    // Sleeps with neither mutex held, so a delayed answer does not hold up other requests.
    std::this_thread::sleep_for(answer.delay);
    response.status = answer.status;
    if (answer.connection == Answer::Connection::Whole ||
        answer.connection == Answer::Connection::Garbles) {
        const bool isWhole = answer.connection == Answer::Connection::Whole;
        response.set_content(isWhole ? body : "<html>", "application/json");
        return;
    }
    const bool isHalf = answer.connection == Answer::Connection::BreaksHalfway;
    // The announced length is never reached, which the phone sees as a broken connection. For a
    // body of 10 bytes, 12 are announced; halfway sends 6 at offset 0 and then gives up, at once
    // sends none.
    response.set_content_provider(body.size() + 2, "application/json",
                                  [body, isHalf](size_t offset, size_t, httplib::DataSink& sink) {
                                      return isHalf && offset == 0 &&
                                             sink.write(body.data(), body.size() / 2 + 1);
                                  });
}

bool GameServer::Core::hasAnswer(const std::string& path) {
    const std::lock_guard lock(mutex);
    return answers.contains(path);
}

std::optional<GameServer::Answer> GameServer::Core::takeAnswer(const httplib::Request& request) {
    const std::lock_guard lock(mutex);
    // An order for the path with its query goes before one for the bare path.
    auto found = answers.find(request.target);
    if (found == answers.end()) {
        found = answers.find(request.path);
    }
    if (found == answers.end()) {
        return std::nullopt;
    }
    // A copy, since the last use erases the entry.
    const Answer answer = found->second;
    if (--found->second.times == 0) {
        answers.erase(found);
    }
    return answer;
}

GameServer::GameServer(int port, std::shared_ptr<World> world)
    : m_core(std::make_unique<Core>(port, std::move(world))) {}
GameServer::~GameServer() = default;

sample::World& GameServer::world() const {
    return *m_core->world;
}

sample::Held<Player> GameServer::player() const {
    // A login changes the pointer under this mutex.
    const std::lock_guard lock(m_core->world->mutex);
    return {m_core->world->mutex, *m_core->player};
}

const std::string& GameServer::address() const {
    return m_core->address;
}

void GameServer::answer(const std::string& path, Answer answer) {
    const std::lock_guard lock(m_core->mutex);
    // Replaces an earlier order for the same path, together with what was left of its count.
    m_core->answers[path] = std::move(answer);
}

std::vector<GameServer::Request> GameServer::takeRequests() {
    const std::lock_guard lock(m_core->mutex);
    return std::exchange(m_core->requests, {});
}

std::vector<std::string> GameServer::takeUnknown() {
    const std::lock_guard lock(m_core->mutex);
    return std::exchange(m_core->unknown, {});
}

double GameServer::userValue(const std::string& member) const {
    return static_cast<double>(player()->figure(member));
}

void GameServer::setUserValue(const std::string& member, double value) {
    // Figures are whole numbers here, so 2.9 is stored as 2.
    player()->figures[member] = static_cast<int64_t>(value);
}

void GameServer::setObserver(std::function<void(const Request&)> observer) {
    // As observers run under this mutex, the former one is no longer running once this returns,
    // and what it captured may go.
    const std::lock_guard lock(m_core->mutex);
    m_core->observer = std::move(observer);
}
