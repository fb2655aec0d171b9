#pragma once

#include <cstdint>
#include <string>

#include "data/boardgame/BoardPlay.h"
#include "db/models/AccountCache.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"

// A voyage over the board that runs by itself, for as long as the player's stamina lasts. It goes
// by the server's clock.
class BoardExpedition final : private AccountCache {
public:
    static BoardExpedition& getInstance();

    // Takes over the state from a reply; one without an expedition ends it here.
    void take(const ServerObject& reply);

    // Whether the league can send one.
    static bool isOffered();
    // How long one takes that begins with so much stamina.
    static int64_t getSeconds(int stamina);
    static int64_t getExpeditionId();

    bool isUnderWay() const;
    bool isDone() const;
    // Hours and minutes until its end, "00:00" once it is over.
    std::string getTimeLeft() const;
    int64_t getPointsSoFar() const;
    int64_t getPointsInAll() const;

    // Sends the crew away with all its stamina.
    void start(RZHttpAgent& agent, AsyncCallback done);
    // Calls it back. What it brought stands below then.
    void finish(RZHttpAgent& agent, AsyncCallback done);
    int64_t getPoints() const { return m_points; }
    int getStaminaBack() const { return m_staminaBack; }
    // Tells a cheat why there is nothing.
    const std::string& getMessage() const { return m_message; }
    const std::vector<BoardReward>& getRewards() const { return m_rewards; }
    bool hasResult() const { return m_points > 0 || !m_message.empty(); }
    // The player has seen it.
    void clearResult() { empty(); }

private:
    void empty() override;

    uint64_t m_id = 0;
    int m_stamina = 0;
    int64_t m_startedAt = 0;
    int64_t m_endAt = 0;
    int64_t m_points = 0;
    int m_staminaBack = 0;
    std::string m_message;
    std::vector<BoardReward> m_rewards;
};
