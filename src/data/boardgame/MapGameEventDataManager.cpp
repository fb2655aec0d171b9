#include "data/boardgame/MapGameEventDataManager.h"

#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

MapGameEventDataManager& MapGameEventDataManager::getInstance() {
    static MapGameEventDataManager instance;
    return instance;
}

void MapGameEventDataManager::empty() {
    displayableEvents.clear();
    m_leagueId = NO_LEAGUE;
    m_rank = NO_RANK;
    m_rankRate.clear();
    m_treasurePoint = -1;
    m_missingForPlace = m_missingForRate = 0;
}

bool MapGameEventDataManager::isEventActive() const {
    const auto event = displayableEvents.current();
    return event && isOpen(Clock::wallSeconds(), *event);
}

std::string MapGameEventDataManager::getCurrentDepartureDisplayFilename() const {
    const auto event = displayableEvents.current();
    return event && !event->departureBgImageFileName->empty()
               ? event->departureBgImageFileName.value()
               : "mapgame_departure_01.png";
}

void MapGameEventDataManager::parseEventUserData(yajl_val reply) {
    const ServerObject state(reply);
    m_treasurePoint = state.integer("current_treasure_point");
    m_missingForPlace = state.integer("next_rank_range_point");
    m_missingForRate = state.integer("next_rank_rate_range_point");
    m_rank = static_cast<int>(state.integer("current_map_game_league_rank", NO_RANK));
    m_rankRate = state.text("current_map_game_league_rank_rate");
    m_leagueId = static_cast<int>(state.integer("current_map_game_league_id", NO_LEAGUE));
    if (m_leagueId == NO_LEAGUE) {
        // The player hasn't chosen yet: it will be the highest that is open to him.
        int highest = -1;
        for (const int64_t id :
             rizud::alt_json::readIds(state.member("available_map_game_league_ids"))) {
            const auto* league = masterRow<MstMapGameLeagueModel>(id);
            if (league && league->leagueNumber > highest) {
                highest = league->leagueNumber;
                m_leagueId = static_cast<int>(id);
            }
        }
    }
}

const MstMapGameLeagueModel* MapGameEventDataManager::getMapGameEventUserLeague() const {
    return masterRow<MstMapGameLeagueModel>(m_leagueId);
}

int MapGameEventDataManager::getMapGameEventUserLeagueNumber() const {
    const MstMapGameLeagueModel* league = getMapGameEventUserLeague();
    return league ? league->leagueNumber.value() : NO_LEAGUE;
}

bool MapGameEventDataManager::isDoingAutoVoyage() const {
    notBuilt("automatic voyages");
    return false;
}

bool MapGameEventDataManager::isDoneAutoVoyage() const {
    notBuilt("automatic voyages");
    return false;
}
