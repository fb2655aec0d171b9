/*
 * Holds what one player owns and the rules for changing it. Features call gain(), pay() and their
 * like, which check first and throw a Refusal before they touch anything. Characters live in a map
 * by their own ids, and each change to it notes the id in m_changed. save() hands the parts, the
 * phone and those noted characters to the journal; load() takes the same names back one at a time.
 */
#include "sample/server/Player.h"

#include "framework/core/Clock.h"
#include "sample/server/Journal.h"
#include "sample/server/Rows.h"

namespace sample {

namespace {

constexpr int64_t kUsualExperience = 100;

// What is kept of a player, each under its name.
constexpr std::pair<const char*, Json Player::*> kParts[] = {
    {"figures", &Player::figures}, {"items", &Player::items},   {"ships", &Player::ships},
    {"crews", &Player::crews},     {"quests", &Player::quests}, {"errands", &Player::errands},
    {"notes", &Player::notes},     {"paid", &Player::paid},
};
constexpr const char* kPhone = "phone";
constexpr std::string_view kCharacter = "character ";

}  // namespace

// Without a master row the lookup answers an empty object, so the fallbacks apply: 100 health, 50
// attack, 10 healing.
Json startValues(int64_t characterId) {
    const Json& row = masterRow("MstCharacter", "serverId", characterId);
    Json values = levelValues(characterId, 1);
    values.update({{"character_id", characterId},
                   {"level", 1},
                   {"stamina", row.value("minHealth", 100)},
                   {"attack", row.value("minAttackDamage", 50)},
                   {"healing", row.value("minRestoration", 10)},
                   {"price", 100},
                   {"skill_level", 1},
                   {"necessary_money_for_composition", 100},
                   {"available_exp_for_composition", 100 * row.value("rarity", 1)},
                   {"quantity", 1}});
    return values;
}

Json levelValues(int64_t characterId, int64_t level) {
    const Json& row = masterRow("MstCharacter", "serverId", characterId);
    const int64_t highest = row.value("maxLevel", 1);
    const int64_t all = row.value("limitExp", 0);
    // With maxLevel 50 and limitExp 4900 a step is 4900 / 49 = 100. Level 3 then begins at 200 and
    // ends at 300, while level 50 has 4900 for both, which also takes up what the division drops.
    // A row without these limits uses the usual step.
    const int64_t step =
        highest > 1 && all > 0 ? std::max<int64_t>(1, all / (highest - 1)) : kUsualExperience;
    const bool isHighest = highest > 1 && level >= highest;
    const int64_t reached = isHighest ? all : (level - 1) * step;
    return {{"min_exp", reached}, {"exp", reached}, {"max_exp", isHighest ? all : level * step}};
}

// Adds to what is there: 3 points of "plus_stamina" make 15 more stamina. A second call with the
// same points would count them twice.
void raiseByPlus(Json& character, const Json& plus) {
    constexpr std::pair<const char*, int64_t> kWorth[] = {
        {"stamina", 5}, {"attack", 2}, {"healing", 1}};
    for (const auto& [status, worth] : kWorth) {
        const int64_t points = plus.value(std::string("plus_") + status, int64_t{0});
        character[status] = character.value(status, int64_t{0}) + worth * points;
    }
}

// The code comes from the id alone: 1 gives 123456789 and 2 gives 146913578. The factor shares no
// divisor with 900'000'000, so small ids don't meet in one code, and the added 100'000'000 keeps
// it at nine digits.
Player::Player(World& world, int64_t id, const Json& start)
    : world(world),
      figures(start.at("user")),
      items(start.value("items", Json::object())),
      ships(start.value("ships", Json::array())),
      crews(start.value("crews", Json::object())),
      quests(start.value("quests", Json::object())),
      notes(start.value("notes", Json::object())),
      m_id(id) {
    figures["id"] = id;
    for (const char* const kind : {"stamina", "map_game_stamina", "vincla_battle_stamina"}) {
        figures[std::string(kind) + "_recovered_at_sec"] = Clock::wallSeconds();
    }
    // Far apart, so that nobody finds a player by a slip.
    figures["code"] = std::to_string(100'000'000 + id * 23'456'789 % 900'000'000);
    const Json characters = start.value("characters", Json::array());
    // A count above the length of the list begins it again: 2 characters with a count of 5 give
    // the first, second, first, second, first.
    for (size_t i = 0; i < start.value("character_count", characters.size()); ++i) {
        const Json& character = characters.at(i % characters.size());
        addCharacter(character.at("character_id"), character);
    }
}

// A figure that is missing or no number counts as 0, so gain() can start a new one.
int64_t Player::figure(const std::string& name) const {
    const auto found = figures.find(name);
    return found != figures.end() && found->is_number() ? found->get<int64_t>() : 0;
}

void Player::gain(const std::string& name, int64_t amount) {
    figures[name] = figure(name) + amount;
}

void Player::pay(const std::string& name, int64_t price) {
    if (figure(name) < price) {
        throw Refusal{400, name + " is too low"};
    }
    gain(name, -price);
}

void Player::payStamina(const std::string& kind, int64_t price) {
    const int64_t now = Clock::wallSeconds();
    // At least 1, since it divides below and a missing figure is 0.
    const int64_t interval = std::max<int64_t>(1, figure(kind + "_recovery_second"));
    // A clock that was set back gives 0 instead of taking points away.
    const int64_t passed = std::max<int64_t>(now - figure(kind + "_recovered_at_sec"), 0);
    const int64_t full = figure("max_" + kind);
    const int64_t stored = figure(kind);
    // With 10 stored, 50 as full, an interval of 180 and 400 seconds passed, he has 10 + 2 = 12.
    // More than full stays as it is and doesn't grow.
    const int64_t current =
        stored >= full ? stored : std::clamp<int64_t>(stored + passed / interval, 0, full);
    if (current < price) {
        throw Refusal{400, kind + " is too low"};
    }
    // In that example a price of 5 leaves 7, and the time is set to 40 seconds ago, the rest of
    // 400 by 180. From a full store the wait begins now.
    figures[kind] = current - price;
    // Part of the next point has passed already.
    figures[kind + "_recovered_at_sec"] = current >= full ? now : now - passed % interval;
}

int64_t Player::itemCount(int64_t item) const {
    return items.value(std::to_string(item), int64_t{0});
}

void Player::gainItem(int64_t item, int64_t count) {
    items[std::to_string(item)] = itemCount(item) + count;
}

void Player::payItem(int64_t item, int64_t count) {
    if (itemCount(item) < count) {
        throw Refusal{400, "too few of item " + std::to_string(item)};
    }
    gainItem(item, -count);
}

const Json& Player::character(int64_t id) const {
    const auto found = m_characters.find(id);
    if (found == m_characters.end()) {
        throw Refusal{404, "no character " + std::to_string(id)};
    }
    return found->second;
}

int64_t Player::addCharacter(int64_t characterId, const Json& values) {
    // An id never comes again: the phone remembers marks by it.
    const int64_t id = ++m_lastCharacter;
    Json character = startValues(characterId);
    if (values.contains("level")) {
        character.update(levelValues(characterId, values.at("level")));
    }
    // Must come before the update: a "stamina" that the values state themselves replaces the
    // raised one and gets nothing on top.
    raiseByPlus(character, values);
    character.update(values);
    character["id"] = id;
    m_characters[id] = std::move(character);
    m_changed.insert(id);
    // The game's logbook has whoever was ever there.
    notes["logbook"][std::to_string(characterId)] = true;
    return id;
}

void Player::changeCharacter(int64_t id, const Json& values) {
    // Called for its Refusal; without it the next line would make an empty entry for an unknown
    // id.
    character(id);
    m_characters[id].update(values);
    m_changed.insert(id);
}

void Player::takeCharacter(int64_t id) {
    character(id);
    m_characters.erase(id);
    // The id stays noted though the character is gone, so that save() tells the journal to drop
    // him.
    m_changed.insert(id);
}

std::vector<int64_t> Player::crew(int64_t position) const {
    constexpr size_t kSlots = 5;
    constexpr int kOtherKinds = 20;
    const Json* chosen = nullptr;
    for (const auto& [key, crew] : crews.items()) {
        // Position 0 takes an active crew with a key below 20; an active one at 21, say, is found
        // only by asking for 21. If several fit, the last one in the order of the keys is taken.
        if (position == 0 ? crew.value("active", false) && std::stoi(key) < kOtherKinds
                          : key == std::to_string(position)) {
            chosen = &crew;
        }
    }
    std::vector<int64_t> ids;
    if (chosen) {
        const Json& places = chosen->at("user_deck_characters");
        for (size_t slot = 1; slot <= places.size(); ++slot) {
            const Json& place = places.at(std::to_string(slot));
            const Json id = place.value("user_character_id", Json());
            // A place whose character has been taken away since counts as empty, so the other
            // slots keep their positions.
            ids.push_back(id.is_number() && m_characters.contains(id) ? id.get<int64_t>() : 0);
        }
    }
    // A crew needs a captain: if the first place is empty, the whole crew gives way to the five
    // characters with the lowest ids.
    if (ids.empty() || ids.front() == 0) {
        ids.clear();
        for (const auto& [id, character] : m_characters) {
            if (ids.size() < kSlots) {
                ids.push_back(id);
            }
        }
    }
    return ids;
}

void Player::save(Journal& journal) {
    const std::string place = "player " + std::to_string(m_id) + "/";
    for (const auto& [name, part] : kParts) {
        // All parts are offered each time; the journal skips those that are the same as before.
        journal.set(place + name, this->*part);
    }
    // The last id is kept by itself, because the character who had it may be gone and his id must
    // not come again. load() reads these three by their order.
    journal.set(place + kPhone, {device, session, m_lastCharacter});
    for (const int64_t id : std::exchange(m_changed, {})) {
        const auto found = m_characters.find(id);
        // Null for one who is gone, which removes his entry from the journal.
        journal.set(place + std::string(kCharacter) + std::to_string(id),
                    found == m_characters.end() ? Json() : found->second);
    }
}

// Expects the name without the "player 7/" that save() puts before it. Nothing is noted as
// changed, since the journal has it already.
void Player::load(const std::string& name, const Json& value) {
    if (name == kPhone) {
        device = value.at(0);
        session = value.at(1);
        m_lastCharacter = value.at(2);
    } else if (name.starts_with(kCharacter)) {
        m_characters[value.at("id")] = value;
    }
    for (const auto& [part, member] : kParts) {
        if (name == part) {
            this->*member = value;
        }
    }
}

}  // namespace sample
