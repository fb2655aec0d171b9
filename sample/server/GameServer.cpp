#include "sample/server/GameServer.h"

#include <httplib.h>
#include <picojson.h>

#include <csignal>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "framework/archive/LussetKey.h"
#include "framework/archive/RB159.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "sample/resources/Containers.h"
#include "sample/server/Endpoints.h"

using lussetBase::Data::LT159::LussetKey;
namespace RB159 = lussetBase::Data::RB159;

namespace {

constexpr const char* kEndpoints = "sample/server/endpoints.txt";
constexpr const char* kPlayer = "sample/server/player.json";
constexpr const char* kSettings = "sample/assets/settings.json";
constexpr const char* kResources = KORVEL_RESOURCES "/server";

constexpr const char* kDatabasePath = "/realtime";
constexpr const char* kResourcePath = "/res";
constexpr const char* kResourceList = "/res/res_list.nty";
constexpr const char* kSessionKey = "sample-session-key-24-ch";

picojson::value parse(const std::string& text) {
    picojson::value value;
    const std::string fault = picojson::parse(value, text);
    return fault.empty() ? value : picojson::value();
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
        if (m_action.sa_handler != SIG_DFL) {
            ::sigaction(SIGPIPE, &m_action, nullptr);
        }
    }

private:
    struct sigaction m_action;
};

constexpr int64_t kHour = 3600;

bool isLogin(const std::string& path) {
    return path == "/users/register" || path == "/users/sessions";
}

// What the start asks before the player is known.
bool isForAnybody(const std::string& path) {
    return isLogin(path) || path == "/consent/version" ||
           path == "/client_requirements/need_update" || path == "/top_banners";
}

// In Japan, where the game's server stands.
std::string timeText(int64_t seconds) {
    const std::time_t inJapan = seconds + 9 * kHour;
    std::tm parts{};
    ::gmtime_r(&inJapan, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y/%m/%d %H:%M:%S", &parts);
    return text;
}

std::string textOf(const picojson::value& object, const std::string& member) {
    return object.is<picojson::object>() && object.contains(member) ? object.get(member).to_str()
                                                                    : std::string();
}

// What is paid for by a request; empty for most.
std::string paymentOf(const std::string& path, const std::string& body) {
    // A quest that begins is paid for once, by the number that the server gave it.
    if (path.ends_with("/completion") || path == "/quests/execute.json") {
        return path + body;
    }
    const std::string transaction = textOf(parse(body), "transaction_id");
    return transaction.empty() ? "" : path + " " + transaction;
}

}  // namespace

struct GameServer::Core {
    Core(int port, std::shared_ptr<World> world);
    ~Core();

    void handle(const httplib::Request& request, httplib::Response& response);
    void handleDatabase(const httplib::Request& request, httplib::Response& response);
    // Nothing for requests that have nothing to do with a battle for two.
    std::optional<std::string> playTogether(const std::string& path, const picojson::value& body,
                                            int& status);
    void send(httplib::Response& response, const Answer& answer, const std::string& body);
    bool hasAnswer(const std::string& path);
    std::optional<Answer> takeAnswer(const httplib::Request& request);
    std::string usualReply(const Endpoint& endpoint, const std::string& path,
                           const std::string& body);
    void change(const Endpoint::Change& change, const picojson::value& body);
    std::string fillIn(std::string reply) const;
    double number(const std::string& member) const;

    picojson::object& user() { return player["user"].get<picojson::object>(); }

    const std::vector<Endpoint> endpoints = readEndpoints(kEndpoints);
    const LussetKey loginKey{loginKeyText()};
    const LussetKey sessionKey{kSessionKey};
    const std::shared_ptr<World> world;
    std::string address;

