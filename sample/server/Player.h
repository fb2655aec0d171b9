#pragma once

#include <map>
#include <set>

#include "sample/server/Request.h"

namespace sample {

class Journal;
class World;

// What a character of that kind begins with.
Json startValues(int64_t characterId);
// The experience at which he reaches a level, and the next one. Each takes the same, up to what the
// kind ends with.
Json levelValues(int64_t characterId, int64_t level);
// His health, attack and healing include what his plus points are worth.
void raiseByPlus(Json& character, const Json& plus);

// Somebody who plays. Whatever he has is kept, so features needn't care for that.
class Player {
public:
    // Begins with what a file of sample/server/players says.
    Player(World& world, int64_t id, const Json& start);
    // One who is kept already.
    Player(World& world, int64_t id) : world(world), m_id(id) {}
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    int64_t id() const { return m_id; }
    // Nine digits, by which others find him.
    std::string code() const { return figures.value("code", ""); }

    // A number among his figures.
    int64_t figure(const std::string& name) const;
    void gain(const std::string& figure, int64_t amount);
    // Refused when he has less.
    void pay(const std::string& figure, int64_t price);

    // Of "stamina", "map_game_stamina" or "vincla_battle_stamina", with what has come back
    // meanwhile.
    void payStamina(const std::string& kind, int64_t price);

    // The same for his items.
    int64_t itemCount(int64_t item) const;
    void gainItem(int64_t item, int64_t count);
    void payItem(int64_t item, int64_t count);

    // His characters by their own ids, each as the game gets it.
    const std::map<int64_t, Json>& characters() const { return m_characters; }
    // Refused when he has no such one.
    const Json& character(int64_t id) const;
    // Begins with the values of its master row where "values" say nothing else. Answers its id.
    int64_t addCharacter(int64_t characterId, const Json& values = Json::object());
    void changeCharacter(int64_t id, const Json& values);
    void takeCharacter(int64_t id);

    // The characters of the crew at that position, captain first; 0 stands for the one in use, and
    // for an empty place. Who has never made one sends his first five.
    std::vector<int64_t> crew(int64_t position) const;

    // Keeps what has changed of him.
    void save(Journal& journal);
    // Takes over a value that was kept.
    void load(const std::string& name, const Json& value);

    World& world;
    // What the game gets as "current_user".
    Json figures;
    // How many he has, by the item's id.
    Json items = Json::object();
    Json ships = Json::array();
    // By position, as the game sends them, with the ids of "user_deck_characters".
    Json crews = Json::object();
    Json quests = Json::object();
    Json errands = Json::array();
    // What else a feature keeps of him, under its name.
    Json notes = Json::object();

    // The phone that he plays on, empty until one has registered, and its newest session.
    std::string device;
    std::string session;

    // For requests that come again since their reply was lost.
    std::string lastRequest;
    std::string lastReply;
    Json paid = Json::array();  // what was paid for last, each with its first reply

private:
    const int64_t m_id;
    std::map<int64_t, Json> m_characters;
    std::set<int64_t> m_changed;  // among his characters, since they were kept
    int64_t m_lastCharacter = 0;
};

}  // namespace sample
