#pragma once

#include <map>
#include <utility>
#include <vector>

#include "data/quest/ChallengeState.h"
#include "db/master/MstQuest.h"
#include "db/master/MstQuestOpen.h"
#include "db/models/QuestKey.h"
#include "db/models/user/UserQuestModel.h"

// What decides whether the player may play certain quests, asked from the databases once.
class QuestGates {
public:
    explicit QuestGates(const std::vector<masterdb3::MstQuest>& quests);

    // By the quest's own conditions; those of its events are not looked at.
    CHALLENGE_STATE stateOf(const masterdb3::MstQuest& quest) const;
    // Null when the player has not tried it.
    const UserQuestModel* recordOf(QuestKey quest) const;

private:
    bool isUnlocked(const masterdb3::MstQuest& quest) const;

    std::map<QuestKey, UserQuestModel> m_records;
    std::map<QuestKey, masterdb3::MstQuestOpen> m_conditions;
};
