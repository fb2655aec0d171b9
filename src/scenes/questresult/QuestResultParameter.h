#pragma once

#include <optional>

#include "data/user/HeldBack.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/questresult/FinishedQuest.h"

class Deck;
namespace Quest {
struct QuestKind;
}

// The quest that was won last and what it brought, from the battle to the last screen that tells of
// it.
class QuestResultParameter final : AccountCache {
public:
    static QuestResultParameter& getInstance();

    // From now on the victory can't be lost: the next start tells the server of it if need be.
    void setParameter(FinishedQuest quest);
    const FinishedQuest& quest() const { return m_quest; }

    // Tells the server that the quest is won and takes over what the player gets. The server does
    // that only once for each quest.
    void loadParameter(RZHttpAgent& agent, AsyncCallback done);
    bool isLoaded() const { return m_result.has_value(); }
    // An empty one while there is no result.
    const QuestResult::FinishReply& result() const;
    // The server has closed the quest; what it brought is the player's already.
    bool isExpired() const { return m_isExpired; }
    // The server has answered, but its reply can't be read.
    bool isUnreadable() const { return m_isUnreadable; }
    void clearQuestResultParameter();
    // The player has seen all of it and answered what it asks: nothing of it comes again.
    void settle();
    // He doesn't fight whoever lay in wait after the quest. What else it brought is still told,
    // if need be by the next start.
    void passAmbush();
    // He fights them. If he has cleared an area before, the sea tells of it after that.
    void beginAmbush();
    void comeToSea();
    // The player hears of these gifts now: the header may show them.
    void letGo(const std::vector<QuestResult::Bonus>& gifts);

    // ---- for the next start ----
    // False when there is nothing that can be shown.
    bool restoreBackup();

    // ---- the quest ----
    const Quest::QuestKind& kind() const;
    bool isMultiQuest() const { return m_quest.coop.isCoop; }
    bool isTrialQuest() const;
    std::string getAreaName() const;
    std::string getQuestTitle() const;

    // ---- how used the crew is to its characters ----
    const Deck& deck() const;
    // Before the quest; -1 for no character.
    int getDeckProficiencyByCharacterId(int characterId) const;
    // Whether anybody could gain some.
    bool isProficiencyResultReplaceScene() const;

private:
    void empty() override;
    void take(std::optional<QuestResult::FinishReply> result);
    void recordProficiencies();
    void finishMultiBattleMatching(RZHttpAgent& agent, AsyncCallback done);

    FinishedQuest m_quest;
    std::optional<QuestResult::FinishReply> m_result;
    HeldBack m_untold;
    bool m_isExpired = false;
    bool m_isUnreadable = false;
};

// The player gives up a battle for two; the server is told until it knows.
struct RetiredCoopBattle {
    uint64_t roomId = 0;
    uint64_t userQuestId = 0;
    int retirePoint = 0;
    int turn = 0;  // whose it was
};
void retireMultiQuest(RZHttpAgent& agent, const RetiredCoopBattle& battle, AsyncCallback done);

inline const QuestResult::FinishReply& questResult() {
    return QuestResultParameter::getInstance().result();
}
