#pragma once

#include <cstdint>
#include <string>

#include "battle/data/QuestData.h"
#include "net/http/ServerCall.h"

namespace Quest {

// The quest that is played next. The screens that lead into a battle fill it in on the way.
class QuestSceneParameter {
public:
    static QuestSceneParameter& getInstance();

    // Forgets what was chosen for the last quest.
    void setParameter(int areaId, int questId, int deckType = 0, int voyageMissionLevel = 0);
    // One that follows on another, with the same crew and helper.
    void setParameter_ExtraQuest(int questId, const PreviousQuest& previous);
    // The deck counts from 1.
    void setParameter_DeckPosition(int deckType, int deckNumber);
    // The quest brings crew and helper.
    void setParameter_LentDeck() { m_isDeckLent = true; }
    // One without a user id stands for nobody.
    void setParameter_Friend(Helper helper) { m_choice.helper = std::move(helper); }
    void setColosseumData(const ColosseumFloor& floor) { m_choice.colosseumData = floor; }
    void setParameter_StaminaAndResultRate(int rate) { m_choice.increasedResultCoefficient = rate; }
    void setParameter_Retry(bool isRetry) { m_choice.retry = isRetry; }
    // Two players play it. Whoever met his partner before names the room and him; the others are
    // matched as the battle opens.
    void setParameter_MultiBattle(CoopBattle battle);

    const QuestChoice& getChoice() const { return m_choice; }
    int getAreaId() const { return m_choice.areaId; }
    int getQuestId() const { return m_choice.questId; }

    // Reserves the quest on the server and hands over what the battle is made of. That may be
    // nothing at all: success means that the server has answered.
    void loadParameter(RZHttpAgent& agent, std::function<void(const JsonTree&)> read,
                       AsyncCallback done, uint64_t coopRoom = 0) const;
    // Tells the server that the battle really begins.
    void executeQuest(RZHttpAgent& agent, uint64_t userQuestId, AsyncCallback done,
                      uint64_t coopRoom = 0) const;

    // The room is that of a battle for two.
    std::string makeStartRequestBody(uint64_t coopRoom = 0) const;

private:
    int deckPosition() const;
    // The player's next choice begins with it.
    void rememberDeck() const;

    QuestChoice m_choice;
    bool m_isDeckLent = false;
};

}  // namespace Quest
