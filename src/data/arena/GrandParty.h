#pragma once

#include <string>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroGpWinBonusModel.h"
#include "net/http/ServerCall.h"

// How the player stands in the grand party, an event of the arena.
class GrandParty final : AccountCache {
public:
    struct Standing {
        int eventId = 0;  // 0 while there is none
        int totalWins = 0;
        bool isFirstVisit = false;
        // A match of his was settled without counting.
        bool isMatchInvalid = false;
        int wins = 0;
        std::string rankRate;  // in percent, as the server words it
        int challengesToday = 0;
        int rechallengesToday = 0;
        bool hasRechallenged = false;
        // Won since the last visit, and his already.
        std::vector<int64_t> wonBonusIds;
        int jewelsWon = 0;
    };

    static GrandParty& getInstance();

    // Settles a match that was lost sight of, too.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    void finishLesson(RZHttpAgent& agent, AsyncCallback done);

    const Standing& get() const { return m_standing; }
    std::optional<MstZurovezEraroGpModel> getEvent() const;
    int getChallengesLeft() const;
    // Against the same rivals once more.
    int getRechallengesLeft() const;
    // The bonuses for the next number of wins that brings any.
    std::vector<MstZurovezEraroGpWinBonusModel> getNextBonuses(int wins) const;

    // The popup that greets whoever comes to a new event.
    bool needsGreeting() const;
    void noteGreeting() const;

private:
    void empty() override { m_standing = {}; }
    void take(const JsonTree& reply);

    Standing m_standing;
};
