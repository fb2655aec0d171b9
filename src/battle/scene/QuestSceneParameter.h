#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/data/CoopBattle.h"
#include "battle/data/Helper.h"
#include "net/http/ServerCall.h"

namespace Quest {

// The quest that is played next. The screens that lead into a battle fill it in on the way.
class QuestSceneParameter {
public:
    static QuestSceneParameter& getInstance();

    // Forgets what was chosen for the last quest.
    void setParameter(int areaId, int questId, int deckType = 0, int voyageMissionLevel = 0);
    // The deck counts from 1.
    void setParameter_DeckPosition(int deckType, int deckNumber);
    void setParameter_Friend(std::optional<Helper> helper) { m_helper = std::move(helper); }
    void setParameter_StaminaAndResultRate(int rate) { m_rate = rate; }
    void setParameter_Retry(bool isRetry) { m_isRetry = isRetry; }
    // Two players play it. Whoever met his partner before names the room and him; the others are
    // matched as the battle opens.
    void setParameter_MultiBattle(CoopBattle battle);

    int getAreaId() const { return m_areaId; }
    int getQuestId() const { return m_questId; }
    const CoopBattle& getMultiBattle() const { return m_coop; }
    int getVoyageQuestMissionLevel() const { return m_voyageMissionLevel; }

    // Reserves the quest on the server and hands over what the battle is made of.
    void loadParameter(RZHttpAgent& agent, std::function<void(const JsonTree&)> read,
                       AsyncCallback done, uint64_t coopRoom = 0) const;
    // Tells the server that the battle really begins.
    void executeQuest(RZHttpAgent& agent, uint64_t userQuestId, AsyncCallback done,
                      uint64_t coopRoom = 0) const;

    // The room is that of a battle for two.
    std::string makeStartRequestBody(uint64_t coopRoom = 0) const;

private:
    int deckPosition() const;

    int m_areaId = 0;
    int m_questId = 0;
    int m_voyageMissionLevel = 0;
    int m_deckType = 0;
    int m_deckNumber = 0;
    std::optional<Helper> m_helper;
    int m_rate = 1;
    bool m_isRetry = false;
    CoopBattle m_coop;
};

}  // namespace Quest
