#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/character/EventCharacterBoosts.h"

class CharacterDataDetail;

// A player as others see him in lists, with the character that he shows or lends.
struct FriendData {
    enum class Kind {
        Friend,
        Adventurer,  // whom the server offers as a helper
        Own,         // a captain of the player's own, under a name that isn't his
    };

    Kind kind = Kind::Friend;
    int64_t userId = -1;
    std::string userCode;
    std::string nickname;
    std::string title;
    std::string bounty;
    int level = -1;
    int attributeId = 0;  // 1 to 5, or 0
    int64_t lastPlay = -1;
    int64_t registeredAt = -1;  // as a friend
    std::string allianceName;
    int allianceRankId = 0;
    int mapGameLeague = -1;
    int mapGameRank = -1;
    int greatFeastStoneQuantity = 0;
    bool isFavorite = false;

    // Null when the master data don't know him.
    std::shared_ptr<const CharacterDataDetail> leader;
    // Whether "leader" leads his main crew. Else he goes best with the player's own captain.
    bool isMainDeckLeader = true;
    bool isSameAsOwnLeader = false;
    bool hasMapGameLeader = false;
    // The member of a unit that goes first.
    int childIndex = -1;

    // ---- as a helper ----
    // Seconds after he last played; -1 for one who isn't offered.
    int64_t helperDuration = -1;
    // He never came along, which gives friend points.
    bool isFirstTakeAlong = false;

    bool isFriend() const { return kind == Kind::Friend; }
    int getLeaderId() const;  // 0 for none
    // Only friends bring a boost.
    bool isBoostHelper(EventCharacterBoosts::Event event) const;
    // Empty when it isn't limited.
    std::string getLimitTime() const;
    std::string getLastPlay() const;
};
