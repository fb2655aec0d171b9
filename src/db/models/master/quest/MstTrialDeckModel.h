#pragma once

#include "db/master/MstTrialDeck.h"
#include "db/models/Rows.h"

// The teams that some quests lend to the player.
class MstTrialDeckModel : public masterdb8::MstTrialDeck {
public:
    using MstTrialDeck::MstTrialDeck;

    static bool isTrialQuest(int questId) {
        return findRows<MstTrialDeck>(QuestId == questId).isExist();
    }
    // Several for a quest with several teams.
    static std::vector<MstTrialDeckModel> getTrialDecks(int questId) {
        return findRows<MstTrialDeckModel>(QuestId == questId).orderBy(Position).all();
    }
};