    mutable std::mutex mutex;  // guards what follows
    picojson::object player;
    std::string session;  // the newest; others have ended
    int sessions = 0;
    int transactions = 0;
    std::set<std::string> paid;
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
    player = parse(readWhole(kPlayer)).get<picojson::object>();
    const auto handler = [this](const httplib::Request& request, httplib::Response& response) {
        handle(request, response);
    };
    // Files would go out before anybody asks how they shall be answered.
    server.set_pre_routing_handler([this](const httplib::Request& request,
                                          httplib::Response& response) {
        const bool isOrdered = request.path.starts_with(kResourcePath) && hasAnswer(request.path);
        if (isOrdered) {
            handle(request, response);
        }
        return isOrdered ? httplib::Server::HandlerResponse::Handled
                         : httplib::Server::HandlerResponse::Unhandled;
    });
    server.Get(kResourceList, [this](const httplib::Request&, httplib::Response& response) {
        response.set_content(ResourceList::pack(kResources, address + kResourcePath),
                             "application/octet-stream");
    });
    server.set_mount_point(kResourcePath, kResources);
    server.set_mount_point("/stories", std::string(kResources) + "/stories");
    const auto database = [this](const httplib::Request& request, httplib::Response& response) {
        handleDatabase(request, response);
    };
    const std::string inDatabase = std::string(kDatabasePath) + "/.*";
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
    if (port > 0 ? !server.bind_to_port(host, port) : (port = server.bind_to_any_port(host)) < 0) {
        throw std::runtime_error("the port is taken");
    }
    address = std::string("http://") + host + ":" + std::to_string(port);
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) {
        std::this_thread::yield();
    }
}

GameServer::Core::~Core() {
    server.stop();
    thread.join();
}

void GameServer::Core::handle(const httplib::Request& request, httplib::Response& response) {
    Request seen{request.method, request.target, request.get_header_value("X-SESSION"),
                 request.body};
    const LussetKey& key = seen.session.empty() || isLogin(request.path) ? loginKey : sessionKey;
    if (const picojson::value envelope = parse(seen.body);
        envelope.is<picojson::object>() && envelope.contains("encoded")) {
        seen.body = RB159::decode(key, envelope.get("data").get<std::string>()).value_or("");
    }
    const std::optional<Answer> ordered = takeAnswer(request);
    std::string body;
    int status = 200;
    {
        const std::lock_guard lock(mutex);
        requests.push_back(seen);
        if (observer) {
            observer(seen);
        }
        const auto endpoint =
            std::find_if(endpoints.begin(), endpoints.end(), [&](const Endpoint& candidate) {
                return candidate.matches(request.method, request.path);
            });
        if (endpoint == endpoints.end()) {
            unknown.push_back(request.method + " " + request.target);
            response.status = 404;
            return;
        }
        // Tests may ask without ever having logged in.
        if (!ordered && seen.session != session && !isForAnybody(request.path)) {
            response.status = 401;
            return;
        }
        if (!ordered || (!ordered->body && ordered->status == 200)) {
            const auto shared = playTogether(request.path, parse(seen.body), status);
            body = shared ? *shared : usualReply(*endpoint, request.path, seen.body);
        }
        if (isLogin(request.path)) {
            session = textOf(parse(ordered && ordered->body ? *ordered->body : body), "session_id");
        }
    }
    const Answer answer = ordered.value_or(Answer{.status = status});
    if (answer.body) {
        body = *answer.body;
    } else if (const auto text = RB159::encode(key, body); text && !body.empty()) {
        body = R"({"encoded":true,"data":")" + *text + "\"}";
    }
    send(response, answer, body);
}

void GameServer::Core::handleDatabase(const httplib::Request& request,
                                      httplib::Response& response) {
    constexpr std::chrono::seconds kPatience{2};
    SharedDatabase& database = world->database;
    const std::string path = request.path.substr(std::string_view(kDatabasePath).size() + 1);
    const std::string client = request.get_param_value("client");
    if (request.method == "GET") {
        database.hearOf(client);
        const auto snapshot = database.read(
            path, std::atoll(request.get_param_value("after").c_str()), kPatience);
        response.set_content(std::to_string(snapshot.version) + "\n" + snapshot.json, "text/plain");
    } else if (request.method == "POST") {
        response.set_content(database.post(path, request.body), "text/plain");
    } else if (request.method == "PUT") {
        database.writeWhenGone(client, path, request.body);
    } else {
        database.remove(path, request.get_param_value("key"));
    }
}

std::optional<std::string> GameServer::Core::playTogether(const std::string& path,
                                                          const picojson::value& body,
                                                          int& status) {
    const std::string room = textOf(body, "user_coop_room_id");
    if (!path.starts_with("/coops/") || room.empty()) {
        return std::nullopt;
    }
    const uint64_t id = std::strtoull(room.c_str(), nullptr, 10);
    if (path == "/coops/interrupt") {
        world->rooms.close(id);
        return std::nullopt;
    }
    const bool isTurn = path == "/coops/update_sync_data";
    if (!isTurn && path != "/coops/get_sync_data") {
        return std::nullopt;
    }
    if (world->rooms.isClosed(id)) {
        status = 404;
        return "";
    }
    return isTurn ? "{\"digest\":\"" + world->rooms.store(id, body.get("sync_data").serialize()) +
                        "\"}"
                  : world->rooms.fetch(id, textOf(body, "digest"));
}

