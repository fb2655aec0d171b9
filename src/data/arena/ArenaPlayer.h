#pragma once

#include <string>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// What the player won while others attacked his crew.
struct ArenaDefences {
    int stageId = 0;
    int wins = 0;
    int fights = 0;
    int winRate = 0;
    int points = 0;
    int tickets = 0;
    // Some were won outside of the stage's period, and bring no points.
    bool isOutOfPeriod = false;

    bool hasWon() const { return wins != 0 || points != 0 || tickets != 0; }
    // On this device, also by an earlier run of the game.
    bool wasTold() const;
    void noteTold() const;
    // The next defences may have won just as much, and would count as told.
    static void forgetTold();

private:
    std::string getKey() const;
};

// How the player stands in the arena. The server counts; each reply brings totals.
class ArenaPlayer final : AccountCache {
public:
    struct Standing {
        int seasonId = 0;
        int stageId = 0;
        int points = 0;
        int ranking = 0;
        int wins = 0;
        int winsInARow = 0;
        int battles = 0;
        int battlesToday = 0;
        int pointsToNextReward = 0;
        int seasonWins = 0;
        int seasonBattles = 0;
        int grade = 0;
        int highestGrade = 0;
        bool isInFinal = false;
        bool isRivalMatchUnlocked = false;
        // Unlocked just now, which is still to be shown.
        bool isRivalMatchNew = false;
        std::string siteUrl;
        ArenaDefences defences;
    };

    static ArenaPlayer& getInstance();

    // Asks for all of it, with the stage in which he fights.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // Takes what the defences have won. Afterwards there are none.
    void collectDefences(RZHttpAgent& agent, AsyncCallback done);

    // All of today's battles anew, for a jewel.
    static void buyBattles(RZHttpAgent& agent, AsyncCallback done);

    const Standing& get() const { return m_standing; }
    // Against rivals. The game's next day gives back what this one has taken.
    int getBattlesLeft() const;
    bool canFightRivals() const;
    // For replies that tell single figures.
    Standing& change() { return m_standing; }
    void setHighestGrade(int grade) { m_standing.highestGrade = grade; }

private:
    void empty() override;
    void take(const JsonTree& reply);

    Standing m_standing;
    int64_t m_battlesCountedAt = 0;
};
