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
    // Of a quest for one player: the one that is stored first.
    static std::optional<MstTrialDeckModel> getTrialDeck(int questId) {
        return findRows<MstTrialDeckModel>(QuestId == questId).first();
    }
    // Of a co-op quest, one for each place in the room.
    static std::vector<MstTrialDeckModel> getTrialDecks(int questId) {
        return findRows<MstTrialDeckModel>(QuestId == questId).orderBy(Position).all();
    }
};
