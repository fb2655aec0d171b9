#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <typeindex>

#include "sample/server/Journal.h"
#include "sample/server/Player.h"
#include "sample/server/Requests.h"
#include "sample/server/SharedDatabase.h"

namespace sample {

// All players, and what each feature of the game does for them. Several servers can share one.
class World {
public:
    // What happens in it lasts in that file, or until the world ends. Whoever comes new begins as
    // that file of sample/server/players says.
    explicit World(const std::string& file = "", const std::string& start = "newcomer");
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    struct Reply {
        int status = 200;
        std::string body;
    };
    // A request that comes again since its reply was lost costs and brings nothing more, and gets
    // the first reply.
    Reply answer(Player& player, Request request);

    static Reply refuse(const Refusal& refusal);

    // One who comes new, or somebody of his own.
    Player& addPlayer();
    Player& addPlayer(const Json& start);
    // Nobody when there is no such one; player() refuses then.
    Player* find(int64_t id) const;
    Player& player(int64_t id) const;
    const std::map<int64_t, std::unique_ptr<Player>>& players() const { return m_players; }
    // Nobody when that session has ended.
    Player* findBySession(const std::string& session) const;
    // Opens a new session for whoever plays on the device. A new device gets a new player, or the
    // one who waits for it; one whose player has moved away is refused.
    Player& login(const std::string& device, Player* waiting);

    // What has happened without a request: phones that have gone.
    void lookAround();
    // After a change of the database alone.
    void keepChats();

    int64_t newTransaction() { return ++m_transactions; }

    // The class of that feature.
    template <class Feature>
    Feature& get() const {
        return *static_cast<Feature*>(m_features.at(typeid(Feature)).get());
    }

    Requests requests;
    // What features keep of the world itself, each under its name.
    Json notes = Json::object();
    // The database that phones observe.
    SharedDatabase database;
    // Held by whoever touches the world.
    mutable std::recursive_mutex mutex;

private:
    void load();
    void save();
    Json chats();
    // They stand in Features.cpp.
    void addFeatures();
    template <class Feature>
    void add() {
        m_features[typeid(Feature)] = std::make_shared<Feature>(*this);
    }

    const Json m_start;
    std::map<int64_t, std::unique_ptr<Player>> m_players;
    std::map<std::type_index, std::shared_ptr<void>> m_features;
    Journal m_journal;
    int64_t m_transactions = 0;
    int64_t m_sessions = 0;
};

}  // namespace sample
