#pragma once

#include "data/user/UserDataObject.h"
#include "scenes/raid/RaidEntries.h"
#include "scenes/raid/RaidVisit.h"

// The raid's rules, without a screen.

// ---- may the quest start? ----
enum class Departure {
    Starts,
    Skips,
    FullBox,
    LacksCoins,
    LacksSuperCoins,
    LacksStamina,
    OffersPotion
};
Departure judgeDeparture(const RaidEntry& entry, const RaidState& state,
                         const UserDataObject& user);
int countSkips(const RaidEntry& entry, int stamina);

// ---- an item that raises a boss before the fight ----
enum class TurboButton { Hidden, InUse, NoneOwned, On };
TurboButton judgeTurbo(const RaidEntry& entry, const RaidState& state, int64_t owned);

// ---- a boss's attributes change with his health ----
int emblemAt(const Quest::RaidBoss& boss, int ownEmblem, int64_t health);
std::string emblemFile(int emblem);  // empty for none
struct GaugePart {
    int emblem = 0;
    double from = 0;  // of the whole width
    double to = 0;
};
std::vector<GaugePart> gaugeParts(const Quest::RaidBoss& boss, int ownEmblem);
// As the files of the gauges are named: "power" and so on.
const char* gaugeColor(int emblem);

// ---- after a battle ----
// Puts the damage of a lost battle into the quest that goes back to the raid's screen.
void noteLoss(Quest::RaidQuest& raid, int64_t damage);
RaidCard cardOf(const RaidVisit& visit, const RaidState& state);

// Where the strip stands at first.
size_t findStart(const std::vector<RaidEntry>& entries, const RaidVisit& visit,
                 const std::vector<RaidNotice>& notices);
