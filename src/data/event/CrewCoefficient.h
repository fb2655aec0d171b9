#pragma once

#include "data/character/EventCharacterBoosts.h"

class Deck;
struct FriendData;

// By how much more a whole crew wins in an event.
struct CrewCoefficient {
    double points = 1;
    double tickets = 1;  // in raids, of the strongest enemies
};

// The helper is null for nobody.
CrewCoefficient getCrewCoefficient(EventCharacterBoosts::Event event, const Deck& crew,
                                   const FriendData* helper = nullptr);
