#pragma once

#include <vector>

#include "data/social/FriendData.h"

// As the player chooses them; the numbers are stored.
enum FRIEND_SORT_ORDER : int {
    FRIEND_SORT_FAVORITE = 0,
    FRIEND_SORT_LAST_PLAY = 1,
    FRIEND_SORT_REGISTERED = 2,
    FRIEND_SORT_ATTACK = 3,
    FRIEND_SORT_HEALTH = 4,
    FRIEND_SORT_RESTORATION = 5,
    FRIEND_SORT_LEVEL = 6,
    FRIEND_SORT_COST = 7,
    FRIEND_SORT_RARITY = 8,
    FRIEND_SORT_ATTRIBUTE = 9,
    FRIEND_SORT_TYPE = 10,
    FRIEND_SORT_SUB_TYPE = 11,
    FRIEND_SORT_RANK = 12,
    FRIEND_SORT_SAME_CHARACTER = 13,
    FRIEND_SORT_BOOST = 14,
    FRIEND_SORT_CAPTURE = 15,
    FRIEND_SORT_GREAT_FEAST_STONE = 16,
};

// Whoever has no character comes last.
void sortFriends(std::vector<FriendData>& friends, FRIEND_SORT_ORDER order);
