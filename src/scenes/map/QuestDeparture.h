#pragma once

#include <functional>
#include <optional>

#include "battle/data/QuestChoice.h"
#include "data/quest/QuestInfo.h"
#include "data/social/FriendData.h"

class RZNormalScene;
class RZSceneBase;

// What may stop the player between the choice of a quest and its start: keys or stamina that he
// lacks, a time that begins to run.
class QuestDeparture {
public:
    struct Outcomes {
        std::function<void()> ready;
        std::function<void()> cancelled;
    };
    explicit QuestDeparture(RZNormalScene& screen) : m_screen(screen) {}

    // For a player who has no room for whom a quest brings; null when he has. It leads back to
    // where the quest is chosen.
    static RZSceneBase* createFullBox(const Quest::QuestChoice& choice);

    // Who belongs to the crew that a quest lends; nobody for two players, nor without such a crew.
    static std::optional<FriendData> getLentHelper();

    // Calls one of the outcomes once.
    void check(const QuestInfo& quest, Outcomes outcomes);
    // Goes on to the next screen: the choice of a helper, or that of the crew if it is lent.
    bool leave(Quest::QuestChoice choice);

private:
    void explainLentCrew();
    void checkKeys();
    void checkTimeLimit();
    void checkStamina();

    RZNormalScene& m_screen;
    QuestInfo m_quest;
    Outcomes m_outcomes;
};