void GameServer::Core::send(httplib::Response& response, const Answer& answer,
                            const std::string& body) {
    std::this_thread::sleep_for(answer.delay);
    response.status = answer.status;
    if (answer.connection == Answer::Connection::Whole) {
        response.set_content(body, "application/json");
        return;
    }
    const bool isHalf = answer.connection == Answer::Connection::BreaksHalfway;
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
    auto found = answers.find(request.target);
    if (found == answers.end()) {
        found = answers.find(request.path);
    }
    if (found == answers.end()) {
        return std::nullopt;
    }
    const Answer answer = found->second;
    if (--found->second.times == 0) {
        answers.erase(found);
    }
    return answer;
}

std::string GameServer::Core::usualReply(const Endpoint& endpoint, const std::string& path,
                                         const std::string& body) {
    // A request that comes again, since its reply was lost, costs and brings nothing more.
    const std::string payment = paymentOf(path, body);
    if (payment.empty() || paid.insert(payment).second) {
        for (const Endpoint::Change& step : endpoint.changes) {
            change(step, parse(body));
        }
    }
    transactions += endpoint.reply.find("$transaction") != std::string::npos;
    sessions += endpoint.reply.find("$session\"") != std::string::npos;
    return endpoint.reply == "-" ? "" : fillIn(endpoint.reply.empty() ? "{}" : endpoint.reply);
}

double GameServer::Core::number(const std::string& member) const {
    const picojson::value& value = player.at("user").get(member);
    return value.is<double>() ? value.get<double>() : 0;
}

void GameServer::Core::change(const Endpoint::Change& change, const picojson::value& body) {
    picojson::value value;
    if (change.value == "now") {
        value = picojson::value(static_cast<double>(Clock::wallSeconds()));
    } else if (change.value.starts_with("body.")) {
        // A test may leave the body out.
        const std::string name = change.value.substr(5);
        value = body.is<picojson::object>() && body.contains(name) ? body.get(name)
                                                                   : user()[change.member];
    } else {
        value = user().contains(change.value) ? user()[change.value] : parse(change.value);
    }
    if (change.operation != '=') {
        const double step = value.is<double>() ? value.get<double>() : 0;
        value = picojson::value(number(change.member) + (change.operation == '+' ? step : -step));
    }
    user()[change.member] = value;
}

// "$user" stands for the player's member "user", "$user.level" for a member of that, and so on.
std::string GameServer::Core::fillIn(std::string reply) const {
    const auto replace = [&reply](const std::string& name, const std::string& text) {
        for (size_t at = 0; (at = reply.find(name, at)) != std::string::npos; at += text.size()) {
            reply.replace(at, name.size(), text);
        }
    };
    replace("$address", address);
    replace("$session_key", kSessionKey);
    replace("$session", "s" + std::to_string(sessions));
    replace("$transaction", std::to_string(transactions));
    replace("$now", std::to_string(Clock::wallSeconds()));
    replace("$clock", timeText(Clock::wallSeconds()));
    replace("$lately", timeText(Clock::wallSeconds() - kHour));
    // Longer names first, since one may begin with another.
    const picojson::object& user = player.at("user").get<picojson::object>();
    for (auto member = user.rbegin(); member != user.rend(); ++member) {
        replace("$user." + member->first, member->second.serialize());
    }
    for (auto member = player.rbegin(); member != player.rend(); ++member) {
        replace("$" + member->first, member->second.serialize());
    }
    return reply;
}

GameServer::GameServer(int port, std::shared_ptr<World> world)
    : m_core(std::make_unique<Core>(port, std::move(world))) {}
GameServer::~GameServer() = default;

GameServer::World& GameServer::world() const {
    return *m_core->world;
}

const std::string& GameServer::address() const {
    return m_core->address;
}

void GameServer::answer(const std::string& path, Answer answer) {
    const std::lock_guard lock(m_core->mutex);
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
    const std::lock_guard lock(m_core->mutex);
    return m_core->number(member);
}

void GameServer::setUserValue(const std::string& member, double value) {
    const std::lock_guard lock(m_core->mutex);
    m_core->user()[member] = picojson::value(value);
}

void GameServer::setObserver(std::function<void(const Request&)> observer) {
    const std::lock_guard lock(m_core->mutex);
    m_core->observer = std::move(observer);
}
