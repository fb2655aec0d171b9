/*
 * Holds what the server says of the player's standing in the current event, and answers questions
 * about it together with the master data. A fetch asks for the current event, and its reply
 * replaces the whole state at once. Leagues, lap levels and bonus voyages are then looked up in
 * that state, with a fallback where it has no entry. The deck questions may look ahead to the next
 * event, so their answers can differ from those about the current one.
 */
#include "data/boardgame/MapGameEventDataManager.h"

#include <algorithm>
#include <cstdlib>

#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readIds;

namespace {

// Gives the league ids with the highest league number first, so numbers 1, 3, 2 come out as 3, 2,
// 1. Leagues with equal numbers keep the server's order.
std::vector<int> readLeagues(yajl_val ids) {
    std::vector<const MstMapGameLeagueModel*> leagues;
    for (const int64_t id : readIds(ids)) {
        leagues.push_back(masterRow<MstMapGameLeagueModel>(id));
    }
    // Ids without a master row must go before the sort, which reads each league's number.
    std::erase(leagues, nullptr);
    std::ranges::stable_sort(leagues, std::greater{},
                             [](const auto* league) { return league->leagueNumber.value(); });
    std::vector<int> sorted;
    for (const auto* league : leagues) {
        sorted.push_back(league->serverId);
    }
    return sorted;
}

}  // namespace

MapGameEventDataManager& MapGameEventDataManager::getInstance() {
    static MapGameEventDataManager instance;
    return instance;
}

void MapGameEventDataManager::empty() {
    displayableEvents.clear();
    m_state = {};
    m_previousLeagueId = NO_LEAGUE;
}

int MapGameEventDataManager::getEventId() const {
    return static_cast<int>(serverIdOf(displayableEvents.current()));
}

// A current event can be on display without being open, so the clock decides.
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

void MapGameEventDataManager::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](const JsonTree& reply) {
        parseEventUserData(reply);
        // Kept outside m_state, which parsing replaces as a whole.
        m_previousLeagueId =
            static_cast<int>(ServerObject(reply).integer("previous_map_game_league_id", NO_LEAGUE));
        UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
        return ASYNC_RESULT_SUCCESS;
    };
    callServer(agent,
               {.path = "/map_game_events/" + std::to_string(getEventId()), .judge = judgeNews},
               ReplyReader(read), std::move(done));
}

// A reply that isn't an object leaves the old state as it is. Any other starts a new one, so
// leaders, lap levels and bonus voyages that it doesn't name are gone.
void MapGameEventDataManager::parseEventUserData(yajl_val reply) {
    if (!YAJL_IS_OBJECT(reply)) {
        return;
    }
    const ServerObject json(reply);
    const auto number = [&json](const char* name, int fallback) {
        return static_cast<int>(json.integer(name, fallback));
    };
    m_state = {.isThere = true,
               .leagueId = number("current_map_game_league_id", NO_LEAGUE),
               .selectableLeagues = readLeagues(json.member("available_map_game_league_ids")),
               .rank = number("current_map_game_league_rank", NO_RANK),
               .rankRate = json.text("current_map_game_league_rank_rate"),
               .treasurePoint = json.integer("current_treasure_point"),
               .missingForPlace = json.integer("next_rank_range_point"),
               .missingForRate = json.integer("next_rank_rate_range_point"),
               .nextGoal = number("next_map_game_total_point_id", -1),
               .missingForGoal = json.integer("next_bonus_required_point"),
               .isBeingCounted = json.flag("in_aggregate"),
               .isResultKnown = json.flag("result_announced")};
    // Has to be noted before the fallback below fills in a league. With none chosen and leagues 1
    // and 2 on offer, leagueId becomes that of league 2 while isLeagueChosen stays false.
    m_state.isLeagueChosen = m_state.leagueId != NO_LEAGUE;
    if (!m_state.isLeagueChosen && !m_state.selectableLeagues.empty()) {
        m_state.leagueId = m_state.selectableLeagues.front();
    }
    for (const yajl_val entry : json.items("current_map_game_league_rank_top_user")) {
        const ServerObject leader(entry);
        const ServerObject user = leader.object("user");
        m_state.leaders.push_back({static_cast<int>(leader.integer("rank")),
                                   user.text("achievement"), user.text("nickname")});
    }
    for (const auto& [id, level] : objectMembers(json.member("map_game_lap_levels"))) {
        if (YAJL_IS_INTEGER(level)) {
            // Clamped while still 64 bits wide, so that the cast can't overflow: 12000 becomes
            // 9999 and -3 becomes 0.
            m_state.lapLevels[std::atoi(id)] =
                static_cast<int>(std::clamp<int64_t>(YAJL_GET_INTEGER(level), 0, 9999));
        }
    }
    for (const auto& [id, entry] : objectMembers(json.member("next_map_game_bonus_map_infos"))) {
        const ServerObject bonus(entry);
        // An entry without a whole number here is left out, and getBonusVoyages then answers with
        // its default.
        if (YAJL_IS_INTEGER(bonus.member("remain_count"))) {
            m_state.bonusVoyages[std::atoi(id)] = {static_cast<int>(bonus.integer("remain_count")),
                                                   bonus.flag("is_super")};
        }
    }
}

// Null when the league has no master row, as with NO_LEAGUE.
const MstMapGameLeagueModel* MapGameEventDataManager::getMapGameEventUserLeague() const {
    return masterRow<MstMapGameLeagueModel>(m_state.leagueId);
}

int MapGameEventDataManager::getMapGameEventUserLeagueNumber() const {
    const MstMapGameLeagueModel* league = getMapGameEventUserLeague();
    return league ? league->leagueNumber.value() : NO_LEAGUE;
}

// A map that the server didn't name counts as level 0.
int MapGameEventDataManager::getLapLevel(int mapGameId) const {
    const auto level = m_state.lapLevels.find(mapGameId);
    return level == m_state.lapLevels.end() ? 0 : level->second;
}

MapGameEventDataManager::BonusVoyages MapGameEventDataManager::getBonusVoyages(
    int mapGameId) const {
    const auto bonus = m_state.bonusVoyages.find(mapGameId);
    return bonus == m_state.bonusVoyages.end() ? BonusVoyages() : bonus->second;
}

int MapGameEventDataManager::getDeckEventId() const {
    const int next = static_cast<int>(serverIdOf(displayableEvents.next()));
    // The condition covers both tests: the current event is taken while it is open or when no next
    // one is known. If event 12 is over and 13 comes next, the answer is 13.
    return isEventActive() || next == 0 ? getEventId() : next;
}

// The state's league counts only for the current event, and only if the player has chosen it or no
// state has been read yet. A league that parsing merely filled in doesn't count.
int MapGameEventDataManager::getDeckLeagueId() const {
    const int event = getDeckEventId();
    if (event > 0 && event == getEventId() && (!m_state.isThere || m_state.isLeagueChosen)) {
        return m_state.leagueId;
    }
    using League = MstMapGameLeagueModel;
    // Otherwise the event's league with the highest number is taken, or NO_LEAGUE if it has none.
    return findRows<League>(League::MapGameEventId == event)
        .orderByDescending(League::LeagueNumber)
        .first(&League::serverId, NO_LEAGUE);
}
