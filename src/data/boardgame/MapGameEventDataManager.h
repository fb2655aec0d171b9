#pragma once

#include <yajl/yajl_tree.h>

#include <map>
#include <string>
#include <vector>

#include "data/event/DisplayableEvents.h"
#include "db/models/AccountCache.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueModel.h"
#include "net/http/ServerCall.h"

// The board-game event and the player's place in it, as the server told them last.
class MapGameEventDataManager final : private AccountCache {
public:
    static constexpr int NO_LEAGUE = -1;
    static constexpr int NO_RANK = -1;
    static constexpr int OUT_OF_RANKING = -2;

    static MapGameEventDataManager& getInstance();

    DisplayableEvents<MstMapGameEventModel> displayableEvents;
    // 0 for none.
    int getEventId() const;
    // Whether the event on display can be played now.
    bool isEventActive() const;
    // The picture that the game begins over.
    std::string getCurrentDepartureDisplayFilename() const;

    // Asks the server for the state of the event.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // Takes over the state of the event from a reply; of anything but an object nothing.
    void parseEventUserData(yajl_val reply);
    int getMapGameEventUserLeagueId() const { return m_state.leagueId; }
    // He has chosen it himself; until then the highest that is open to him counts.
    bool isLeagueChosen() const { return m_state.isLeagueChosen; }
    // The highest first.
    const std::vector<int>& getSelectableLeagues() const { return m_state.selectableLeagues; }
    // Null without a league.
    const MstMapGameLeagueModel* getMapGameEventUserLeague() const;
    int getMapGameEventUserLeagueNumber() const;
    int getMapGameEventUserLeagueRank() const { return m_state.rank; }
    // How far down in the league that is, in per cent.
    const std::string& getMapGameEventUserLeagueRankRateStr() const { return m_state.rankRate; }
    int64_t getCurrentTreasurePoint() const { return m_state.treasurePoint; }
    // For replies that tell how many came, but not the new sum.
    void addTreasurePoints(int64_t points) { m_state.treasurePoint += points; }
    // Points up to the next better reward, for places and for rates.
    int64_t getMissingForPlace() const { return m_state.missingForPlace; }
    int64_t getMissingForRate() const { return m_state.missingForRate; }
    // The next goal, and how far it is; -1 for none.
    int getNextGoal() const { return m_state.nextGoal; }
    int64_t getMissingForGoal() const { return m_state.missingForGoal; }
    // The event is over: its places are being counted, or known.
    bool isBeingCounted() const { return m_state.isBeingCounted; }
    bool isResultKnown() const { return m_state.isResultKnown; }

    struct Leader {
        int rank = 0;
        std::string title;
        std::string name;
    };
    const std::vector<Leader>& getLeaders() const { return m_state.leaders; }
    // How often he has been round in an area.
    int getLapLevel(int mapGameId) const;
    // Voyages there that still bring more; -1 where none do.
    struct BonusVoyages {
        int count = -1;
        bool isSuper = false;
    };
    BonusVoyages getBonusVoyages(int mapGameId) const;

    // Of the event before; NO_LEAGUE if the server hasn't said.
    int getPreviousLeagueId() const { return m_previousLeagueId; }

    // For crews, which may be made before the event begins.
    int getDeckEventId() const;
    int getDeckLeagueId() const;

private:
    struct State {
        bool isThere = false;
        int leagueId = NO_LEAGUE;
        bool isLeagueChosen = false;
        std::vector<int> selectableLeagues;
        int rank = NO_RANK;
        std::string rankRate;
        int64_t treasurePoint = -1;
        int64_t missingForPlace = 0;
        int64_t missingForRate = 0;
        int nextGoal = -1;
        int64_t missingForGoal = 0;
        bool isBeingCounted = true;
        bool isResultKnown = true;
        std::vector<Leader> leaders;
        std::map<int, int> lapLevels;
        std::map<int, BonusVoyages> bonusVoyages;
    };

    void empty() override;

    State m_state;
    int m_previousLeagueId = NO_LEAGUE;
};

inline MapGameEventDataManager& boardEvent() {
    return MapGameEventDataManager::getInstance();
}
