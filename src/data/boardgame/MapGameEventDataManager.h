#pragma once

#include <yajl/yajl_tree.h>

#include <string>

#include "data/event/DisplayableEvents.h"
#include "db/models/AccountCache.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueModel.h"

// The board-game event and the player's place in it, as the server told them last.
class MapGameEventDataManager final : private AccountCache {
public:
    static constexpr int NO_LEAGUE = -1;
    static constexpr int NO_RANK = -1;
    static constexpr int OUT_OF_RANKING = -2;

    static MapGameEventDataManager& getInstance();

    DisplayableEvents<MstMapGameEventModel> displayableEvents;
    // Whether the event on display can be played now.
    bool isEventActive() const;
    // The picture that the game begins over.
    std::string getCurrentDepartureDisplayFilename() const;

    // Takes over the state of the event from a reply.
    void parseEventUserData(yajl_val reply);
    int getMapGameEventUserLeagueId() const { return m_leagueId; }
    // Null without a league.
    const MstMapGameLeagueModel* getMapGameEventUserLeague() const;
    int getMapGameEventUserLeagueNumber() const;
    int getMapGameEventUserLeagueRank() const { return m_rank; }
    // How far down in the league that is, in per cent.
    const std::string& getMapGameEventUserLeagueRankRateStr() const { return m_rankRate; }
    int64_t getCurrentTreasurePoint() const { return m_treasurePoint; }
    // To the rewards above his own, for places and for rates.
    int64_t getMissingForPlace() const { return m_missingForPlace; }
    int64_t getMissingForRate() const { return m_missingForRate; }

    // Ships that sail over the board by themselves.
    bool isDoingAutoVoyage() const;
    bool isDoneAutoVoyage() const;

private:
    void empty() override;

    int m_leagueId = NO_LEAGUE;
    int m_rank = NO_RANK;
    std::string m_rankRate;
    int64_t m_treasurePoint = -1;
    int64_t m_missingForPlace = 0;
    int64_t m_missingForRate = 0;
};
