/*
 * Answers what lists ask about a player when it takes his leader's data or the current time.
 */
#include "data/social/FriendData.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "framework/core/Clock.h"
#include "text/PlayerTexts.h"

int FriendData::getLeaderId() const {
    return leader ? leader->characterId : 0;
}

bool FriendData::isBoostHelper(EventCharacterBoosts::Event event) const {
    return isFriend() && EventCharacterBoosts::getCoefficient(event, getLeaderId()) > 1;
}

std::string FriendData::getLimitTime() const {
    // With lastPlay 1000, helperDuration 600 and the clock at 1200, 400 seconds are left.
    return lastPlay < 0 || helperDuration < 0
               ? std::string()
               : timeLeftText(lastPlay + helperDuration - Clock::wallSeconds());
}

std::string FriendData::getLastPlay() const {
    return timeAgoText(Clock::wallSeconds() - lastPlay);
}
