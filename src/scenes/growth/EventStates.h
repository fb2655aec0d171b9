#pragma once

#include <vector>

#include "data/quest/ChallengeState.h"
#include "data/quest/JewelOffers.h"
#include "data/quest/RunningEvents.h"

// Whether the player can play events now: by their schedules, or by having them opened with jewels.
class EventStates {
public:
    EventStates();

    // Open when one of them is.
    CHALLENGE_STATE of(const std::vector<int>& eventIds) const;

private:
    CHALLENGE_STATE bySchedule(int eventId) const;
    CHALLENGE_STATE byJewels(int eventId) const;

    mutable EventLimits m_limits;  // keeps what it was asked
    std::vector<JewelOffer> m_offers;
};
