/*
 * Fetches the informations of the board game's events and keeps the boosts and presented
 * characters of the current one, until another reply or empty() clears them.
 */
#include "data/boardgame/BoardBoosts.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

BoardBoosts& BoardBoosts::getInstance() {
    static BoardBoosts instance;
    return instance;
}

void BoardBoosts::empty() {
    m_boosts.clear();
    m_pickedCharacters.clear();
}

void BoardBoosts::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](const JsonTree& reply) {
        // Cleared before the search, so an event without an entry ends up with nothing instead of
        // keeping what an earlier reply said.
        empty();
        // The event is the one current when the reply arrives.
        const int event = MapGameEventDataManager::getInstance().getEventId();
        for (const yajl_val item : ServerObject(reply).items("map_game_event_informations")) {
            const ServerObject entry(item);
            if (entry.integer("map_game_event_id") == event) {
                m_boosts = readBoosts(entry);
                m_pickedCharacters =
                    rizud::alt_json::readIds(entry.member("pickup_boost_character_ids"));
                break;
            }
        }
    };
    callServer(agent, {.path = "/map_game_event_informations/", .judge = judgeNews}, read,
               std::move(done));
}
