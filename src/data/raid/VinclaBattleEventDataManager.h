#pragma once

#include "data/event/DisplayableEvents.h"
#include "db/models/AccountCache.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"

// The raids that alliances fight.
class VinclaBattleEventDataManager final : private AccountCache {
public:
    static VinclaBattleEventDataManager& getInstance();

    DisplayableEvents<MstVinclaBattleEventModel> displayableEvents;
    // Whether the event on display can be played now.
    bool isEventActive() const;

    // Whether the player has called for help and nobody came yet.
    bool hasSentRequestAttentionAllEvent() const;

private:
    void empty() override { displayableEvents.clear(); }
};
