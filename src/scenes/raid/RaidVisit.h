#pragma once

#include "battle/data/RaidQuest.h"
#include "scenes/raid/RaidCard.h"

// Why the player comes to the raid.
struct RaidVisit {
    enum class From { Elsewhere, Crews, Calls, Turbo, NormalQuest, Won, Lost };

    From from = From::Elsewhere;
    int eventId = -1;             // -1 for the current one
    Quest::RaidQuest quest = {};  // what was chosen or fought
    RaidCard card = {};           // what a won battle has brought
    // Somebody has beaten the boss before him.
    bool cameTooLate = false;
};
