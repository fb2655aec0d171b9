#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/http/RZHttpAgent.h"

// An event whose quests the player can open for a time with jewels.
struct JewelOffer {
    int64_t jewelEventId = 0;
    int64_t scheduleId = 0;
    int eventId = 0;
    int price = 0;
    int seconds = 0;  // for which they are open then
    int releasesLeft = 0;
    int64_t finishTime = 0;
    // It came, or came again, after the player last saw the list.
    bool isNew = false;
    std::string warning;  // to read before; mostly empty
};

// Those of now, in the order of their schedules.
std::vector<JewelOffer> getJewelOffers();
// The player sees the list now.
void markJewelOffersSeen();

// The server may have taken the jewels already: its last answer got lost.
bool isBeingPaid(const JewelOffer& offer);

enum class JewelRelease { Done, Failed, ClockIsWrong };
// The server confirms first and then takes the jewels. When its last answer got lost, the next try
// goes on with the same payment.
void releaseJewelOffer(RZHttpAgent& agent, const JewelOffer& offer,
                       std::function<void(RZHttpAgent&, JewelRelease)> done);
