#pragma once

#include <string>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// How the player stands in the arena and its events today, as the footer's menus show it.
class ZurovezEraroAttention final : private AccountCache {
public:
    static ZurovezEraroAttention& getInstance();

    void requestAdventureMenuDispInfo(RZHttpAgent& agent, AsyncCallback done);

    int getStageNum() const { return m_stageNum; }
    int getDailyBattleCount() const { return m_dailyBattleCount; }
    // Challenges left today; 0 while nobody has asked.
    int getRemainZurovezEraroGPDailyChallengeCount() const;
    int getRemainAssaultRumbleDailyChallengeCount() const;

    // Steps of the arena's own tutorial open its kinds of matches.
    bool isSingleMatchUsable() const;
    bool isRivalMatchUsable() const;
    // Opens the arena event of the alliances.
    bool isRivalMatchUnlocked() const { return m_isRivalMatchUnlocked; }

private:
    static constexpr int kUnknown = -1;

    void empty() override;
    void take(const JsonTree& reply);

    int m_stageNum = 0;
    int m_dailyBattleCount = 0;
    int m_gpChallengeCount = kUnknown;
    int m_assaultRumbleChallengeCount = kUnknown;
    std::string m_tutorialStep;
    bool m_isRivalMatchUnlocked = false;
};
