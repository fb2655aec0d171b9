#pragma once

#include "scenes/raid/RaidEntries.h"

class RaidScene;

// What happens when the player chooses a quest of the raid: it begins, is skipped, or he lacks
// something that it takes.
class RaidDeparture {
public:
    explicit RaidDeparture(RaidScene& screen) : m_screen(screen) {}

    void choose(const RaidEntry& entry);
    void choose(const RaidCall& call);
    // Offers an item that fills up the stamina for normal quests.
    void offerPotion(bool isNeeded);

private:
    bool needsRoom();
    void offerSkips(const RaidEntry& entry);
    void skip(const RaidEntry& entry, int count);

    RaidScene& m_screen;
};
